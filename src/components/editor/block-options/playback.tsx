/*
 * Offers the playback switches of the selected videos. Each switch is ticked when at least one
 * block has the attribute, and a change is written to all selected blocks. Feature flag and
 * autoplay state together decide which switches are listed.
 */
import type { SelectionContext } from "app/editor/design-panel/core";
import { t } from "app/editor/design-panel/texts";
import { editsOf } from "components/editor/block-options/selection";
import { CheckboxRow, Section } from "components/editor/inspector/views";
import { playVideo } from "components/slides/video-player/views";
import { useSub } from "store/views";
import type { View } from "views";

/** The label and handlers of one switch. A video that plays by itself is started, so that its looping can be seen. */
export function playbackSwitch(context: SelectionContext, name: "autoplay" | "chromeless" | "loop" | "muted") {
  const { checked, onChange } = editsOf(context).flag(name);
  return {
    checked,
    onChange(on: boolean) {
      // Happens whichever way the loop switch is turned, but only for videos with autoplay set,
      // and before the change itself is dispatched.
      for (const block of context.blocks)
        if (name === "loop" && block.type === "video" && block.autoplay) playVideo(block.id);
      onChange(on);
    },
  };
}

export const PlaybackSection: View<SelectionContext> = (context) => {
  const more = useSub("feature-flags/enabled", "video-options");
  // This extra switch reaches only the longer list below. Since playbackSwitch calls no hook, it
  // can run here and again for a varying number of names.
  const hidesControls = playbackSwitch(context, "autoplay").checked ? (["chromeless"] as const) : [];
  const names = more
    ? (["loop", "muted", "autoplay", ...hidesControls] as const)
    : (["autoplay", "loop", "muted"] as const);
  return (
    <Section title={t("panel/playback")}>
      {names.map((name) => (
        <CheckboxRow key={name} label={t(`panel/${name}`)} {...playbackSwitch(context, name)} />
      ))}
    </Section>
  );
};

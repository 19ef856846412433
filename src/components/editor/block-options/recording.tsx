/*
 * Covers the recording side of the inspector: where a clip block sits, which poster it shows, and
 * the way into the studio. The section works from the first selected block and renders nothing
 * unless that is a clip. Preset and poster choices are written through editsOf, while the record
 * button dispatches its own event. The button's hook is exported, so that other places can show
 * the same icon, label and count.
 */
import type { SelectionContext } from "app/editor/design-panel/core";
import { t } from "app/editor/design-panel/texts";
import { posterTimes } from "app/editor/design-panel/values";
import { clipSegment } from "app/media/clip/core";
import { usePicture } from "components/editor/block-options/filter";
import { editsOf } from "components/editor/block-options/selection";
import { RadioGroup, Section, SectionTitle } from "components/editor/inspector/views";
import { Button } from "components/kit/controls/button/views";
import { CountBadge } from "components/kit/display/badge/views";
import { SvgIcon } from "components/kit/icon/views";
import { formatDuration } from "lib/time";
import { isLocked } from "model/block/core";
import { type RecordingPreset, recordingPresets } from "model/presets";
import type { ResolvedClipBlock } from "model/types";
import { useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/** What the ways to the studio show: the first recording is made, later ones are looked after. */
export function useRecordButton(source: string) {
  // Both subscriptions run on every render, the slide id first because the clip query depends on
  // it. The fallback keeps the second call unconditional while there is no current slide, as hooks
  // require.
  const count = useSub("clip/slide-clips", useSub("editor/current-slide-id") ?? "").length;
  return {
    count,
    icon: count > 0 ? "settings-slider-outline-medium" : "camera-outline-medium",
    label: t(count > 0 ? "panel/open-recordings" : "panel/record"),
    onClick: () => dispatch(["clip/open-studio", { source, via: "click" }]),
  } as const;
}

export const RecordButton: View = () => {
  const { count, icon, label, onClick } = useRecordButton("recording-section");
  return (
    <Button className="has-icon full clip-panel-action" onClick={onClick}>
      <SvgIcon name={icon} className="action" />
      {label}
      {count > 0 && (
        <span className="badge-wrapper">
          <CountBadge count={count} max={99} grey />
        </span>
      )}
    </Button>
  );
};

/**
 * The span is rendered even while there is no picture, so the tile keeps its element and class
 * name.
 */
export const PosterPicture: View<{ block: ResolvedClipBlock; className: string }> = ({ block, className }) => {
  const picture = usePicture(block);
  return <span className={className}>{picture && <img src={picture} alt="" draggable={false} />}</span>;
};

export const RecordingPosterPicker: View<SelectionContext & { block: ResolvedClipBlock }> = ({ block, ...context }) => {
  const slideId = useSub("editor/current-slide-id") ?? "";
  const { clip, posterFrame } = block;
  // Stays on offer after a frame has been tried.
  const [custom] = useState(posterFrame?.type === "image" ? posterFrame : undefined);
  // A block without a clip, or a clip that yields no segment for this slide, gives a falsy value
  // and so no picker. The early return has to stay below the hooks above.
  const segment = clip && clipSegment(clip, slideId);
  if (!segment) return null;
  // Turns an option into the form stored on the block: 12 becomes { type: "frame", time: 12 }. The
  // tiles use it as well, each drawing a copy of the block with its own option as the poster.
  const posterOf = (option: number | "custom") =>
    option === "custom" ? custom : ({ type: "frame", time: option } as const);
  // An image poster selects "custom" and a frame poster selects its time. With no poster set, the
  // segment's start in whole units is selected, so a start of 12.7 selects 12.
  return (
    <RadioGroup<number | "custom">
      className="recording-poster-picker option-button-group image-preset-grid"
      aria-label={t("panel/poster")}
      options={[...(custom ? (["custom"] as const) : []), ...posterTimes(segment)]}
      value={posterFrame?.type === "image" ? "custom" : (posterFrame?.time ?? Math.trunc(segment.start))}
      onChange={(option) => editsOf(context).set({ posterFrame: posterOf(option) })}
      itemClassName="tile recording-poster-button"
      testIdPrefix="recording-poster"
      item={(option) => (
        <>
          <PosterPicture block={{ ...block, posterFrame: posterOf(option) }} className="tile-picture" />
          {option === "custom" ? t("panel/poster-custom") : formatDuration(option)}
        </>
      )}
    />
  );
};

function placeStyle(preset: RecordingPreset) {
  const { frame, borderRadius } = recordingPresets[preset];
  // CSS reads inset as top, right, bottom, left. The frame holds fractions measured from the top
  // left, so the right and bottom parts are taken from 1. With x from 0.75 to 1 and y from 0.5 to
  // 1, the result is "50% 0% 0% 75%".
  const inset = [frame.yStart, 1 - frame.xEnd, 1 - frame.yEnd, frame.xStart].map((part) => `${part * 100}%`).join(" ");
  // Only a full rounding of 1 is drawn, as 50%; for other values undefined leaves the property out
  // of the inline style.
  return { inset, borderRadius: borderRadius === 1 ? "50%" : undefined };
}

export const RecordingSection: View<SelectionContext> = (context) => {
  const [block] = context.blocks;
  // Covers an empty selection too, and narrows the type so that preset and clip can be read below.
  if (block?.type !== "clip") return null;
  // A locked block disables the choice of place, but the poster picker and the record button stay
  // usable. The poster part needs a recorded clip; the button does not.
  return (
    <Section title={t("panel/recording")}>
      <RadioGroup
        className="recording-preset-btns image-preset-grid"
        aria-label={t("panel/place")}
        options={Object.keys(recordingPresets) as RecordingPreset[]}
        value={block.preset}
        disabled={isLocked(block)}
        onChange={(preset) => editsOf(context).set({ preset })}
        itemClassName="tile"
        testIdPrefix="recording-preset"
        item={(preset) => (
          <>
            <span className="tile-picture">
              <i className="recording-preset-place" style={placeStyle(preset)} />
            </span>
            {t(`panel/preset-${preset}`)}
          </>
        )}
      />
      {block.clip && (
        <>
          <SectionTitle title={t("panel/poster")} />
          <RecordingPosterPicker {...context} block={block} />
        </>
      )}
      <RecordButton />
    </Section>
  );
};

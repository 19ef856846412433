/*
 * Edits the layout annotation of one slide and exports the annotated slides of the current
 * document as a transit file. Name and group go through the same partial update, so each change
 * sends only its own field. Two separate drafts hold what is short-lived: the name while it is
 * typed, and the count that the button shows after a download.
 */
import { t } from "app/editor/design-panel/texts";
import { saveFile } from "app/import-export/downloads/fx";
import { Section } from "components/editor/inspector/views";
import { Button } from "components/kit/controls/button/views";
import { useDraft } from "components/kit/controls/input/draft";
import { Select } from "components/kit/controls/list/views";
import { write } from "lib/codec/transit";
import { layoutGroups } from "model/presets";
import type { LayoutAnnotation, ResolvedSlide } from "model/types";
import { dispatch } from "store/events";
import { readSub } from "store/subs";
import type { View } from "views";

const NAME_REST_MS = 500;
const DOWNLOADED_MS = 1000;

/** Names the current slide for the layouts catalogue and downloads all that are named. */
export const KeyLayoutTool: View<{ slide: ResolvedSlide }> = ({ slide: { id, layout } }) => {
  const name = useDraft<string>();
  const downloaded = useDraft<number>();
  const update = (changes: Partial<LayoutAnnotation>) => dispatch(["key-layouts/update-slide-layout", id, changes]);

  function download(): void {
    // Read once at the click and not subscribed to, so changes to the document don't redraw the
    // tool. Whole slides are written, not just their annotations; without a document the file
    // holds an empty list.
    const layouts = readSub("document/current")?.slides.filter((slide) => slide.layout) ?? [];
    saveFile(write(layouts), "key-layouts.transit", "application/transit+json");
    // The draft serves as a passing notice, so its callback has nothing to store. A count of 0 is
    // shown too, since the button tests for undefined.
    downloaded.hold(layouts.length, () => {}, DOWNLOADED_MS);
  }

  return (
    <Section title={t("panel/layout")}>
      <input
        type="text"
        className="input small"
        aria-label={t("panel/layout-name")}
        placeholder={t("panel/layout-name")}
        value={name.draft ?? layout?.name ?? ""}
        onChange={({ target: { value } }) => name.hold(value, () => update({ name: value }), NAME_REST_MS)}
      />
      <Select
        name="design-panel/layout-group"
        triggerClassName="small"
        triggerTestId="layout-group"
        options={layoutGroups}
        selected={layout?.group}
        onChange={(group) => update({ group })}
      />
      <Button className="full" onClick={download}>
        {downloaded.draft === undefined
          ? t("panel/download-layouts")
          : t("panel/downloaded-layouts", { count: downloaded.draft })}
      </Button>
    </Section>
  );
};

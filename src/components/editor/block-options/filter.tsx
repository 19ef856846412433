/*
 * Offers the filter presets as a grid of tiles, each showing the same small picture with one
 * filter applied. The picture comes from the first selected block, by a different path for images
 * than for videos and clips, while a chosen preset is written through the edits of the whole
 * selection. Without a picture a short note takes the place of the grid.
 */
import type { SelectionContext } from "app/editor/design-panel/core";
import { t } from "app/editor/design-panel/texts";
import { commonValue } from "app/editor/operations/attributes";
import { clipPosterUrl } from "app/media/clip/fx";
import { mediaChanges } from "app/slides/media/changes";
import { displaySources, videoUrl } from "app/slides/media/sources";
import { editsOf } from "components/editor/block-options/selection";
import { RadioGroup, Section } from "components/editor/inspector/views";
import { filterStyle } from "components/slides/block/style";
import { useResolved } from "components/slides/block/use-resolved";
import { type FilterPreset, filterPresetOf, filters } from "model/presets";
import type { ResolvedBlock } from "model/types";
import { useSyncExternalStore } from "react";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * The order of the keys in `filters` is the order of the tiles.
 */
const PRESETS = Object.keys(filters) as FilterPreset[];

/** A small still of an image, a video or a recording; nothing while there is none. */
export function usePicture(block: ResolvedBlock | undefined): string | undefined {
  const documentId = useSub("document/current-id");
  const slideId = useSub("editor/current-slide-id");
  // The result is unused on purpose: the subscription renders the component again when the media
  // change, so the image's address below is looked up afresh.
  useSyncExternalStore(mediaChanges.watch, mediaChanges.get);
  const sources = block?.type === "video" ? block.sources : undefined;
  const { clip, posterFrame: poster } = block?.type === "clip" ? block : {};
  // The list holds what the still depends on; a value used in the callback belongs there too. For
  // a block that is neither video nor clip the callback gives undefined.
  const { value: still } = useResolved([sources, clip?.id, poster, slideId], () =>
    sources ? videoUrl(sources, "still-poster") : clip && clipPosterUrl(clip, { poster, slideId, width: 160 }),
  );
  // Images skip the resolved still and take their display address directly, in size "XS".
  return block?.type === "image" ? displaySources(block, "XS", { documentId })?.displayUrl : still;
}

export const FilterSection: View<SelectionContext> = (context) => {
  const { blocks } = context;
  const picture = usePicture(blocks[0]);
  // Choosing "none" writes undefined instead of that preset's own values. Blocks without a
  // `filter` property are read as having none when the common preset is worked out.
  return (
    <Section title={t("panel/filter")}>
      {picture ? (
        <RadioGroup
          className="image-preset-grid"
          aria-label={t("panel/filter")}
          options={PRESETS}
          value={commonValue(blocks, (block) => filterPresetOf("filter" in block ? block.filter : undefined))}
          onChange={(preset) => editsOf(context).set({ filter: preset === "none" ? undefined : filters[preset] })}
          itemClassName="tile image-preset-new"
          testIdPrefix="inspector-filter-btn"
          item={(preset) => (
            <>
              <span className="tile-picture">
                <img src={picture} alt="" draggable={false} style={filterStyle({ filter: filters[preset] })} />
              </span>
              {t(`panel/filter-${preset}`)}
            </>
          )}
        />
      ) : (
        <p className="secondary">{t(blocks[0]?.type === "clip" ? "panel/no-recording" : "panel/no-picture")}</p>
      )}
    </Section>
  );
};

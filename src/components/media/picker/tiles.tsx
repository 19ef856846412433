/*
 * Draws found media as tiles that are clicked to pick them and, where allowed, dragged. ResultGrid
 * spreads pictures and videos over columns by their proportions, while EmblemGrid gives each icon
 * or logo an equal cell and draws those of a category other than "color" as a mask. Both take
 * label, click and drag from the same helper, so they respond alike.
 */
import { dragSource } from "app/media/drag/dom";
import { type FoundMedia, isLibrary } from "app/media/search/core";
import { imageUrl } from "app/slides/media/images";
import { videoUrl } from "app/slides/media/videos";
import { useResolved } from "components/slides/block/use-resolved";
import { classes } from "headless/attributes";
import { setQueryParams } from "lib/net/url";
import { clamp } from "lib/number";
import { formatDuration } from "lib/time";
import { useState } from "react";
import type { View } from "views";

export interface Picking {
  readonly onPick: (item: FoundMedia) => void;
  /** Not from a dialog, which lies over the slide. */
  readonly draggable: boolean;
}

const COLUMNS = 3;

/**
 * The title is more than a tooltip: the picker finds the first tile by it when the arrow key
 * leaves the search field.
 */
function tileAttributes(item: FoundMedia, { onPick, draggable }: Picking) {
  const drag = draggable ? dragSource({ kind: "media", item }) : undefined;
  return { "aria-label": item.description, title: item.description, onClick: () => onPick(item), ...drag };
}

/**
 * A library video carries a playback id in place of an address, so its poster has to be resolved
 * first; until then the image has no source. The hook runs for other media too, as hooks must, but
 * resolves to nothing there.
 */
function useThumbnail({ mediaSource, thumbnailUrl }: FoundMedia): string | undefined {
  const isVideo = mediaSource === "library-videos";
  const { value: poster } = useResolved(thumbnailUrl, () =>
    isVideo ? videoUrl([{ type: "mux", playbackId: thumbnailUrl }], "poster") : undefined,
  );
  if (isVideo) return poster && setQueryParams(poster, { width: 250 });
  return mediaSource === "library-images" ? imageUrl(thumbnailUrl, "S", {}) : thumbnailUrl;
}

/**
 * Missing or zero sizes give NaN or 0 and fall back to a square. Extremes are limited: 400 by 1200
 * is 0.33 and becomes 0.5, 4000 by 1000 is 4 and becomes 2.5.
 */
const tileRatio = ({ width, height }: FoundMedia) => clamp(width / height || 1, 0.5, 2.5);

const ResultTile: View<Picking & { item: FoundMedia }> = ({ item, ...picking }) => {
  const [loaded, setLoaded] = useState(false);
  const { mediaSource, description, duration, sourceMeta } = item;
  return (
    <div className="media-popover-search-result">
      <button
        type="button"
        className="media-popover-search-result-btn"
        style={{ aspectRatio: tileRatio(item) }}
        {...tileAttributes(item, picking)}
      >
        <img
          className={classes("media-popover-search-result-image", loaded && "loaded")}
          src={useThumbnail(item)}
          alt=""
          loading="lazy"
          onLoad={() => setLoaded(true)}
        />
        {sourceMeta?.author && <span className="truncate">{sourceMeta.author}</span>}
      </button>
      {isLibrary(mediaSource) && (
        <div className="media-popover-caption">
          <span className="truncate">{description}</span>
          {duration !== undefined && formatDuration(1000 * duration)}
        </div>
      )}
    </div>
  );
};

/** Each into the column that is shortest so far, so a further page moves nothing. */
function inColumns(items: readonly FoundMedia[]): readonly (readonly FoundMedia[])[] {
  // Heights are measured in column widths, so no layout has to be read. Captions are not counted.
  const columns = Array.from({ length: COLUMNS }, () => ({ height: 0, items: [] as FoundMedia[] }));
  for (const item of items) {
    // On a tie the column further left wins, so the first three items fill the columns from left
    // to right. With ratios 2, 1 and 0.5 the heights are 0.5, 1 and 2, and the fourth item goes
    // into the first column.
    const shortest = columns.reduce((best, column) => (column.height < best.height ? column : best));
    shortest.items.push(item);
    // Must use the same limited ratio that ResultTile sets as its aspect ratio, or the sums drift
    // from what is on screen.
    shortest.height += 1 / tileRatio(item);
  }
  return columns.map((column) => column.items);
}

/**
 * The index can serve as a column's key because the number of columns is fixed.
 */
export const ResultGrid: View<Picking & { items: readonly FoundMedia[] }> = ({ items, ...picking }) => (
  <div className="media-popover-grid">
    {inColumns(items).map((column, index) => (
      <div key={index}>
        {column.map((item) => (
          <ResultTile key={item.id} item={item} {...picking} />
        ))}
      </div>
    ))}
  </div>
);

/** Icons and logos, each whole in a cell of its own. */
export const EmblemGrid: View<Picking & { items: readonly FoundMedia[]; className: string; testId?: string }> = ({
  items,
  className,
  testId,
  ...picking
}) => (
  <div className={classes("picker-grid", className)} data-test-id={testId}>
    {items.map((item) => (
      <button key={item.id} type="button" className="picker-tile" {...tileAttributes(item, picking)}>
        {item.category && item.category !== "color" ? (
          <span
            className="media-popover-plain-icon"
            style={{ maskImage: `url(${JSON.stringify(item.thumbnailUrl)})` }}
          />
        ) : (
          <img src={item.thumbnailUrl} alt="" loading="lazy" />
        )}
      </button>
    ))}
  </div>
);

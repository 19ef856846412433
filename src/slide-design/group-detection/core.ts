// Repeated compositions on a slide, such as three cards of a picture, a headline and a text each.
import { center } from "lib/geometry";
import { allBlocks } from "model/entities/groups";
import type { Block, BlockId, Grouping, ResolvedGroup, ResolvedSlide } from "model/types";
import { matchArchetype } from "slide-design/group-detection/archetype";
import { dbscan } from "slide-design/group-detection/dbscan";
import { cornerOrder, type Item, itemBounds } from "slide-design/group-detection/items";
import { detectionPasses, outliers } from "slide-design/group-detection/outliers";
import { searchItems } from "slide-design/group-detection/search";

export { type ClusterOptions, dbscan } from "slide-design/group-detection/dbscan";
export { detectionPasses, type OutlierParams, outliers } from "slide-design/group-detection/outliers";

/**
 * Lists of ids are taken as well as sets, so one item can be passed without building a grouping;
 * `toItems` levels the two.
 */
type Items = Grouping | readonly (readonly BlockId[])[];

/** Centres this near to each other lie in one row or column. */
const SAME_LINE = { radius: 0.1, minPoints: 1 };

const toGrouping = (items: readonly Item[]): Grouping =>
  new Set(items.map((item) => new Set(item.map(({ id }) => id))));

/**
 * The blocks of an item come out in the order of `blocks`, not of its ids. Ids without a block are
 * dropped, so an item may end up empty but still keeps its place in the list.
 */
function toItems(items: Items, blocks: readonly Block[]): readonly Item[] {
  return [...items].map((ids) => new Set(ids)).map((ids) => blocks.filter(({ id }) => ids.has(id)));
}

export function searchGroups(
  blocks: readonly Block[],
): { readonly step: number; readonly groups: Grouping } | undefined {
  const found = searchItems(blocks);
  return found && { step: found.step, groups: toGrouping(found.items) };
}

/** Undefined when nothing repeats. */
export function detectGroups(holder: ResolvedSlide | ResolvedGroup): Grouping | undefined {
  const blocks =
    holder.kind === "group" ? holder.children : allBlocks(holder).filter(({ id }) => id !== holder.backgroundImage);
  // All blocks are tried first. Each pass then filters the full list anew, not what the pass
  // before it kept, and the first one that yields groups ends the loop.
  let found = searchGroups(blocks);
  for (const { params } of detectionPasses) {
    if (found) break;
    const leftOut = outliers(blocks, params);
    found = searchGroups(blocks.filter(({ id }) => !leftOut.has(id)));
  }
  return found?.groups;
}

/** All items that repeat this one, itself included. */
export function expandArchetype(item: readonly BlockId[], blocks: readonly Block[]): Grouping | undefined {
  const items = matchArchetype(toItems([item], blocks)[0] ?? [], blocks);
  // No match gives an empty list, which the caller gets as undefined and not as an empty grouping.
  return items.length > 0 ? toGrouping(items) : undefined;
}

/**
 * Neighbours chain: 0.30, 0.38 and 0.46 form one line, although its ends lie 0.16 apart. With
 * `minPoints` 1 no position is noise, so none gets lost.
 */
const linesAlong = (positions: readonly number[]) =>
  dbscan(
    positions.map((position) => [position]),
    SAME_LINE,
  ).clusters;
const spread = (positions: readonly number[]) => Math.max(...positions) - Math.min(...positions);

/** In reading order, the items and the blocks in them. */
export function groupItems(grouping: Items, blocks: readonly Block[]): readonly (readonly BlockId[])[] {
  // `dbscan` lists its clusters by their lowest index, so this sorting by height is what brings
  // the rows out from top to bottom. Left edges then decide within a row.
  const items = toItems(grouping, blocks).toSorted((a, b) => center(itemBounds(a))[1] - center(itemBounds(b))[1]);
  return linesAlong(items.map((item) => center(itemBounds(item))[1]))
    .flatMap((row) =>
      row.map((index) => items[index] ?? []).sort((a, b) => itemBounds(a).xStart - itemBounds(b).xStart),
    )
    .map((item) => cornerOrder(item).map(({ id }) => id));
}

export interface Arrangement {
  readonly groupSize: number;
  readonly columns: number;
  readonly rows: number;
  readonly direction: "grid" | "horizontal" | "vertical" | "none";
}

export function arrangement(blocks: readonly Block[], grouping: Grouping): Arrangement {
  const items = toItems(grouping, blocks);
  const centres = items.map((item) => center(itemBounds(item)));
  const [xs, ys] = [centres.map(([x]) => x), centres.map(([, y]) => y)];
  // Items are taken to be of equal size, so the first speaks for them all.
  const counts = { groupSize: items[0]?.length ?? 0, columns: linesAlong(xs).length, rows: linesAlong(ys).length };
  const { columns, rows } = counts;
  // Six items in 3 columns and 2 rows are a grid; five don't fill it and are judged by their
  // spread.
  if (columns > 1 && rows > 1 && items.length === columns * rows) return { ...counts, direction: "grid" };
  // Centres at 0.2, 0.5 and 0.8 on one height give 0.6 / 0, which is Infinity and so horizontal.
  const ratio = spread(xs) / spread(ys);
  if (items.length < 2 || (ratio > 0.8 && ratio < 1.2)) return { ...counts, direction: "none" };
  return { ...counts, direction: ratio < 1 ? "vertical" : "horizontal" };
}

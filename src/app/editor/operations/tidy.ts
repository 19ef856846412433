// A row or a column of like things is put on its best common line and spaced evenly.
import {
  type Axis,
  axisOf,
  extentAlong,
  type Guide,
  type GuideLine,
  linePosition,
  slideGuides,
} from "app/editor/canvas/snapping";
import { alignedTo, distribute, rangeOn, sortedOn } from "app/editor/operations/arrange";
import { commonValue } from "app/editor/operations/attributes";
import { endOfWords } from "app/editor/operations/beside-words";
import { isBlock, isMovable, type SlideChild } from "app/editor/operations/edit";
import { boundsOf, moved } from "app/editor/operations/placing";
import type { Properties } from "app/services/analytics/core";
import { minX, minY, overlaps, rotatedBounds } from "lib/geometry";
import { sum } from "lib/number";
import { soundTable } from "model/table/core";
import type { CellAddress, Placed, ResolvedSlide, ResolvedTheme, TableBlock } from "model/types";
import { isRegistered, type Read } from "store/subs";

/** Of equally good lines the first. */
const LINES: readonly GuideLine[] = ["left", "center", "right", "top", "middle", "bottom"];
const SAME = 1e-4;
/** The edge that a text is set against is the one that people see. */
const TEXT_EDGE_BONUS = 0.25;

const across = (axis: Axis): Axis => (axis === "horizontal" ? "vertical" : "horizontal");
const areSame = (values: readonly number[]) => values.every((value) => Math.abs(value - (values[0] ?? 0)) <= SAME);
const positions = (entities: readonly Placed[], line: GuideLine) =>
  entities.map((entity) => linePosition(rotatedBounds(entity), line));

/** Each is reached from the first through overlaps on this axis: on "horizontal" they form a column. */
function isConnected(entities: readonly Placed[], axis: Axis): boolean {
  let reach = Number.NEGATIVE_INFINITY;
  return sortedOn(axis, entities).every((entity, index) => {
    const [start, end] = rangeOn(axis, entity);
    const overlaps = index === 0 || start < reach;
    reach = Math.max(reach, end);
    return overlaps;
  });
}

function gaps(entities: readonly Placed[], axis: Axis): readonly number[] {
  const ranges = sortedOn(axis, entities).map((entity) => rangeOn(axis, entity));
  return ranges.slice(1).map(([start], index) => start - (ranges[index]?.[1] ?? 0));
}

const everyPair = (entities: readonly Placed[], isFine: (a: Placed, b: Placed) => boolean) =>
  entities.every((a, index) => entities.slice(index + 1).every((b) => isFine(a, b)));

function isApart(axis: Axis, a: Placed, b: Placed): boolean {
  const [[start, end], [otherStart, otherEnd]] = [rangeOn(axis, a), rangeOn(axis, b)];
  return end <= otherStart + SAME || otherEnd <= start + SAME;
}

/** What stands beside each other is no column, also where a headline above reaches over both. */
const isLine = (entities: readonly Placed[], axis: Axis) =>
  isConnected(entities, axis) && everyPair(entities, (a, b) => isApart(across(axis), a, b) || !isApart(axis, a, b));

const commonLines = (entities: readonly Placed[]) => LINES.filter((line) => isLine(entities, axisOf(line)));

/** A text's frame often reaches far beyond its words. Where that is over others, only the words count. */
function asSeen(entities: readonly SlideChild[], theme: ResolvedTheme): readonly SlideChild[] {
  if (everyPair(entities, (a, b) => !overlaps(rotatedBounds(a), rotatedBounds(b)))) return entities;
  return entities.map((entity) => {
    const isEnded = entity.kind === "block" && entity.type === "text" && (entity.textAlign ?? "left") === "left";
    return isEnded ? { ...entity, frame: { ...entity.frame, xEnd: endOfWords(entity, theme) } } : entity;
  });
}

export function canTidy(slide: ResolvedSlide, selected: readonly SlideChild[]): boolean {
  const isOneSort = commonValue(selected, (child) => (isBlock(child) ? child.type : "group")) !== undefined;
  const areMovable = selected.every((child) => isMovable(slide, child));
  return selected.length > 1 && isOneSort && areMovable && commonLines(asSeen(selected, slide.theme)).length > 0;
}

/** For things that `canTidy` accepts. */
export function isAlreadyTidy({ theme }: ResolvedSlide, selected: readonly SlideChild[]): boolean {
  const entities = asSeen(selected, theme);
  return commonLines(entities).some(
    (line) => areSame(positions(entities, line)) && areSame(gaps(entities, across(axisOf(line)))),
  );
}

function isTextEdge(entity: SlideChild | undefined, line: GuideLine): boolean {
  if (entity?.kind !== "block" || entity.type !== "text") return false;
  const { textAlign = "left", verticalAlign = "top" } = entity;
  return [textAlign.replace("justify", "left"), verticalAlign.replace("center", "middle")].includes(line);
}

/** The line that asks for the least moving. Of equally good ones on a line, the slide's comes first. */
function bestGuide(entities: readonly SlideChild[]): Guide {
  const bounds = boundsOf(entities);
  const scored = commonLines(entities).flatMap((line) => {
    const own = positions(entities, line);
    const ofBlocks = [...own, linePosition(bounds, line)].map(
      (position): Guide => ({ line, position, type: "block", extent: extentAlong(bounds, line) }),
    );
    const weight = (isTextEdge(entities[0], line) ? TEXT_EDGE_BONUS : 1) * (axisOf(line) === "horizontal" ? 16 : 9);
    return [...slideGuides.filter((guide) => guide.line === line), ...ofBlocks].map((guide) => ({
      guide,
      cost: sum(own.map((position) => Math.abs(position - guide.position))) * weight,
    }));
  });
  return scored.reduce((best, one) => (one.cost < best.cost - 1e-9 ? one : best)).guide;
}

/** For things that `canTidy` accepts, in their order. */
export function tidy(
  { theme }: ResolvedSlide,
  selected: readonly SlideChild[],
): readonly [entities: readonly SlideChild[], guide: Guide] {
  const entities = asSeen(selected, theme);
  const guide = bestGuide(entities);
  const aligned = entities.map((entity) => alignedTo(entity, guide.line, guide.position));
  const tidied = distribute(across(axisOf(guide.line)), aligned);
  const placed = selected.map((entity) => {
    const { frame } = tidied.find(({ id }) => id === entity.id) ?? entity;
    return moved(entity, [minX(frame) - minX(entity.frame), minY(frame) - minY(entity.frame)]);
  });
  return [placed, guide.extent === "margin" ? guide : { ...guide, extent: extentAlong(boundsOf(tidied), guide.line) }];
}

function guideSource({ type, position }: Guide): string {
  if (type === "block") return "block";
  if (position === 0.5) return "slide-center";
  return position === 0 || position === 1 ? "slide-edge" : "margin";
}

export function tidyTracking(
  slide: ResolvedSlide,
  tidied: readonly SlideChild[],
  guide: Guide | undefined,
): Properties {
  return {
    slideBlockCount: slide.children.length,
    type: tidied.find(isBlock)?.type ?? "group",
    tidiedCount: tidied.length,
    ...(guide && { tidyDirection: across(axisOf(guide.line)), line: guide.line, guideSource: guideSource(guide) }),
  };
}

/** Those whose lines are evened out. None: all lines, also those of a cell that is selected alone. */
export function cellsToEven(read: Read, { id }: TableBlock): readonly CellAddress[] {
  const { selected } = isRegistered("table/edit-state") ? read("table/edit-state", id) : { selected: [] };
  return selected.length > 1 ? selected : [];
}

const isMeant = (cells: readonly CellAddress[], axis: 0 | 1) => (_size: number, line: number) =>
  cells.length === 0 || cells.some((cell) => cell[axis] === line);

export function isEvenTable({ sizes }: TableBlock, cells: readonly CellAddress[]): boolean {
  const { columns = [], rows = [] } = sizes ?? {};
  return areSame(rows.filter(isMeant(cells, 0))) && areSame(columns.filter(isMeant(cells, 1)));
}

function evened(sizes: readonly number[], isOneOfThem: (size: number, line: number) => boolean): readonly number[] {
  const theirs = sizes.filter(isOneOfThem);
  return sizes.map((size, line) => (isOneOfThem(size, line) ? sum(theirs) / theirs.length : size));
}

/** Rows whose content needs more are given it by `fitToContent`. */
export function evenTable(table: TableBlock, cells: readonly CellAddress[]): TableBlock {
  const { sizes } = table;
  if (!sizes) return table;
  const [rows, columns] = [evened(sizes.rows, isMeant(cells, 0)), evened(sizes.columns, isMeant(cells, 1))];
  return { ...table, sizes: { columns, rows } };
}

/** The one table that is selected, if it may be changed. */
export function tableToTidy(slide: ResolvedSlide, [only, ...others]: readonly SlideChild[]): TableBlock | undefined {
  const isAlone = only !== undefined && others.length === 0 && isMovable(slide, only);
  return isAlone && isBlock(only) && only.type === "table" ? soundTable(only) : undefined;
}

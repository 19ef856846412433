// A table's sizes and styles are kept by address, and go where their rows and columns go.
import { isEqual } from "lib/equal";
import { type EdgeRect, type Edges, REFERENCE_WIDTH, roundTo } from "lib/geometry";
import { sum } from "lib/number";
import { farther, follows } from "model/entities/group-races";
import { mergeKeys } from "model/entities/merge";
import { bordersExtent, soundTable, tableExtent } from "model/table/core";
import { changesLines, isCells } from "model/table/follow";
import { fillLines, type MergeCell, type MergedLines } from "model/table/merge";
import { farthestRight, fitSizes } from "model/table/widths";
import type { EntityMap, Op, SetOp, TableBlock } from "model/types";

const ATTRIBUTES = ["cells", "sizes", "cellStyles", "frame"] as const;

export const isTableOp = (op: Op): op is SetOp =>
  op.op === "set" && ATTRIBUTES.some((attribute) => attribute === op.attribute);

/** One is the table of now. The two others hold what a step has changed, and are without the rest. */
export type TableVersions = readonly [base: TableParts, earlier: TableParts, later: TableParts];
export type TableParts = Pick<TableBlock, "cells"> & Partial<Pick<TableBlock, (typeof ATTRIBUTES)[number]>>;

export type TableStep = readonly [before: TableParts, after: TableParts];

type Key = string | number | undefined;
type Held = Readonly<Record<string | number, unknown>> | undefined;

/** A line that is in one version only has what it has there. */
function mergeEntry([old = "", one, other]: readonly Key[], [base, earlier, later]: readonly Held[]): unknown {
  if (other === undefined) return earlier?.[one ?? ""];
  if (one === undefined) return later?.[other];
  return mergeKeys(base?.[old], earlier?.[one], later?.[other]);
}

function mergeStyles({ rows, columns }: MergedLines, versions: TableVersions): TableBlock["cellStyles"] {
  const held = versions.map(({ cellStyles }) => cellStyles);
  const styles = rows.flatMap((row, r) =>
    columns.flatMap((column, c) => {
      const keys = row.map((at, version) => {
        const across = column[version];
        return at === undefined || across === undefined ? undefined : `${at},${across}`;
      });
      const style = mergeEntry(keys, held);
      return style ? [[`${r},${c}`, style]] : [];
    }),
  );
  return styles.length > 0 ? Object.fromEntries(styles) : undefined;
}

type Sizes = readonly number[];

/** Of the slide: about a letter and its margins. */
const LEAST_WIDTH = 0.02;

/**
 * New columns may have taken their room from the others, which then get it back from those that go. Where both have changed
 * the number of columns, the table gets as much wider or narrower as they have made it, within the slide.
 */
function inSharedWidth({ frame, borderWidth }: TableBlock, columns: Sizes, versions: TableVersions): Sizes {
  const [base = [], earlier = [], later = []] = versions.map(({ sizes }) => sizes?.columns);
  const [one, other] = [earlier, later].map(({ length }) => length - base.length);
  if (!one || !other || columns.length !== base.length + one + other) return columns;
  const borders = bordersExtent({ borderWidth }, columns.length) / REFERENCE_WIDTH;
  const widest = Math.max(farthestRight(frame.xStart) - frame.xStart - borders, sum(earlier), sum(later));
  const least = columns.map((width) => Math.min(width, LEAST_WIDTH));
  return fitSizes(columns, least, Math.min(sum(earlier) + sum(later) - sum(base), widest));
}

function mergeSizes(now: TableBlock, lines: MergedLines, versions: TableVersions): TableBlock["sizes"] {
  if (!versions.some(({ sizes }) => sizes)) return undefined;
  const merged = (axis: keyof MergedLines) => {
    const held = versions.map(({ sizes }) => sizes?.[axis] as Held);
    return lines[axis].map((line) => (mergeEntry(line, held) as number | undefined) ?? 0);
  };
  return { rows: merged("rows"), columns: inSharedWidth(now, merged("columns"), versions) };
}

/** The table grows and shrinks with its lines. */
function mergeFrame(now: TableBlock, merged: TableBlock, versions: TableVersions): EdgeRect {
  const [base, earlier, later] = versions.map(({ frame }) => frame);
  const { frame } = now;
  const edge = (name: keyof Edges) =>
    base && earlier && later ? farther(base[name], earlier[name], later[name]) : frame[name];
  const [xStart, yStart] = [edge("xStart"), edge("yStart")];
  if (!now.sizes || !merged.sizes) return { xStart, yStart, xEnd: edge("xEnd"), yEnd: edge("yEnd") };
  const [[width, height], [newWidth, newHeight]] = [tableExtent(soundTable(now)), tableExtent(soundTable(merged))];
  return {
    xStart,
    yStart,
    xEnd: xStart + (frame.xEnd - frame.xStart) * (newWidth / (width || newWidth || 1)),
    yEnd: yStart + (frame.yEnd - frame.yStart) * (newHeight / (height || newHeight || 1)),
  };
}

/** `now`: also one of the versions. */
export function mergeTable(
  now: TableBlock,
  versions: TableVersions,
  lines: MergedLines,
  mergeCell: MergeCell,
): TableBlock {
  const [base, earlier, later] = versions;
  const merged = {
    ...now,
    cells: fillLines(lines, [base.cells, earlier.cells, later.cells], mergeCell),
    sizes: mergeSizes(now, lines, versions),
    cellStyles: mergeStyles(lines, versions),
  };
  return { ...merged, frame: mergeFrame(now, merged, versions) };
}

/** What ops on one table lead from, and to; nothing when they don't say which cells they were meant for. */
export function tableStep(ops: readonly SetOp[]): TableStep | undefined {
  const before = Object.fromEntries(ops.toReversed().map(({ attribute, oldValue }) => [attribute, oldValue]));
  const after = Object.fromEntries(ops.map(({ attribute, value }) => [attribute, value]));
  return isCells(before.cells) && isCells(after.cells)
    ? [before as unknown as TableParts, after as unknown as TableParts]
    : undefined;
}

/** Nobody has changed the table since, so that the ops can stay as they are. */
export function isUntouched(entities: EntityMap, ops: readonly SetOp[], [before, after]: TableStep): boolean {
  if (!follows(entities, ops)) return false;
  // Ops without styles don't tell whether somebody has set any, which then move with their lines.
  const { cellStyles } = entities[ops[0]?.entity ?? ""] as TableBlock;
  return "cellStyles" in before || !cellStyles || !changesLines(before.cells, after.cells);
}

/** The cells go along, since the others mean nothing without them. */
export function opsToTable(stored: TableBlock, table: TableBlock): readonly SetOp[] {
  const isSame = (attribute: (typeof ATTRIBUTES)[number]) =>
    attribute === "frame"
      ? isEqual(roundTo(stored.frame, 7), roundTo(table.frame, 7))
      : isEqual(stored[attribute] ?? {}, table[attribute] ?? {});
  if (ATTRIBUTES.every(isSame)) return [];
  return ATTRIBUTES.filter((attribute) => attribute === "cells" || !isSame(attribute)).map((attribute) => ({
    op: "set",
    entity: stored.id,
    attribute,
    oldValue: stored[attribute],
    value: table[attribute],
  }));
}

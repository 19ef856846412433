// Undo and redo of rows and columns in a table whose rows or columns somebody else has changed since.
import { isEqual } from "lib/equal";
import { sum } from "lib/number";
import { findEntity } from "model/entities/read";
import { soundTable } from "model/table/core";
import { type CellPlaces, changesLines, columnsOf, followPlaces, invert, isCells } from "model/table/follow";
import type { EntityMap, Op, SetOp, TableBlock } from "model/types";

type Cells = TableBlock["cells"];
type Axis = keyof CellPlaces;

/** Where a line is in the table of now, and in the one that the step leads to. */
interface Line {
  readonly now?: number;
  readonly next?: number;
}

const ATTRIBUTES = ["cells", "sizes", "cellStyles", "frame"] as const;
const linesOf = { rows: (cells: Cells) => cells, columns: columnsOf };

/** Nothing when somebody has written in a line that the step would take away. */
function mergeLines(axis: Axis, [old, now, next]: readonly [Cells, Cells, Cells]): readonly Line[] | undefined {
  const [inNow, inNext] = [followPlaces(old, now)[axis], followPlaces(old, next)[axis]];
  const isWritten = (line: number) => {
    const written = linesOf[axis](now)[inNow[line] ?? -1] ?? [];
    const known = linesOf[axis](old)[line] ?? [];
    return written.some((text) => text && !known.includes(text));
  };
  const removed = [...inNext.keys()].filter((line) => inNext[line] === undefined && inNow[line] !== undefined);
  if (removed.some(isWritten)) return undefined;
  const [fromNow, fromNext] = [invert(inNow), invert(inNext)];
  const lines: Line[] = [...linesOf[axis](now).keys()].flatMap((at) => {
    const line = fromNow.get(at);
    return line !== undefined && removed.includes(line) ? [] : [{ now: at, next: inNext[line ?? -1] }];
  });
  for (const [at] of linesOf[axis](next).entries()) {
    if (fromNext.has(at)) continue;
    const above = lines.findLastIndex((line) => line.next !== undefined && line.next < at);
    lines.splice(above + 1, 0, { next: at });
  }
  return lines;
}

/** The table of now with the lines that the step brings or takes away. */
function withLines(now: TableBlock, next: TableBlock, rows: readonly Line[], columns: readonly Line[]): TableBlock {
  const sizesOf = (axis: Axis, lines: readonly Line[]) =>
    lines.map((line) => now.sizes?.[axis][line.now ?? -1] ?? next.sizes?.[axis][line.next ?? -1] ?? 0);
  const each = <Value>(read: (table: TableBlock, row: number, column: number) => Value | undefined) =>
    rows.map((row) =>
      columns.map((column) => {
        const isThere = row.now !== undefined && column.now !== undefined;
        const [table, at] = isThere ? [now, "now" as const] : [next, "next" as const];
        return read(table, row[at] ?? -1, column[at] ?? -1);
      }),
    );
  const cells = each(({ cells: from }, row, column) => from[row]?.[column]).map((row) => row.map((text) => text ?? ""));
  const styles = each(({ cellStyles }, row, column) => cellStyles?.[`${row},${column}`]).flatMap((row, r) =>
    row.flatMap((style, c) => (style ? [[`${r},${c}`, style] as const] : [])),
  );
  const sizes = now.sizes && { rows: sizesOf("rows", rows), columns: sizesOf("columns", columns) };
  const growth = (axis: Axis) => sum(sizes?.[axis] ?? []) - sum(now.sizes?.[axis] ?? []);
  const { frame } = now;
  return {
    ...now,
    cells,
    sizes,
    cellStyles: styles.length > 0 ? Object.fromEntries(styles) : undefined,
    frame: { ...frame, xEnd: frame.xEnd + growth("columns"), yEnd: frame.yEnd + growth("rows") },
  };
}

/** Nothing when these ops are no such step, or when somebody else's work stands against it. */
export function replayedLines(entities: EntityMap, ops: readonly Op[]): readonly Op[] | undefined {
  const step = new Map(ops.map((op) => [op.attribute, op as SetOp]));
  const { entity = "", oldValue: old, value } = step.get("cells") ?? {};
  const stored = findEntity(entities, entity);
  if (stored?.kind !== "block" || stored.type !== "table" || !isCells(old) || !isCells(value)) return undefined;
  const isOfTable = (op: Op) => op.entity === entity && ATTRIBUTES.some((attribute) => attribute === op.attribute);
  if (!ops.every(isOfTable) || !changesLines(old, value) || !changesLines(old, stored.cells)) return undefined;
  const now = soundTable(stored);
  const next = { ...now, ...Object.fromEntries([...step].map(([attribute, op]) => [attribute, op.value])) };
  const versions = [old, now.cells, value] as const;
  const [rows, columns] = [mergeLines("rows", versions), mergeLines("columns", versions)];
  if (!rows || !columns) return undefined;
  const table = withLines(now, next, rows, columns);
  return ATTRIBUTES.flatMap((attribute): readonly SetOp[] =>
    isEqual(stored[attribute], table[attribute])
      ? []
      : [{ op: "set", entity, attribute, oldValue: stored[attribute], value: table[attribute] }],
  );
}

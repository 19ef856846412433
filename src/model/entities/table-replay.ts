// Undo and redo in a table that somebody else may have changed since.
import { groupBy } from "lib/collections";
import { isEqual } from "lib/equal";
import { cleanMerge } from "model/entities/clean-merge";
import { findEntity } from "model/entities/read";
import { withCrossings } from "model/entities/table-crossings";
import {
  isTableOp,
  isUntouched,
  mergeTable,
  opsToTable,
  type TableParts,
  type TableStep,
  tableStep,
} from "model/entities/table-merge";
import { isWrittenOn } from "model/rich-html/changes";
import {
  type CellPlaces,
  changesLines,
  followPlaces,
  isCells,
  linesOf,
  replacesWritten,
  widthOf,
} from "model/table/follow";
import {
  type BothPlaces,
  countMoved,
  type MergeCell,
  type MergedLine,
  type MergedLines,
  mergeLines,
} from "model/table/merge";
import { followOvertaken } from "model/table/overtaken";
import type { Cells } from "model/table/pairing";
import type { EntityMap, Op, SetOp, TableBlock } from "model/types";

const takeBackWords: MergeCell = (oldValue, value, now) =>
  (cleanMerge(now, { attribute: "body", oldValue, value })?.value as string | undefined) ?? now;

/** Somebody has written in a row or column that the step would take away. */
function takesWords(old: TableParts, now: TableParts, [inNext, inNow]: BothPlaces): boolean {
  return (["rows", "columns"] as const).some((axis) => {
    const [before = [], after = []] = [old, now].map(({ cells }) => linesOf[axis](cells));
    const isNew = (line: number) => (text: unknown) => text && !before[line]?.some((known) => known === text);
    return inNext[axis].some((place, line) => place === undefined && after[inNow[axis][line] ?? -1]?.some(isNew(line)));
  });
}

/** The lines that have come since `old`. */
function newLines(axis: keyof CellPlaces, old: TableParts, { cells }: TableParts): Cells {
  const known = new Set(followPlaces(old.cells, cells)[axis]);
  return linesOf[axis](cells).filter((_, place) => !known.has(place));
}

/** A deleted line has come back with what somebody was writing in it. A second one would count twice. */
function isThereAgain(old: TableParts, next: TableParts, now: TableParts): boolean {
  return (["rows", "columns"] as const).some((axis) => {
    const [missing, present] = [newLines(axis, old, next), newLines(axis, old, now)];
    const isLike = (line: Cells[number]) => (other: Cells[number]) => {
      const pairs = line.flatMap((text, at) => (text ? [[text, other[at] ?? ""] as const] : []));
      // They may be all that stands in the line.
      const isSame = ([text, now]: readonly [string, string]) =>
        text === now || (pairs.length === 1 && now !== "" && isWrittenOn(text, now));
      return pairs.length > 0 && 2 * pairs.filter(isSame).length >= pairs.length;
    };
    return missing.some((line) => present.some(isLike(line)));
  });
}

/**
 * What the step brings back, and what others have brought back meanwhile, know nothing of each other: they lie as in the
 * latest table that had both.
 */
function inSeenOrder(lines: MergedLines, cells: Cells, seen: readonly TableBlock[]): MergedLines {
  const movedFrom = (side: 1 | 2, places: readonly MergedLine[]) => countMoved(places.map((line) => line[side]));
  function ordered(axis: keyof MergedLines): readonly MergedLine[] {
    // Others may have moved lines since.
    const moved = movedFrom(1, lines[axis]);
    for (const version of seen.toReversed()) {
      const places = followPlaces(version.cells, cells)[axis];
      const found = places.filter((place) => place !== undefined).map((place) => lines[axis][place] as MergedLine);
      const isWhole = found.length === lines[axis].length;
      if (isWhole && movedFrom(1, found) <= moved && movedFrom(2, found) === 0) return found;
    }
    return lines[axis];
  }
  return { rows: ordered("rows"), columns: ordered("columns") };
}

/** Others' columns have come and gone since, and the room that these took from the rest has not all come back. */
function inFormerWidths({ sizes }: TableParts, now: TableBlock, seen: readonly TableBlock[]): TableParts {
  const [before = [], after = []] = [sizes?.columns, now.sizes?.columns];
  const isAsNarrow = after.length === before.length && after.every((width, column) => width <= (before[column] ?? 0));
  const haveShared = seen.some(({ cells }) => widthOf(cells) > after.length);
  return now.sizes && isAsNarrow && haveShared ? { ...now, sizes: { ...now.sizes, columns: before } } : now;
}

/** The words for which the step had made it are gone with their row or column, or somebody has replaced them. */
function isOnlyRoom([old, next]: TableStep, now: TableBlock, replayed: TableBlock): boolean {
  const isLeft = isEqual(now.cells, replayed.cells) && isEqual(now.cellStyles ?? {}, replayed.cellStyles ?? {});
  return isLeft && !isEqual(old.cells, next.cells);
}

function replayedLines(
  now: TableBlock,
  [old, next]: TableStep,
  seen: readonly TableBlock[],
  places: BothPlaces,
): readonly SetOp[] | undefined {
  if (takesWords(old, now, places)) return undefined;
  const versions = [old, next, inFormerWidths(old, now, seen)] as const;
  const merge = (lines: MergedLines) => mergeTable(now, versions, lines, takeBackWords);
  const merged = mergeLines(old.cells, next.cells, now.cells, places);
  const lines = inSeenOrder(merged, merge(merged).cells, seen);
  const replayed = withCrossings(merge(lines), lines, seen);
  // The room for a new row goes with it.
  const isInVain = changesLines(old.cells, next.cells) && !changesLines(now.cells, replayed.cells);
  if (isInVain) return undefined;
  return isOnlyRoom([old, next], now, replayed) ? [] : opsToTable(now, replayed);
}

/** Nothing when somebody else's work stands against it. */
function replayedStep(now: TableBlock, step: TableStep, seen: readonly TableBlock[]): readonly SetOp[] | undefined {
  const [old, next] = step;
  if (isThereAgain(old, next, now) || replacesWritten(old.cells, next.cells, now.cells)) return undefined;
  const inNow = followPlaces(old.cells, now.cells);
  const replay = (follow: typeof followPlaces) =>
    replayedLines(now, step, seen, [follow(old.cells, next.cells), inNow]);
  // Of empty rows that two have added, somebody may have taken back, or written in, the one that seemed to be meant.
  return replay(followPlaces) ?? replay(followOvertaken);
}

/**
 * The step as it suits the rows and columns of now; nothing of it when it can't be whole. `seen`: tables as they once
 * were, the latest last.
 */
export function withReplayedTables(
  entities: EntityMap,
  step: readonly Op[],
  seen: readonly TableBlock[],
): readonly Op[] {
  let ops = step;
  for (const [id, own] of groupBy(step.filter(isTableOp), ({ entity }) => entity)) {
    const [now, parts] = [findEntity(entities, id), tableStep(own)];
    if (!parts || now?.kind !== "block" || now.type !== "table" || !isCells(now.cells)) continue;
    if (isUntouched(entities, own, parts)) continue;
    const versions = seen.filter((table) => table.id === id);
    const replayed = replayedStep(now, parts, versions);
    if (!replayed) return [];
    ops = [...ops.filter((op) => !own.some((one) => one === op)), ...replayed];
  }
  return ops;
}

// Somebody who was offline changes a table, or a chart's data, of which a colleague has meanwhile deleted some lines and
// added others. What was written in one must not land in the other, nor what was set for one.
import { groupBy } from "lib/collections";
import { isEqual } from "lib/equal";
import { laterHolds, mergeChartLines } from "model/chart/merge";
import type { Earlier } from "model/entities/group-races";
import { mergedValue } from "model/entities/merge";
import { isUntouched, mergeTable, opsToTable, type TableStep, tableStep } from "model/entities/table-merge";
import { mergeTexts } from "model/rich-html/merge";
import { isCells } from "model/table/follow";
import { fillLines, type MergedLines, mergeLines } from "model/table/merge";
import { followNames, joinNames, type NamedCells, nameLines, placesInBoth } from "model/table/named-lines";
import type { ChartBlock, EntityMap, Op, SetOp, TableBlock } from "model/types";

type Cells = TableBlock["cells"];

interface CellsOp extends SetOp {
  readonly attribute: "cells" | "data";
  readonly oldValue: Cells;
  readonly value: Cells;
}

interface Change extends Omit<Earlier, "ops"> {
  readonly op: CellsOp;
}

const isCellsOp = (op: Op): op is CellsOp =>
  op.op === "set" && (op.attribute === "cells" || op.attribute === "data") && isCells(op.oldValue) && isCells(op.value);

/** Newest first. */
function* changesOf({ entity, attribute }: CellsOp, earlier: Iterable<Earlier>): Iterable<Change> {
  for (const { ops, ...rest } of earlier) {
    for (const op of ops.toReversed()) {
      if (isCellsOp(op) && op.entity === entity && op.attribute === attribute) yield { ...rest, op };
    }
  }
}

const MERGES = {
  cells: { mergeLines, mergeCell: mergeTexts },
  data: { mergeLines: mergeChartLines, mergeCell: laterHolds },
};

interface Merged {
  readonly lines: MergedLines;
  readonly cells: Cells;
}

/** The versions that there have been, and what each sender had made of the one that they saw. */
class History {
  private readonly own = new Map<string, NamedCells>();
  private readonly versions: NamedCells[];

  constructor(seen: Cells) {
    this.versions = [nameLines(seen)];
  }

  get now(): NamedCells {
    return this.versions.at(-1) as NamedCells;
  }

  private baseOf({ oldValue }: CellsOp, sessionId: string): NamedCells | undefined {
    const own = this.own.get(sessionId);
    return [...this.versions, ...(own ? [own] : [])].findLast(({ cells }) => isEqual(cells, oldValue));
  }

  /** Nothing where it can't be told what the sender saw. */
  apply(op: CellsOp, sessionId: string): Merged | undefined {
    const { now } = this;
    const base = this.baseOf(op, sessionId);
    if (!base) {
      this.versions.push(followNames(now, mergedValue(now.cells, op) as Cells));
      return undefined;
    }
    const { mergeLines, mergeCell } = MERGES[op.attribute];
    const changed = followNames(base, op.value);
    const lines = mergeLines(base.cells, now.cells, changed.cells, placesInBoth(base, now, changed));
    const cells = fillLines(lines, [base.cells, now.cells, changed.cells], mergeCell);
    const { own, merged } = joinNames(lines, now, changed, cells);
    this.own.set(sessionId, own);
    this.versions.push(merged);
    return { lines, cells };
  }
}

/** Somebody who writes on and on begins where their own last change ended, and so again and again. */
const MOST_ATTEMPTS = 8;

/** What the op makes of the cells; nothing where it can't be told what its sender saw. */
function carried(op: CellsOp, sessionId: string, now: Cells, earlier: Iterable<Earlier>): Merged | undefined {
  if (isEqual(now, op.oldValue)) return new History(now).apply(op, sessionId);
  const changes: Change[] = [];
  let seen = op.oldValue;
  let attempts = 0;
  for (const change of changesOf(op, earlier)) {
    changes.unshift(change);
    if (change.sessionId === sessionId && isEqual(change.op.value, seen)) seen = change.op.oldValue;
    // Whoever made the first change that the sender missed began with the same version.
    if (!isEqual(change.op.oldValue, seen)) continue;
    if (++attempts > MOST_ATTEMPTS) return undefined;
    const history = new History(seen);
    // What was mended then comes out right here.
    for (const one of changes) if (!one.meta.mended) history.apply(one.op, one.sessionId);
    if (isEqual(history.now.cells, now)) return history.apply(op, sessionId);
  }
  return undefined;
}

type Unseen = () => Iterable<Earlier>;
const isSet = (op: Op): op is SetOp => op.op === "set";

function mendChart(
  before: ChartBlock,
  after: ChartBlock,
  op: CellsOp,
  sessionId: string,
  earlier: Unseen,
): readonly Op[] {
  if (!isCells(before.data) || isEqual(before.data, op.oldValue)) return [];
  const value = carried(op, sessionId, before.data, earlier())?.cells;
  const { entity, attribute } = op;
  return !value || isEqual(value, after.data) ? [] : [{ op: "set", entity, attribute, oldValue: after.data, value }];
}

function mendTable(
  before: TableBlock,
  after: TableBlock,
  step: TableStep,
  sessionId: string,
  earlier: Unseen,
): readonly Op[] {
  const [old, changed] = step;
  const op: CellsOp = { op: "set", entity: before.id, attribute: "cells", oldValue: old.cells, value: changed.cells };
  const known = carried(op, sessionId, before.cells, earlier());
  const lines = known?.lines ?? mergeLines(old.cells, before.cells, changed.cells);
  return opsToTable(after, mergeTable(before, [old, before, changed], lines, mergeTexts));
}

/** The ops that let the others' lines keep what stands in them. `earlier`: newest first. */
export function lineMendingOps(
  before: EntityMap,
  after: EntityMap,
  { ops, sessionId }: Pick<Earlier, "ops" | "sessionId">,
  earlier: Unseen,
): readonly Op[] {
  return [...groupBy(ops.filter(isSet), ({ entity }) => entity)].flatMap(([entity, own]): readonly Op[] => {
    const op = own.find(isCellsOp);
    const [now, merged] = [before[entity], after[entity]] as readonly unknown[];
    if (!op || !now || !merged) return [];
    if (op.attribute === "data") return mendChart(now as ChartBlock, merged as ChartBlock, op, sessionId, earlier);
    const step = tableStep(own);
    if (!step || !isCells((now as TableBlock).cells) || isUntouched(before, own, step)) return [];
    return mendTable(now as TableBlock, merged as TableBlock, step, sessionId, earlier);
  });
}

// Somebody who was offline changes a table, or a chart's data, of which a colleague has meanwhile deleted some lines and
// added others. What was written in one must not land in the other.
import { isEqual } from "lib/equal";
import type { Earlier } from "model/entities/group-races";
import { mergedValue } from "model/entities/merge";
import { isCells } from "model/table/follow";
import { followNames, joinNames, type NamedCells, nameLines, placesInBoth } from "model/table/named-lines";
import type { EntityMap, Op, SetOp, TableBlock } from "model/types";

type Cells = TableBlock["cells"];

interface CellsOp extends SetOp {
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

  apply(op: CellsOp, sessionId: string): void {
    const { now } = this;
    const base = this.baseOf(op, sessionId);
    if (!base || base === now) {
      this.versions.push(followNames(now, mergedValue(now.cells, op) as Cells));
      return;
    }
    const changed = followNames(base, op.value);
    const cells = mergedValue(now.cells, op, placesInBoth(base, now, changed)) as Cells;
    const { own, merged } = joinNames(base, changed, now, cells);
    this.own.set(sessionId, own);
    this.versions.push(merged);
  }
}

/** Somebody who writes on and on begins where their own last change ended, and so again and again. */
const MOST_ATTEMPTS = 8;

/** What the op makes of the cells; nothing where it can't be told what its sender saw. */
function carried(op: CellsOp, sessionId: string, now: Cells, earlier: Iterable<Earlier>): Cells | undefined {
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
    if (!isEqual(history.now.cells, now)) continue;
    history.apply(op, sessionId);
    return history.now.cells;
  }
  return undefined;
}

/** The ops that let the others' lines keep what stands in them. `earlier`: newest first. */
export function lineMendingOps(
  before: EntityMap,
  after: EntityMap,
  { ops, sessionId }: Pick<Earlier, "ops" | "sessionId">,
  earlier: () => Iterable<Earlier>,
): readonly Op[] {
  return ops.filter(isCellsOp).flatMap((op): readonly SetOp[] => {
    const { entity, attribute } = op;
    const [now, merged] = [before, after].map((entities) => (entities[entity] as never)?.[attribute]);
    if (!isCells(now) || isEqual(now, op.oldValue)) return [];
    const value = carried(op, sessionId, now, earlier());
    return !value || isEqual(value, merged) ? [] : [{ op: "set", entity, attribute, oldValue: merged, value }];
  });
}

// Changes that were made at the same time, each without knowing of the other, can each be sound, and together not.
import type { EdgeRect } from "lib/geometry";
import { type Earlier, groupMendingOps, isPlacing, sizedLike, withOps } from "model/entities/group-races";
import { regroupedInPlace } from "model/entities/group-replay";
import { measuredMendingOps } from "model/entities/measured";
import { Mend } from "model/entities/mending";
import { mendingOps, staleFrames, wasRegrouped } from "model/entities/structure";
import { styleMendingOps } from "model/entities/style-races";
import type { Block, EntityId, EntityMap, Op, SetOp, Transaction } from "model/types";

/** Blocks that were grouped or ungrouped where they lay stay as others have left them. */
function regroupedMendingOps(before: EntityMap, after: EntityMap, ops: readonly Op[]): readonly Op[] | undefined {
  const inPlace = regroupedInPlace(before, ops);
  if (!inPlace) return undefined;
  const meant = withOps(before, inPlace);
  const mend = new Mend(after);
  for (const { entity } of inPlace.filter(isPlacing)) mend.place(entity, meant[entity] as Block);
  return mend.ops;
}

/** Whoever moves a block leaves its size alone: somebody may have written in it meanwhile. */
function movedMendingOps(before: EntityMap, after: EntityMap, moves: readonly SetOp[]): readonly Op[] {
  const mend = new Mend(after);
  for (const { entity, oldValue } of moves) {
    const [now, moved] = [before[entity], after[entity]];
    if (now?.kind !== "block" || moved?.kind !== "block") continue;
    mend.place(entity, sizedLike(moved, now, { ...moved, frame: oldValue as EdgeRect }));
  }
  return mend.ops;
}

/** Frames follow the words or their style in these, and nobody has put anything anywhere. */
const MEASURED = ["attributeSet", "styleApplied", "styleEdited", "stylesAdded", "stylesRemoved"] as const;

/** What puts right where blocks lie and who lists them. `unseen`: what the sender can have missed, newest first. */
export function placeMendingOps(
  before: EntityMap,
  after: EntityMap,
  { ops, meta }: Pick<Transaction, "ops" | "meta">,
  unseen: () => Iterable<Earlier>,
): readonly Op[] {
  const withLists = (places: readonly Op[], regrouped: ReadonlyMap<EntityId, SetOp> = new Map()) => [
    ...places,
    ...mendingOps(before, withOps(after, places), ops, regrouped),
  ];
  const restyled = styleMendingOps(before, after, ops, unseen);
  if (restyled) return withLists(restyled);
  const stale = staleFrames(before, ops);
  if (stale.length === 0) return withLists([]);
  if (MEASURED.some((change) => meta[change])) return withLists(measuredMendingOps(before, after, ops));
  const earlier = [...unseen()];
  const moves = groupMendingOps(before, after, ops, earlier) ?? regroupedMendingOps(before, after, ops);
  if (moves) return withLists(moves);
  const isElsewhere = (op: SetOp) => before[op.entity]?.kind === "block" && wasRegrouped(op, earlier);
  const regrouped = new Map(stale.filter(isElsewhere).map((op) => [op.entity, op]));
  const moved = stale.filter(({ entity }) => !regrouped.has(entity));
  return withLists(movedMendingOps(before, after, moved), regrouped);
}

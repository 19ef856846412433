// Undo and redo replay old ops on a document that others may have changed since.
import { type Edges, rectWidth, roundTo } from "lib/geometry";
import { attributesOf, Draft, isSameValue } from "model/entities/apply";
import { cleanMerge } from "model/entities/clean-merge";
import { withReplayedGrounds } from "model/entities/ground-replay";
import { movedLoose, regroupedInPlace, replayedMove } from "model/entities/group-replay";
import { isDeletion, isInsertion } from "model/entities/inverse";
import { asList, getInsertTargets, isListAttribute, opKindForPosition } from "model/entities/lists";
import { replayedGrowth } from "model/entities/measured";
import { MERGED } from "model/entities/merge";
import { parentsOn, slidesHolding } from "model/entities/structure";
import { isStyleInUse, withReplayedStyles } from "model/entities/style-replay";
import { withReplayedTables } from "model/entities/table-replay";
import { changesLines } from "model/table/follow";
import type { EdgeRect, EntityId, EntityMap, ListOp, Op, SetOp, TableBlock } from "model/types";

/** How far a text's upper and lower edges have moved with its words. Nothing when somebody has put it elsewhere. */
function growth(
  before: EdgeRect | undefined,
  after: EdgeRect | undefined,
): readonly [up: number, down: number] | undefined {
  if (!before || !after) return undefined;
  const way = (edge: keyof Edges) => roundTo(after[edge] - before[edge], 9);
  const [up, down] = [way("yStart"), way("yEnd")];
  const isInPlace = way("xStart") === 0 && way("xEnd") === 0 && (up === 0 || down === 0 || up === -down);
  return isInPlace ? [up, down] : undefined;
}

/** Other letters, and not only other words. */
const changesLetters = (ops: readonly Op[], { entity }: SetOp) =>
  ops.some((op) => op.entity === entity && op.attribute !== "frame" && op.attribute !== "body");

/** A text that somebody has written on goes back to its place, as high as it is now; in another width or other letters it is measured when it is next edited. */
function grownFrame(draft: Draft, op: SetOp, ops: readonly Op[]): SetOp | undefined {
  if (op.attribute !== "frame" || draft.valueFor({ ...op, attribute: "type" }) !== "text") return undefined;
  const [from, target, current] = [op.oldValue, op.value, draft.valueFor(op)] as readonly (EdgeRect | undefined)[];
  const grown = growth(from, current);
  // An op that itself only followed what was written leads to no other place.
  if (!grown || !target || !current || growth(from, target)) return undefined;
  const isAsWide = Math.abs(rectWidth(target) - rectWidth(current)) < 1e-6;
  const [up, down] = isAsWide && !changesLetters(ops, op) ? grown : [0, 0];
  // The way back leads to the frame of now.
  return { ...op, oldValue: current, value: { ...target, yStart: target.yStart + up, yEnd: target.yEnd + down } };
}

/**
 * What has been added goes again, with all moves of its step, also when it has made way for a longer headline since. Only
 * a move to the side shows for certain that somebody wants it elsewhere.
 */
function removedFrame(draft: Draft, op: SetOp, ops: readonly Op[]): SetOp | undefined {
  const isRemoval = ({ entity, attribute, value }: Op) =>
    entity === op.entity && attribute === "frame" && value === undefined;
  if (op.attribute !== "frame" || !ops.some(isRemoval)) return undefined;
  const [added, current] = [op.oldValue, draft.valueFor(op)] as readonly (EdgeRect | undefined)[];
  const isAsideOf = (edge: keyof Edges) => roundTo((current?.[edge] ?? 0) - (added?.[edge] ?? 0), 9) !== 0;
  return added && current && !isAsideOf("xStart") && !isAsideOf("xEnd") ? { ...op, oldValue: current } : undefined;
}

/** An icon that has been added goes again also when a new style has given it another colour since. */
function removedIconColor(draft: Draft, op: SetOp, ops: readonly Op[]): SetOp | undefined {
  const isIcon = (other: Op) =>
    other.entity === op.entity && other.attribute === "type" && other.op === "set" && other.oldValue === "image";
  const isRemoved = op.attribute === "fillColor" && op.value === undefined && ops.some(isIcon);
  return isRemoved ? { ...op, oldValue: draft.valueFor(op) } : undefined;
}

/** The way back leads to where the element stands now, among what others have put beside it. */
function fromItsPlace(op: ListOp, list: readonly EntityId[]): ListOp {
  const position = list.indexOf(op.value);
  const kind = opKindForPosition("delete", position);
  return { ...op, op: kind, anchors: getInsertTargets(kind, list.toSpliced(position, 1), position) };
}

/** The op as it can be replayed; nothing where somebody else's change stands against it. */
function uncontested(draft: Draft, op: Op, ops: readonly Op[]): Op | undefined {
  const current = draft.valueFor(op);
  if (op.op !== "set") {
    const list = asList(current);
    if (isInsertion(op)) return list.includes(op.value) ? undefined : op;
    return list.includes(op.value) ? fromItsPlace(op, list) : undefined;
  }
  if (isSameValue(op, current, op.oldValue ?? undefined)) return op;
  // No step has changed it.
  if (op.attribute === "ownRoom") return { ...op, oldValue: current };
  if (MERGED.has(op.attribute)) return cleanMerge(current, op);
  return removedFrame(draft, op, ops) ?? removedIconColor(draft, op, ops) ?? grownFrame(draft, op, ops);
}

/** A group's frame is the ruler of its members' frames, as a table's lines are of its sizes and styles: both count. */
function changesStructure(entities: EntityMap, op: Op): boolean {
  if (op.attribute === "kind" || isListAttribute(op.attribute)) return true;
  if (op.op === "set" && (op.attribute === "cells" || op.attribute === "data"))
    return changesLines(op.oldValue, op.value);
  return op.attribute === "frame" && entities[op.entity]?.kind === "group";
}

/** What the ops would take apart has attributes that they know nothing of, or is a style that slides have got since. */
function removesOthersWork(before: EntityMap, after: EntityMap, op: Op): boolean {
  if (op.op !== "set" || op.attribute !== "kind" || after[op.entity]?.kind) return false;
  const leftOver = Object.values(after[op.entity] ?? {}).some((value) => !Array.isArray(value) || value.length > 0);
  return leftOver || (before[op.entity]?.kind === "style" && isStyleInUse(after, op.entity));
}

function doubles(after: EntityMap, ops: readonly Op[]): boolean {
  const insertions = ops.filter((op) => isInsertion(op) && op.attribute === "children");
  const inserted = new Set(insertions.map(({ value }) => value));
  return slidesHolding(after, new Set(insertions.map(({ entity }) => entity))).some((slide) =>
    [...parentsOn(after, slide)].some(([id, parents]) => parents.length > 1 && inserted.has(id)),
  );
}

/** The group has been taken apart since: what came back to it alone would not be seen. */
const bringsBackAlone = (after: EntityMap, op: Op) =>
  isInsertion(op) && after[op.entity]?.kind === "group" && asList(new Draft(after).valueFor(op)).length < 2;

const isOrdered = (ops: readonly Op[], id: EntityId) =>
  new Set(ops.flatMap((op) => (op.op !== "set" && op.value === id ? op.entity : []))).size === 1 &&
  ops.some((op) => op.value === id && isInsertion(op)) &&
  ops.some((op) => op.value === id && isDeletion(op));

/** The step makes sense without this op: it is done, or the step doesn't make, remove or regroup what it changes. */
function standsAlone(entities: EntityMap, ops: readonly Op[], op: Op): boolean {
  if (op.op !== "set" || op.attribute === "backgroundImage") return false;
  const isDone = isSameValue(op, attributesOf(entities[op.entity])?.[op.attribute], op.value ?? undefined);
  if (isDone && !changesStructure(entities, op)) return true;
  return !ops.some((other) => {
    if (!changesStructure(entities, other)) return false;
    if (other.op !== "set") return other.value === op.entity && !isOrdered(ops, op.entity);
    return other.entity === op.entity || (op.attribute === "frame" && other.attribute === "frame");
  });
}

/**
 * The ops that may be replayed. An attribute that somebody has changed since keeps their value. What a step adds,
 * removes, orders or groups makes sense only as a whole: where anything stands against it, nothing of it is replayed.
 * `seen`: tables as they once were, the latest last.
 */
export function uncontestedOps(
  entities: EntityMap,
  recorded: readonly Op[],
  seen: readonly TableBlock[] = [],
): readonly Op[] {
  const step = movedLoose(entities, recorded);
  const replay = (part: readonly Op[]) => uncontestedOps(entities, part, seen);
  const whole = replayedMove(entities, step, replay) ?? replayedGrowth(entities, step, replay);
  if (whole) return whole;
  const styled = withReplayedStyles(entities, regroupedInPlace(entities, step) ?? step);
  const ops = withReplayedTables(entities, withReplayedGrounds(entities, styled), seen);
  const draft = new Draft(entities);
  const replayed = new Map<Op, Op>();
  for (const op of ops) {
    const free = uncontested(draft, op, ops);
    if (!free) continue;
    draft.apply(free);
    replayed.set(op, free);
  }
  const free = [...replayed.values()];
  if (!ops.some((op) => changesStructure(entities, op))) return free;
  const after = draft.result();
  const isBlocked =
    ops.some((op) => !replayed.has(op) && !standsAlone(entities, ops, op)) ||
    ops.some((op) => removesOthersWork(entities, after, op) || bringsBackAlone(after, op)) ||
    doubles(after, ops);
  return isBlocked ? [] : free;
}

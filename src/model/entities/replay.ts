// Undo and redo replay old ops on a document that others may have changed since.
import { isEqual } from "lib/equal";
import { Draft } from "model/entities/apply";
import { isDeletion, isInsertion } from "model/entities/inverse";
import { asList, isListAttribute } from "model/entities/lists";
import { entitiesOfKind, slideIdsOf } from "model/entities/read";
import { parentsOn, slidesHolding } from "model/entities/structure";
import { documentEntity } from "model/presentation/resolve";
import { changesLines, mergesCleanly } from "model/table/follow";
import type { EdgeRect, EntityId, EntityMap, Op } from "model/types";

/** Of a text that grew or shrank with its words, at either end or both: nobody has put it elsewhere. */
function hasOnlyNewHeight(before: unknown, after: unknown): boolean {
  const [a, b] = [before, after] as readonly (EdgeRect | undefined)[];
  if (!a || !b || a.xStart !== b.xStart || a.xEnd !== b.xEnd) return false;
  const [up, down] = [a.yStart - b.yStart, b.yEnd - a.yEnd];
  return Math.abs(up + down) > 1e-6 && (up === 0 || down === 0 || Math.abs(up - down) < 1e-6);
}

function findsWhatItExpects(draft: Draft, op: Op): boolean {
  const current = draft.valueFor(op);
  if (op.op !== "set") return asList(current).includes(op.value) !== isInsertion(op);
  if (isEqual(current, op.oldValue ?? undefined)) return true;
  if (op.attribute === "frame" && draft.valueFor({ ...op, attribute: "type" }) === "text")
    return hasOnlyNewHeight(op.oldValue, current);
  return op.attribute === "cells" && mergesCleanly(op.oldValue, current, op.value);
}

/** A group's frame is the ruler of its members' frames, as a table's lines are of its sizes and styles: both count. */
function changesStructure(entities: EntityMap, op: Op): boolean {
  if (op.attribute === "kind" || isListAttribute(op.attribute)) return true;
  if (op.op === "set" && op.attribute === "cells") return changesLines(op.oldValue, op.value);
  return op.attribute === "frame" && entities[op.entity]?.kind === "group";
}

function isStyleInUse(entities: EntityMap, id: string): boolean {
  const shown = slideIdsOf(entities, documentEntity(entities)?.id ?? "");
  return entitiesOfKind(entities, "slide").some((slide) => slide.theme === id && shown.includes(slide.id));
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

const isOrdered = (ops: readonly Op[], id: EntityId) =>
  new Set(ops.flatMap((op) => (op.op !== "set" && op.value === id ? op.entity : []))).size === 1 &&
  ops.some((op) => op.value === id && isInsertion(op)) &&
  ops.some((op) => op.value === id && isDeletion(op));

/** The step makes sense without this op: it doesn't make, remove or regroup what the op changes. */
function standsAlone(entities: EntityMap, ops: readonly Op[], op: Op): boolean {
  if (op.op !== "set" || op.attribute === "backgroundImage") return false;
  return !ops.some((other) => {
    if (!changesStructure(entities, other)) return false;
    if (other.op !== "set") return other.value === op.entity && !isOrdered(ops, op.entity);
    return other.entity === op.entity || (op.attribute === "frame" && other.attribute === "frame");
  });
}

/**
 * The ops that may be replayed. An attribute that somebody has changed since keeps their value. What a step adds,
 * removes, orders or groups makes sense only as a whole: where anything stands against it, nothing of it is replayed.
 */
export function uncontestedOps(entities: EntityMap, ops: readonly Op[]): readonly Op[] {
  const draft = new Draft(entities);
  const uncontested = ops.filter((op) => {
    const isFree = findsWhatItExpects(draft, op);
    if (isFree) draft.apply(op);
    return isFree;
  });
  if (!ops.some((op) => changesStructure(entities, op))) return uncontested;
  const after = draft.result();
  const free = new Set(uncontested);
  const isBlocked =
    ops.some((op) => !free.has(op) && !standsAlone(entities, ops, op)) ||
    ops.some((op) => removesOthersWork(entities, after, op)) ||
    doubles(after, ops);
  return isBlocked ? [] : uncontested;
}

// Which list holds a block. Changes made at the same time can leave it in two, or in one that its frame isn't meant for.
import { isEqual } from "lib/equal";
import { roundTo } from "lib/geometry";
import { attributesOf, isSameValue } from "model/entities/apply";
import type { Earlier } from "model/entities/group-races";
import { memberToSlide, slideToMember } from "model/entities/groups";
import { asList } from "model/entities/lists";
import { fitAround, Mend } from "model/entities/mending";
import { entitiesOfKind, findEntity } from "model/entities/read";
import type { EdgeRect, Entity, EntityId, EntityMap, GroupEntity, Op, SetOp, SlideEntity } from "model/types";

export function groupsOn(entities: EntityMap, slide: SlideEntity): readonly GroupEntity[] {
  const children = [...new Set(asList(slide.children))].map((id) => findEntity(entities, id));
  return children.filter((child) => child?.kind === "group");
}

/** For each block and group of the slide, the slide or the groups that list it. */
export function parentsOn(entities: EntityMap, slide: SlideEntity): ReadonlyMap<EntityId, readonly EntityId[]> {
  const parents = new Map<EntityId, EntityId[]>();
  for (const parent of [slide, ...groupsOn(entities, slide)]) {
    for (const id of new Set(asList(parent.children))) {
      const known = parents.get(id);
      if (known) known.push(parent.id);
      else parents.set(id, [parent.id]);
    }
  }
  return parents;
}

/**
 * The slides that are among these entities or hold one of them. The deck is walked only for what is no slide.
 * Deleted slides count too: undo can bring them back.
 */
export function slidesHolding(entities: EntityMap, ids: ReadonlySet<EntityId>): readonly SlideEntity[] {
  const named = [...ids].map((id) => findEntity(entities, id)).filter((entity) => entity?.kind === "slide");
  const holdsOne = (slide: SlideEntity) =>
    ids.has(slide.id) || [...parentsOn(entities, slide).keys()].some((id) => ids.has(id));
  if (named.length === ids.size) return named;
  return entitiesOfKind(entities, "slide").filter(holdsOne);
}

export const isFrameOp = (op: Op): op is SetOp => op.op === "set" && op.attribute === "frame";

/** Frames that were set by somebody who hadn't seen the one before. */
export function staleFrames(before: EntityMap, ops: readonly Op[]): readonly SetOp[] {
  const first = new Map(
    ops
      .filter(isFrameOp)
      .toReversed()
      .map((op) => [op.entity, op]),
  );
  return [...first.values()].filter((op) => {
    const block = before[op.entity];
    const isPlaced = block?.kind === "block" || block?.kind === "group";
    return isPlaced && op.oldValue !== undefined && !isSameValue(op, block.frame, op.oldValue);
  });
}

/** Whether the block has gone into or out of a group since its sender saw it. `earlier`: newest first. */
export function wasRegrouped({ entity, oldValue }: SetOp, earlier: Iterable<Earlier>): boolean {
  let seen = oldValue;
  for (const { ops, meta, isOwn } of earlier) {
    const frames = ops.filter(isFrameOp).filter((op) => op.entity === entity);
    if (frames.length === 0) continue;
    const listOps = ops.filter((op) => op.op !== "set" && op.value === entity);
    if (listOps.length === 1 || new Set(listOps.map((op) => op.entity)).size > 1) return true;
    // The sender may have gone on from a change of their own, which hadn't seen more.
    const own = isOwn && frames.findLast(({ value }) => isEqual(value, seen));
    if (own) seen = own.oldValue;
    else if (!meta.mended && frames.some((op) => isEqual(op.oldValue, seen))) return false;
  }
  return false;
}

/** Blocks whose new frame was meant for another list, with the op that set it. */
type Regrouped = ReadonlyMap<EntityId, SetOp>;

/**
 * A block that somebody has moved on the slide, while others grouped it where it lay, as a member at its new place.
 * Nothing when its new frame was meant for anything else.
 */
function movedMember(group: Entity | undefined, stale: SetOp, earlier: Entity | undefined, now: Entity) {
  if (group?.kind !== "group" || earlier?.kind !== "block" || now.kind !== "block") return undefined;
  const seen = memberToSlide(group, earlier);
  if (!isEqual(roundTo(seen.frame, 9), roundTo(stale.oldValue as EdgeRect, 9))) return undefined;
  const { rotation } = now.rotation === earlier.rotation ? seen : now;
  return slideToMember(group, { ...now, rotation });
}

/** Whoever came first has the block: it stays in their list, and where they put it. */
function keepFirstPlaces(mend: Mend, before: EntityMap, slide: SlideEntity, regrouped: Regrouped): void {
  const [after, earlier] = [mend.draft.result(), before[slide.id]];
  const stretched = new Set<EntityId>();
  const parentsBefore = earlier?.kind === "slide" ? parentsOn(before, earlier) : undefined;
  for (const [id, parents] of parentsOn(after, slide)) {
    const entity = findEntity(after, id);
    if (!entity) {
      for (const parent of parents) mend.unlist(parent, id);
      continue;
    }
    const first = parents.find((parent) => parentsBefore?.get(id)?.includes(parent));
    for (const parent of parents) if (parent !== (first ?? parents[0])) mend.unlist(parent, id);
    const stale = regrouped.get(id);
    if (!first || (parents.length === 1 && !stale)) continue;
    const moved = parents.length === 1 && stale && movedMember(after[first], stale, before[id], entity);
    mend.place(id, moved || attributesOf(before[id]));
    if (moved) stretched.add(first);
  }
  for (const group of stretched) fitAround(mend, group);
}

function dissolveLoneGroups(mend: Mend, slide: SlideEntity, changed: ReadonlySet<unknown>): void {
  const entities = mend.draft.result();
  for (const group of groupsOn(entities, slide)) {
    const members = asList(group.children)
      .map((id) => findEntity(entities, id))
      .filter((one) => one?.kind === "block");
    if (members.length > 1 || !changed.has(group.id)) continue;
    for (const member of members) {
      mend.unlist(group.id, member.id);
      mend.add({ op: "insert-after", entity: slide.id, attribute: "children", value: member.id, anchors: [group.id] });
      mend.place(member.id, attributesOf(memberToSlide(group, member)));
    }
    mend.unlist(slide.id, group.id);
  }
}

/**
 * The ops that put right what a transaction did to slides that had changed under it: each block in one list, at a
 * place that is meant for that list, and no group of one.
 */
export function mendingOps(
  before: EntityMap,
  after: EntityMap,
  ops: readonly Op[],
  regrouped: Regrouped,
): readonly Op[] {
  const listOps = ops.filter((op) => op.op !== "set" && op.attribute === "children");
  const mend = new Mend(after);
  for (const slide of slidesHolding(after, new Set([...listOps.map(({ entity }) => entity), ...regrouped.keys()]))) {
    keepFirstPlaces(mend, before, slide, regrouped);
    dissolveLoneGroups(mend, slide, new Set([...listOps, ...mend.ops].flatMap(({ entity, value }) => [entity, value])));
  }
  return mend.ops;
}

// A group's frame is the ruler of its members' frames. Whoever moves a member draws it anew, and with it all members'
// frames: two people who do so at the same time would each undo the other's move, and displace what nobody moved.
import { isEqual } from "lib/equal";
import { isSameRect, move, type Point, roundTo, unlessSame } from "lib/geometry";
import { Draft, isSameValue } from "model/entities/apply";
import { memberToSlide, slideToMember } from "model/entities/groups";
import { invertOps } from "model/entities/inverse";
import { asList } from "model/entities/lists";
import { fitAround, Mend } from "model/entities/mending";
import { findEntity } from "model/entities/read";
import { groupsOn, slidesHolding } from "model/entities/structure";
import type { Block, Entity, EntityId, EntityMap, GroupEntity, Op, SetOp, Transaction } from "model/types";

export const isPlacing = (op: Op): op is SetOp =>
  op.op === "set" && (op.attribute === "frame" || op.attribute === "rotation");

export function withOps(entities: EntityMap, ops: readonly Op[]): EntityMap {
  const draft = new Draft(entities);
  for (const op of ops) draft.apply(op);
  return draft.result();
}

export interface Earlier extends Pick<Transaction, "ops" | "meta"> {
  readonly sessionId: string;
  readonly isOwn: boolean;
}

interface Step extends Pick<Earlier, "ops" | "isOwn"> {
  readonly entities: EntityMap;
  readonly isMending?: boolean;
}

export function follows(seen: EntityMap, ops: readonly SetOp[]): boolean {
  const draft = new Draft(seen);
  return ops.every((op) => {
    const isSame = isSameValue(op, draft.valueFor(op), op.oldValue);
    draft.apply(op);
    return isSame;
  });
}

/** Nothing where one of the changes was made to something else. */
function afterAll(entities: EntityMap, changes: readonly (readonly SetOp[])[]): EntityMap | undefined {
  let seen = entities;
  for (const ops of changes) {
    if (!follows(seen, ops)) return undefined;
    seen = withOps(seen, ops);
  }
  return seen;
}

/** What has happened to the group and its members, and how that left them. Newest first. */
function historyOf({ id, children }: GroupEntity, now: EntityMap, earlier: readonly Earlier[]): readonly Step[] {
  const members = new Set(asList(children));
  const steps = earlier.map((transaction) => ({
    ...transaction,
    ops: transaction.ops.filter((op) => op.entity === id || (members.has(op.entity) && isPlacing(op))),
  }));
  // An op's old value is what its sender saw, so only the way forth leads over what there was.
  let entities = steps.reduce((later, { ops }) => withOps(later, invertOps(ops)), now);
  const history: Step[] = [{ entities, ops: [], isOwn: false }];
  for (const { ops, meta, isOwn } of steps.toReversed()) {
    entities = withOps(entities, ops);
    history.push({ entities, ops, isOwn, isMending: meta.mended });
  }
  return history.toReversed();
}

/**
 * The group and its members as the sender of the ops saw them: as they once were, with the sender's own changes since.
 * Nothing when that is too long ago.
 */
function seenBy(ops: readonly SetOp[], history: readonly Step[]): EntityMap | undefined {
  const own: (readonly SetOp[])[] = [];
  for (const [index, { entities, isOwn, ops: last }] of history.entries()) {
    // Nobody saw a change without its mending.
    if (!history[index - 1]?.isMending) {
      const seen = afterAll(entities, own);
      if (seen && follows(seen, ops)) return seen;
    }
    if (isOwn) own.unshift(last.filter(isPlacing));
  }
  return undefined;
}

/** As it lies on the slide, which holds it itself or by a group. */
export function onSlide(entities: EntityMap, parentId: EntityId, id: EntityId): Block | undefined {
  const [parent, block] = [findEntity(entities, parentId), findEntity(entities, id)];
  if (block?.kind !== "block") return undefined;
  return parent?.kind === "group" ? memberToSlide(parent, block) : block;
}

export const isSamePlace = (one: Block, other: Block) =>
  isSameRect(one.frame, other.frame) && roundTo(one.rotation ?? 0, 6) === roundTo(other.rotation ?? 0, 6);

interface Views {
  readonly seen: EntityMap;
  readonly sent: EntityMap;
  readonly now: EntityMap;
}

/** A group that the sender has only put elsewhere goes there as the others have left it. */
export function carry(mend: Mend, { id }: GroupEntity, { seen, sent, now }: Views): void {
  const [was, meant, current] = [seen, sent, now].map((entities) => (entities[id] as GroupEntity).frame);
  if (!was || !meant || !current) return;
  const by: Point = [meant.xStart - was.xStart, meant.yStart - was.yStart];
  if (!isEqual(roundTo(move(was, by), 9), roundTo(meant, 9))) return;
  mend.place(id, { ...mend.draft.entity(id), frame: move(current, by) });
}

/** Where a member is to lie on the slide. */
type PlaceOnSlide = (id: EntityId) => Block | undefined;

export function placeMembers(mend: Mend, { id, children }: GroupEntity, placeOf: PlaceOnSlide): void {
  const group = findEntity(mend.draft.result(), id) as GroupEntity;
  for (const member of asList(children)) {
    const place = placeOf(member);
    if (place) mend.place(member, slideToMember(group, place));
  }
  fitAround(mend, id);
}

const AXES = ["x", "y"] as const;
type Axis = (typeof AXES)[number];

const extent = ({ frame }: Block, axis: Axis) => frame[`${axis}End`] - frame[`${axis}Start`];
const isAsLong = (one: Block, other: Block, axis: Axis) => Math.abs(extent(one, axis) - extent(other, axis)) < 1e-7;

/** Whether both have another width than before, or both another height. */
export const areBothResized = (was: Block, one: Block, other: Block) =>
  AXES.some((axis) => !isAsLong(was, one, axis) && !isAsLong(was, other, axis));

/** Who move an edge the same way mostly do it for the same reason, such as a longer headline above: so the farther counts. */
export function farther(base: number, earlier: number, later: number): number {
  const [theirs, own] = [earlier - base, later - base];
  if (theirs * own <= 0) return earlier + own;
  return Math.abs(theirs) > Math.abs(own) ? earlier : later;
}

/** In its place, and as wide and as high as the other where it hasn't got another width or height itself. */
export function sizedLike(block: Block, other: Block, was = block): Block {
  const end = (axis: Axis) => block.frame[`${axis}Start`] + extent(isAsLong(was, block, axis) ? other : block, axis);
  return { ...block, frame: unlessSame({ ...block.frame, xEnd: end("x"), yEnd: end("y") }, block.frame) };
}

/** Where its last mover wants it, and where it was if the sender didn't move it. */
const lastWish =
  (groupId: EntityId, { seen, sent, now }: Views): PlaceOnSlide =>
  (id) => {
    const [was, meant, current] = [seen, sent, now].map((entities) => onSlide(entities, groupId, id));
    if (!was || !meant || !current) return meant;
    if (isSamePlace(was, meant)) return current;
    // Somebody may have written in it.
    return sizedLike(meant, current, was);
  };

const isSameGroup = (one: Entity | undefined, other: GroupEntity): one is GroupEntity =>
  one?.kind === "group" && isEqual(one.children, other.children);

/**
 * The ops that let both moves count; nothing where these ops are no such move.
 * `ops` lead from `before` to `after`; `earlier`: newest first.
 */
export function groupMendingOps(
  before: EntityMap,
  after: EntityMap,
  ops: readonly Op[],
  earlier: readonly Earlier[],
): readonly Op[] | undefined {
  const placed = ops.filter(isPlacing);
  const mend = new Mend(after);
  let isRace = false;
  const slides = slidesHolding(after, new Set(placed.map(({ entity }) => entity)));
  for (const group of slides.flatMap((slide) => groupsOn(after, slide))) {
    const placing = placed.filter(({ entity }) => entity === group.id || asList(group.children).includes(entity));
    if (follows(before, placing) || !isSameGroup(before[group.id], group)) continue;
    const seen = seenBy(placing, historyOf(group, before, earlier));
    if (!seen || !isSameGroup(seen[group.id], group)) continue;
    isRace = true;
    const views = { seen, sent: withOps(seen, placing), now: before };
    if (placing.every(({ entity }) => entity === group.id)) carry(mend, group, views);
    else placeMembers(mend, group, lastWish(group.id, views));
  }
  return isRace ? mend.ops : undefined;
}

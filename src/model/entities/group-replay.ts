// A member's frame is measured from its group's, which others may have moved or drawn anew since. So undo and redo look
// at where blocks lie on the slide, and leave those alone that the step didn't move.
import { isEqual } from "lib/equal";
import { isSameSize, move, type Point, roundTo } from "lib/geometry";
import { Draft } from "model/entities/apply";
import {
  areBothResized,
  carry,
  follows,
  isPlacing,
  isSamePlace,
  onSlide,
  placeMembers,
  sizedLike,
  withOps,
} from "model/entities/group-races";
import { memberToSlide } from "model/entities/groups";
import { invertOps } from "model/entities/inverse";
import { asList } from "model/entities/lists";
import { Mend } from "model/entities/mending";
import { entitiesOfKind, findEntity } from "model/entities/read";
import { parentsOn, slidesHolding } from "model/entities/structure";
import type { Block, EntityId, EntityMap, GroupEntity, Op, SetOp } from "model/types";

const movedBy = (block: Block, way: Point) => ({ ...block, frame: move(block.frame, way) }) as Block;

/** How far a block has been moved; nothing when it has been turned or resized. */
function wayBetween(from: Block, to: Block): Point | undefined {
  const way: Point = [to.frame.xStart - from.frame.xStart, to.frame.yStart - from.frame.yStart];
  return isSamePlace(movedBy(from, way), to) ? roundTo(way, 9) : undefined;
}

const isStill = (way: Point | undefined) => isEqual(way, [0, 0]);

interface Move {
  readonly id: EntityId;
  /** Where the step wants it. */
  readonly meant: Block;
  readonly isMoved: boolean;
  /** How far somebody has moved it since. */
  readonly since: Point | undefined;
  /** How far its lower right corner has come by that and by what has been written in it. */
  readonly grown: Point;
}

/** `placing`: ops that lead from `seen` on. */
function movesIn({ id: groupId, children }: GroupEntity, now: EntityMap, placing: readonly SetOp[]): readonly Move[] {
  const seen = withOps(now, invertOps(placing));
  const sent = withOps(seen, placing);
  return asList(children).flatMap((id) => {
    const current = onSlide(now, groupId, id);
    const [found, left] = [seen[id], sent[id]];
    if (!current || found?.kind !== "block" || left?.kind !== "block") return [];
    // It lay on the slide itself, and has been grouped since.
    const wasLoose = isSamePlace(found, current);
    const [was = found, meant = left] = wasLoose ? [] : [onSlide(seen, groupId, id), onSlide(sent, groupId, id)];
    return {
      id,
      meant: sizedLike(meant, current, was),
      isMoved: !isSamePlace(was, meant),
      since: areBothResized(was, meant, current) ? undefined : wayBetween(sizedLike(was, current), current),
      grown: roundTo([current.frame.xEnd - was.frame.xEnd, current.frame.yEnd - was.frame.yEnd], 9),
    };
  });
}

/**
 * Nothing when somebody has moved one of these members on its own since. With the whole group, or below a text that has
 * grown, it has gone the same way as others.
 */
function replayedPlaces(moves: readonly Move[]): ReadonlyMap<EntityId, Block> | undefined {
  const places = new Map<EntityId, Block>();
  for (const one of moves) {
    if (!one.isMoved) continue;
    const isCarried = ({ since, grown }: Move) => isEqual(since, one.since) || isEqual(grown, one.since);
    const isFree = isStill(one.since) || moves.some((other) => other !== one && isCarried(other));
    if (!one.since || !isFree) return undefined;
    places.set(one.id, movedBy(one.meant, one.since));
  }
  return places;
}

/** The group's own move. Whoever moves a member leaves the group in another size, and whoever moves the group doesn't. */
function replayedCarry(now: EntityMap, group: GroupEntity, placing: readonly SetOp[]): readonly Op[] | undefined {
  const seen = withOps(now, invertOps(placing));
  if (isSameSize((seen[group.id] as GroupEntity).frame, group.frame)) return undefined;
  const mend = new Mend(now);
  carry(mend, group, { seen, sent: withOps(seen, placing), now });
  return mend.ops;
}

/** A move of members whose group has been taken apart since, as it leads from place to place on the slide itself. */
export function movedLoose(now: EntityMap, ops: readonly Op[]): readonly Op[] {
  const placing = ops.filter(isPlacing);
  const ruler = placing.find(({ entity, attribute }) => {
    const placed = findEntity(now, entity);
    return attribute === "frame" && (!placed || (placed.kind === "group" && asList(placed.children).length === 0));
  })?.entity;
  if (!ruler || placing.length < ops.length) return ops;
  const seen = withOps(now, invertOps(placing));
  const sent = withOps(seen, placing);
  const placeIn = (entities: EntityMap, id: EntityId) =>
    memberToSlide(entities[ruler] as GroupEntity, entities[id] as Block);
  const mend = new Mend(now);
  const members = new Set<EntityId>();
  for (const { entity: id } of placing) {
    const block = findEntity(now, id);
    if (block?.kind !== "block" || !isSamePlace(placeIn(seen, id), block)) continue;
    members.add(id);
    const meant = placeIn(sent, id);
    if (!isSamePlace(meant, block)) mend.place(id, meant);
  }
  if (members.size === 0) return ops;
  return [...mend.ops, ...placing.filter(({ entity }) => entity !== ruler && !members.has(entity))];
}

/**
 * A move of a group or its members as it is replayed beside what others have moved there since. Nothing when these ops
 * are no such move, or when somebody has moved the same. `replay`: for the parts of a step.
 */
export function replayedMove(
  now: EntityMap,
  ops: readonly Op[],
  replay: (part: readonly Op[]) => readonly Op[],
): readonly Op[] | undefined {
  const placing = ops.filter(isPlacing);
  if (placing.length < ops.length) return undefined;
  const placed = new Set(placing.map(({ entity }) => entity));
  const groups = entitiesOfKind(now, "group").filter(
    ({ id, children }) => asList(children).length > 0 && [id, ...children].some((one) => placed.has(one)),
  );
  // In another group than theirs, which has been taken apart, the members' frames would mean other places.
  const isApart = (id: EntityId) => now[id]?.kind !== "block" && !groups.some((group) => group.id === id);
  if (groups.length > 0 && [...placed].some(isApart)) return [];
  const group = groups.find(({ id }) => !placed.has(id)) ?? groups[0];
  if (!group || follows(now, placing)) return undefined;
  const isMember = ({ entity }: Op) => group.children.includes(entity);
  const others = placing.filter((op) => !isMember(op));
  // Only some of what it moved has been grouped since.
  if (others.length > 0 && !placed.has(group.id)) return [placing.filter(isMember), others].flatMap(replay);
  if ([...placed].some((id) => id !== group.id && !group.children.includes(id))) return undefined;
  if (placed.size === 1 && placed.has(group.id)) return replayedCarry(now, group, placing);
  const places = replayedPlaces(movesIn(group, now, placing));
  if (!places) return undefined;
  const mend = new Mend(now);
  placeMembers(mend, group, (id) => places.get(id) ?? onSlide(now, group.id, id));
  return mend.ops;
}

interface Place {
  readonly id: EntityId;
  readonly parent: EntityId;
  readonly block: Block;
}

/** Each block of the slide as it lies there. */
function placesOn(entities: EntityMap, slideId: EntityId): ReadonlyMap<EntityId, Place> {
  const slide = findEntity(entities, slideId);
  const parents = slide?.kind === "slide" ? [...parentsOn(entities, slide)] : [];
  const places = parents.flatMap(([id, [parent = slideId]]): readonly Place[] => {
    const block = onSlide(entities, parent, id);
    return block ? [{ id, parent, block }] : [];
  });
  return new Map(places.map((place) => [place.id, place]));
}

/** A block that the step leaves on the slide. */
interface Stay {
  readonly from: Place;
  readonly to: Place;
}

/** The same for all, or nothing. */
function commonWay(ways: readonly (Point | undefined)[]): Point | undefined {
  return ways.every((way) => isEqual(way, ways[0])) ? ways[0] : undefined;
}

/** Whether the step itself moved none of these blocks among each other. A new layout does. */
function movesNone(now: EntityMap, ops: readonly Op[], staying: readonly Stay[]): boolean {
  const seen = withOps(now, invertOps(ops.filter(isPlacing)));
  const ways = staying.map(({ from, to }) => {
    const was = onSlide(seen, from.parent, from.id);
    return was && wayBetween(was, to.block);
  });
  return commonWay(ways) !== undefined;
}

/** The step without the places of these blocks and groups. A group that it takes apart may have been moved. */
function withoutPlaces(now: EntityMap, ops: readonly Op[], ids: ReadonlySet<EntityId>): readonly Op[] {
  const after = withOps(now, ops);
  return ops.flatMap((op): readonly Op[] => {
    if (!isPlacing(op)) return [op];
    if (findEntity(after, op.entity)) return ids.has(op.entity) && findEntity(now, op.entity) ? [] : [op];
    return op.value === undefined ? [{ ...op, oldValue: new Draft(now).valueFor(op) }] : [];
  });
}

/**
 * A step that groups blocks, takes a group apart or changes its members, as it leaves others' moves alone. Nothing when
 * these ops are no such step, or need no change for that.
 */
export function regroupedInPlace(now: EntityMap, ops: readonly Op[]): readonly Op[] | undefined {
  const lists = new Set(ops.flatMap(({ entity, attribute }) => (attribute === "children" ? entity : [])));
  if (lists.size === 0) return undefined;
  const after = withOps(now, ops);
  const [slideId, another] = slidesHolding(after, lists).map(({ id }) => id);
  if (!slideId || another) return undefined;
  const [before, then] = [placesOn(now, slideId), placesOn(after, slideId)];
  const staying = [...then.values()].flatMap((to): readonly Stay[] => {
    const from = before.get(to.id);
    const isRegrouped = from?.parent !== to.parent || (to.parent !== slideId && lists.has(to.parent));
    return from && isRegrouped ? [{ from, to }] : [];
  });
  const isMoved = staying.some(({ from, to }) => !isSamePlace(from.block, to.block));
  const isUntouched = !isMoved && follows(now, ops.filter(isPlacing));
  if (isUntouched || !movesNone(now, ops, staying)) return undefined;

  const mend = new Mend(now);
  for (const op of withoutPlaces(now, ops, new Set([...lists, ...staying.map(({ to }) => to.id)]))) mend.add(op);
  for (const parent of new Set(staying.map(({ to }) => to.parent))) {
    const members = staying.filter(({ to }) => to.parent === parent);
    // A member that comes back does so where its group is now.
    const way = commonWay(members.map(({ from, to }) => wayBetween(to.block, from.block))) ?? [0, 0];
    const returned = (id: EntityId) => {
      const place = then.get(id);
      return place && movedBy(place.block, way);
    };
    const group = findEntity(mend.draft.result(), parent);
    if (group?.kind === "group") placeMembers(mend, group, (id) => before.get(id)?.block ?? returned(id));
    else for (const { from } of members) mend.place(from.id, from.block);
  }
  return mend.ops;
}

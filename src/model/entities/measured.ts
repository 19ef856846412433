// A text's frame follows its words, and pushes the texts below. Nobody has put anything anywhere by that: such a change
// is added to whatever others have done to the blocks.
import { isEqual } from "lib/equal";
import { type EdgeRect, type Edges, type Point, rectHeight, roundTo, unlessSame } from "lib/geometry";
import { farther, follows, isPlacing, sizedLike, withOps } from "model/entities/group-races";
import { memberToSlide, slideToMember } from "model/entities/groups";
import { invertOps } from "model/entities/inverse";
import { asList } from "model/entities/lists";
import { fitAround, Mend } from "model/entities/mending";
import { entitiesOfKind } from "model/entities/read";
import type { Block, EntityId, EntityMap, GroupEntity, Op, SetOp } from "model/types";

/** Both frames by the ruler that the group had before. */
interface Growth {
  readonly id: EntityId;
  readonly group?: EntityId;
  readonly from: EdgeRect;
  readonly to: EdgeRect;
}

const isBlock = (entities: EntityMap, id: EntityId) => entities[id]?.kind === "block";

function growthsIn(entities: EntityMap, placing: readonly SetOp[]): readonly Growth[] {
  const seen = withOps(entities, invertOps(placing));
  const sent = withOps(seen, placing);
  const placed = [...new Set(placing.map(({ entity }) => entity))];
  const groups = entitiesOfKind(entities, "group");
  return placed
    .filter((id) => isBlock(entities, id))
    .map((id) => {
      const [was, meant] = [seen[id] as Block, sent[id] as Block];
      const group = groups.find(({ children }) => asList(children).includes(id))?.id;
      const isFitted = group !== undefined && placed.includes(group);
      const ruled = isFitted
        ? slideToMember(seen[group] as GroupEntity, memberToSlide(sent[group] as GroupEntity, meant))
        : meant;
      return { id, group, from: was.frame, to: ruled.frame };
    });
}

/** `isShared`: others have needed the same room. */
function grown(block: Block, { from, to }: Growth, isShared: boolean): Block {
  const edge = (name: keyof Edges) =>
    isShared ? farther(from[name], block.frame[name], to[name]) : block.frame[name] + to[name] - from[name];
  const frame = { xStart: edge("xStart"), xEnd: edge("xEnd"), yStart: edge("yStart"), yEnd: edge("yEnd") };
  // A table never shrinks by itself: the room that two people need in one row must not add up.
  return block.type === "table" ? sizedLike({ ...block, frame }, { ...block, frame: to }) : { ...block, frame };
}

function grow(mend: Mend, growths: readonly Growth[], entities: EntityMap, isShared = false): void {
  for (const growth of growths) {
    const [block, current] = [grown(entities[growth.id] as Block, growth, isShared), mend.draft.entity(growth.id)];
    mend.place(growth.id, { ...block, frame: unlessSame(block.frame, current?.frame as EdgeRect) });
  }
}

function fitGroups(mend: Mend, growths: readonly Growth[]): void {
  for (const group of new Set(growths.flatMap((growth) => growth.group ?? []))) fitAround(mend, group);
}

/**
 * Whether others have made room in what was written, too: for their words and for these, one more line is mostly enough.
 * Whoever wrote last measures it anew, but what the text has pushed would stay too low.
 */
function isGrownByBoth(entities: EntityMap, ops: readonly Op[], growths: readonly Growth[]): boolean {
  const written = new Set(ops.flatMap((op) => (isPlacing(op) ? [] : op.entity)));
  const height = (frame: EdgeRect) => roundTo(rectHeight(frame), 9);
  return growths.some(({ id, from }) => written.has(id) && height((entities[id] as Block).frame) !== height(from));
}

/** What puts the ops right that their sender has measured without knowing of others' changes. They lead to `after`. */
export function measuredMendingOps(before: EntityMap, after: EntityMap, ops: readonly Op[]): readonly Op[] {
  const placing = ops.filter(isPlacing);
  const mend = new Mend(after);
  const growths = growthsIn(after, placing).filter(({ id }) => isBlock(before, id));
  for (const { entity } of placing)
    if (after[entity]?.kind === "group") mend.place(entity, before[entity] as GroupEntity);
  grow(mend, growths, before, isGrownByBoth(before, ops, growths));
  fitGroups(mend, growths);
  return mend.ops;
}

/** How far somebody has moved its corners since. */
interface Ways {
  readonly start: Point;
  readonly end: Point;
}

function waysOf(now: EntityMap, { id, from }: Growth): Ways {
  const { frame } = now[id] as Block;
  const way = (x: number, y: number) => roundTo([x, y] as Point, 9);
  return {
    start: way(frame.xStart - from.xStart, frame.yStart - from.yStart),
    end: way(frame.xEnd - from.xEnd, frame.yEnd - from.yEnd),
  };
}

/**
 * Those that somebody has left where they were, or moved along with another one's edge. None when others have written on
 * in one of them: that is measured anew, and pushes the texts below by itself.
 */
function uncontestedGrowths(now: EntityMap, growths: readonly Growth[], written: ReadonlySet<EntityId>) {
  const ways = new Map(growths.map((growth) => [growth.id, waysOf(now, growth)]));
  const isResized = ([id, { start, end }]: [EntityId, Ways]) => written.has(id) && !isEqual(start, end);
  if ([...ways].some(isResized)) return [];
  return growths.filter(({ id }) => {
    const start = ways.get(id)?.start;
    // The lower edge has moved also where somebody has made a text wider.
    const isCarried = ([other, way]: [EntityId, Ways]) =>
      other !== id && (isEqual(way.start, start) || isEqual([way.start[0], way.end[1]], start));
    return written.has(id) || isEqual(start, [0, 0]) || [...ways].some(isCarried);
  });
}

/**
 * A step that has changed what blocks hold, and with it their frames, as it is replayed beside what others have moved
 * since. Nothing when these ops are no such step, or need no change for that. `replay`: for the rest of the step.
 */
export function replayedGrowth(
  now: EntityMap,
  ops: readonly Op[],
  replay: (rest: readonly Op[]) => readonly Op[],
): readonly Op[] | undefined {
  const placing = ops.filter(isPlacing);
  const contents: readonly Op[] = ops.filter((op) => !isPlacing(op));
  const isContent = (op: Op) => op.op === "set" && op.attribute !== "kind" && isBlock(now, op.entity);
  if (contents.length === 0 || !contents.every(isContent)) return undefined;
  // Where somebody has written other words since, only the room would go back, which may be too little to see.
  const isWriting = placing.length > 0 && contents.every(({ attribute }) => attribute === "body");
  if (isWriting && replay(contents).length === 0) return [];
  if (follows(now, placing)) return undefined;
  const growths = growthsIn(now, placing);
  // A table's frame goes with its rows and columns.
  const measured = growths.filter(({ id }) => (now[id] as Block).type !== "table");
  const free = uncontestedGrowths(now, measured, new Set(contents.map(({ entity }) => entity)));
  if (free.length === 0 && placing.every(({ entity }) => isBlock(now, entity))) return undefined;
  const placed = new Set(free.map(({ id }) => id));
  const rest = replay(ops.filter((op) => !isPlacing(op) || (isBlock(now, op.entity) && !placed.has(op.entity))));
  if (rest.length === 0) return [];
  const mend = new Mend(now);
  for (const op of rest) mend.add(op);
  grow(mend, free, now);
  fitGroups(mend, growths);
  return mend.ops;
}

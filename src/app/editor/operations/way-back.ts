import { isInItsRoom } from "app/editor/operations/own-room";
import { holdsMost } from "lib/geometry";
import type { Block, EdgeRect, EntityMap, Op, SetOp } from "model/types";

interface Way {
  readonly op: SetOp;
  readonly block: Block;
  /** Nobody has put it elsewhere since. */
  readonly isInPlace: boolean;
}

/** A step that has changed more of a block than its place has written in it. What shows data finds its own room. */
const isCarried = ({ id, type }: Block, step: readonly Op[]) =>
  type !== "chart" && type !== "table" && step.every(({ entity, attribute }) => entity !== id || attribute === "frame");

function waysIn(entities: EntityMap, step: readonly Op[], replayed: readonly Op[]): readonly Way[] {
  const free = new Set(replayed.flatMap(({ entity, attribute }) => (attribute === "frame" ? entity : [])));
  return step.flatMap((op) => {
    const block = entities[op.entity];
    if (op.op !== "set" || op.attribute !== "frame" || block?.kind !== "block" || !isCarried(block, step)) return [];
    return { op, block, isInPlace: free.has(op.entity) || isInItsRoom(block) };
  });
}

/**
 * What has made way for a colleague's words since a step, or was written in, moves by as much as the step had moved it.
 * Left where it is, it would part from the card that it lies on.
 */
export function waysBack(entities: EntityMap, step: readonly Op[], replayed: readonly Op[]): readonly Op[] {
  if (replayed.every(({ attribute }) => attribute === "frame")) return [];
  const ways = waysIn(entities, step, replayed);
  const cards = ways.filter(({ block, isInPlace }) => isInPlace && block.type !== "text");
  return ways.flatMap(({ op, block: { id, type, frame }, isInPlace }) => {
    const [from, to] = [op.oldValue, op.value] as readonly (EdgeRect | undefined)[];
    const isLeft = !replayed.some(({ entity, attribute }) => entity === id && attribute === "frame");
    // Texts that lie on nothing find their room by themselves.
    const moves = (isInPlace && type !== "text") || cards.some((card) => holdsMost(card.block.frame, frame));
    if (!from || !to || !isLeft || !moves) return [];
    const yStart = frame.yStart + to.yStart - from.yStart;
    return { ...op, oldValue: frame, value: { ...frame, yStart, yEnd: frame.yEnd + to.yEnd - from.yEnd } };
  });
}

import { ownPlace, rememberOwn } from "app/editor/operations/own-room";
import { isEqual } from "lib/equal";
import { move } from "lib/geometry";
import type { EdgeRect, EntityMap, Op } from "model/types";

/**
 * What somebody has put elsewhere, and what has only made way for a colleague's words since, goes back to its place all
 * the same: as much lower as it makes way now.
 */
export function movesBeside(entities: EntityMap, step: readonly Op[], replayed: readonly Op[]): readonly Op[] {
  if (step.some(({ attribute }) => attribute !== "frame")) return [];
  return step.flatMap((op) => {
    const block = entities[op.entity];
    const isDone = replayed.some(({ entity }) => entity === op.entity);
    if (op.op !== "set" || isDone || block?.kind !== "block") return [];
    const [from, to] = [op.oldValue, op.value].map((frame) => ownPlace({ id: block.id, frame: frame as EdgeRect }));
    const own = ownPlace(block);
    if (!to || !isEqual(own, from)) return [];
    const value = move(to, [0, block.frame.yStart - own.yStart]);
    rememberOwn({ ...block, frame: to }, value);
    return { ...op, oldValue: block.frame, value };
  });
}

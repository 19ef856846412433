import type { Handle } from "app/editor/canvas/interaction";
import type { Scene, StepResult } from "app/editor/canvas/scene";
import { isBlock } from "app/editor/operations/edit";
import { angle } from "lib/geometry";
import { canRotate } from "model/block/core";
import type { Placed } from "model/types";

const SHIFT_STEP = 15;

/** 0 up to 360; the same thing when it has this angle already. */
export function turnedTo<Some extends Placed>(entity: Some, degrees: number): Some {
  const rotation = ((degrees % 360) + 360) % 360;
  return rotation === (entity.rotation ?? 0) ? entity : { ...entity, rotation };
}

/** Adds the angle that the pointer has gone about the centre; whole degrees, with Shift multiples of 15. */
export function rotationStep(
  { movable, start, pointer }: Scene,
  { x, y }: { readonly x: number; readonly y: number },
): StepResult {
  const turn = angle([x, y], [pointer.x, pointer.y]) - angle([x, y], [start.x, start.y]);
  const step = pointer.shift ? SHIFT_STEP : 1;
  const turning = movable.filter(isBlock).filter(canRotate);
  return {
    entities: turning.map((block) => turnedTo(block, Math.round(((block.rotation ?? 0) + turn) / step) * step)),
  };
}

const SIDES: readonly Handle[] = [{ y: "yEnd" }, { x: "xEnd" }, { y: "yStart" }, { x: "xStart" }];

/** The side that is lowest on the screen. */
export function lowestSide({ rotation = 0 }: Placed): Handle | undefined {
  return SIDES.at(Math.round(rotation / 90) % SIDES.length);
}

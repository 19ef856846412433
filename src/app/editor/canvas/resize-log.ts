/*
 * Prints one step of a resize to the console as nested groups: the pointer first, then each
 * resulting entity.
 */
import type { Handle, Pointer } from "app/editor/canvas/interaction";
import type { Scene, StepResult } from "app/editor/canvas/scene";
import { findPlaced } from "app/editor/operations/edit";
import { roundTo, unscalePoint } from "lib/geometry";

/** Roughly where the slide begins in the window. */
const CORNER = { x: 200, y: 70 };

/** For developers. */
export function logResize(
  { slide, start, pointer, canvasWidth }: Scene,
  handle: Handle,
  { entities }: StepResult,
): void {
  const { group, groupEnd, log } = globalThis.console;
  // Raw window pixels next to fractions of the slide: x 200, y 70 gives [0, 0].
  const place = ({ x, y }: Pointer) => ({
    raw: [x, y],
    normalised: roundTo(unscalePoint([x - CORNER.x, y - CORNER.y], canvasWidth), 4),
  });
  group(`block resize @${Date.now()}`);
  log({ start: place(start), current: place(pointer) });
  log({ aspectLock: pointer.shift, fromCenter: pointer.alt, handle });
  for (const { id, frame } of entities) {
    group(id);
    // The scene's slide is the stored one, so "before" is the frame at the press, not at the
    // previous step; undefined if the id isn't found.
    log({ before: findPlaced(slide, [id]).map((before) => roundTo(before.frame, 4))[0], after: roundTo(frame, 4) });
    groupEnd();
  }
  groupEnd();
}

import type { Pointer } from "app/editor/canvas/interaction";
import { boundsOfAll, type Scene, type StepResult, snapDistance, snapTargets } from "app/editor/canvas/scene";
import { type Axis, extendGuides, type GuidePair, snapOffset, snapRect } from "app/editor/canvas/snapping";
import { isGroup, type SlideChild } from "app/editor/operations/edit";
import type { AppState } from "app/state";
import { move, overlaps, type Point, unscalePoint } from "lib/geometry";
import { wholeSlide } from "model/slide-size";
import type { EntityId } from "model/types";

/** Not while its content is edited, not when locked, and only with the main button. */
export function canMove(block: { readonly editing: boolean; readonly locked: boolean }, press: Pointer): boolean {
  return !block.editing && !block.locked && !press.contextClick;
}

export const movedBy = <Child extends SlideChild>(child: Child, way: Point): Child => ({
  ...child,
  frame: move(child.frame, way),
});

/** Moves the unlocked part of the selection as one; Shift keeps to the longer axis. */
export function moveStep(scene: Scene): StepResult {
  const { slide, movable, pointer, delta, canvasWidth } = scene;
  const longer: Axis = Math.abs(delta[0]) >= Math.abs(delta[1]) ? "horizontal" : "vertical";
  const orientation = pointer.shift ? longer : undefined;
  const [x, y] = unscalePoint(delta, canvasWidth);
  const way: Point = [orientation === "vertical" ? 0 : x, orientation === "horizontal" ? 0 : y];
  const bounds = move(boundsOfAll(movable), way);
  // A copy lines up with its original too.
  const targets = snapTargets(slide, pointer.alt ? [] : movable);
  const found: GuidePair = scene.snaps
    ? snapRect(bounds, targets, { distance: snapDistance(scene), orientation })
    : [[], []];
  const offset = snapOffset(found);
  return {
    entities: movable.map((child) => movedBy(child, [way[0] + offset[0], way[1] + offset[1]])),
    guides: extendGuides(move(bounds, offset), found.flat()),
  };
}

/** Let go of on a panel or in the slide list, off the slide: it would lie beneath, where nobody finds it again. */
export function isOutOfReach({ editorArea }: AppState, { x, y }: Pointer, { entities }: StepResult): boolean {
  if (!editorArea || overlaps(boundsOfAll(entities), wholeSlide)) return false;
  const { left, top, width, height } = editorArea;
  return x < left || x > left + width || y < top || y > top + height;
}

/** A slide has one recording at most. */
export function copiesOf(children: readonly SlideChild[], idFor: (id: EntityId) => EntityId): readonly SlideChild[] {
  const copy = <Child extends SlideChild>(child: Child): Child => ({ ...child, id: idFor(child.id) });
  return children.flatMap((child): SlideChild | readonly [] => {
    if (isGroup(child)) return { ...copy(child), children: child.children.map(copy) };
    return child.type === "clip" ? [] : copy(child);
  });
}

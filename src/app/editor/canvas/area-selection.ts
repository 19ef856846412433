import { boundsOf, type Scene, type StepResult } from "app/editor/canvas/scene";
import { selectionOf } from "app/editor/operations/blocks";
import { blocksIn, idsOf, isGroup, type SlideChild } from "app/editor/operations/edit";
import { center, move, normalize, overlaps, pointsBounds, rotatePoint, rotatePoints, unscaleRect } from "lib/geometry";
import { isLocked } from "model/block/core";
import type { CanvasRect, EdgeRect, ResolvedSlide } from "model/types";

/** Nothing but the slide is under the press. */
export function canStartArea({ target }: Pick<Event, "target">): boolean {
  const element = target as Element;
  return element.closest("#read-layer") !== null && element.closest(".position") === null;
}

/** `slide`: where that lies in the window. */
export function selectedArea({ start, pointer }: Pick<Scene, "start" | "pointer">, slide: CanvasRect): EdgeRect {
  const dragged = normalize({ xStart: start.x, xEnd: pointer.x, yStart: start.y, yEnd: pointer.y });
  return unscaleRect(move(dragged, [-slide.xStart, -slide.yStart]), slide.xEnd - slide.xStart);
}

/** Two rectangles are apart when the sides of one of them keep them apart. */
function touches(area: EdgeRect, child: SlideChild): boolean {
  if (!overlaps(area, boundsOf(child))) return false;
  if (isGroup(child)) return blocksIn([child]).some((member) => touches(area, member));
  const { frame, rotation } = child;
  if (!rotation) return true;
  const inItsAxes = pointsBounds(rotatePoints(area, 0).map((corner) => rotatePoint(corner, center(frame), -rotation)));
  return inItsAxes !== undefined && overlaps(inItsAxes, frame);
}

export function selectableChildren({ children, backgroundImage }: ResolvedSlide): readonly SlideChild[] {
  return children.filter((child) => !isLocked(child) && child.id !== backgroundImage);
}

/** Selects the unlocked blocks and groups that the rectangle touches; with Shift or `mod` besides those selected before. */
export function areaSelectionStep(scene: Scene, slideInWindow: CanvasRect): StepResult {
  const { slide, selected, pointer } = scene;
  const area = selectedArea(scene, slideInWindow);
  const touched = selectableChildren(slide).filter((child) => touches(area, child));
  const covered = new Set([...idsOf(touched), ...idsOf(blocksIn(touched))]);
  const kept = pointer.shift || pointer.mod ? selected.filter(({ id }) => !covered.has(id)) : [];
  return { entities: [], selection: selectionOf([...kept, ...touched]) };
}

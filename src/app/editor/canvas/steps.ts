// From the running gesture to its step.
import { sizesOf } from "app/data/table/resize";
import { borderStep } from "app/data/table/widths";
import { areaSelectionStep } from "app/editor/canvas/area-selection";
import { panImage, resizeCrop } from "app/editor/canvas/cropping";
import { dragLineEnd } from "app/editor/canvas/line-ends";
import { moveStep } from "app/editor/canvas/moving";
import { resizeSelection, resizeSingle } from "app/editor/canvas/resizing";
import { rotationStep } from "app/editor/canvas/rotation";
import type { Scene, StepResult } from "app/editor/canvas/scene";
import { parentOf, placedOn } from "app/editor/canvas/shown";
import { swapStep } from "app/editor/canvas/swapping";
import { editorState, type RunningGesture, restingEditor, selectedIds } from "app/editor/db";
import { makeRoom } from "app/editor/operations/below-texts";
import { isBlock, storedSlide } from "app/editor/operations/edit";
import type { AppState } from "app/state";
import { unscalePoint } from "lib/geometry";
import { isLocked } from "model/block/core";

/** Nothing when its slide is gone, or is no longer the current one. */
export function sceneOf(state: AppState, { slideId, start, pointer }: RunningGesture): Scene | undefined {
  const slide = storedSlide(state);
  if (!slide || slide.id !== slideId) return undefined;
  // The selection from before the gesture takes precedence, so a selection changed while it runs
  // doesn't change what it works on.
  const { selection, selectionBefore = selection } = editorState(state) ?? restingEditor;
  // Ids no longer on the slide drop out; members of groups come in slide coordinates.
  const selected = selectedIds(selectionBefore).flatMap((id) => placedOn(slide, id) ?? []);
  // A lock on the group also holds its members. Without a parent the child stands in, which only
  // repeats its own check.
  const movable = selected.filter(
    (child) => !isLocked(child) && !isLocked(parentOf(slide, child.id) ?? child) && child.id !== slide.backgroundImage,
  );
  // The delta is the whole way since the press and the slide is the stored one, so steps don't add
  // up: each replaces the one before.
  return {
    slide,
    selected,
    movable,
    start,
    pointer,
    delta: [pointer.x - start.x, pointer.y - start.y],
    canvasWidth: state.canvas.width,
    makeRoom: (changed) => makeRoom(state, slide, changed),
    snaps: !pointer.mod && !state.devFlags["no-snapping"],
  };
}

/** Nothing when what the gesture works on has been deleted or locked meanwhile. */
export function step(scene: Scene, { gesture, swap }: RunningGesture): StepResult | undefined {
  // Has to come before the check for movable things, as an area can be drawn with nothing
  // selected.
  if (gesture.mode === "selecting-area") return areaSelectionStep(scene, gesture.slide);
  const [first] = scene.movable;
  if (!first) return undefined;
  // Undefined for a group: the modes that need a block then give no step, while resizing takes the
  // way for selections.
  const block = isBlock(first) ? first : undefined;
  const image = block?.type === "image" ? block : undefined;
  switch (gesture.mode) {
    case "moving":
      return moveStep(scene);
    case "rotating":
      return rotationStep(scene, gesture.center);
    case "swapping":
      return swapStep(scene, first, swap);
    case "resizing":
      // Counts the gesture's ids, not what is movable: with two ids and one of them locked, the
      // other is still sized by the frame around both.
      return block && gesture.ids.length === 1
        ? resizeSingle(scene, block, gesture.handle)
        : resizeSelection(scene, gesture.handle);
    case "line-end":
      return block && dragLineEnd(scene, block, gesture.end);
    case "cropping":
      return image && { entities: [resizeCrop(image, gesture.handle, scene)] };
    case "panning":
      return image && { entities: [panImage(image, scene)] };
    case "table-border": {
      // The gesture holds the number of lines it counts on; if the table has another number by
      // now, its border could mean a different line, so the step is dropped.
      if (block?.type !== "table" || sizesOf(block)[`${gesture.axis}s`].length !== gesture.lines) return undefined;
      const way = unscalePoint(scene.delta, scene.canvasWidth);
      return { entities: [borderStep(block, gesture, way, scene.slide.theme)] };
    }
    default:
      // An empty step, unlike undefined, says that the gesture still has something to work on but
      // changes nothing.
      return { entities: [] };
  }
}

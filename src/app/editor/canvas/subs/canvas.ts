// What the canvas and its overlays draw.

import { selectedArea } from "app/editor/canvas/area-selection";
import { isPannable } from "app/editor/canvas/cropping";
import { handleCursor, screenHandle } from "app/editor/canvas/interaction";
import { lowestSide } from "app/editor/canvas/rotation";
import { editorState, restingEditor } from "app/editor/db";
import { findPlaced, idsOf, isBlock } from "app/editor/operations/edit";
import { pushDown } from "app/editor/operations/text";
import type { AppState } from "app/state";
import { REFERENCE_WIDTH } from "lib/geometry";
import { alignResizedRect, canRotate, isLine } from "model/block/core";
import { regSub } from "store/subs";

/**
 * Where no editor state exists, restingEditor stands in, so the selectors below can read fields
 * such as mode without a check.
 */
const editor = (db: AppState) => editorState(db) ?? restingEditor;

regSub("canvas/mode", ({ select }) => select((db) => editor(db).mode));
regSub("canvas/gesture", ({ select }) => select((db) => editor(db).gesture));
regSub("canvas/guides", ({ select }) => select((db) => editor(db).guides));
regSub("canvas/size", ({ select }) => select((db) => db.canvas));
regSub("editor/area-size", ({ select }) => select((db) => db.editorArea) ?? { width: 0, height: 0, top: 0, left: 0 });
regSub("editor/canvas-key", ({ read }) => read("document/current-id") ?? "");
regSub("editor/canvas-drop-disabled", ({ select }) => select((db) => db.modals.length > 0));
regSub("editor/hovered-image", ({ select }) => select((db) => editor(db).hoveredImageId));
regSub("editor/media-drop-target", ({ select }) => select((db) => editor(db).mediaDropTarget));

regSub("canvas/active-handle", ({ select }) => {
  const gesture = select((db) => editor(db).gesture?.gesture);
  // Only some gestures carry a handle. The test narrows the type to those; for the rest, and when
  // no gesture runs, the result is undefined.
  return gesture && "handle" in gesture ? gesture.handle : undefined;
});

regSub("canvas/cursor", ({ read, select }) => {
  const gesture = select((db) => editor(db).gesture?.gesture);
  switch (gesture?.mode) {
    case "rotating":
    case "panning":
      return "move";
    case "swapping":
      return "grabbing";
    case "table-border":
      return gesture.axis === "column" ? "ew-resize" : "ns-resize";
    case "line-end":
      return "all-scroll";
    case "resizing":
    case "cropping": {
      const ids = gesture.mode === "cropping" ? [gesture.id] : gesture.ids;
      // With several blocks no single rotation counts, so none is read and the cursor is that of
      // an unturned frame.
      const block = ids.length === 1 ? read("editor/block", ids[0] ?? "") : undefined;
      if (!block) return handleCursor(gesture.handle, 0);
      if (isBlock(block) && isLine(block)) return "all-scroll";
      return handleCursor(screenHandle(gesture.handle, block), block.rotation ?? 0);
    }
    default:
      return "default";
  }
});

regSub("editor/rotater-placement", ({ read, select }, id) => {
  const block = read("editor/block", id);
  if (!block || !isBlock(block) || !canRotate(block)) return undefined;
  const held = select((db) => editor(db).heldRotater);
  // The side stored with the hold stays for as long as the hold lasts. Asking lowestSide again
  // while the block turns could move the rotater to another side under the pointer.
  return held?.id === id ? held.side : lowestSide(block);
});

regSub("editor/image-pannable", ({ read }, id) => {
  const block = read("editor/block", id);
  return block?.kind === "block" && block.type === "image" && isPannable(block, REFERENCE_WIDTH);
});

regSub("canvas/selected-area", ({ read }) => {
  // The mode is asked first, so during other gestures canvas/gesture isn't read here. The second
  // test of the mode is for the type: it gives access to gesture.slide.
  const running = read("canvas/mode") === "selecting-area" ? read("canvas/gesture") : undefined;
  return running?.gesture.mode === "selecting-area" ? selectedArea(running, running.gesture.slide) : undefined;
});

regSub("editor/push-down-preview", ({ read }) => {
  const [block, ...others] = read("editor/selected-blocks");
  const slide = read("editor/current-slide");
  if (!slide || block?.type !== "text" || others.length > 0) return undefined;
  // Those that would make way if it had another line.
  const grown = { ...block.frame, yEnd: block.frame.yEnd + 0.01 };
  // The trial frame ends 0.01 lower; alignResizedRect then places it by the block's vertical
  // alignment, top if none is set. pushDown gets the block both as it is and as it would be.
  const frame = alignResizedRect(grown, block.frame, block.verticalAlign ?? "top", "y");
  // From pushDown only the ids are used. They are looked up in the unchanged slide, so the frames
  // returned show where those texts are now, not where they would go.
  const pushed = findPlaced(slide, idsOf(pushDown(slide, block, { ...block, frame })));
  return { resized: block.frame, pushed: pushed.map((text) => text.frame) };
});

regSub("canvas/unselected-block-ready", ({ read, select }) => {
  const id = read("editor/hovered-image");
  const block = id ? read("editor/block", id) : undefined;
  if (!block || !isBlock(block) || block.type !== "image" || !block.link) return false;
  const isBusy = read("canvas/mode") !== "idle" || select((db) => editor(db).mediaDropTarget !== undefined);
  // editor/block-state is undefined for what isn't selected, so a block that is merely selected
  // already isn't ready.
  return !isBusy && !read("editor/editing-block") && !read("editor/block-state", block.id);
});

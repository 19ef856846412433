// What the canvas and its overlays draw.
import { type Handle, handleCursor, screenHandle } from "app/editor/canvas/interaction";
import { editorState, restingEditor } from "app/editor/db";
import { isBlock } from "app/editor/operations/edit";
import type { AppState } from "app/state";
import { REFERENCE_WIDTH, rectHeight, rectWidth, scaleRect } from "lib/geometry";
import { canRotate, isLine } from "model/block/core";
import { imageCropRect } from "model/block/image";
import { regSub } from "store/subs";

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

regSub("canvas/cursor", ({ read, select }) => {
  const gesture = select((db) => editor(db).gesture?.gesture);
  switch (gesture?.mode) {
    case "rotating":
    case "panning":
      return "move";
    case "swapping":
      return "grabbing";
    case "line-end":
      return "all-scroll";
    case "resizing":
    case "cropping": {
      const ids = gesture.mode === "cropping" ? [gesture.id] : gesture.ids;
      const block = ids.length === 1 ? read("editor/block", ids[0] ?? "") : undefined;
      if (!block) return handleCursor(gesture.handle, 0);
      if (isBlock(block) && isLine(block)) return "all-scroll";
      return handleCursor(screenHandle(gesture.handle, block), block.rotation ?? 0);
    }
    default:
      return "default";
  }
});

/** Clockwise, a quarter turn apart. */
const LOWEST_SIDES: readonly Handle[] = [{ y: "yEnd" }, { x: "xEnd" }, { y: "yStart" }, { x: "xStart" }];

regSub("editor/rotater-placement", ({ read, select }, id) => {
  const block = read("editor/block", id);
  if (!block || !isBlock(block) || !canRotate(block)) return undefined;
  const held = select((db) => editor(db).heldRotater);
  return held?.id === id ? held.side : LOWEST_SIDES.at(Math.round((block.rotation ?? 0) / 90) % 4);
});

regSub("editor/image-pannable", ({ read }, id) => {
  const block = read("editor/block", id);
  if (!block || !isBlock(block) || block.type !== "image") return false;
  const frame = scaleRect(block.frame, REFERENCE_WIDTH);
  const [, , width, height] = imageCropRect({ ...block, frame });
  return width - rectWidth(frame) > 0.5 || height - rectHeight(frame) > 0.5;
});

regSub("canvas/unselected-block-ready", ({ read, select }) => {
  const id = read("editor/hovered-image");
  const block = id ? read("editor/block", id) : undefined;
  if (!block || !isBlock(block) || block.type !== "image" || !block.link) return false;
  const isBusy = read("canvas/mode") !== "idle" || select((db) => editor(db).mediaDropTarget !== undefined);
  return !isBusy && !read("editor/editing-block") && !read("editor/block-state", block.id);
});

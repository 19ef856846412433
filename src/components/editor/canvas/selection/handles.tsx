/*
 * Draws the handles that resize or crop a block or move a line's ends. Each handle carries the
 * gesture that a drag on it starts, named by the block's own edges, while its place, label and
 * cursor follow the side where people see it. During a drag the active handle comes back from the
 * store and the others hide.
 */
import { type Gesture, type Handle, handleCursor, screenHandle } from "app/editor/canvas/interaction";
import { gestureDrag } from "components/editor/canvas/gesture";
import {
  ALL_HANDLES,
  handleClasses,
  handleName,
  isCompact,
  isHandleVisible,
  LEFT_AND_RIGHT,
  sizeOnScreen,
} from "components/editor/canvas/selection/geometry";
import { t } from "components/editor/canvas/texts";
import { dragHandlerProps } from "components/kit/dragging/recognizer/dom";
import { classes } from "headless/attributes";
import { isEqual } from "lib/equal";
import { isEndpointLine, isLine } from "model/block/core";
import type { ResolvedBlock } from "model/types";
import { memo } from "react";
import { useSub } from "store/views";
import type { ClassName, View } from "views";

/**
 * Callers build gesture and side anew at each render. The view compares its props by content, so
 * equal ones don't draw it again.
 */
interface HandleProps {
  readonly gesture: Gesture;
  /** As people see it. */
  readonly side: Handle;
  /**
   * Degrees of the block's turn, used for the cursor alone; the side has been worked out already.
   */
  readonly rotation?: number;
  readonly visible?: boolean;
  readonly className?: ClassName;
}

/** One that isn't in use is hidden and not removed: removing the dragged one would end the drag. */
export const ResizeHandle = memo(({ gesture, side, rotation = 0, visible = true, className }: HandleProps) => {
  const isEnd = gesture.mode === "line-end";
  const name = handleName(side);
  const label = isEnd
    ? t(gesture.end === "xStart" ? "canvas/line-start" : "canvas/line-end")
    : t("canvas/resize", { side: name.replace("-", " ") });
  return (
    <div
      {...dragHandlerProps(gestureDrag(() => gesture))}
      id={isEnd ? undefined : `resize-handle-${name}`}
      role="img"
      aria-label={label}
      className={classes("resize-handler", handleClasses(side), className, !visible && "unused")}
      style={{ cursor: isEnd ? "all-scroll" : handleCursor(side, rotation) }}
    />
  );
}, isEqual);

/**
 * The function that decides on visibility knows a line by this very array, so a copy of it would
 * not do.
 */
const DIAGONAL: readonly Handle[] = [
  { x: "xEnd", y: "yStart" },
  { x: "xStart", y: "yEnd" },
];

export const BlockHandles: View<{ block: ResolvedBlock; cropping: boolean }> = ({ block, cropping }) => {
  const { id, rotation } = block;
  const active = useSub("canvas/active-handle");
  const size = sizeOnScreen(block, useSub("canvas/size").width);
  // The subscriptions stand above this return because hooks must run in the same order at each
  // render.
  if (isEndpointLine(block)) {
    return (["xStart", "xEnd"] as const).map((end) => (
      <ResizeHandle
        key={end}
        gesture={{ mode: "line-end", id, end }}
        side={screenHandle({ x: end }, block)}
        className="line"
      />
    ));
  }
  const isText = block.type === "text";
  const handles = isText ? LEFT_AND_RIGHT : isLine(block) ? DIAGONAL : ALL_HANDLES;
  // A drag overrides the size limits, so a handle stays in view however small the block gets. At
  // rest, a text of 20 by 20 px is compact and shows just the handle seen at its right; at 30 by
  // 20 px it shows both.
  function shows(handle: Handle, side: Handle): boolean {
    if (handles === DIAGONAL) return true;
    if (active) return isEqual(active, handle);
    return isText ? side.x === "xEnd" || !isCompact(size) : isHandleVisible(size, side);
  }
  // The key is the block's own handle and not the side on the screen, so the dragged element stays
  // the same one if its side changes.
  return handles.map((handle) => (
    <ResizeHandle
      key={handleName(handle)}
      gesture={cropping ? { mode: "cropping", id, handle } : { mode: "resizing", ids: [id], handle }}
      side={screenHandle(handle, block)}
      rotation={rotation}
      visible={shows(handle, screenHandle(handle, block))}
      className={[cropping && "editing", !active && isCompact(size) && "padded"]}
    />
  ));
};

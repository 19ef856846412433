// Files, pictures of web pages and tiles of the pickers, dropped on the slide or beside it.
import type { CanvasDrop } from "app/editor/canvas/drops";
import { editLayerRect } from "lib/dom";
import { clamp } from "lib/number";
import type { BlockId } from "model/types";
import type { DragEvent, HTMLAttributes } from "react";
import { dispatch } from "store/events";
import { isRegistered, readSub } from "store/subs";

const mediaDrag = () => (isRegistered("media-drag/current") ? readSub("media-drag/current") : undefined);

/** A text that is written in takes dropped words itself. */
function isWanted({ dataTransfer: { types }, target }: DragEvent): boolean {
  if (readSub("editor/canvas-drop-disabled")) return false;
  if (mediaDrag() || types.includes("Files")) return true;
  return types.includes("text/html") && !(target as Element).closest("input, textarea, [contenteditable=true]");
}

/** Measured against the slide, whatever took the drop; from beside it, things land at its edge. */
function readDrop({ clientX, clientY, dataTransfer }: DragEvent): CanvasDrop {
  const slide = editLayerRect();
  const share = (at: number, start = 0, length = 0) => (length > 0 ? clamp((at - start) / length, 0, 1) : 0.5);
  return {
    files: [...dataTransfer.files],
    html: dataTransfer.getData("text/html") || undefined,
    media: mediaDrag(),
    point: { x: share(clientX, slide?.left, slide?.width), y: share(clientY, slide?.top, slide?.height) },
  };
}

/** Turns a drop into the editor's insert events; on an image, one picture takes the place of its own. */
export function handleCanvasDrop(drop: CanvasDrop, imageId?: BlockId): void {
  dispatch(["editor/drag-ended"]);
  dispatch(["canvas/drop", drop, imageId]);
}

export function onCanvasDrop(event: DragEvent, imageId?: BlockId): void {
  // A field for files has taken it.
  if (event.defaultPrevented || !isWanted(event)) return;
  event.preventDefault();
  event.stopPropagation();
  handleCanvasDrop(readDrop(event), imageId);
}

/** For the editor's page. */
export const canvasDropProps: HTMLAttributes<HTMLElement> = {
  onDragOver(event) {
    if (!isWanted(event)) return;
    event.preventDefault();
    event.dataTransfer.dropEffect = "copy";
  },
  onDrop: (event) => onCanvasDrop(event),
};

export function imageDropProps(id: BlockId): HTMLAttributes<HTMLElement> {
  const isTarget = () => readSub("editor/media-drop-target")?.id === id;
  return {
    onDragOver: (event) => !isTarget() && isWanted(event) && dispatch(["editor/set-media-drop-target", id]),
    onDragLeave({ currentTarget, relatedTarget }) {
      if (isTarget() && !currentTarget.contains(relatedTarget as Node | null))
        dispatch(["editor/set-media-drop-target"]);
    },
    onDrop: (event) => onCanvasDrop(event, id),
  };
}

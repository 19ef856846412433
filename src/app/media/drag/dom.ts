import type { MediaDrag } from "app/media/drag/core";
import type { DragEvent } from "react";
import { dispatch } from "store/events";

/** The attributes that let a tile be dragged to the slide. What is dragged stays in the state: a transfer can be forged. */
export function dragSource(drag: MediaDrag) {
  function onDragStart(event: DragEvent<HTMLElement>): void {
    event.dataTransfer.setData("application/x-ostrel-media", drag.kind);
    event.dataTransfer.effectAllowed = "copy";
    dispatch(["media-drag/start", drag]);
    // On the element itself: a drop closes the picker, and React then hears no more of it.
    event.currentTarget.addEventListener("dragend", () => dispatch(["media-drag/end"]), { once: true });
  }
  const source = drag.kind === "media" ? "media-picker" : "sticker-picker";
  return { draggable: true, onDragStart, "data-media-drag-source": source };
}

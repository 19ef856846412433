// The browser's own drag and drop, reported to the dashboard's events.
import type { DragItem, DropTarget } from "app/dashboard/core";
import { listen } from "headless/listen";
import { useWindow } from "headless/window";
import { isEqual } from "lib/equal";
import { type DragEvent, useEffect } from "react";
import { dispatch, dispatchSync } from "store/events";
import { readSub } from "store/subs";
import { useSub } from "store/views";

export function dragSource(item: DragItem, onStart?: (event: DragEvent<HTMLElement>) => void) {
  return {
    draggable: true,
    onDragStart(event: DragEvent<HTMLElement>): void {
      // Some browsers begin no drag without data.
      event.dataTransfer.setData("text/plain", " ");
      event.dataTransfer.effectAllowed = "move";
      onStart?.(event);
      dispatch(["dashboard/drag-start", item]);
    },
    onDragEnd: () => dispatch(["dashboard/drag-end"]),
  };
}

/** ms that a place must lie under the resting pointer when it has come there by itself. */
const SETTLING = 700;
let under: { readonly x: number; readonly y: number; readonly target: DropTarget; readonly since: number } | undefined;

/** When a colleague deletes the folder under the pointer, a drop must not go into the one that takes its place. */
function hasSettled({ clientX: x, clientY: y, timeStamp }: DragEvent, target: DropTarget): boolean {
  const isResting = under?.x === x && under.y === y;
  if (!isResting || !isEqual(under?.target, target)) under = { x, y, target, since: isResting ? timeStamp : -SETTLING };
  return timeStamp - (under?.since ?? timeStamp) >= SETTLING;
}

/** `isTarget`: what is dragged is over it, and can be dropped there. */
export function useDropTarget(target: DropTarget, onHover?: (hovering: boolean) => void) {
  const isTarget = isEqual(useSub("dashboard/drop-target"), target);

  function over(event: DragEvent): void {
    if (!readSub("dashboard/drag-item")) return;
    const accepts = () => isEqual(readSub("dashboard/drop-target"), target);
    if (!hasSettled(event, target)) return;
    onHover?.(true);
    // The browser wants to know within this event whether a drop is welcome.
    if (!accepts()) dispatchSync(["dashboard/set-drop-target", target]);
    if (accepts()) event.preventDefault();
  }

  const handlers = {
    onDragEnter: over,
    onDragOver: over,
    onDragLeave(event: DragEvent): void {
      if (event.currentTarget.contains(event.relatedTarget as Node | null)) return;
      onHover?.(false);
      dispatch(["dashboard/clear-drop-target", target]);
    },
    onDrop(event: DragEvent): void {
      if (!readSub("dashboard/drag-item")) return;
      event.preventDefault();
      onHover?.(false);
      dispatch(["dashboard/drop", target]);
    },
  };
  return { isTarget, handlers };
}

/** An element that leaves the page while it is dragged never hears of the end; the free pointer tells of it. */
export function useLostDragEnd(): void {
  const view = useWindow();
  useEffect(
    () =>
      listen(view, {
        pointermove(event) {
          if (event.buttons === 0 && readSub("dashboard/drag-item")) dispatch(["dashboard/drag-end"]);
        },
      }),
    [view],
  );
}

import { listen } from "headless/listen";
import { type OwnWindow, useWindow } from "headless/window";
import { useLayoutEffect, useRef } from "react";

const DOUBLE_CLICK_MS = 500;
/** Hands tremble. */
const SAME_PLACE_PX = 6;

/** For what goes at a click: the second half of a double click would reach what is there then. */
export function dropSecondHalf(window: OwnWindow, within: EventTarget = window): void {
  let moved = 0;
  function drop(event: MouseEvent): void {
    if (event.detail < 2) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  }
  const stop = listen(
    within,
    {
      pointermove({ movementX, movementY }) {
        moved += Math.hypot(movementX, movementY);
      },
      // It has no count of clicks yet.
      pointerdown: (event) =>
        event.pointerType === "mouse" && moved < SAME_PLACE_PX ? event.stopImmediatePropagation() : stop(),
      mousedown: (event) => (event.detail < 2 ? stop() : drop(event)),
      mouseup: drop,
      click: drop,
      dblclick: drop,
    },
    { capture: true },
  );
  window.setTimeout(stop, DOUBLE_CLICK_MS);
}

/** The same however it closes. */
export function useDoubleClickGuard(open: boolean): void {
  const ownWindow = useWindow();
  useLayoutEffect(() => (open ? () => dropSecondHalf(ownWindow) : undefined), [open, ownWindow]);
}

/** For what a press beside it closes too, which the page gets: only after a click inside, by the handler that this gives. */
export function useInnerClickGuard(window: OwnWindow): () => void {
  const clickedAt = useRef(Number.NEGATIVE_INFINITY);
  useLayoutEffect(
    () => () => {
      if (performance.now() - clickedAt.current < DOUBLE_CLICK_MS) dropSecondHalf(window);
    },
    [window],
  );
  return () => {
    clickedAt.current = performance.now();
  };
}

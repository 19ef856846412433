import { listen } from "headless/listen";
import { type OwnWindow, useWindow } from "headless/window";
import { useEffect, useLayoutEffect, useRef } from "react";
import type { RefObject } from "views";

export const DOUBLE_CLICK_MS = 500;
/** Hands tremble. */
const SAME_PLACE_PX = 6;

interface FirstHalf {
  /** Now */
  readonly pressedAt?: number;
  /** Where the second half would go wrong; the window */
  readonly within?: EventTarget;
}

/**
 * For what goes at a click: the second half of a double click would reach what is there then. The page may have been
 * busy in between, so what counts is when the mouse was pressed, and what the system takes for a double click.
 */
export function dropSecondHalf(window: OwnWindow, firstHalf: FirstHalf = {}): void {
  const { pressedAt = performance.now(), within = window } = firstHalf;
  const isSoon = ({ timeStamp }: Event) => timeStamp - pressedAt < DOUBLE_CLICK_MS;
  let moved = 0;
  function drop(event: MouseEvent): void {
    if (event.detail < 2 || (event.detail > 2 && !isSoon(event))) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  }
  const stop = listen(
    within,
    {
      pointermove({ movementX, movementY }) {
        moved += Math.hypot(movementX, movementY);
      },
      // It has no count of clicks yet. Fingers don't move between two taps, so for them that count alone decides.
      pointerdown(event) {
        if (event.pointerType !== "mouse") return;
        if (moved >= SAME_PLACE_PX) stop();
        else if (isSoon(event)) event.stopImmediatePropagation();
      },
      mousedown: (event) => (event.detail < 2 ? stop() : drop(event)),
      mouseup: drop,
      click: drop,
      dblclick: drop,
      // The next press is then meant.
      keydown: () => stop(),
    },
    { capture: true, signal: window.AbortSignal.timeout(2 * DOUBLE_CLICK_MS) },
  );
}

/** When the mouse was last pressed, unless a key has come since: what follows that is no second half. */
function useLastPress(ownWindow: OwnWindow): { readonly current: number } {
  const pressedAt = useRef(Number.NEGATIVE_INFINITY);
  useEffect(() => {
    function pointerdown({ timeStamp }: Event): void {
      pressedAt.current = timeStamp;
    }
    function keydown(): void {
      pressedAt.current = Number.NEGATIVE_INFINITY;
    }
    return listen(ownWindow, { pointerdown, keydown }, { capture: true });
  }, [ownWindow]);
  return pressedAt;
}

/** The same whatever closes it but a key. */
export function useDoubleClickGuard(open: boolean): void {
  const ownWindow = useWindow();
  const pressedAt = useLastPress(ownWindow);
  useLayoutEffect(
    () => (open ? () => dropSecondHalf(ownWindow, { pressedAt: pressedAt.current }) : undefined),
    [open, ownWindow, pressedAt],
  );
}

/** For an element whose content makes way for other content, by a click or by itself. Give it the answer as its `ref`. */
export function useChangeGuard(content: unknown): RefObject<HTMLDivElement> {
  const ownWindow = useWindow();
  const element = useRef<HTMLDivElement>(null);
  const pressedAt = useLastPress(ownWindow);
  // biome-ignore lint/correctness/useExhaustiveDependencies: something else has come under the pointer
  useLayoutEffect(() => {
    if (element.current) dropSecondHalf(ownWindow, { pressedAt: pressedAt.current, within: element.current });
  }, [content, ownWindow]);
  return element;
}

/** For what a press beside it closes too, which the page gets: only after a click inside, by the handler that this gives. */
export function useInnerClickGuard(window: OwnWindow): () => void {
  const pressedAt = useLastPress(window);
  const clickedAt = useRef(Number.NEGATIVE_INFINITY);
  useLayoutEffect(
    () => () => {
      if (clickedAt.current >= pressedAt.current) dropSecondHalf(window, { pressedAt: pressedAt.current });
    },
    [window, pressedAt],
  );
  return () => {
    clickedAt.current = performance.now();
  };
}

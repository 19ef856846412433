/*
 * Turns pointer behaviour on an element into terms of the app. `useMouseIdle` keeps a timer that
 * each mouse movement restarts, and `useSwipe` passes the library's swipes on with its own
 * direction names and a pair for the distance.
 */
import { listen } from "headless/listen";
import { useElementEffect } from "headless/refs";
import { debounce } from "lib/async/debounce";
import { logger } from "lib/logging";
import { useCallback, useEffect, useState } from "react";
import { type SwipeEventData, useSwipeable } from "react-swipeable";
import type { RefObject } from "views";

const log = logger("components/kit/hooks");

/** The pointer has rested over the element for so many ms, 1000. */
export function useMouseIdle(ref: RefObject, { delay = 1000 }: { readonly delay?: number } = {}): boolean {
  const [idle, setIdle] = useState(false);
  useEffect(() => {
    // Only warns: effects run after the refs are set, so an empty one here means that nothing was
    // rendered with it.
    if (!ref.current) log.warn("Invalid ref provided to use-mouse-idle?. value: ", ref);
  }, [ref]);
  useElementEffect(
    ref,
    useCallback(
      (element: HTMLElement) => {
        const rest = debounce(() => setIdle(true), delay);
        // The wait begins at once, so the element also turns idle when no movement ever comes.
        rest();
        const stop = listen(element, {
          mousemove() {
            setIdle(false);
            rest();
          },
        });
        // Without the cancel a pending timer would still set the state after the element or the
        // delay has changed.
        return () => {
          stop();
          rest.cancel();
        };
      },
      [delay],
    ),
  );
  return idle;
}

export type SwipeDirection = "left" | "right" | "up" | "down";
type OnSwipe = (direction: SwipeDirection, delta: readonly [x: number, y: number]) => void;

const DIRECTIONS = { Left: "left", Right: "right", Up: "up", Down: "down" } as const;

/**
 * A missing handler is allowed and simply hears nothing, so the library can be given a function in
 * any case.
 */
const inOurTerms =
  (handler?: OnSwipe) =>
  ({ dir, deltaX, deltaY }: SwipeEventData) =>
    handler?.(DIRECTIONS[dir], [deltaX, deltaY]);

export function useSwipe(handlers: {
  readonly onSwiping?: OnSwipe;
  readonly onSwiped?: OnSwipe;
  readonly onTap?: () => void;
  /** px before a movement is a swipe */
  readonly delta?: number;
}): (node: HTMLElement | null) => void {
  return useSwipeable({
    onSwiping: inOurTerms(handlers.onSwiping),
    onSwiped: inOurTerms(handlers.onSwiped),
    // The handler is called without the library's event.
    onTap: () => handlers.onTap?.(),
    delta: handlers.delta,
  }).ref;
}

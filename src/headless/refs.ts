import { useCallback, useEffect, useInsertionEffect, useMemo, useRef } from "react";
import type { Ref, RefObject } from "views";

/** One ref that sets all of them. */
export function mergeRefs<Node>(...refs: readonly (Ref<Node> | undefined)[]): (node: Node | null) => void {
  return (node) => {
    for (const ref of refs) {
      if (typeof ref === "function") ref(node);
      else if (ref) ref.current = node;
    }
  };
}

/** The same from one rendering to the next, so that React doesn't set the refs anew each time. */
export function useMergedRefs<Node>(first?: Ref<Node>, second?: Ref<Node>, third?: Ref<Node>) {
  return useMemo(() => mergeRefs(first, second, third), [first, second, third]);
}

/**
 * A ref that marks the element above for as long as its own is in the page. A style sheet's ":has" on something large
 * would have the browser work out the styles of all of it anew whenever anything is added to it.
 */
export function markAbove(selector: string, mark: `data-${string}`): (node: HTMLElement | null) => Stop {
  return (node) => {
    const above = node?.closest(selector);
    above?.setAttribute(mark, "");
    return () => above?.removeAttribute(mark);
  };
}

/** Always the same function, that calls the latest one. */
export function useEventCallback<Args extends readonly unknown[], Result>(
  callback: (...args: Args) => Result,
): (...args: Args) => Result {
  const latest = useRef(callback);
  useInsertionEffect(() => {
    latest.current = callback;
  });
  return useCallback((...args) => latest.current(...args), []);
}

type Stop = (() => void) | undefined;

/** Runs `start` on the ref's element, and anew when either has changed after a rendering. */
export function useElementEffect<Node>(ref: RefObject<Node>, start: (element: Node) => Stop): void {
  const running = useRef<{ element: Node | null; start: typeof start; stop: Stop }>(undefined);
  useEffect(() => {
    const element = ref.current;
    if (running.current?.element === element && running.current.start === start) return;
    running.current?.stop?.();
    running.current = { element, start, stop: element ? start(element) : undefined };
  });
  useEffect(
    () => () => {
      running.current?.stop?.();
      running.current = undefined;
    },
    [],
  );
}

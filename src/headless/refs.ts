import { useCallback, useInsertionEffect, useMemo, useRef } from "react";
import type { Ref } from "views";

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

import { useLayoutEffect, useRef } from "react";

const loading = new Set<symbol>();
const waiting: (() => void)[] = [];

function trackLoad(): () => void {
  const load = Symbol();
  loading.add(load);
  return () => {
    loading.delete(load);
    // The address that is tried after a failed one begins to load in the same commit.
    queueMicrotask(() => {
      if (loading.size === 0) for (const resolve of waiting.splice(0)) resolve();
    });
  };
}

/** Until every picture that is drawn has loaded or been given up: for whoever prints or photographs slides. */
export function mediaSettled(): Promise<void> {
  return loading.size === 0 ? Promise.resolve() : new Promise((resolve) => waiting.push(resolve));
}

/** The address counts as loading until the answer is called, or until the view turns to another one. */
export function useLoadTracker(url: string | undefined): () => void {
  const settle = useRef<() => void>(undefined);
  useLayoutEffect(() => {
    settle.current = url ? trackLoad() : undefined;
    return settle.current;
  }, [url]);
  return () => settle.current?.();
}

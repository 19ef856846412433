import { useEventCallback } from "headless/refs";
import { useWindow } from "headless/window";
import { useEffect, useMemo, useState } from "react";

/** Handles values at most once per frame, always the newest. */
export function usePerFrame<Value>(handle: (value: Value) => void) {
  const view = useWindow();
  const latest = useEventCallback(handle);
  const perFrame = useMemo(() => {
    let frame = 0;
    const cancel = () => view.cancelAnimationFrame(frame);
    function push(value: Value): void {
      cancel();
      frame = view.requestAnimationFrame(() => latest(value));
    }
    return { push, cancel };
  }, [view, latest]);
  useEffect(() => perFrame.cancel, [perFrame]);
  return perFrame;
}

/** True while `on` is, and so many ms longer: the time that something needs to leave. */
export function useLingering(on: boolean, ms: number): boolean {
  const view = useWindow();
  const [lingering, setLingering] = useState(on);
  if (on && !lingering) setLingering(true);
  useEffect(() => {
    if (on || !lingering) return;
    const timer = view.setTimeout(() => setLingering(false), ms);
    return () => view.clearTimeout(timer);
  }, [on, lingering, ms, view]);
  return on || lingering;
}

/** Follows a value that changes all the time so many ms apart, and ends with the last one. */
export function useCalm<Value>(value: Value, ms: number): Value {
  const view = useWindow();
  const [shown, setShown] = useState(value);
  const catchUp = useEventCallback(() => setShown(value));
  const isBehind = !Object.is(value, shown);
  // biome-ignore lint/correctness/useExhaustiveDependencies: What has caught up may be behind again already.
  useEffect(() => {
    if (!isBehind) return;
    const timer = view.setTimeout(catchUp, ms);
    return () => view.clearTimeout(timer);
  }, [isBehind, shown, catchUp, ms, view]);
  return shown;
}

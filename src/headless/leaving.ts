import { listen } from "headless/listen";
import { useWindow } from "headless/window";
import { registerSave } from "lib/async/unsaved";
import { useEffect } from "react";

/**
 * For what is typed and not yet saved: runs when the view goes away, its window closes or the right to it ends. A second
 * window ends with the one whose scripts draw it, and too late to save anything itself.
 */
export function useBeforeLeaving(save: () => void): void {
  const view = useWindow();
  useEffect(() => {
    const stops = [...new Set([view, window])].map((each) => listen(each, { pagehide: () => save() }));
    const unregister = registerSave(save);
    return () => {
      unregister();
      for (const stop of stops) stop();
      save();
    };
  }, [view, save]);
}

/** The browser asks before the window goes, for as long as `isDue` holds: something would be lost with it. */
export function useAskBeforeLeaving(isDue: boolean): void {
  const view = useWindow();
  useEffect(
    () => (isDue ? listen(view, { beforeunload: (event) => event.preventDefault() }) : undefined),
    [view, isDue],
  );
}

import { listen } from "headless/listen";
import { useWindow } from "headless/window";
import { useEffect } from "react";

/**
 * For what is typed and not yet saved: runs when the view goes away or its window closes. A second window ends with the
 * one whose scripts draw it, and too late to save anything itself.
 */
export function useBeforeLeaving(save: () => void): void {
  const view = useWindow();
  useEffect(() => {
    const stops = [...new Set([view, window])].map((each) => listen(each, { pagehide: () => save() }));
    return () => {
      for (const stop of stops) stop();
      save();
    };
  }, [view, save]);
}

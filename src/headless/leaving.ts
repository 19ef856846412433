import { listen } from "headless/listen";
import { useWindow } from "headless/window";
import { useEffect } from "react";

/** For what is typed and not yet saved: runs when the view goes away or its window closes. */
export function useBeforeLeaving(save: () => void): void {
  const view = useWindow();
  useEffect(() => {
    const stop = listen(view, { pagehide: () => save() });
    return () => {
      stop();
      save();
    };
  }, [view, save]);
}

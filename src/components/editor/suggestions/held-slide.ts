import { DOUBLE_CLICK_MS } from "headless/double-click";
import { listen } from "headless/listen";
import { useWindow } from "headless/window";
import { useEffect, useState } from "react";

/**
 * A press on the slide closes the strip. The slide keeps its place until the hand has let go of it: what a drag or the
 * second half of a double click is meant for would have moved away.
 */
export function useHeldSlide(open: boolean): boolean {
  const window = useWindow();
  const [held, setHeld] = useState(false);
  const watching = open || held;
  useEffect(() => {
    if (!watching) return;
    let release: number | undefined;
    function pointerdown({ target }: Event): void {
      window.clearTimeout(release);
      setHeld((target as Element).closest(".canvas") !== null);
    }
    function letGo(): void {
      window.clearTimeout(release);
      release = window.setTimeout(() => setHeld(false), DOUBLE_CLICK_MS);
    }
    const stop = listen(window, { pointerdown, pointerup: letGo, pointercancel: letGo }, { capture: true });
    return () => {
      stop();
      window.clearTimeout(release);
    };
  }, [window, watching]);
  return held;
}

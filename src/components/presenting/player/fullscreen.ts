import { listen } from "headless/listen";
import { useEventCallback } from "headless/refs";
import { useWindow } from "headless/window";
import { useEffect, useState } from "react";
import type { RefObject } from "views";

/** Full screen for one element. Where the browser has none to give, as on some phones, it fills the window instead. */
export function useElementFullscreen(ref: RefObject, onEnded: () => void) {
  const { document } = useWindow();
  const [fullscreen, setFullscreen] = useState(false);
  const fullscreenchange = useEventCallback(() => {
    if (!fullscreen || document.fullscreenElement === ref.current) return;
    setFullscreen(false);
    onEnded();
  });
  useEffect(() => listen(document, { fullscreenchange }), [document, fullscreenchange]);

  function request(on: boolean): void {
    const element = ref.current;
    if (on) {
      setFullscreen(true);
      element?.requestFullscreen?.().catch(() => undefined);
    } else if (document.fullscreenElement === element) {
      void document.exitFullscreen();
    } else {
      setFullscreen(false);
      onEnded();
    }
  }
  return [fullscreen, request] as const;
}

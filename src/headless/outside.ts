import { listen } from "headless/listen";
import { useEventCallback } from "headless/refs";
import { useEffect, useMemo, useRef } from "react";

/** A finger that goes down may be about to scroll, so for touch the lift counts. */
const isPress = (event: PointerEvent) => (event.type === "pointerup") === (event.pointerType === "touch");

/**
 * Tells of presses in the document, when one is given, that don't pass an element with the handlers given back.
 * React's events pass through portals, so presses in those count as inside.
 */
export function usePressOutside(document: Document | undefined, onPress: (event: PointerEvent) => void) {
  const inside = useRef<Event>(undefined);
  const report = useEventCallback(onPress);
  useEffect(() => {
    if (!document) return;
    function watch(press: PointerEvent): void {
      if (!isPress(press)) return;
      // At the target React's capturing handlers have run, and no bubbling one could stop the event yet.
      const decide = (event: Event) => event === press && inside.current !== press && report(press);
      press.target?.addEventListener(press.type, decide, { once: true });
    }
    return listen(document, { pointerdown: watch, pointerup: watch }, { capture: true });
  }, [document, report]);
  return useMemo(() => {
    const mark = (event: { readonly nativeEvent: Event }) => {
      inside.current = event.nativeEvent;
    };
    return { onPointerDownCapture: mark, onPointerUpCapture: mark };
  }, []);
}

import { holdsFocus, tabLeaves, tabStops } from "headless/focus/elements";
import { listen } from "headless/listen";

/** The element that stands for an anchor in the tab order and for screen readers. */
export const controlOf = (anchor: HTMLElement): HTMLElement => tabStops(anchor).at(-1) ?? anchor;

/** A hint is drawn at the end of the page. This puts its links and buttons right after its anchor for the Tab key. */
export function joinTabOrder(anchor: HTMLElement, hint: HTMLElement): () => void {
  function enter(event: KeyboardEvent): void {
    const [first] = tabStops(hint);
    if (!first || event.key !== "Tab" || event.shiftKey || event.target !== controlOf(anchor)) return;
    event.preventDefault();
    first.focus();
  }

  function leave(event: KeyboardEvent): void {
    if (event.key !== "Tab" || !tabLeaves(hint, event)) return;
    // Forwards, the browser goes on from the anchor by itself.
    if (event.shiftKey) event.preventDefault();
    event.stopPropagation();
    controlOf(anchor).focus();
  }

  const stops = [listen(anchor, { keydown: enter }), listen(hint, { keydown: leave })];
  return () => {
    for (const stop of stops) stop();
    if (holdsFocus(hint)) controlOf(anchor).focus();
  };
}

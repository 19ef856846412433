import { focusedElement, holdsFocus } from "headless/focus/elements";
import { listen } from "headless/listen";
import { useElementEffect, useEventCallback } from "headless/refs";
import { windowOf } from "headless/window";
import { useCallback } from "react";
import type { RefObject } from "views";

/** Elements that a container has answered for; those around it then don't. */
const answered = new WeakSet<Element>();

const isUsable = (element: Element) => element.isConnected && !element.matches(":disabled");

function watchFocus(container: HTMLElement, onLost: () => void): () => void {
  const view = windowOf(container);
  let last = holdsFocus(container) ? focusedElement(view.document) : undefined;
  let frame = 0;

  function check(): void {
    const lost = last;
    const focused = focusedElement(view.document);
    if (!lost || (lost === focused && isUsable(lost))) return;
    last = undefined;
    if ((focused && focused !== lost) || isUsable(lost) || !container.isConnected || answered.has(lost)) return;
    answered.add(lost);
    // One that was just disabled still has it, and hears no key.
    focused?.blur();
    onLost();
  }

  function checkSoon(): void {
    view.cancelAnimationFrame(frame);
    if (last) frame = view.requestAnimationFrame(check);
  }

  // Not every browser sends a blur for an element that is taken out.
  const observer = new view.MutationObserver(checkSoon);
  observer.observe(container, { childList: true, subtree: true, attributeFilter: ["disabled"] });
  const stop = listen(container, {
    focusin: (event) => {
      last = event.target as HTMLElement;
      answered.delete(last);
    },
    focusout: checkSoon,
  });
  return () => {
    stop();
    observer.disconnect();
    view.cancelAnimationFrame(frame);
  };
}

/** The focused element was taken out of the page, or disabled. */
export function useFocusLost(container: RefObject, callback: () => void): void {
  const latest = useEventCallback(callback);
  useElementEffect(
    container,
    useCallback((element: HTMLElement) => watchFocus(element, latest), [latest]),
  );
}

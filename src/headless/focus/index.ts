import { listen } from "headless/listen";
import { useElementEffect, useEventCallback } from "headless/refs";
import { useCallback } from "react";
import type { RefObject } from "views";

export { useFocusLost } from "headless/focus/lost";
export { useFocusTrap } from "headless/focus/trap";

function addTabStop(element: HTMLElement) {
  if (element.tabIndex >= 0 || element.hasAttribute("tabindex")) return undefined;
  element.tabIndex = 0;
  return () => element.removeAttribute("tabindex");
}

/** Gives an element that can't take the focus a tab stop. */
export function useMakeFocusable(element: RefObject): void {
  useElementEffect(element, addTabStop);
}

/** One handler that calls all of them in turn. */
export function mergeHandlers<Event>(
  ...handlers: readonly (((event: Event) => void) | undefined)[]
): (event: Event) => void {
  return (event) => {
    for (const handler of handlers) handler?.(event);
  };
}

/** Takes Escape while the focus is inside the element. */
export function useEscape(element: RefObject, callback: () => void, { enabled = true } = {}): void {
  const keydown = useEventCallback((event: KeyboardEvent) => {
    if (event.key !== "Escape" || event.isComposing) return;
    event.stopPropagation();
    callback();
  });
  useElementEffect(
    element,
    useCallback((node: HTMLElement) => (enabled ? listen(node, { keydown }) : undefined), [enabled, keydown]),
  );
}

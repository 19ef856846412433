import { focusedElement } from "headless/focus/elements";
import { useElementEffect } from "headless/refs";
import { useWindow } from "headless/window";
import { useCallback, useMemo } from "react";
import type { RefObject } from "views";

/** For each open container, where its focus goes back to. */
const origins = new WeakMap<Element, readonly HTMLElement[]>();

/** The element, then the origins of the container around it: a menu's row is gone when the dialog it opened closes. */
function withOrigins(element: HTMLElement | undefined): readonly HTMLElement[] {
  if (!element) return [];
  let container: Element | null = element;
  while (container && !origins.has(container)) container = container.parentElement;
  return [element, ...((container && origins.get(container)) ?? [])];
}

/** When the container closes with the focus inside, the focus goes back to `opener`, by default to where it was. */
export function useReturnFocus(container: RefObject, open: boolean, opener?: HTMLElement): void {
  const { document } = useWindow();
  // Read while rendering: by the time effects run, a field inside may have taken the focus.
  const origin = useMemo(() => (open ? withOrigins(opener ?? focusedElement(document)) : []), [open, opener, document]);
  useElementEffect(
    container,
    useCallback(
      (element: HTMLElement) => {
        origins.set(element, origin);
        return () => {
          const focused = focusedElement(element.ownerDocument);
          if (focused && !element.contains(focused)) return;
          origin.find((candidate) => candidate.isConnected)?.focus({ preventScroll: true });
        };
      },
      [origin],
    ),
  );
}

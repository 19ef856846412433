import { isFocusable, tabbable } from "tabbable";

export function tabStops(container: Element): readonly HTMLElement[] {
  return tabbable(container) as HTMLElement[];
}

export function focusedElement(document: Document): HTMLElement | undefined {
  const { activeElement, body } = document;
  return activeElement && activeElement !== body ? (activeElement as HTMLElement) : undefined;
}

export function holdsFocus(container: Element): boolean {
  return container.contains(container.ownerDocument.activeElement);
}

/** The element or the ancestor that a press on it would focus. */
export function focusableAround(element: Element | null): Element | undefined {
  if (!element) return undefined;
  return isFocusable(element) ? element : focusableAround(element.parentElement);
}

/** Whether this press of Tab would take the focus out of the container. */
export function tabLeaves(container: Element, event: { readonly shiftKey: boolean }): boolean {
  const from = container.ownerDocument.activeElement;
  const onward = event.shiftKey ? Node.DOCUMENT_POSITION_PRECEDING : Node.DOCUMENT_POSITION_FOLLOWING;
  return !tabStops(container).some((stop) => from && from.compareDocumentPosition(stop) & onward);
}

/** Tab from the last stop goes to `first`, by default the first stop; Shift+Tab from the first goes to the last. */
export function loopTab(container: HTMLElement, event: KeyboardEvent, first?: HTMLElement | null): void {
  if (event.key !== "Tab" || event.defaultPrevented || !tabLeaves(container, event)) return;
  event.preventDefault();
  const stops = tabStops(container);
  ((event.shiftKey ? stops.at(-1) : (first ?? stops[0])) ?? container).focus();
}

/** Focuses what asks for it by "data-autofocus", else the container, unless the focus is inside already. */
export function takeFocus(container: HTMLElement, itself = false): void {
  if (holdsFocus(container)) return;
  const asking = itself ? null : container.querySelector<HTMLElement>("[data-autofocus]");
  (asking ?? container).focus({ preventScroll: true });
}

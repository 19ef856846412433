// Everything in px of the element's own window.
import type { Box } from "headless/positioning/core";
import { windowOf } from "headless/window";

export function windowBox(element: Element): Box {
  const { clientWidth, clientHeight } = element.ownerDocument.documentElement;
  return { left: 0, top: 0, width: clientWidth, height: clientHeight };
}

function paddingBox(element: Element): Box {
  const { left, top } = element.getBoundingClientRect();
  const { clientLeft, clientTop, clientWidth, clientHeight } = element;
  return { left: left + clientLeft, top: top + clientTop, width: clientWidth, height: clientHeight };
}

const styleOf = (element: Element) => windowOf(element).getComputedStyle(element);
const isPage = (element: Element) => element.matches("html, body");

/** What the element's insets are measured from; nothing while it isn't displayed. */
export function containingBox(element: HTMLElement): Box | undefined {
  if (element.getClientRects().length === 0) return undefined;
  const parent = element.offsetParent;
  if (!parent) return windowBox(element);
  if (isPage(parent) && styleOf(parent).position === "static") {
    const { scrollX, scrollY } = windowOf(element);
    return { ...windowBox(element), left: -scrollX, top: -scrollY };
  }
  const box = paddingBox(parent);
  return { ...box, left: box.left - parent.scrollLeft, top: box.top - parent.scrollTop };
}

function intersection(a: Box, b: Box): Box {
  const left = Math.max(a.left, b.left);
  const top = Math.max(a.top, b.top);
  const right = Math.min(a.left + a.width, b.left + b.width);
  const bottom = Math.min(a.top + a.height, b.top + b.height);
  return { left, top, width: right - left, height: bottom - top };
}

/** Where the element can be seen: the window, less what its ancestors clip, less `free` px on every side. */
export function visibleBox(element: HTMLElement, free = 0): Box {
  let box = windowBox(element);
  let ancestor = element.offsetParent;
  while (ancestor && !isPage(ancestor)) {
    const { overflow, position } = styleOf(ancestor);
    if (overflow !== "visible") box = intersection(box, paddingBox(ancestor));
    const outOfFlow = position === "fixed" || position === "absolute";
    ancestor = outOfFlow ? (ancestor as HTMLElement).offsetParent : ancestor.parentElement;
  }
  return { left: box.left + free, top: box.top + free, width: box.width - 2 * free, height: box.height - 2 * free };
}

/**
 * Calls `reposition` whenever the anchor has moved or it, the element or the window has a new size. No event tells of
 * every way to move, so it looks once per frame; floating things are few and short-lived.
 */
export function follow(anchor: Element, element: HTMLElement, reposition: () => void): () => void {
  const view = windowOf(element);
  let seen = "";
  let frame = 0;
  function look(): void {
    const { left, top, width, height } = anchor.getBoundingClientRect();
    const now = [
      left,
      top,
      width,
      height,
      element.offsetWidth,
      element.offsetHeight,
      view.innerWidth,
      view.innerHeight,
    ].join();
    if (now !== seen) reposition();
    seen = now;
    frame = view.requestAnimationFrame(look);
  }
  look();
  return () => view.cancelAnimationFrame(frame);
}

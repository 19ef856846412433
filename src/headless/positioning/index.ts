import { type Box, type Output, type Placing, pinnedStyle, place } from "headless/positioning/core";
import { containingBox, visibleBox } from "headless/positioning/geometry";
import type { Style } from "views";

export interface PositionOptions extends Placing {
  /** px that stay free at the edges of the window, 0 */
  readonly overflowDelta?: number;
  /** inset; translate and translate3d move it by a transform */
  readonly output?: Output;
}

function positionAt(anchor: Box, element: HTMLElement, options: PositionOptions): Style | undefined {
  const parent = containingBox(element);
  if (!parent) return undefined;
  // Not the bounding rectangle: an entrance may be scaling the element.
  const size = { width: element.offsetWidth, height: element.offsetHeight };
  const box = place(anchor, size, visibleBox(element, options.overflowDelta), options);
  return pinnedStyle(box, anchor, parent, options.output ?? "inset");
}

/** Style that puts the element beside another; nothing while it isn't displayed. */
export function positionAtAnchor(anchor: Element, element: HTMLElement, options: PositionOptions): Style | undefined {
  return positionAt(anchor.getBoundingClientRect(), element, options);
}

/** At a point of the window. A single corner is the element's own. */
export function positionAtCoordinate(
  point: { readonly x: number; readonly y: number },
  element: HTMLElement,
  options: PositionOptions,
): Style | undefined {
  const corner = typeof options.position === "string" ? options.position : options.position[1];
  const anchor = { left: point.x, top: point.y, width: 0, height: 0 };
  return positionAt(anchor, element, { ...options, position: [corner, corner] });
}

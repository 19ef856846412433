import { type Box, type Corner, place } from "headless/positioning/core";
import { containingBox, visibleBox } from "headless/positioning/geometry";
import { clamp } from "lib/number";

export type Placement = "top" | "bottom" | "left" | "right" | "bottom-start" | "bottom-end";

const CORNERS: Readonly<Record<Placement, Corner>> = {
  top: "top",
  bottom: "bottom",
  left: "left",
  right: "right",
  "bottom-start": "bottom-left",
  "bottom-end": "bottom-right",
};
/** px kept free at the window's edges, and between the arrow and the box's corners. */
const EDGE = 6;
const ARROW_INSET = 12;

const middle = ({ left, top, width, height }: Box) => ({ x: left + width / 2, y: top + height / 2 });

function isOutside(box: Box, view: Box): boolean {
  return (
    box.top + box.height < view.top ||
    box.left + box.width < view.left ||
    box.top > view.top + view.height ||
    box.left > view.left + view.width
  );
}

/** Puts the box beside its anchor, on the other side where there is no room, and points its arrow at the anchor. */
export function placeHint(
  anchor: HTMLElement,
  hint: HTMLElement,
  placement: Placement,
  distance: number,
  offset: number,
): void {
  const parent = containingBox(hint);
  if (!parent) return;
  const beside = placement === "left" || placement === "right";
  const rect = anchor.getBoundingClientRect();
  const [dx, dy] = beside ? [0, offset] : [offset, 0];
  const box = place(
    { left: rect.left + dx, top: rect.top + dy, width: rect.width, height: rect.height },
    { width: hint.offsetWidth, height: hint.offsetHeight },
    visibleBox(hint, EDGE),
    { position: CORNERS[placement], strategy: "corner-adjust", delta: beside ? [0, distance] : [distance, 0] },
  );
  const from = middle(rect);
  const to = middle(box);
  const [along, length] = beside ? [from.y - box.top, box.height] : [from.x - box.left, box.width];
  // Kept in the window, it would point at nothing once its anchor has scrolled away.
  hint.style.visibility = isOutside(rect, visibleBox(anchor)) ? "hidden" : "";
  hint.dataset.placement = beside ? (to.x < from.x ? "left" : "right") : to.y < from.y ? "top" : "bottom";
  hint.style.setProperty("--arrow", `${clamp(along, ARROW_INSET, length - ARROW_INSET)}px`);
  hint.style.left = `${Math.round(box.left - parent.left)}px`;
  hint.style.top = `${Math.round(box.top - parent.top)}px`;
}

import type { BlockId } from "model/types";
import type { Style } from "views";

/** Id of the element that holds the block's content. */
export function blockElementId(id: BlockId): string {
  return `block-${id}`;
}

/** A slide shows beside its thumbnail, and an id may stand in a page only once. */
export function contentId({
  block,
  preview,
}: {
  readonly block: { readonly id: BlockId };
  readonly preview?: boolean;
}) {
  return preview ? undefined : blockElementId(block.id);
}

/** Places an element at x, y in px; animate adds the change to its transition. */
export function absolutePositionStyle(style: Style, [x, y]: readonly [x: number, y: number], animate = false): Style {
  const transition = [style.transition, animate && "transform var(--time) var(--ease)"].filter(Boolean).join(", ");
  return {
    ...style,
    position: "absolute",
    willChange: "transform",
    transformOrigin: "100% 0%",
    // First in the list, so that a turn of the element doesn't turn its way too.
    transform: [`translate(${x}px, ${y}px)`, style.transform].filter(Boolean).join(" "),
    ...(transition && { transition }),
  };
}

import { absolutePositionStyle } from "components/slides/block/common";
import { clamp } from "lib/number";
import type { Style } from "views";

type Point = readonly [x: number, y: number];

/** Size of one place, px. */
export interface SortableGeometry {
  readonly axis: "x" | "y";
  readonly itemWidth: number;
  readonly itemHeight: number;
  readonly itemCount: number;
}

/** A drag over sortable lists, as far as placing the items needs it. */
export interface SortableDrag {
  /** Under the pointer. */
  readonly listId?: string;
  /** Of the pointer inside the grabbed item. */
  readonly grabOffset: Point;
  readonly grabbedKey: string;
  /** With the grabbed one, in the order of selection. */
  readonly draggedKeys: readonly string[];
  readonly lists: Readonly<
    Record<string, { readonly dropIndex?: number; readonly regionPoint?: Point; readonly pointer?: Point }>
  >;
}

/** Of the items in a stack, those that show behind the grabbed one. */
const FANNED_OUT = 4;

function slotSize({ axis, itemWidth, itemHeight }: SortableGeometry): number {
  if (axis !== "x" && axis !== "y") throw new Error(`No matching clause: ${axis}`);
  return axis === "x" ? itemWidth : itemHeight;
}

/** Of the grabbed item's corner, along the list and within it. */
function grabbedOffset({ grabOffset = [0, 0] }: SortableDrag, list: SortableGeometry, point: Point): number {
  const along = list.axis === "x" ? 0 : 1;
  return clamp(point[along] - grabOffset[along], 0, slotSize(list) * Math.max(list.itemCount - 1, 0));
}

/** Where the dragged items would land, for a pointer in page coordinates. */
export function trackPointer<Drag extends SortableDrag>(
  drag: Drag,
  list: SortableGeometry,
  region: Element | undefined,
  pointer: Point,
): Drag {
  if (!region || drag.listId === undefined) return drag;
  const { left, top } = region.getBoundingClientRect();
  const regionPoint: Point = [pointer[0] - left + region.scrollLeft, pointer[1] - top + region.scrollTop];
  const dropIndex = Math.round(grabbedOffset(drag, list, regionPoint) / slotSize(list));
  return {
    ...drag,
    lists: { ...drag.lists, [drag.listId]: { ...drag.lists[drag.listId], dropIndex, regionPoint, pointer } },
  };
}

/** Dragged items follow the pointer as a fanned stack. `index` of any other counts the items that stay, which make room for the stack. */
export function stackedItemStyle(
  drag: SortableDrag | undefined,
  list: SortableGeometry & { readonly id: string },
  index: number,
  key: string,
): {
  readonly dragging: boolean;
  /** On the grabbed item, when there are more. */
  readonly draggedCount?: number;
  readonly index: number;
  readonly style: Style;
} {
  const { dropIndex, regionPoint } = drag?.lists[list.id] ?? {};
  const size = slotSize(list);
  const base: Style = { [list.axis === "x" ? "width" : "height"]: size, transition: "background 0.1s" };
  const at = (offset: number): Point => (list.axis === "x" ? [offset, 0] : [0, offset]);
  if (!drag?.draggedKeys.includes(key)) {
    const makesRoom = drag?.listId === list.id && dropIndex !== undefined && index >= dropIndex;
    const style = absolutePositionStyle(base, at((index + Number(makesRoom)) * size), true);
    // Each item with a layer of its own makes every frame dearer, whatever else changes in the page.
    return { dragging: false, index, style: drag ? style : { ...style, willChange: undefined } };
  }
  const depth = drag.draggedKeys.filter((other) => other !== drag.grabbedKey).indexOf(key) + 1;
  const stacked: Style = {
    ...base,
    transform: `rotate(${-2.5 * depth}deg)`,
    zIndex: 100 - (depth + 1),
    background: "transparent",
    ...(depth > FANNED_OUT && { visibility: "hidden" }),
  };
  return {
    dragging: true,
    draggedCount: depth === 0 && drag.draggedKeys.length > 1 ? drag.draggedKeys.length : undefined,
    index,
    style: absolutePositionStyle(stacked, at(regionPoint ? grabbedOffset(drag, list, regionPoint) : index * size)),
  };
}

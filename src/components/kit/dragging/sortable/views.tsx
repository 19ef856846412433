/*
 * Draws a scrolling list of equally sized items, with elements only for those near the view, and
 * lets them be dragged to a new place. A press goes through `dragHandlerProps` to `start`,
 * movements go to `move`, and a release or cancel to `end`, which reports a drop to `onSort`; the
 * keys themselves are the caller's to reorder. While a drag runs, a frame loop scrolls near the
 * edges, and the resulting scroll event runs `move` again. Places are set as absolute styles, so
 * the elements' order in the page can lag behind the order shown.
 */
import { dragHandlerProps } from "components/kit/dragging/recognizer/dom";
import { nextScrollOffset, revealOffset } from "components/kit/dragging/sortable/auto-scroll";
import {
  type SortableDrag,
  type SortableGeometry,
  stackedItemStyle,
  trackPointer,
} from "components/kit/dragging/sortable/core";
import { attributes, classes } from "headless/attributes";
import { useEventCallback } from "headless/refs";
import { useWindow, windowOf } from "headless/window";
import { memo, useEffect, useLayoutEffect, useMemo, useRef, useState } from "react";
import type { Attributes, View } from "views";

type Point = readonly [x: number, y: number];

export interface SortableItemProps {
  readonly id: string;
  readonly index: number;
  readonly dragging: boolean;
  /** On the grabbed one, when there are more. */
  readonly draggedCount?: number;
}

interface SortableListProps extends Omit<Attributes, "onScroll" | "onDrop"> {
  readonly id: string;
  /** y */
  readonly axis?: "x" | "y";
  /** px along the axis */
  readonly itemSize: number;
  readonly keys: readonly string[];
  readonly item: View<SortableItemProps>;
  readonly selected?: ReadonlySet<string>;
  /** They are to stand before what is now at the index. */
  readonly onSort: (keys: readonly string[], index: number) => void;
  /** Scrolled into view. */
  readonly reveal?: string;
  readonly onRevealed?: (key: string) => void;
  readonly onMount?: (scroller: HTMLElement) => void;
  readonly onScroll?: (scrollTop: number) => void;
}

interface RunningDrag extends SortableDrag {
  /** Of the press, px from the list's near edge. */
  readonly start: number;
}

const AXES = {
  x: { along: 0, edge: "left", size: "clientWidth", scroll: "scrollLeft", across: "height" },
  y: { along: 1, edge: "top", size: "clientHeight", scroll: "scrollTop", across: "width" },
} as const;

/** Items drawn beyond each edge. */
const OVERSCAN = 1;
/** Longer than an item's way to its new place. */
const SETTLED_MS = 400;
/** Of a dragged stack no more show. */
const STACKED = 5;

function useSorting(
  { id, axis = "y", itemSize, keys, selected, onSort }: SortableListProps,
  region: HTMLElement | null,
) {
  const [drag, show] = useState<RunningDrag>();
  // The release may come before the last movement has been drawn.
  const latest = useRef(drag);
  const { along, edge, size, scroll } = AXES[axis];
  // The items that stay, numbered without the dragged ones; `dropIndex` counts in this list, not
  // in `keys`.
  const staying = drag ? keys.filter((key) => !drag.draggedKeys.includes(key)) : keys;
  // The whole stack takes one place, however many items it holds: of 10 keys with 3 dragged, 7 + 1
  // = 8 places are left.
  const geometryFor = (dragged: readonly string[]): SortableGeometry => ({
    axis,
    itemWidth: itemSize,
    itemHeight: itemSize,
    itemCount: keys.filter((key) => !dragged.includes(key)).length + Math.min(dragged.length, 1),
  });

  // The ref is written along with the state, because `move` and `end` may run again before React
  // has rendered.
  function set(next: RunningDrag | undefined): void {
    latest.current = next;
    show(next);
  }

  // Without a point it repeats the last one: after a scroll, a resting pointer is over another
  // part of the list.
  const move = useEventCallback((to?: Point) => {
    const pointer = to ?? latest.current?.lists[id]?.pointer;
    const before = latest.current;
    if (!before || !pointer) return;
    set(trackPointer(before, geometryFor(before.draggedKeys), region ?? undefined, pointer));
  });

  const start = useEventCallback((key: string, press: Point) => {
    if (!region) return;
    const fromEdge = press[along] - region.getBoundingClientRect()[edge];
    // How far into the item the press was. With items of 50 px, a press 130 px from the edge of a
    // list scrolled by 200 is at 330, and item 6 starts at 300, so 30. It serves for both
    // coordinates, as only the one along the axis is read.
    const inItem = fromEdge + region[scroll] - keys.indexOf(key) * itemSize;
    // A selected item brings the whole selection, in list order; an unselected one goes alone and
    // leaves the selection out.
    const draggedKeys = selected?.has(key) ? keys.filter((other) => selected.has(other)) : [key];
    set({ listId: id, grabbedKey: key, draggedKeys, grabOffset: [inItem, inItem], lists: {}, start: fromEdge });
    // Needs the drag set just before, and gives it a drop place even if the pointer goes no
    // further.
    move(press);
  });

  const end = useEventCallback((cancelled: boolean) => {
    const ended = latest.current;
    if (!ended) return;
    set(undefined);
    if (cancelled) return;
    // Turns a place among the staying items into an index in `keys`. With a b c d e and b, c
    // dragged, a, d, e stay: place 1 is d, so index 3; place 3 has no follower, so index 5, the
    // end.
    const follower = keys.filter((key) => !ended.draggedKeys.includes(key))[ended.lists[id]?.dropIndex ?? 0];
    onSort(ended.draggedKeys, follower === undefined ? keys.length : keys.indexOf(follower));
  });

  const scrollOn = useEventCallback((element: HTMLElement) => {
    const running = latest.current;
    const pointer = running?.lists[id]?.pointer;
    if (!running || !pointer) return;
    // The furthest offset is worked out for the list with the stack as one place, so dragging
    // several items shortens the way to scroll.
    const offset = nextScrollOffset({
      viewport: element[size],
      offset: element[scroll],
      maxOffset: Math.max(0, geometryFor(running.draggedKeys).itemCount * itemSize - element[size]),
      pointer: pointer[along] - element.getBoundingClientRect()[edge],
      start: running.start,
    });
    if (offset !== undefined) element[scroll] = offset;
  });

  // A boolean for the effect below, since `drag` is a new object at each movement and would
  // restart the frame loop every time.
  const isDragging = drag !== undefined;
  useEffect(() => {
    if (!isDragging || !region) return;
    const view = windowOf(region);
    // The loop goes on while the pointer rests, when no move events come. `frame` is overwritten
    // at each step so that the cleanup cancels the pending one.
    let frame = view.requestAnimationFrame(function step() {
      scrollOn(region);
      frame = view.requestAnimationFrame(step);
    });
    return () => view.cancelAnimationFrame(frame);
  }, [isDragging, region, scrollOn]);

  return { drag, staying, geometry: geometryFor(drag?.draggedKeys ?? []), start, move, end };
}

/** The places that are in view, or nearly. */
function usePlacesInView(region: HTMLElement | null, axis: "x" | "y", itemSize: number) {
  // An empty range until the layout effect has measured, which happens before the first paint.
  const [[first, end], setRange] = useState<readonly [number, number]>([0, 0]);
  const measure = useEventCallback(() => {
    if (!region) return;
    const offset = region[AXES[axis].scroll];
    // At offset 130 with items of 50 px and 200 px in view, this gives 2 - 1 = 1 and 7 + 1 = 8,
    // the end being exclusive.
    const from = Math.max(0, Math.floor(offset / itemSize) - OVERSCAN);
    const to = Math.ceil((offset + region[AXES[axis].size]) / itemSize) + OVERSCAN;
    // Returning the old array spares a render for scrolling that uncovers no further item.
    setRange((range) => (range[0] === from && range[1] === to ? range : [from, to]));
  });
  useLayoutEffect(() => {
    if (!region) return;
    const observer = new (windowOf(region).ResizeObserver)(measure);
    observer.observe(region);
    measure();
    return () => observer.disconnect();
  }, [region, measure]);
  return { first, end, measure };
}

/**
 * Whether the keys found in both lists stand in the same order; added and removed ones don't
 * count. From a b c to a x c the places are 0, 2, so yes; from a b c to c a they are 1, 0, so no.
 */
function keepsOrder(before: readonly string[], after: readonly string[]): boolean {
  const places = new Map(after.map((key, place) => [key, place]));
  const common = before.flatMap((key) => places.get(key) ?? []);
  return common.every((place, index) => index === 0 || place > (common[index - 1] ?? 0));
}

/**
 * The keys in the order of their elements, which assistive technology reads. An element that moves in the page loses
 * its pointer and its animation, so a new order waits until both are over.
 */
function useElementOrder(keys: readonly string[], isDragging: boolean): readonly string[] {
  const view = useWindow();
  const [order, setOrder] = useState(keys);
  const isSame = order === keys || keepsOrder(order, keys);
  // Additions and removals move no existing element, so they are taken over during the render,
  // without the wait.
  if (isSame && order !== keys) setOrder(keys);
  useEffect(() => {
    if (isSame || isDragging) return;
    // Keys that change again meanwhile start the wait anew.
    const timer = view.setTimeout(() => setOrder(keys), SETTLED_MS);
    return () => view.clearTimeout(timer);
  }, [isSame, isDragging, keys, view]);
  return isSame ? keys : order;
}

/** A scrolling list of things of one size, to be sorted singly or together. Only those in view are drawn. */
export const SortableList: View<SortableListProps> = (props) => {
  // What is left in `rest` ends up on the div, so `onSort`, which `useSorting` reads from the
  // props, is taken out here too.
  const {
    id,
    axis = "y",
    itemSize,
    keys,
    item,
    selected,
    reveal,
    onRevealed,
    onScroll,
    onMount,
    onSort,
    ...rest
  } = props;
  const [region, setRegion] = useState<HTMLElement | null>(null);
  const { drag, staying, geometry, start, move, end } = useSorting(props, region);
  const { size, scroll, across } = AXES[axis];
  // Spares the items whose props stay the same during a drag. Without `useMemo` each render would
  // make a new component type, and React would mount all items afresh.
  const Item = useMemo(() => memo(item), [item]);

  const mounted = useEventCallback((element: HTMLElement) => onMount?.(element));
  // Stands before `usePlacesInView`, whose layout effect therefore measures after `onMount` has
  // run and may have scrolled.
  useLayoutEffect(() => void (region && mounted(region)), [region, mounted]);
  const inView = usePlacesInView(region, axis, itemSize);
  const order = useElementOrder(keys, drag !== undefined);

  const show = useEventCallback((element: HTMLElement, key: string) => {
    const index = keys.indexOf(key);
    // An unknown key scrolls nothing, but is still reported as revealed.
    if (index >= 0) element[scroll] = revealOffset(index, itemSize, element[scroll], element[size]);
    // The scroll event comes only later, so the range is brought up to date at once.
    inView.measure();
    onRevealed?.(key);
  });
  useLayoutEffect(() => void (region && reveal !== undefined && show(region, reveal)), [region, reveal, show]);

  const handlersOf = (key: string) =>
    dragHandlerProps({
      onStart: (press) => start(key, [press.x, press.y]),
      onMove: (pointer) => move([pointer.x, pointer.y]),
      onEnd: () => end(false),
      onCancel: () => end(true),
    });

  // The grabbed item must keep its element, since the recognizer gets no `holder` here and cancels
  // once that element is gone. It may be far down the selection, so it is added apart from the
  // slice.
  const stack = drag ? new Set([drag.grabbedKey, ...drag.draggedKeys.slice(0, STACKED)]) : [];
  // Items past the drop place are drawn one place further on, so the one before the range may have
  // moved into view.
  const from = Math.max(0, inView.first - (drag ? 1 : 0));
  const shown = [
    ...staying.slice(from, inView.end).map((key, offset) => ({ key, place: from + offset })),
    ...[...stack].filter((key) => keys.includes(key)).map((key) => ({ key, place: keys.indexOf(key) })),
  ];
  // Sorted by the order of elements, not by place, so that React doesn't move the grabbed element
  // in the page.
  shown.sort((a, b) => order.indexOf(a.key) - order.indexOf(b.key));
  return (
    <div
      {...attributes(rest, `${id}-drag-region`, drag && "is-dragging-over")}
      ref={setRegion}
      style={{ position: "relative", overflow: axis === "y" ? "hidden auto" : "auto hidden" }}
      data-test-id={`droppable-${id}`}
      onScroll={(event) => {
        inView.measure();
        // The list has moved under the pointer, so the drop place is worked out again.
        move();
        onScroll?.(event.currentTarget.scrollTop);
      }}
    >
      <div style={{ width: 1, height: 1, [axis === "y" ? "height" : "width"]: geometry.itemCount * itemSize }} />
      {shown.map(({ key, place }) => {
        const { dragging, draggedCount, style } = stackedItemStyle(drag, { ...geometry, id }, place, key);
        return (
          <div
            key={key}
            className={classes(`${id}-drag-item`, dragging && "dragging", selected?.has(key) && "drag-item-selected")}
            style={{ ...style, top: 0, left: 0, [across]: "100%" }}
            {...handlersOf(key)}
          >
            <Item id={key} index={keys.indexOf(key)} dragging={dragging} draggedCount={draggedCount} />
          </div>
        );
      })}
    </div>
  );
};

import { observeSize } from "components/kit/hooks/size";
import { useElementEffect, useEventCallback } from "headless/refs";
import { clamp } from "lib/number";
import { useCallback, useLayoutEffect, useRef, useState } from "react";
import { flushSync } from "react-dom";

interface VirtualOptions {
  readonly itemCount: number;
  /** px */
  readonly itemSize: number;
  readonly horizontal?: boolean;
  /** Items beyond those in view on either side, 1 */
  readonly overscan?: number;
}

const NOTHING = { first: 0, end: 0 };

/**
 * Rows or columns of a long list, only those in view. The outer element scrolls; the inner one is given the length of
 * the whole list, and the caller places each item in it at `start`.
 */
export function useVirtualList({ itemCount, itemSize, horizontal = false, overscan = 1 }: VirtualOptions) {
  const outerRef = useRef<HTMLDivElement>(null);
  const innerRef = useRef<HTMLDivElement>(null);
  const [inView, setInView] = useState(NOTHING);

  /** px of the list: where the part in view starts, and its length. */
  const sight = ({ scrollLeft, scrollTop, clientWidth, clientHeight }: HTMLDivElement) =>
    horizontal ? ([scrollLeft, clientWidth] as const) : ([scrollTop, clientHeight] as const);
  const look = useEventCallback(() => {
    const [offset, length] = outerRef.current ? sight(outerRef.current) : [0, 0];
    const range = { first: Math.floor(offset / itemSize), end: Math.ceil((offset + length) / itemSize) };
    setInView((old) => (old.first === range.first && old.end === range.end ? old : range));
  });
  const scrollTo = useEventCallback((offset: number) =>
    outerRef.current?.scrollTo({ [horizontal ? "left" : "top"]: offset }),
  );
  /** Into the middle, or only as far as it needs to be in view. */
  const scrollToItem = useEventCallback(({ index, align }: { readonly index: number; readonly align?: "center" }) => {
    if (!outerRef.current) return;
    const [offset, length] = sight(outerRef.current);
    const [atStart, atEnd] = [index * itemSize, (index + 1) * itemSize - length];
    scrollTo(align === "center" ? (atStart + atEnd) / 2 : clamp(offset, atEnd, atStart));
  });

  useLayoutEffect(() => {
    const length = { [horizontal ? "width" : "height"]: `${itemCount * itemSize}px` };
    if (innerRef.current) Object.assign(innerRef.current.style, { position: "relative", ...length });
    look();
  }, [horizontal, itemCount, itemSize, look]);
  useElementEffect(
    outerRef,
    useCallback(
      (outer: HTMLDivElement) => {
        // Drawn with the frame that shows the new place, which would be empty else.
        const follow = () => flushSync(look);
        outer.addEventListener("scroll", follow, { passive: true });
        const stopObserving = observeSize(outer, look);
        return () => {
          outer.removeEventListener("scroll", follow);
          stopObserving();
        };
      },
      [look],
    ),
  );

  const first = Math.max(0, inView.first - overscan);
  const end = Math.min(itemCount, inView.end + overscan);
  return {
    items: Array.from({ length: Math.max(0, end - first) }, (_, place) => ({
      index: first + place,
      start: (first + place) * itemSize,
    })),
    outerRef,
    innerRef,
    scrollTo,
    scrollToItem,
  };
}

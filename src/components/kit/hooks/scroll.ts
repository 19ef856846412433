import { useVirtualizer } from "@tanstack/react-virtual";
import { useCallback, useLayoutEffect, useRef } from "react";

interface VirtualOptions {
  readonly itemCount: number;
  /** px */
  readonly itemSize: number;
  readonly horizontal?: boolean;
  /** Items beyond those in view on either side, 1 */
  readonly overscan?: number;
}

/**
 * Rows or columns of a long list, only those in view. The outer element scrolls; the inner one is given the length of
 * the whole list, and the caller places each item in it at `start`.
 */
export function useVirtualList({ itemCount, itemSize, horizontal = false, overscan = 1 }: VirtualOptions) {
  const outerRef = useRef<HTMLDivElement>(null);
  const innerRef = useRef<HTMLDivElement>(null);
  const virtualizer = useVirtualizer({
    count: itemCount,
    horizontal,
    overscan,
    getScrollElement: () => outerRef.current,
    estimateSize: () => itemSize,
  });

  const measuredFor = useRef(itemSize);
  useLayoutEffect(() => {
    if (measuredFor.current !== itemSize) virtualizer.measure();
    measuredFor.current = itemSize;
    const length = { [horizontal ? "width" : "height"]: `${itemCount * itemSize}px` };
    if (innerRef.current) Object.assign(innerRef.current.style, { position: "relative", ...length });
  });

  return {
    items: virtualizer.getVirtualItems().map(({ index, start, size }) => ({ index, start, size })),
    outerRef,
    innerRef,
    scrollTo: useCallback((offset: number) => virtualizer.scrollToOffset(offset), [virtualizer]),
    scrollToItem: useCallback(
      ({ index, align = "auto" }: { readonly index: number; readonly align?: "start" | "center" | "end" | "auto" }) =>
        virtualizer.scrollToIndex(index, { align }),
      [virtualizer],
    ),
  };
}

import { observeSize } from "components/kit/hooks/size";
import { isEqual } from "lib/equal";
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

/**
 * Rows or columns of a long list, only those in view. The outer element scrolls; the inner one is given the length of
 * the whole list, and the caller places each item in it at `start`.
 */
export function useVirtualList({ itemCount, itemSize, horizontal = false, overscan = 1 }: VirtualOptions) {
  const outerRef = useRef<HTMLDivElement>(null);
  const innerRef = useRef<HTMLDivElement>(null);
  const [[from, to], setInView] = useState<readonly [from: number, to: number]>([0, 0]);

  const measure = useCallback((): readonly [offset: number, length: number] => {
    const outer = outerRef.current;
    if (!outer) return [0, 0];
    return horizontal ? [outer.scrollLeft, outer.clientWidth] : [outer.scrollTop, outer.clientHeight];
  }, [horizontal]);

  const look = useCallback(() => {
    const [offset, length] = measure();
    const inView = [Math.floor(offset / itemSize), Math.ceil((offset + length) / itemSize)] as const;
    setInView((old) => (isEqual(old, inView) ? old : inView));
  }, [measure, itemSize]);

  useLayoutEffect(() => {
    const length = { [horizontal ? "width" : "height"]: `${itemCount * itemSize}px` };
    if (innerRef.current) Object.assign(innerRef.current.style, { position: "relative", ...length });
    look();
  }, [itemCount, itemSize, horizontal, look]);

  useLayoutEffect(() => {
    const outer = outerRef.current;
    if (!outer) return;
    // Drawn any later, the new rows would be missing for a frame.
    const follow = () => flushSync(look);
    outer.addEventListener("scroll", follow, { passive: true });
    const stopObserving = observeSize(outer, look);
    return () => {
      outer.removeEventListener("scroll", follow);
      stopObserving();
    };
  }, [look]);

  const scrollTo = useCallback(
    (offset: number) => {
      outerRef.current?.scrollTo({ [horizontal ? "left" : "top"]: offset });
      look();
    },
    [horizontal, look],
  );

  const scrollToItem = useCallback(
    ({ index, align = "auto" }: { readonly index: number; readonly align?: "center" | "auto" }) => {
      const [offset, length] = measure();
      const atStart = index * itemSize;
      const atEnd = atStart + itemSize - length;
      scrollTo(align === "center" ? (atStart + atEnd) / 2 : Math.min(Math.max(offset, atEnd), atStart));
    },
    [measure, itemSize, scrollTo],
  );

  const first = Math.max(0, from - overscan);
  const count = Math.max(0, Math.min(itemCount, to + overscan) - first);
  const items = Array.from({ length: count }, (_, place) => ({
    index: first + place,
    start: (first + place) * itemSize,
  }));
  return { items, outerRef, innerRef, scrollTo, scrollToItem };
}

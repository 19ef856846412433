import { useElementEffect, useEventCallback } from "headless/refs";
import { windowOf } from "headless/window";
import { useCallback, useLayoutEffect, useState } from "react";
import type { RefObject } from "views";

type Size = readonly [width: number, height: number];

/** Calls at once too, with the first frame; gives the way to stop. */
export function observeSize(element: Element, report: (size: DOMRectReadOnly) => void): () => void {
  const observer = new (windowOf(element).ResizeObserver)(([entry]) => entry && report(entry.contentRect));
  observer.observe(element);
  return () => observer.disconnect();
}

/** Measures an element; [width, height] in px once it is known. */
export function useResizeObserver(
  onResize?: (width: number, height: number) => void,
): readonly [ref: (node: HTMLElement | null) => void, size: Size | undefined] {
  const [node, setNode] = useState<HTMLElement | null>(null);
  const [size, setSize] = useState<Size>();
  const measured = useEventCallback(({ width, height }: DOMRectReadOnly) => {
    setSize((old) => (old?.[0] === width && old[1] === height ? old : [width, height]));
    onResize?.(width, height);
  });
  useLayoutEffect(() => (node ? observeSize(node, measured) : undefined), [node, measured]);
  return [setNode, size];
}

const SCALES = {
  fit: Math.min,
  cover: Math.max,
  "fit-width": (across: number) => across,
  "fit-height": (_across: number, down: number) => down,
};

/** px: the element's size, or the largest box of a ratio that fits into it, covers it, or takes its width or height. */
export function useFittedSize({
  ratio,
  mode = "fit",
}: {
  readonly ratio?: Size;
  readonly mode?: keyof typeof SCALES;
} = {}): {
  readonly ref: (node: HTMLElement | null) => void;
  readonly width?: number;
  readonly height?: number;
} {
  const [ref, size] = useResizeObserver();
  if (!size) return { ref };
  if (!ratio) return { ref, width: size[0], height: size[1] };
  const scale = SCALES[mode](size[0] / ratio[0], size[1] / ratio[1]);
  return { ref, width: ratio[0] * scale, height: ratio[1] * scale };
}

/** The element's text is cut off. */
export function useTextOverflow(ref: RefObject): boolean {
  const [cut, setCut] = useState(false);
  const measure = useEventCallback(() => {
    const element = ref.current;
    setCut(!!element && (element.scrollWidth > element.clientWidth || element.scrollHeight > element.clientHeight + 1));
  });
  // The text may change while the box stays as it is.
  useLayoutEffect(() => measure());
  useElementEffect(
    ref,
    useCallback((element: HTMLElement) => observeSize(element, measure), [measure]),
  );
  return cut;
}

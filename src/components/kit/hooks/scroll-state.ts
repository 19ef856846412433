/*
 * Tells whether an element is scrolled away from its top, going by the scroll events passed to
 * `onScroll`; `scrollToTop` does nothing until `ref` is attached.
 */
import { useCallback, useRef, useState } from "react";

export function useScrollState() {
  const ref = useRef<HTMLDivElement>(null);
  const [scrolled, setScrolled] = useState(false);
  const onScroll = useCallback((event: { readonly currentTarget: EventTarget | null }) => {
    setScrolled((event.currentTarget as Element).scrollTop > 0);
  }, []);
  const scrollToTop = useCallback(() => ref.current?.scrollTo({ top: 0 }), []);
  return { scrolled, onScroll, ref, scrollToTop };
}

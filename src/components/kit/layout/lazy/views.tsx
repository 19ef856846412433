/*
 * Renders the placeholder until an IntersectionObserver reports the wrapper in view, then the
 * children for good: `seen` never returns to false. Without a `root` the viewport counts.
 */
import { attributes } from "headless/attributes";
import { useMergedRefs } from "headless/refs";
import { windowOf } from "headless/window";
import { useEffect, useRef, useState } from "react";
import type { Attributes, Children, RefObject, View } from "views";

interface LazyProps extends Attributes<HTMLDivElement> {
  readonly placeholder?: Children;
  readonly root?: RefObject;
  readonly rootMargin?: string;
}

/** Its children are made when it first scrolls into view. */
export const Lazy: View<LazyProps> = ({ placeholder, root, rootMargin, ref, children, ...rest }) => {
  const element = useRef<HTMLDivElement>(null);
  const [seen, setSeen] = useState(false);
  useEffect(() => {
    // Once `seen` is set, the cleanup of the previous run has disconnected the observer and this
    // return keeps a new one from starting, so later changes of `root` or `rootMargin` have no
    // effect.
    if (seen || !element.current) return;
    const observer = new (windowOf(element.current).IntersectionObserver)(
      (entries) => entries.some((entry) => entry.isIntersecting) && setSeen(true),
      { root: root?.current, rootMargin },
    );
    observer.observe(element.current);
    return () => observer.disconnect();
  }, [seen, root, rootMargin]);
  return (
    <div {...attributes(rest)} ref={useMergedRefs(element, ref)}>
      {seen ? children : placeholder}
    </div>
  );
};

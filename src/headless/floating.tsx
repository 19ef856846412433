/*
 * Places an element at an anchor and keeps it there while it is open. A provider hands the anchor
 * and the position function down by context, and FloatingContent combines them with the open state
 * from OpenContext. Styles are written straight to the element, so following the anchor needs no
 * render.
 */
import { follow } from "headless/positioning/geometry";
import { useEventCallback, useMergedRefs } from "headless/refs";
import { hiddenUnless, OpenContext, Tag } from "headless/tag";
import { createContext, useContext, useEffect, useLayoutEffect, useRef } from "react";
import type { Attributes, RefObject, Style, View } from "views";

export interface Floating {
  readonly anchor: RefObject;
  readonly position: (anchor: HTMLElement, element: HTMLElement) => Style | undefined;
}

export const FloatingContext = createContext<Floating | undefined>(undefined);

/** Keeps the element at its anchor while it is open; gives the way to place it anew at once. */
export function useFloating(element: RefObject, open: boolean, { anchor, position }: Floating): () => void {
  const reposition = useEventCallback(() => {
    if (!open || !anchor.current || !element.current) return;
    Object.assign(element.current.style, position(anchor.current, element.current));
  });
  // Without dependencies, so each render places the element anew before the paint, also when only
  // its content or the position options have changed.
  useLayoutEffect(() => reposition());
  useEffect(() => {
    if (open && anchor.current && element.current) return follow(anchor.current, element.current, reposition);
  }, [open, anchor, element, reposition]);
  return reposition;
}

/** What a HoverPopover or a Scrubber shows. */
export const FloatingContent: View<Attributes & { as?: string; unmount?: boolean }> = ({
  unmount,
  ref,
  style,
  ...rest
}) => {
  const floating = useContext(FloatingContext);
  if (!floating) throw new Error("FloatingContent must stand inside a HoverPopover or a Scrubber.");
  const open = useContext(OpenContext);
  const element = useRef<HTMLElement>(null);
  const refs = useMergedRefs(element, ref);
  useFloating(element, open, floating);
  // Stands after the hooks, which must run in the same order whether open or not.
  if (unmount && !open) return null;
  return <Tag {...rest} ref={refs} {...hiddenUnless(open, { position: "absolute", ...style })} />;
};

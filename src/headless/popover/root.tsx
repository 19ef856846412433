/*
 * Holds whether a popover is open and shares that with its parts through context. While it is
 * open, a press outside, a focus that lands outside or Escape closes it. Outside is judged by
 * React's tree and not by the page's: React's handlers note the native event first, and a listener
 * on the document then compares its own event with the noted one.
 */
import { render } from "headless/attributes";
import { mergeHandlers, useFocusLost } from "headless/focus";
import { focusableAround } from "headless/focus/elements";
import { uniqueId } from "headless/id";
import { useDismissLayer } from "headless/layers";
import { listen } from "headless/listen";
import { usePressOutside } from "headless/outside";
import { PopoverContext, type PopoverState } from "headless/popover/context";
import { useEventCallback, useMergedRefs } from "headless/refs";
import { type As, OpenContext, Tag } from "headless/tag";
import { useWindow } from "headless/window";
import { createRef, type FocusEvent, useEffect, useRef, useState } from "react";
import type { Attributes, Ref, Render, View } from "views";

interface PopoverProps extends Omit<Attributes, "children"> {
  readonly as?: As;
  readonly defaultOpen?: boolean;
  readonly onOpened?: () => void;
  readonly onClosed?: () => void;
  readonly children: Render<PopoverState>;
}

const piece = (prefix: string) => ({ id: uniqueId(prefix), ref: createRef<HTMLElement>() });

/** Keeps whether it is open, for the parts inside; each part is rendered `as` what the caller says. */
export const Popover: View<PopoverProps> = ({ defaultOpen = false, onOpened, onClosed, ref, children, ...rest }) => {
  const { document } = useWindow();
  const [isOpen, setOpen] = useState(defaultOpen);
  // Made once and kept in state, so that ids and refs stay the same through all renderings; the
  // parts find each other by them.
  const [pieces] = useState(() => ({ toggle: piece("popover-toggle-"), panel: piece("popover-overlay-") }));
  const root = useRef<HTMLElement>(null);
  const focusInside = useRef<Event>(undefined);
  const focusToggle = () => pieces.toggle.ref.current?.focus();

  const open = useEventCallback(() => {
    setOpen(true);
    onOpened?.();
  });
  const close = useEventCallback((focus?: Ref) => {
    setOpen(false);
    // `null` passes the `typeof` test too, hence the `?.`; a callback ref holds no element and is
    // skipped. The focus moves before `onClosed` runs, so the caller's handler can still send it
    // elsewhere.
    if (typeof focus === "object") focus?.current?.focus();
    onClosed?.();
  });

  // Without a document, nothing is listened for while the popover is closed.
  const pressMarks = usePressOutside(isOpen ? document : undefined, (event) => {
    close();
    // A press on another field leaves the focus to that field. A press on bare page text has
    // nothing to focus, so the toggle gets it back.
    if (focusableAround(event.target as Element)) return;
    event.preventDefault();
    focusToggle();
  });
  useEffect(() => {
    // React handles `focusin` at its root container, below the document, so `markFocus` has
    // already run for a focus inside, including one in a portal.
    if (isOpen) return listen(document, { focusin: (event) => event !== focusInside.current && close() });
  }, [isOpen, document, close]);
  useFocusLost(root, focusToggle);
  // The parts take the key themselves while one of them has the focus; a field that was left gives it to nobody.
  useDismissLayer(isOpen, () => close(pieces.toggle.ref), "popover");

  const markFocus = (event: FocusEvent) => {
    focusInside.current = event.nativeEvent;
  };
  const state = { isOpen, open, close };
  return (
    <Tag {...rest} {...pressMarks} ref={useMergedRefs(root, ref)} onFocus={mergeHandlers(markFocus, rest.onFocus)}>
      <PopoverContext value={{ ...state, ...pieces }}>
        <OpenContext value={isOpen}>{render(children, state)}</OpenContext>
      </PopoverContext>
    </Tag>
  );
};

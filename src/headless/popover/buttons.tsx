/*
 * Turns clicks and keys on a popover's buttons into calls on its shared state. Toggle and closing
 * button both rest on one pressable element, which sends keys on as a click, so mouse and keyboard
 * end in the same `onPress`. While the popover is open, the toggle also leads Tab into the panel.
 */
import { render } from "headless/attributes";
import { mergeHandlers, useMakeFocusable } from "headless/focus";
import { tabStops } from "headless/focus/elements";
import { type PopoverState, usePopover } from "headless/popover/context";
import { useMergedRefs } from "headless/refs";
import { type As, Tag } from "headless/tag";
import { type KeyboardEvent, type MouseEvent, useRef } from "react";
import type { Attributes, Render, View } from "views";

type PressableProps = Attributes & { readonly as?: As };

/**
 * Acts as a button does, whatever it is rendered as: Enter at once, Space when it comes up. The focus returns to it when
 * what it opened closes. For somebody who has clicked it, Space is the page's key then, as for the next slide.
 */
const Pressable: View<PressableProps & { onPress: () => void }> = ({ as = "button", onPress, ref, ...rest }) => {
  const element = useRef<HTMLElement>(null);
  const isClicked = useRef(false);
  useMakeFocusable(element);

  function click(event: MouseEvent<HTMLElement>): void {
    event.preventDefault();
    // `detail` counts a pointer's clicks and is 0 for one made by `click()`, so Enter clears the
    // mark again.
    isClicked.current = event.detail > 0;
    // Only native form controls hold back clicks when disabled, so this check serves the other
    // elements. The default is already prevented, so a disabled link doesn't navigate either.
    if (rest.disabled) return;
    rest.onClick?.(event);
    onPress();
  }

  function keyDown(event: KeyboardEvent<HTMLElement>): void {
    if (event.key !== "Enter" && (event.key !== " " || isClicked.current)) return;
    // Without this a native button would add its own click to the one made below. A held Enter is
    // swallowed too, but clicks only once.
    event.preventDefault();
    event.stopPropagation();
    if (event.key === "Enter" && !event.repeat) event.currentTarget.click();
  }

  function keyUp(event: KeyboardEvent<HTMLElement>): void {
    if (event.key === " ") {
      event.preventDefault();
      event.currentTarget.click();
    } else rest.onKeyUp?.(event);
  }

  return (
    <Tag
      as={as}
      {...(as === "button" ? { type: "button" } : { role: "button" })}
      {...rest}
      ref={useMergedRefs(element, ref)}
      onClick={click}
      onKeyDown={mergeHandlers(keyDown, rest.onKeyDown)}
      onKeyUp={keyUp}
    />
  );
};

export const PopoverButton: View<
  Omit<PressableProps, "children"> & { children?: Render<Pick<PopoverState, "isOpen">> }
> = ({ ref, children, ...rest }) => {
  const { isOpen, open, close, toggle, panel } = usePopover();

  function keyDown(event: KeyboardEvent): void {
    if (!isOpen) return;
    // Tab jumps to the panel's first stop wherever the panel stands in the page. If it has none,
    // the key is left to the browser.
    const first = event.key === "Tab" && !event.shiftKey && panel.ref.current && tabStops(panel.ref.current)[0];
    if (first) {
      event.preventDefault();
      event.stopPropagation();
      first.focus();
    } else if (event.key === "Escape") {
      // Kept from the layer listener on the root element, so that the same press can't dismiss
      // something there as well.
      event.stopPropagation();
      close(toggle.ref);
    }
  }

  // `aria-controls` is set while the panel is open or still in the page but hidden; an unmounted
  // panel has left no element with that id.
  return (
    <Pressable
      {...rest}
      id={toggle.id}
      ref={useMergedRefs(toggle.ref, ref)}
      aria-expanded={rest.disabled ? undefined : isOpen}
      aria-controls={isOpen || panel.ref.current?.hidden ? panel.id : undefined}
      onPress={() => (isOpen ? close(toggle.ref) : open())}
      onKeyDown={mergeHandlers(keyDown, rest.onKeyDown)}
    >
      {render(children, { isOpen })}
    </Pressable>
  );
};

/** Also for the options of a list: choosing closes it. */
export const PopoverCloseButton: View<PressableProps> = (props) => {
  const { close, toggle } = usePopover();
  return <Pressable {...props} onPress={() => close(toggle.ref)} />;
};

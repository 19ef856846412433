/*
 * Places a menu at a point, takes the focus into it and hands it back when the menu goes. A layout
 * effect measures the drawn list, corrects its place and remembers the focused element; the rows
 * then call back through `MenuActions` to return the focus, step sideways or close. Presses on the
 * veil, dismissal and a resize all end in the same `close`.
 */
import type { OpenContextMenu } from "app/frame/menu/core";
import { MenuActions, MenuList } from "components/frame/context-menu/list";
import { menuPlace, windowSize } from "components/frame/context-menu/placement";
import { useInnerClickGuard } from "headless/double-click";
import { useDismissLayer } from "headless/layers";
import { listen } from "headless/listen";
import { useEventCallback } from "headless/refs";
import { useWindow } from "headless/window";
import { type MouseEvent, useEffect, useLayoutEffect, useRef, useState } from "react";
import type { View } from "views";
import "./styles.css";

interface PopupProps extends OpenContextMenu {
  /** x is its right edge. */
  readonly alignRight?: boolean;
  readonly onClose: () => void;
  /** An arrow key that leads out of the menu, to its neighbour in a menu bar. */
  readonly onSideways?: (step: 1 | -1) => void;
}

/** A menu at a point of the window, over a veil that takes every other press. */
export const MenuPopup: View<PopupProps> = ({ items, x, y, alignRight, onClose, onSideways }) => {
  const window = useWindow();
  const menu = useRef<HTMLDivElement>(null);
  const before = useRef<Element>(null);
  const [place, setPlace] = useState({ left: x, top: y });

  // Does nothing once the focus has left the menu, so an element focused by the chosen item keeps
  // it.
  const giveFocusBack = useEventCallback(() => {
    if (!menu.current?.contains(window.document.activeElement)) return;
    if (before.current instanceof window.HTMLElement) before.current.focus({ preventScroll: true });
  });

  // Runs before the browser paints, so the menu is not seen at its uncorrected place.
  useLayoutEffect(() => {
    const element = menu.current;
    if (!element) return undefined;
    const size = { width: element.clientWidth, height: element.clientHeight };
    // With `alignRight`, an x of 500 and a width of 200 give a left edge of 300.
    setPlace(menuPlace(alignRight ? x - size.width : x, y, size, windowSize(element)));
    // Has to be read before the next line moves the focus, or the menu would remember itself.
    before.current = element.ownerDocument.activeElement;
    element.querySelector<HTMLElement>("[role=menu]")?.focus({ preventScroll: true });
    return giveFocusBack;
  }, [x, y, alignRight, giveFocusBack]);

  const close = useEventCallback(onClose);
  const guardDoubleClick = useInnerClickGuard(window);
  useDismissLayer(true, close, "nested-popover");
  // The place is not worked out again on a resize, so the menu closes instead.
  useEffect(() => listen(window, { resize: close }), [window, close]);

  // A right press on the veil gets here through the contextmenu event, not through its mousedown.
  function closeInstead(event: MouseEvent) {
    event.preventDefault();
    event.stopPropagation();
    close();
  }

  return (
    <MenuActions value={{ close, giveFocusBack, sideways: onSideways }}>
      <div
        aria-hidden="true"
        className="context-menu-overlay"
        onMouseDown={(event) => (event.button === 2 ? event.preventDefault() : closeInstead(event))}
        onContextMenu={closeInstead}
      />
      {/* biome-ignore lint/a11y/noStaticElementInteractions: only keeps the browser's own menu away */}
      <div
        ref={menu}
        className="context-menu-place"
        data-test-id="context-menu"
        data-floating
        data-returns-focus
        style={place}
        onClickCapture={guardDoubleClick}
        onContextMenu={closeInstead}
      >
        <MenuList items={items} />
      </div>
    </MenuActions>
  );
};

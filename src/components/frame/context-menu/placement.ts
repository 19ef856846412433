interface Size {
  readonly width: number;
  readonly height: number;
}

const TOP_MARGIN = 10;
/** How much of an upward submenu lies below its parent's top. */
const OVERLAP = 27;
const GAP = 2;

/** Where a menu that was asked for at a point goes: upward and to the left when it would leave the window. */
export function menuPlace(x: number, y: number, menu: Size, window: Size): { left: number; top: number } {
  return {
    left: x + menu.width > window.width ? x - menu.width : x,
    top: y + menu.height > window.height ? Math.max(y - menu.height, TOP_MARGIN) : y,
  };
}

/** From its parent's top left corner; what is missing stays as the style sheet has it. */
export function submenuPlace(
  parent: Pick<DOMRect, "top" | "right">,
  submenu: Size,
  window: Size,
): { left?: number; top?: number } {
  return {
    left: submenu.width > window.width - parent.right ? -(submenu.width + GAP) : undefined,
    top: submenu.height > window.height - parent.top ? OVERLAP - submenu.height : undefined,
  };
}

export function windowSize(element: Element): Size {
  const view = element.ownerDocument.defaultView ?? window;
  return { width: view.innerWidth, height: view.innerHeight };
}

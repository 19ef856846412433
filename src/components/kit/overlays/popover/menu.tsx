/*
 * Draws an open popover, keeps it placed beside its trigger or at a point, and handles the focus,
 * keys and presses inside it. Placing works through custom properties on the outer layer: place
 * measures the inner menu, asks menu-place for a position, and writes the results where the menu's
 * styles inherit them. Since the limit on height changes what is measured, that happens in two
 * passes. Mounting places the menu first, then scrolls to the chosen row and starts following the
 * target; the focus comes in a later effect. React passes events of a nested popover through here
 * too, so handlers check where an event began.
 */
import { endMeasures } from "app/services/performance";
import { leavesKeysToMenu, walkRows } from "components/kit/overlays/popover/menu-keys";
import {
  type MenuPlace,
  type MenuPlacing,
  placeAtPoint,
  placeAtTrigger,
} from "components/kit/overlays/popover/menu-place";
import { themeAround } from "components/kit/overlays/popover/theme";
import { classes } from "headless/attributes";
import { useInnerClickGuard } from "headless/double-click";
import { loopTab, tabStops, takeFocus } from "headless/focus/elements";
import { useFocusLost } from "headless/focus/lost";
import { useReturnFocus } from "headless/focus/return";
import { useDismissLayer } from "headless/layers";
import { listen } from "headless/listen";
import { follow, windowBox } from "headless/positioning/geometry";
import { useEventCallback } from "headless/refs";
import { windowOf } from "headless/window";
import { type KeyboardEvent, type MouseEvent, useEffect, useLayoutEffect, useRef, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, ClassName, Style, View } from "views";
import "./menu.css";

export interface MenuProps extends MenuPlacing {
  readonly content: Children;
  /** Stands inside another named popover and has an open state of its own. */
  readonly nested?: boolean;
  /** Stays in sight behind a nested one. */
  readonly showsBehindNested?: boolean;
  /** A click inside closes it. */
  readonly closeOnClick?: boolean;
  /** All sizes in px. */
  readonly width?: number;
  /**
   * A fixed height, still cut to the room there is; it takes precedence over maxHeight as the
   * limit.
   */
  readonly height?: number;
  readonly minWidth?: number;
  readonly maxWidth?: number;
  readonly maxHeight?: number;
  /**
   * Takes precedence over width.
   */
  readonly matchTriggerWidth?: boolean;
  readonly className?: ClassName;
  /** true */
  readonly padding?: boolean;
  /** dropin */
  readonly entrance?: "dropin" | "slidein";
  readonly reverse?: boolean;
  readonly layerStyle?: Style;
  readonly onTop?: boolean;
  /** Leaves the focus where it is. */
  readonly noAutoFocus?: boolean;
  /** true: lists inside scroll by the wheel, the page never does */
  readonly scrollInside?: boolean;
  /** Keys that the global shortcuts leave alone while the focus is inside, "*" for all; "escape enter up down left right" */
  readonly overrideShortcuts?: string;
  readonly overrideShortcutsExceptions?: string;
  readonly onKeyDown?: (event: KeyboardEvent) => void;
  /**
   * Replaces the menu's own handling of a press altogether, unlike onKeyDown, which runs before
   * it.
   */
  readonly onMouseDown?: (event: MouseEvent) => void;
}

interface OpenMenuProps extends MenuProps {
  readonly id: string;
  /** The element around the trigger. */
  readonly target: HTMLElement;
  readonly point?: readonly [x: number, y: number];
  /**
   * Like a point, it means that no trigger is remembered for the focus to go back to.
   */
  readonly unasked?: boolean;
  readonly close: () => void;
}

/**
 * With an exact width the minimum falls to 0 and the maximum to the window's width, unless the
 * caller gives others. A height of 400 with a --room of 389px ends up 389px high.
 */
function sizeStyle({ width, height, minWidth, maxWidth, maxHeight, matchTriggerWidth }: MenuProps): Style {
  const exact = matchTriggerWidth ? "var(--trigger-width)" : width;
  const limit = height ?? maxHeight;
  return {
    width: exact,
    height,
    minWidth: minWidth ?? (exact && 0),
    maxWidth: maxWidth ? `min(${maxWidth}px, 100vw)` : exact && "100vw",
    maxHeight: limit && `min(${limit}px, var(--room))`,
  };
}

/**
 * Reads and writes alternate on purpose: each offsetWidth or offsetHeight reflects the properties
 * set just before it.
 */
function place(layer: HTMLElement, menu: HTMLElement, props: OpenMenuProps): void {
  const trigger = props.target.getBoundingClientRect();
  const window = windowBox(menu);
  const set = (name: string, px: number) => layer.style.setProperty(name, `${px}px`);
  function placeWith(height: number): MenuPlace {
    const size = { width: menu.offsetWidth, height };
    return props.point ? placeAtPoint(props.point, size, window, props) : placeAtTrigger(trigger, size, window, props);
  }
  // One that fills its room may want more. Lifting the limit to measure would lose how far its lists have scrolled.
  const wantedHeight = () =>
    menu.offsetHeight >= Number.parseInt(layer.style.getPropertyValue("--room"), 10)
      ? window.height
      : menu.offsetHeight;

  // Comes before any measuring, because the menu's width may be var(--trigger-width).
  set("--trigger-width", Math.round(trigger.width));
  // A first pass for the limit alone. On the first call --room is empty, parseInt gives NaN and
  // the comparison fails, so the menu's own height counts.
  set("--room", placeWith(wantedHeight()).maxHeight);
  // Measured again under the new limit. A menu that fills a room of 389 above a trigger at 400
  // counts as window-high, so its top is 400 - 5 - 389 = 6.
  const { left, top, maxHeight } = placeWith(wantedHeight());
  set("--room", maxHeight);
  set("--left", left);
  set("--top", top);
  // Nonzero only where the menu begins higher than its trigger.
  set("--hung-height", top < trigger.top ? menu.offsetHeight : 0);
}

function holdPageStill(document: Document, scrollInside: boolean): () => void {
  function wheel(event: WheelEvent): void {
    if (!scrollInside || !(event.target as Element).closest?.(".popover")) event.preventDefault();
  }
  // Browsers treat wheel listeners on the document as passive by default, and preventDefault would
  // do nothing in one.
  return listen(document, { wheel }, { passive: false });
}

/** The open part of a named popover. */
export const Menu: View<OpenMenuProps> = (props) => {
  const { target, point, unasked, close, nested, noAutoFocus, scrollInside = true, padding = true } = props;
  const layer = useRef<HTMLDivElement>(null);
  const menu = useRef<HTMLDivElement>(null);
  const [placed, setPlaced] = useState(false);
  // Looked up once, at the first render, so later changes in the target don't alter where the
  // focus returns.
  const [trigger] = useState(() => (point || unasked ? undefined : tabStops(target)[0]));
  // A nested popover is open and this is not it. The menu is then hidden unless showsBehindNested
  // is set, and a press in it closes the nested one.
  const covered = useSub("popover/nested") !== undefined && !nested;

  const reposition = useEventCallback(() => {
    if (layer.current && menu.current) place(layer.current, menu.current, props);
  });
  // Serves both the opening and a lost focus, so noAutoFocus turns off both.
  const focusInside = useEventCallback(() => {
    if (menu.current && !noAutoFocus) takeFocus(menu.current);
  });
  // Has no dependency list: any render may change the content's size, so each one places the menu
  // again before the browser paints.
  useLayoutEffect(() => reposition());
  // Must stay below the placing effect: the chosen row can be scrolled into view properly only
  // once the menu has its limited height.
  useLayoutEffect(() => {
    setPlaced(true);
    menu.current?.querySelector(".popover-item.highlight")?.scrollIntoView({ block: "nearest" });
    if (menu.current) return follow(target, menu.current, reposition);
  }, [target, reposition]);
  useEffect(() => {
    focusInside();
    // Ends the measure that NamedPopover starts under this name when its trigger is clicked.
    endMeasures("popover-shown");
  }, [focusInside]);
  useEffect(() => holdPageStill(target.ownerDocument, scrollInside), [target, scrollInside]);
  useDismissLayer(true, close, nested ? "nested-popover" : "popover", target.ownerDocument);
  useFocusLost(menu, focusInside);
  useReturnFocus(menu, true, trigger);
  const guardDoubleClick = useInnerClickGuard(windowOf(target));

  function keyDown(event: KeyboardEvent<HTMLElement>): void {
    props.onKeyDown?.(event);
    const from = event.target as Element;
    // Keys of a nested popover pass here too.
    if (event.defaultPrevented || !event.currentTarget.contains(from)) return;
    loopTab(event.currentTarget, event.nativeEvent);
    // A text field inside fails the first test, so Home still moves its caret. A key that was
    // taken is prevented, or the arrows would scroll the menu as well.
    if (leavesKeysToMenu(from) && walkRows(event.currentTarget, event.key)) event.preventDefault();
  }

  function mouseDown(event: MouseEvent<HTMLElement>): void {
    if (props.onMouseDown) {
      props.onMouseDown(event);
      return;
    }
    // Without the contains check, a press inside the nested popover would bubble here through
    // React and close it.
    if (covered && event.currentTarget.contains(event.target as Element)) dispatch(["popover/close-nested"]);
    event.stopPropagation();
  }

  function click(event: MouseEvent): void {
    // Else a click in a nested popover would reach the outer menu and close that too, if it has
    // closeOnClick.
    event.stopPropagation();
    guardDoubleClick();
    if (props.closeOnClick) close();
  }

  return (
    <div
      ref={layer}
      className={classes("popover-layer", props.onTop && "on-top")}
      style={props.layerStyle}
      data-floating
      data-theme={themeAround(target)}
    >
      <div
        ref={menu}
        id={props.id}
        role="dialog"
        aria-labelledby={target.id}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: it holds the focus until a row has it, and scrolls by keys
        tabIndex={0}
        data-test-id="popover-contents-wrapper"
        data-override-shortcuts={props.overrideShortcuts ?? "escape enter up down left right"}
        data-override-shortcuts-exceptions={props.overrideShortcutsExceptions}
        className={classes("popover", props.className, [
          props.entrance === "slidein" ? "slide-in-animation" : "drop-in-animation",
          props.reverse && "reverse",
          !placed && "hidden",
          !padding && "no-padding",
        ])}
        style={{ ...sizeStyle(props), visibility: covered && !props.showsBehindNested ? "hidden" : undefined }}
        onKeyDown={keyDown}
        onMouseDown={mouseDown}
        onClick={click}
        onContextMenu={(event) => {
          event.preventDefault();
          event.stopPropagation();
        }}
      >
        {props.content}
      </div>
    </div>
  );
};

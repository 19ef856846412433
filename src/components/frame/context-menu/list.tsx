/*
 * Draws a menu as a list of rows, where a submenu is another list inside its parent's row, and
 * turns pointer and keys into choices. A key goes first to the focused row, then to its list, and
 * from a submenu on to the parent row; whoever handles it stops it there. What a choice does to
 * the surrounding menu comes through the `MenuActions` context, so the same rows work in a popup
 * or alone. Each row keeps its own open state, changed late by the pointer and at once by a click
 * or key.
 */
import { acceleratorKeys, type MenuItem } from "app/frame/menu/core";
import { canChoose } from "app/frame/menu/fx";
import { isMac } from "app/frame/shortcuts/keyboard";
import { submenuPlace, windowSize } from "components/frame/context-menu/placement";
import { SvgIcon } from "components/kit/icon/views";
import { classes } from "headless/attributes";
import { createContext, type KeyboardEvent, use, useEffect, useRef, useState } from "react";
import { flushSync } from "react-dom";
import { dispatch, dispatchSync } from "store/events";
import type { Ref, Style, View } from "views";
import "./styles.css";

const HOVER_MS = 150;

interface Actions {
  readonly close: () => void;
  /** Items act on the field that had the focus before the menu. */
  readonly giveFocusBack?: () => void;
  /**
   * 1 leads to the next menu and -1 to the one before; where it is missing, these arrow keys are
   * swallowed without effect.
   */
  readonly sideways?: (step: 1 | -1) => void;
}

/**
 * A list with no provider around it can still close the menu, but gives no focus back and has no
 * neighbours.
 */
export const MenuActions = createContext<Actions>({ close: () => dispatch(["context-menu/close"]) });

/** Follows the pointer a little late, so that passing over an item opens nothing and slipping off closes nothing. */
function useHoverDelay() {
  const [active, setActive] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // A row can go away while its timer runs; this stops the late state change.
  useEffect(() => () => clearTimeout(timer.current), []);
  // Each call replaces the one still waiting, so leaving and coming back within 150 ms leaves the
  // submenu as it was.
  function soon(next: boolean) {
    clearTimeout(timer.current);
    timer.current = setTimeout(setActive, HOVER_MS, next);
  }
  // Drops a waiting hover change that would otherwise undo this one, and renders before returning,
  // so the caller can move the focus into the opened submenu.
  function now(next: boolean) {
    clearTimeout(timer.current);
    flushSync(() => setActive(next));
  }
  return { active, soon, now };
}

/**
 * An item's event wins over its `onChoose`, and the `dispatchSync` flag counts only together with
 * an event.
 */
function run({ dispatchEvent, dispatchSync: inGesture, onChoose }: MenuItem): void {
  if (!dispatchEvent) onChoose?.();
  else if (inGesture) dispatchSync(dispatchEvent);
  else dispatch(dispatchEvent);
}

/**
 * Submenus lie inside rows, so without `:scope >` their rows would be counted too. Separators are
 * left out, items that are off are not.
 */
const rowsOf = (list: Element | null) => [
  ...(list?.querySelectorAll<HTMLElement>(":scope > .context-menu-item") ?? []),
];

const Shortcut: View<{ accelerator: string }> = ({ accelerator }) => (
  <div className="context-menu-shortcut" data-test-id="context-menu--list-menu-shortcut">
    {acceleratorKeys(accelerator, isMac()).map((key) => (
      <span key={key} className="context-menu-shortcut-item key">
        {key}
      </span>
    ))}
  </div>
);

const Row: View<{ item: MenuItem }> = ({ item }) => {
  const actions = use(MenuActions);
  const hover = useHoverDelay();
  const row = useRef<HTMLDivElement>(null);
  const submenu = useRef<HTMLDivElement>(null);
  const [place, setPlace] = useState<Style>();
  const off = !canChoose(item);

  // Runs for every row the pointer enters; one without a submenu has no ref and stops here. In a
  // window 1000 wide, a row ending at 900 with a submenu 150 wide gets left -152, since 150
  // exceeds the 100 that remain.
  function placeSubmenu() {
    if (!row.current || !submenu.current) return;
    const size = { width: submenu.current.offsetWidth, height: submenu.current.offsetHeight };
    setPlace(submenuPlace(row.current.getBoundingClientRect(), size, windowSize(row.current)));
  }

  // A parent row only opens its submenu, and by key the focus also moves to the first row in it.
  // An item that is off does nothing and leaves the menu open.
  function choose(byKey: boolean) {
    if (item.submenu) {
      placeSubmenu();
      hover.now(true);
      if (byKey) rowsOf(submenu.current)[0]?.focus();
    } else if (!off && (item.dispatchEvent !== undefined || item.onChoose)) {
      // Must precede `run`, which may act on the focused field. As the focus is then outside the
      // menu, closing does not move it again, even if the item took it elsewhere.
      actions.giveFocusBack?.();
      run(item);
      actions.close();
    }
  }

  function onKeyDown(event: KeyboardEvent) {
    // Keys pressed in the submenu bubble up to here as well; this tells them from the row's own.
    const own = event.target === row.current;
    if (own && (event.key === "Enter" || event.key === " " || (event.key === "ArrowRight" && item.submenu))) {
      // Held down, the key that opened a menu must not choose from it.
      if (!event.repeat) choose(true);
    } else if (!own && (event.key === "ArrowLeft" || event.key === "Escape")) {
      // The focus leaves the submenu before it closes, so it is never left on a row of a closed
      // list.
      row.current?.focus();
      hover.now(false);
    } else return;
    event.preventDefault();
    event.stopPropagation();
  }

  // Spread after the plain role below, so it replaces that role for checkboxes.
  const role = item.type === "checkbox" ? { role: "menuitemcheckbox", "aria-checked": Boolean(item.checked) } : {};
  return (
    <div
      ref={row}
      role="menuitem"
      {...role}
      tabIndex={-1}
      aria-disabled={off || undefined}
      aria-haspopup={item.submenu && "menu"}
      aria-expanded={item.submenu && hover.active}
      className={classes(
        "context-menu-item",
        hover.active && "active",
        item.submenu && "has-children",
        item.checked && "highlight",
        item.itemClass,
      )}
      data-test-id="context-menu--list-menu-item"
      onMouseEnter={() => {
        placeSubmenu();
        hover.soon(true);
      }}
      onMouseLeave={() => hover.soon(false)}
      onClick={(event) => {
        // A click in a submenu would otherwise reach the parent row too and open the submenu
        // again.
        event.stopPropagation();
        choose(false);
      }}
      onKeyDown={onKeyDown}
    >
      <div className="context-menu-label-container" data-test-id="context-menu--list-menu-icon">
        {item.iconView ?? (item.icon && <img src={item.icon} alt="" />)}
        <span className="truncate">{item.label}</span>
      </div>
      {item.checked && <SvgIcon name="checkmark" size="small" className="action" />}
      {item.accelerator && <Shortcut accelerator={item.accelerator} />}
      {item.submenu && <SvgIcon name="arrow-round-right" size="small" />}
      {item.submenu && <MenuList nested ref={submenu} items={item.submenu} style={place} />}
    </div>
  );
};

/**
 * The index is -1 while the list itself has the focus, so ArrowDown gives the first row and
 * ArrowUp the last. Both wrap: of three rows, (2 + 1) % 3 is 0, and 0 - 1 picks the last.
 */
function nextRow(rows: readonly HTMLElement[], focused: EventTarget, key: string): HTMLElement | undefined {
  const index = rows.indexOf(focused as HTMLElement);
  if (key === "ArrowDown") return rows[(index + 1) % rows.length];
  if (key === "ArrowUp") return rows.at(Math.max(index, 0) - 1);
  if (key === "Home" || key === "End") return rows.at(key === "Home" ? 0 : -1);
  // Typing a letter looks below the focused row first, then from the top, so repeating it walks
  // through the matches. Named keys such as Shift are longer than one character and find nothing.
  const after = [...rows.slice(index + 1), ...rows];
  return key.length === 1
    ? after.find((row) => row.textContent.toLowerCase().startsWith(key.toLowerCase()))
    : undefined;
}

interface ListProps {
  readonly items: readonly MenuItem[];
  readonly nested?: boolean;
  readonly ref?: Ref<HTMLDivElement>;
  readonly style?: Style;
}

/** The list alone. */
export const MenuList: View<ListProps> = ({ items, nested, ...rest }) => {
  const actions = use(MenuActions);

  function onKeyDown(event: KeyboardEvent) {
    const { key } = event;
    // These two take a submenu back to its parent row.
    if (nested && (key === "ArrowLeft" || key === "Escape")) return;
    // Stopped in the innermost list, or the parent's list would move its focus for the same key.
    event.preventDefault();
    event.stopPropagation();
    if (key === "Escape" || key === "Tab") actions.close();
    else if (key === "ArrowLeft" || key === "ArrowRight") actions.sideways?.(key === "ArrowLeft" ? -1 : 1);
    else nextRow(rowsOf(event.currentTarget), event.target, key)?.focus();
  }

  return (
    <div
      {...rest}
      role="menu"
      tabIndex={-1}
      className={classes("context-menu white-menu", items.some((item) => item.accelerator) && "with-shortcuts")}
      onKeyDown={onKeyDown}
    >
      {items.map((item, index) => {
        const key = `list-menu-${index}`;
        return item.type === "separator" ? (
          <hr key={key} className="context-menu-separator" />
        ) : (
          <Row key={key} item={item} />
        );
      })}
    </div>
  );
};

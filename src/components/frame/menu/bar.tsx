/*
 * Draws a row of menu titles and, for the open one, a popup beneath it. The state `open` says
 * which menu shows and where; show() fills it by measuring the title's button, and the popup
 * reports back to close or to move sideways. Once a menu is open, hovering over another title
 * switches to that one.
 */
import { t } from "app/services/l10n";
import { MenuPopup } from "components/frame/context-menu/popup";
import { drawnMenu } from "components/frame/menu/roles";
import { classes } from "headless/attributes";
import { type KeyboardEvent, useRef, useState } from "react";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

const GAP = 4;

/** The application menu, drawn in the page. */
export const MenuBar: View = () => {
  const menus = drawnMenu(useSub("menu/template"));
  const bar = useRef<HTMLDivElement>(null);
  const [open, setOpen] = useState<{ index: number; x: number; y: number }>();

  // Finds a title by its position, so the bar may contain no buttons but the titles, in the order
  // of `menus`.
  const titleAt = (index: number) => bar.current?.querySelectorAll("button")[index];
  // Wraps around at both ends. Adding the length keeps the sum from going negative: with 5 menus,
  // index 0 and step -1 give 4, and index 4 and step 1 give 0.
  const neighbour = (index: number, step: number) => (index + step + menus.length) % menus.length;

  function show(index: number) {
    const rect = titleAt(index)?.getBoundingClientRect();
    // The bar ends at the window's right edge, so its menus hang from their titles' right ends.
    if (rect) setOpen({ index, x: rect.right, y: rect.bottom + GAP });
  }

  // Left and right move only the focus here; sideways steps from within an open popup come through
  // onSideways.
  function onKeyDown(event: KeyboardEvent, index: number) {
    if (event.key === "ArrowDown") show(index);
    else if (event.key === "ArrowLeft") titleAt(neighbour(index, -1))?.focus();
    else if (event.key === "ArrowRight") titleAt(neighbour(index, 1))?.focus();
    else return;
    // Reached only for the keys handled above. Enter and Space keep their default, which is to
    // click the focused title.
    event.preventDefault();
  }

  return (
    <>
      <div ref={bar} role="menubar" aria-label={t("menu/label")} className={classes("menu-bar", open && "open")}>
        {menus.map(({ label }, index) => (
          <button
            key={label}
            type="button"
            role="menuitem"
            tabIndex={index === 0 ? 0 : -1}
            aria-haspopup="menu"
            aria-expanded={open?.index === index}
            className="menu-bar-title"
            // The field that is being typed in keeps the focus: "Copy" and "Undo" are for it.
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => (open?.index === index ? setOpen(undefined) : show(index))}
            onMouseEnter={() => open && show(index)}
            onKeyDown={(event) => onKeyDown(event, index)}
          >
            {label}
          </button>
        ))}
      </div>
      {open && (
        <MenuPopup
          key={open.index}
          alignRight
          items={menus[open.index]?.submenu ?? []}
          x={open.x}
          y={open.y}
          onClose={() => setOpen(undefined)}
          onSideways={(step) => show(neighbour(open.index, step))}
        />
      )}
    </>
  );
};

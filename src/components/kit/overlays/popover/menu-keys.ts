const ROWS = ":is(button, a).popover-item:not([tabindex='-1']), .popover-item input[type='checkbox']";

/** Walked by their own arrows, once one of them has the focus. */
const TILES = "[data-tiles] button:enabled";

/**
 * Arrows, Home and End walk a menu's rows; the first arrow goes to the chosen one, or to the first tile of a picker.
 * Says whether it took the key.
 */
export function walkRows(menu: HTMLElement, key: string): boolean {
  const rows = [...menu.querySelectorAll<HTMLElement>(ROWS)];
  const at = rows.indexOf(menu.ownerDocument.activeElement as HTMLElement);
  const chosen = rows.find((row) => row.matches(".highlight"));
  const targets: Readonly<Record<string, HTMLElement | undefined>> = {
    ArrowDown: at < 0 ? (chosen ?? rows[0]) : rows[(at + 1) % rows.length],
    ArrowUp: at < 0 ? (chosen ?? rows.at(-1)) : rows.at(at - 1),
    Home: rows[0],
    End: rows.at(-1),
  };
  const tile = rows.length === 0 && key.startsWith("Arrow") ? menu.querySelector<HTMLElement>(TILES) : null;
  const target = targets[key] ?? tile;
  target?.focus();
  return target !== null;
}

/** Fields, sliders and lists inside a popover keep their keys. */
export function leavesKeysToMenu(target: Element): boolean {
  return target.matches(`.popover, ${ROWS}`);
}

/*
 * Turns a key press on selected table cells into one app event and returns it without dispatching.
 * The checks run in a fixed order and the first match wins: arrows, Tab, deleting, opening a cell,
 * typing, then shortcuts with `mod`. Undefined comes back when no check claims the key.
 */
import type { Direction } from "app/data/table/selection";
import { moveSelection } from "app/data/table/selection";
import type { Modifiers } from "app/editor/canvas/interaction";
import type { TableEditState } from "app/editor/subs";
import { cellsInRange, dimensions } from "model/table/core";
import type { TableBlock } from "model/types";
import type { AppEvent } from "store/registry";

export interface CellKey extends Modifiers {
  readonly key: string;
}

const ARROWS: Readonly<Record<string, Direction>> = {
  ArrowUp: "up",
  ArrowDown: "down",
  ArrowLeft: "left",
  ArrowRight: "right",
};

const FORMATS = { b: "bold", i: "italic", u: "underline", "shift s": "line-through" } as const;

/**
 * One code point that isn't white space, so named keys such as "Enter" and the space bar fail.
 * With `mod` held it counts only if `alt` is down too.
 */
export const isCharacter = ({ key, mod, alt }: CellKey): boolean => /^\S$/u.test(key) && (!mod || alt);

function commandEvent({ id, cells }: TableBlock, { key, shift }: CellKey): AppEvent | undefined {
  // Shift can make the key "S", hence the lower case: shift and S give "shift s".
  const combo = (shift ? "shift " : "") + key.toLowerCase();
  if (combo in FORMATS) return ["table/toggle-format", FORMATS[combo as keyof typeof FORMATS]];
  const { rows, columns } = dimensions(cells);
  // Both corners are included: 3 rows and 2 columns give the focus [2, 1].
  const range = { anchor: [0, 0], focus: [rows - 1, columns - 1] } as const;
  return combo === "a" ? ["table/select-cells", id, cellsInRange(range.anchor, range.focus), range] : undefined;
}

/** What a key does to selected cells; nothing: it isn't theirs. */
export function cellKeyEvent(table: TableBlock, edit: TableEditState, press: CellKey): AppEvent | undefined {
  const { id } = table;
  const { key, shift, mod, alt } = press;
  const arrow = ARROWS[key];
  // Comes before plain arrows, so with `alt` the lines move and the selection isn't extended.
  if (arrow && alt)
    return ["table/move", arrow === "up" || arrow === "down" ? "row" : "column", /up|left/.test(arrow) ? -1 : 1];
  if (arrow) return ["table/select-cells", id, ...moveSelection(table, edit, arrow, { extend: shift, toEdge: mod })];
  if (key === "Tab" && !mod)
    return ["table/select-cells", id, ...moveSelection(table, edit, shift ? "previous" : "next")];
  if (key === "Backspace" || key === "Delete") return ["table/clear-cells"];
  const [cell, ...others] = edit.selected;
  // With several cells selected, typing opens none of them, while Enter still opens the first.
  const only = others.length === 0 ? cell : undefined;
  if (key === "Enter" || key === "F2") return cell && ["table/edit-cell", id, cell];
  // Has to stay before the `mod` check, or characters typed with `mod` and `alt` would be taken
  // for shortcuts.
  if (isCharacter(press)) return only && ["table/edit-cell", id, only, key];
  if (mod) return commandEvent(table, press);
  return undefined;
}

import { measureRows } from "app/data/table/dom";
import { currentTheme } from "app/editor/operations/edit";
import type { AppState } from "app/state";
import type { TableBlock } from "model/types";

/** Of a table on the current slide, in fractions of its height. */
export function minRowHeights(state: AppState, table: TableBlock): readonly number[] {
  return measureRows(table, currentTheme(state));
}

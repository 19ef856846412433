/*
 * Holds the wording of the table's commands, labels and messages, and hands it to translator,
 * which makes `t` from it. Fixed wording is a string; wording that depends on a count, an axis or
 * a limit is a function of named parameters.
 */
import { translator } from "app/services/l10n";

/**
 * One is left without its number: 1 gives "column", 3 gives "3 columns". The plural just adds an
 * s, so a name with another plural doesn't fit here.
 */
const lines = (count: number, name: string) => (count === 1 ? name : `${count} ${name}s`);

/**
 * In "table/words-taken" the {words} is part of a plain string, and nothing here fills it in.
 */
export const t = translator({
  "table/name": "Cells of the table",
  "table/placeholder": "Type here",
  "table/add-columns": ({ selected_cols_count: count }: { selected_cols_count: number }) =>
    `Add ${lines(count, "column")}`,
  "table/delete-columns": ({ selected_cols_count: count }: { selected_cols_count: number }) =>
    `Delete ${lines(count, "column")}`,
  "table/add-rows": ({ selected_rows_count: count }: { selected_rows_count: number }) => `Add ${lines(count, "row")}`,
  "table/delete-rows": ({ selected_rows_count: count }: { selected_rows_count: number }) =>
    `Delete ${lines(count, "row")}`,
  "table/insert-line": ({ axis, number }: { axis: string; number: number }) => `Insert ${axis} ${number}`,
  "table/delete-line": ({ axis, number }: { axis: string; number: number }) => `Delete ${axis} ${number}`,
  "table/move-left": "Move left",
  "table/move-right": "Move right",
  "table/move-up": "Move up",
  "table/move-down": "Move down",
  "table/cut": "Cut",
  "table/copy": "Copy",
  "table/paste": "Paste",
  "table/paste-cut": ({ most }: { most: number }) =>
    `A table has at most ${most} rows and ${most} columns. What didn’t fit was left out.`,
  "table/words-taken": "Somebody has deleted the row or column in which you wrote “{words}”.",
  "table/cells": "Cells",
  "table/even-out": "Even out",
  "table/even-out-long": "Even out columns and rows",
  "table/even-already": "Columns and rows are even",
  "table/background": "Background",
  "table/text-color": "Text colour",
  "table/font-size": "Font size",
  "table/reset": "Reset",
  "table/reset-hint": "Give these cells the table’s look again",
  "table/text-toolbar": "Selected text",
});

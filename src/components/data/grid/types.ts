import type { FilledRows } from "app/data/chart/data-import";
import type { CellRange } from "app/data/chart/ranges";
import type { Children, Ref, Style } from "views";

export interface CellLook {
  /** In place of the stored text. */
  readonly text?: string;
  readonly className?: string;
  readonly style?: Style;
  readonly invalid?: boolean;
}

/** Rows or columns that came at this place; `count` below 0: that went. */
export interface LinesChange {
  readonly axis: "row" | "column";
  readonly index: number;
  readonly count: number;
}

export interface GridProps {
  readonly rows: FilledRows;
  /** How many are shown; those beyond the data are empty, and become data when somebody writes there. */
  readonly size: readonly [rows: number, columns: number];
  /** Px */
  readonly columnWidth: number;
  readonly selection: CellRange;
  /** `finished`: no drag goes on. */
  readonly onSelect: (range: CellRange, finished: boolean) => void;
  /** After each change by the person. */
  readonly onChange: (rows: FilledRows, lines?: LinesChange) => void;
  readonly onHistory: (way: "undo" | "redo") => void;
  /** While no cell is written in. */
  readonly onEscape?: () => void;
  /** Likewise: Tab would take what is selected along to the next cell. */
  readonly tabLeaves?: boolean;
  /** What to paste in its place; nothing: refused. `cut`: so many rows more were given than there is room for. */
  readonly onPaste?: (rows: FilledRows, column: number, cut: number) => FilledRows | undefined;
  readonly look: (row: number, column: number, text: string) => CellLook;
  /** Letters */
  readonly header?: (column: number) => Children;
  /** By which a column keeps its header, with what is being typed there, when others come or go. */
  readonly headerKeys?: readonly number[];
  /** Which columns the menu may add or remove: none before `first`. */
  readonly columnMenu: { readonly first: number; readonly add: boolean; readonly remove: boolean };
  /** What has the keyboard. */
  readonly ref?: Ref<HTMLTextAreaElement>;
}

/*
 * Keeps the sheets being imported, what is selected in them and the history of edits. The sheets
 * stay in their own orientation; transposing only changes the rows derived from them, and edited
 * rows are turned back before they are stored. A finished selection goes through one function that
 * trims it and detects the settings again, so range and settings change together.
 */
import type { FilledRows, Sheet } from "app/data/chart/data-import";
import { type CellRange, upright } from "app/data/chart/ranges";
import {
  detectSettings,
  type ImportSettings,
  type Preselection,
  preselection,
  shownRows,
  shrunk,
} from "app/data/importer/regions";
import { useMemo, useState } from "react";

/**
 * Beyond this the oldest states drop off the end of the undo list.
 */
const REMEMBERED_CHANGES = 100;

interface State {
  readonly sheets: readonly Sheet[];
  readonly sheet: number;
  readonly transposed: boolean;
  /** What is selected until the person selects something. */
  readonly ranges: Preselection["ranges"];
  /** As the grid has it. */
  readonly selection?: CellRange;
  /** What counts: it rests while a selection is dragged. */
  readonly range?: CellRange;
  /**
   * Detected anew with each finished selection, which replaces what was switched by hand.
   */
  readonly settings: ImportSettings;
  /** The sheets before the changes made in the grid, and before those taken back. */
  readonly undo: readonly (readonly Sheet[])[];
  readonly redo: readonly (readonly Sheet[])[];
}

/**
 * Starts with an empty history and no selection of its own. An index without a sheet counts as an
 * empty sheet.
 */
function opened(sheets: readonly Sheet[], sheet: number, label?: string): State {
  return { ...preselection(sheets[sheet]?.data ?? [], label), sheets, sheet, undo: [], redo: [] };
}

const rowsOf = ({ sheets, sheet, transposed }: State) => shownRows(sheets[sheet]?.data ?? [], transposed);

/**
 * If trimming took nothing away, the selection stays exactly as it was made; otherwise the grid
 * shows the trimmed one. The arrays are compared as strings, since two arrays are never identical
 * by value.
 */
function selected(state: State, wanted: CellRange): State {
  const rows = rowsOf(state);
  const range = shrunk(rows, wanted);
  const selection = String(range) === String(upright(wanted)) ? wanted : range;
  return { ...state, selection, range, settings: detectSettings(rows, range) };
}

/** The sheets as the person has changed them, and what is selected in them. */
export function useSheets(given: readonly Sheet[], kind: keyof Preselection["ranges"], label?: string) {
  const [state, setState] = useState(() => opened(given, 0, label));
  // Until something is selected, the range follows the kind, so changing from chart to table can
  // change it. Afterwards the chosen range holds for both.
  const { sheets, sheet, transposed, ranges, range = ranges[kind], selection = range } = state;
  const data = sheets[sheet]?.data;
  return {
    ...state,
    range,
    selection,
    rows: useMemo(() => shownRows(data ?? [], transposed), [data, transposed]),
    // Edits to the sheets are kept, while undo, redo, selection and settings start over.
    showSheet: (index: number) => setState(opened(sheets, index, label)),
    // During a drag only the visible selection moves; the chart is not rebuilt until the drag is
    // finished.
    select: (range: CellRange, finished = true) =>
      setState((now) => (finished ? selected(now, range) : { ...now, selection: range })),
    set: (settings: Partial<ImportSettings>) => setState({ ...state, settings: { ...state.settings, ...settings } }),
    transpose() {
      // Swapping rows and columns keeps the same cells selected: [0, 1, 4, 3] becomes [1, 0, 3,
      // 4].
      const [r1, c1, r2, c2] = range;
      setState(selected({ ...state, transposed: !transposed }, [c1, r1, c2, r2]));
    },
    change: (rows: FilledRows) =>
      setState((now) => ({
        ...now,
        sheets: now.sheets.map((one, index) => (index === sheet ? { ...one, data: shownRows(rows, transposed) } : one)),
        undo: [now.sheets, ...now.undo].slice(0, REMEMBERED_CHANGES),
        redo: [],
      })),
    // Takes the newest state from one list and puts the present one on the other. With an empty
    // list nothing happens. The selection stays where it is.
    go(way: "undo" | "redo") {
      const [next, ...rest] = state[way];
      const back = way === "undo" ? "redo" : "undo";
      if (next) setState({ ...state, sheets: next, [way]: rest, [back]: [sheets, ...state[back]] });
    },
  };
}

export type Sheets = ReturnType<typeof useSheets>;

// Which cells are chosen. Addresses are kept with the cells that they were meant in, and follow their rows and columns.
import { activityOf, setActivity, setSelection, tableInUse } from "app/editor/db";
import { findPlaced, slideHolding } from "app/editor/operations/edit";
import type { TableEditState } from "app/editor/subs";
import type { AppState } from "app/state";
import { dimensions, soundTable, type TableMeasures } from "model/table/core";
import { cellFollower } from "model/table/follow";
import type { BlockId, CellAddress, ResolvedSlide, TableBlock } from "model/types";

interface StoredEdit extends TableEditState {
  readonly id: BlockId;
  readonly cells: TableBlock["cells"];
}

declare module "app/state" {
  interface AppState {
    /** Of the table whose cells were chosen last; it counts while that table is in use. */
    readonly tableEdit?: StoredEdit;
    readonly tableBorder?: TableEditState["border"];
    readonly tableMeasures?: { readonly id: BlockId; readonly measures: TableMeasures };
  }
}

export const restingTable: TableEditState = { selected: [], pendingEdit: false, dragging: false, wantsFocus: false };

/** A whole row that is gone leaves a whole one selected: typing, which starts nothing there, would replace a cell's words. */
function inPlaceOf(gone: readonly CellAddress[], cells: TableBlock["cells"]): readonly CellAddress[] {
  const { rows, columns } = dimensions(cells);
  const last: CellAddress = [rows - 1, columns - 1];
  // Tab had led on from the last cell into a new row.
  if (gone.length === 1 && gone.some(([row]) => row >= rows)) return [last];
  const held = gone.map(([row, column]): CellAddress => [Math.min(row, last[0]), Math.min(column, last[1])]);
  return [...new Map(held.map((cell) => [String(cell), cell])).values()];
}

export function followEdit(
  { id: _id, cells, ...edit }: StoredEdit,
  now: TableBlock["cells"],
  follower = cellFollower(cells, now),
): TableEditState {
  const follow = (cell: CellAddress | undefined) => cell && follower(cell);
  const selected = edit.selected.flatMap((cell) => [follower(cell)].filter((one) => one !== undefined));
  return {
    ...edit,
    selected: selected.length > 0 ? selected : inPlaceOf(edit.selected, now),
    anchor: follow(edit.anchor),
    focus: follow(edit.focus),
    editing: follow(edit.editing),
  };
}

export interface OpenTable {
  readonly db: AppState;
  readonly slide: ResolvedSlide;
  /** As it lies on the slide, without previews. */
  readonly table: TableBlock;
  readonly edit: TableEditState;
}

export function openTable(db: AppState, id: BlockId | undefined): OpenTable | undefined {
  const slide = id === undefined ? undefined : slideHolding(db, [id]);
  const [found] = slide && id ? findPlaced(slide, [id]) : [];
  if (!slide || found?.kind !== "block" || found.type !== "table") return undefined;
  const table = soundTable(found);
  const stored = db.tableEdit?.id === id && tableInUse(db) === id ? db.tableEdit : undefined;
  const edit = stored ? followEdit(stored, table.cells) : restingTable;
  const isWriting = activityOf(db, table.id) === "editing";
  return { db, slide, table, edit: isWriting ? edit : { ...edit, editing: undefined } };
}

/** The addresses are those of `table`. Without a selected cell the table as a whole is chosen. */
export function withEdit({ db, table, edit }: OpenTable, changes: Partial<TableEditState>): AppState {
  const { id, cells } = table;
  const tableEdit = { ...edit, ...changes, id, cells };
  const inCells = tableEdit.selected.length > 0 ? "cells" : "active";
  const alone = setSelection(db, { blocks: [id] });
  return { ...setActivity(alone, id, tableEdit.editing ? "editing" : inCells), tableEdit };
}

// Choosing cells, by pointer and by keys.
import { followEdit, type OpenTable, openTable, withEdit } from "app/data/table/db";
import { cellKeyEvent } from "app/data/table/keys";
import { inOwnSizes, lowestHeight } from "app/data/table/own-sizes";
import { except, holds, united } from "app/data/table/selection";
import { updateEditor } from "app/editor/db";
import type { TableEditState } from "app/editor/subs";
import type { AppState } from "app/state";
import { isEqual } from "lib/equal";
import { cellsInRange, soundTable } from "model/table/core";
import { cellFollower, followPlaces, widthOf } from "model/table/follow";
import { changeLinesOf, followOvertaken } from "model/table/overtaken";
import type { Cells } from "model/table/pairing";
import type { CellAddress } from "model/types";
import type { EffectMap } from "store/effects";
import { type EventArgs, type EventId, regEventDb, regEventFx } from "store/events";

type Writing = NonNullable<TableEditState["writing"]>;
/**
 * Drops the leading id from an event's arguments; an event without a first argument gets never.
 */
type AfterId<Id extends EventId> = EventArgs<Id> extends readonly [unknown, ...infer Rest] ? Rest : never;

/** For events that name their table first. */
export function regTableEvent<Id extends EventId>(
  event: Id,
  handler: (open: OpenTable, ...args: AfterId<Id>) => EffectMap | undefined,
): void {
  // openTable gives nothing when the table isn't open; the handler is then skipped and the event
  // has no effects. Handlers below can therefore rely on `open`.
  regEventFx(event, ({ db }, ...[id, ...args]) => {
    const open = openTable(db, id as string);
    return open && handler(open, ...(args as AfterId<Id>));
  });
}

/**
 * Replaces the selection and ends any writing. Without a given anchor the first cell becomes it,
 * so an empty list leaves the anchor undefined.
 */
export function selecting(open: OpenTable, selected: readonly CellAddress[], range?: AfterId<"table/select-cells">[1]) {
  const { anchor = selected[0], focus } = range ?? {};
  return withEdit(open, { selected, anchor, focus, editing: undefined, pendingEdit: false, wantsFocus: true });
}

/** Rows in which colleagues are writing. */
export function rowsOfOthers({ db, slide, table }: OpenTable): ReadonlySet<number> {
  // A slide without presence yields an empty set. A member counts when they have a cell and their
  // block selection includes this table, since the cell alone doesn't say which table it is in.
  const members = Object.values(db.presence.slides[slide.id]?.members ?? {});
  return new Set(
    members.flatMap(({ blockSelection, cell }) => (cell && blockSelection?.includes(table.id) ? [cell[0]] : [])),
  );
}

/** Whether below it there are only rows that colleagues have begun, and not yet filled. */
function isLast(row: number, open: OpenTable): boolean {
  // Rows up to this one pass at once, so the bottom row is always last. In row 1 of four, rows 2
  // and 3 must both be taken and still have an empty cell.
  const taken = rowsOfOthers(open);
  return open.table.cells.every((cells, index) => index <= row || (taken.has(index) && cells.includes("")));
}

export function writingIn(open: OpenTable, cell: CellAddress, start: Pick<Writing, "typed" | "whole"> = {}) {
  const { table, edit } = open;
  const rowHeight = lowestHeight(inOwnSizes(table), cell[0], open.slide.theme);
  // Going from cell to cell within the row keeps the earlier answer, even if a colleague has
  // filled a row below in the meantime.
  const wasLastRow = edit.editing?.[0] === cell[0] && edit.writing?.isLastRow;
  const isLastRow = wasLastRow || isLast(cell[0], open);
  // The key is new for each start of writing, so two turns in the same cell can be told apart.
  const writing = { ...start, key: open.db.sources.newId(), rowHeight, isLastRow };
  const rest = { focus: undefined, pendingEdit: false, dragging: false, wantsFocus: true };
  return withEdit(open, { ...rest, selected: [cell], anchor: cell, editing: cell, writing });
}

regTableEvent("table/select-cells", (open, cells, range) => ({ db: selecting(open, cells, range) }));

// Asking again for the cell being written in changes nothing; otherwise writingIn would make a new
// key and put `typed` in place of the running state.
regTableEvent("table/edit-cell", (open, cell, typed) =>
  isEqual(open.edit.editing, cell) ? undefined : { db: writingIn(open, cell, { typed }) },
);

regTableEvent("table/cell-pointer-down", (open, cell, { mod, contextClick }) => {
  if (contextClick) return undefined;
  const { selected } = open.edit;
  const isSelected = holds(selected)(cell);
  // Decides what the click that follows will do. A plain press on the sole selected cell lets it
  // start writing; with `mod`, a press on one of several selected cells lets it take that cell
  // out. After a plain press on one of three, this is false and the click just selects.
  const pendingEdit = isSelected && (mod || selected.length === 1);
  const change = { selected: mod ? selected : [cell], anchor: cell, focus: undefined, editing: undefined };
  return { db: withEdit(open, { ...change, pendingEdit, dragging: !mod, wantsFocus: true }) };
});

regTableEvent("table/drag-select-cell", (open, focus) => {
  const { dragging, anchor } = open.edit;
  // Moves within the same cell are ignored, which also keeps pendingEdit: a slightly shaky click
  // still starts writing. Once another cell is reached pendingEdit is cleared, and coming back to
  // the anchor doesn't restore it.
  if (!dragging || !anchor || isEqual(focus, open.edit.focus ?? anchor)) return undefined;
  return { db: withEdit(open, { selected: cellsInRange(anchor, focus), focus, pendingEdit: false }) };
});

regTableEvent("table/end-drag-select", (open) =>
  open.edit.dragging ? { db: withEdit(open, { dragging: false }) } : undefined,
);

regTableEvent("table/cell-click", (open, cell, toggle, extend) => {
  const { selected, anchor, pendingEdit } = open.edit;
  // Relies on the press before it, which has set both values. This comes before toggling, so a
  // `mod` click on the sole selected cell starts writing and doesn't leave an empty selection.
  if (selected.length === 1 && pendingEdit) return { db: writingIn(open, cell) };
  const toggled = pendingEdit ? except(selected, [cell]) : united(selected, [cell]);
  // The popover closes after a click that selects; one that starts writing has returned above
  // without this.
  return {
    db:
      extend && anchor
        ? selecting(open, united(selected, cellsInRange(anchor, cell)), { anchor, focus: cell })
        : selecting(open, toggle ? toggled : [cell], { anchor: cell }),
    "dispatch-after": [["popover/close"]],
  };
});

// Changes no state itself: cellKeyEvent turns the press into an event, which is dispatched
// afterwards.
regTableEvent("table/cell-key-down", ({ table, edit }, press) => ({
  "dispatch-after": [cellKeyEvent(table, edit, press)],
}));

/** What is typed next was meant for what has gone. It must not replace other words. */
function withoutCells(open: OpenTable): AppState {
  return updateEditor(withEdit(open, { selected: [], editing: undefined }), { selectionLost: open.db.sources.now() });
}

/**
 * A row that doesn't exist counts as not empty, because `undefined` is not `true`.
 */
const isEmpty = (line: Cells[number] | undefined) => line?.every((text) => !text) === true;

/** Nobody can tell which of several empty rows has gone, and in another one nothing is replaced. */
function inEmptyRows(gone: readonly CellAddress[], before: Cells, now: Cells): readonly CellAddress[] | undefined {
  const last = { row: now.length - 1, column: widthOf(now) - 1 };
  // Pulls addresses back inside the smaller table: with three rows left, [3, 1] becomes [2, 1].
  // Both the old row 3 and the present row 2 must be empty for this to be used.
  const held = gone.map(([row, column]): CellAddress => [Math.min(row, last.row), Math.min(column, last.column)]);
  const lines = [...gone.map(([row]) => before[row]), ...held.map(([row]) => now[row])];
  return lines.every(isEmpty) ? held : undefined;
}

regEventDb("table/others-changed", (db, next, overtaken) => {
  const edit = db.tableEdit;
  const [open, later] = [openTable(db, edit?.id), next[edit?.id ?? ""]];
  // Without a selection here, or if the block is gone or no longer a table, there is nothing to
  // follow.
  if (!edit || !open?.edit.selected.length || later?.kind !== "block" || later.type !== "table") return db;
  const [{ cells: seen }, { cells }] = [open.table, soundTable(later)];
  const isOvertaken = changeLinesOf(edit.id, overtaken);
  const follower = cellFollower(seen, cells, isOvertaken ? followOvertaken : followPlaces);
  // `cells` records the table in which these addresses were valid; following them later needs it
  // for comparison.
  const now = { ...open.edit, id: edit.id, cells: seen };
  // True when not one selected cell has a place in the new table. If at least one has, the
  // selection goes on with what is left.
  if (!now.selected.some(follower)) {
    const selected = inEmptyRows(now.selected, seen, cells);
    if (selected) return { ...db, tableEdit: { ...now, selected, editing: undefined, cells } };
    // Whoever is writing there may bring it back.
    return now.editing ? { ...db, tableEdit: { ...now, selected: [] } } : withoutCells(open);
  }
  // In the ordinary case the stored state may stay behind, as "table/edit-state" follows it when
  // read. That reader passes no follower, so overtaken lines are resolved here and stored together
  // with the new cells.
  return isOvertaken ? { ...db, tableEdit: { ...now, ...followEdit(now, cells, follower), cells } } : db;
});

// An emptied selection, such as "table/others-changed" leaves while somebody is writing, is now
// recorded as lost. If cells are still selected, just the writing ends.
regTableEvent("table/cell-gone", (open) => ({
  db: open.edit.selected.length > 0 ? withEdit(open, { editing: undefined }) : withoutCells(open),
}));

regEventDb("table/request-focus", (db, wantsFocus) =>
  db.tableEdit ? { ...db, tableEdit: { ...db.tableEdit, wantsFocus } } : db,
);

regEventDb("table/highlight-border", (db, tableBorder) => ({ ...db, tableBorder }));

// Equal measures return the same state object, so measuring again without a difference changes
// nothing. One table's measures are held at a time.
regEventDb("table/measured", (db, id, measures) =>
  isEqual(db.tableMeasures, { id, measures }) ? db : { ...db, tableMeasures: { id, measures } },
);

// Changing cells, rows and columns.
import { cellHtml, parseRows } from "app/data/csv";
import { cellLook, mapCells, mapStyles, pasteCells, placeFor, styleCells } from "app/data/table/cells";
import { type OpenTable, openTable, withEdit } from "app/data/table/db";
import { withRoomForText } from "app/data/table/dom";
import { inOwnSizes, ownHeights, refitTable } from "app/data/table/own-sizes";
import { rearranged } from "app/data/table/rearranged";
import { sizesOf, withNewLines, withSizes } from "app/data/table/resize";
import { axisCells, linesOf, nextCell } from "app/data/table/selection";
import { regTableEvent, rowsOfOthers, selecting, writingIn } from "app/data/table/selection-fx";
import { t } from "app/data/table/texts";
import { withWholeWords } from "app/data/table/whole-words";
import { makeRoomBelow, withAllWords, withinSlide } from "app/data/table/within-slide";
import { printOwnContent } from "app/editor/clipboard/own-content";
import { activityOf, editorState } from "app/editor/db";
import { previewChanges, storeChanges } from "app/editor/operations/edit";
import { withArrangement } from "app/editor/operations/text";
import { selectionProperties } from "app/services/analytics/core";
import type { AppState } from "app/state";
import { toggleDecoration } from "app/text/editor/commands";
import { textEditors } from "app/text/editor/db";
import { docToHtml, htmlToDoc } from "app/text/editor/html";
import { newestStep } from "app/text/writing/steps";
import { isEqual } from "lib/equal";
import { nextFontSize } from "model/presets";
import { htmlFormats } from "model/rich-html";
import { type Axis, deleteLines, dimensions, maxTableSize, moveLines, subTable } from "model/table/core";
import type { CellAddress, CellStyle, RichTextHtml, TableBlock } from "model/types";
import { AllSelection, EditorState } from "prosemirror-state";
import type { EffectMap } from "store/effects";
import { type EventArgs, type EventId, regEventFx } from "store/events";
import type { AppEvent } from "store/registry";

/** For events that mean the selected table. */
function regSelectedTable<Id extends EventId>(
  event: Id,
  handler: (open: OpenTable, ...args: EventArgs<Id>) => EffectMap | undefined,
): void {
  regEventFx(event, ({ db }, ...args) => {
    const editor = editorState(db);
    // No table is opened during a gesture or when the first selected block is something else, and
    // the handler isn't called then.
    const open = editor?.gesture ? undefined : openTable(db, editor?.selection.blocks[0]);
    return open && handler(open, ...args);
  });
}

/**
 * Stores the table along with what has to make way for it, and goes on with the table as it was
 * placed, which may have moved. `edit` is still the one from before, so callers that add or remove
 * lines set the selection afterwards.
 */
function stored(open: OpenTable, grown: TableBlock): OpenTable {
  const { db, slide } = open;
  const { placed, resting, changed } = makeRoomBelow(db, slide, [grown]);
  const after = storeChanges(db, slide, placed, { attributeSet: true });
  return { ...open, table: changed[0] ?? grown, db: withArrangement(after, slide.id, resting) };
}

function tracked({ table }: OpenTable, db: AppState, attributes: readonly string[]): EffectMap {
  // Without a transaction nothing is tracked.
  return { db, "analytics/track": db.transaction && ["block/changed", selectionProperties([table], { attributes })] };
}

/** A larger font needs wider columns and higher rows, a smaller one no longer does. */
function fitted({ table: before, slide: { theme } }: OpenTable, table: TableBlock): TableBlock {
  return refitTable(before, table, { theme, grows: true });
}

/**
 * Brings a deleted row or column back for whoever is writing there. That is no step of theirs: undoing the words would take
 * it away again.
 */
function bringBack(open: OpenTable, roomy: TableBlock, cell: CellAddress, html: RichTextHtml): EffectMap {
  const { db, slide, edit } = open;
  const grown = withRoomForText(inOwnSizes(roomy), slide.theme);
  const back = stored(open, withAllWords(open.table, slide, grown));
  // The table is being written in, yet no cell is: the cell's line was deleted under the caret.
  // Writing then resumes in the restored cell. In other cases the selection is left alone.
  const isWriting = activityOf(db, roomy.id) === "editing" && !edit.editing;
  // The transaction leaves the state here and is replayed on its own, apart from the words that
  // are saved next.
  const { transaction, ...after } = isWriting ? withEdit(back, { selected: [], editing: cell }) : back.db;
  // The words aren't written yet. Saving runs again with the restored table as `seen`, in which
  // `placeFor` can find both row and column.
  const save: AppEvent = ["table/save-cell", roomy.id, cell, html, back.table];
  return { db: after, "entities/replay": [transaction], "dispatch-after": [save] };
}

// Saves words for an address that was right in `seen`. The table may have changed since, so the
// address is translated first, and lines that are gone are restored before anything is written.
regTableEvent("table/save-cell", (open, seenAt, html, seen) => {
  const { db, slide, table, edit } = open;
  const [roomy, cell] = placeFor(table, seenAt, seen);
  // `placeFor` returns the same object when row and column are both still there, so a different
  // one means that something was restored.
  if (roomy !== table) return bringBack(open, roomy, cell, html);
  // The caret may be in another cell by now. Then only the words are stored, and the editing state
  // stays as it is.
  const isOpen = isEqual(edit.editing, cell);
  const own = inOwnSizes(table);
  const written = mapCells(own, [cell], () => (html === "<p></p>" ? "" : html));
  const heights = sizesOf(written).rows;
  const height = heights[cell[0]] ?? 0;
  // A row that has grown with the text shrinks with it again. A colleague's new row may have made it lower meanwhile.
  const rowHeight = isOpen ? Math.min(height, edit.writing?.rowHeight ?? height) : height;
  // Say the row was 0.05 high when writing began and is 0.08 now: it starts from 0.05 again, and
  // if the text needs 0.06, it gets 0.06.
  const rows = heights.with(cell[0], rowHeight);
  // Measuring this row is enough as long as the table had its own sizes already; otherwise all
  // rows are measured.
  const grown = withRoomForText(withSizes(written, { rows }), slide.theme, own === table ? [cell[0]] : undefined);
  const saved = stored(open, withAllWords(table, slide, grown));
  // The cell is not selected when its row has just come back.
  const caret = edit.selected.length > 0 ? undefined : textEditors(db).reports[table.id]?.selection;
  // Keeps the height from before the text grew, not the grown one, or the row couldn't shrink at
  // the next save.
  const writing = edit.writing && { ...edit.writing, rowHeight, typed: undefined, whole: undefined, caret };
  return {
    db: isOpen ? withEdit(saved, { selected: [cell], anchor: cell, editing: cell, writing }) : saved.db,
    "dispatch-after": [["text-editor/saved", newestStep(db)]],
  };
});

function withAddedLines({ table, slide }: OpenTable, axis: Axis, at: number, count = 1): TableBlock {
  const own = inOwnSizes(table);
  // Taken before the insertion, while the heights still match the rows.
  const rows = ownHeights(own, slide.theme);
  const grown = rearranged(withSizes(own, {}), (one) => withNewLines(one, axis, at, count, rows));
  const fitting = withinSlide(table, slide, grown);
  // What a new column takes of the others' width may be what a word there needs.
  return axis === "column" ? withWholeWords(fitting, slide.theme) : fitting;
}

regSelectedTable("table/edit-neighbour", (open, direction) => {
  const { table, edit } = open;
  if (!edit.editing) return undefined;
  const { rows, columns } = dimensions(table.cells);
  // Rows that have come below meanwhile are a colleague's, who may be writing there: Tab leads on into a new one.
  const size = { rows: edit.writing?.isLastRow ? edit.editing[0] + 1 : rows, columns };
  const cell = nextCell(direction, size, edit.editing);
  // `nextCell` wraps round, so reaching the first cell going on, or the last going back, means
  // that the end was passed.
  const isPastEnd = isEqual(cell, direction === "next" ? [0, 0] : [size.rows - 1, columns - 1]);
  // What is typed next takes the place of what is there, but not of a colleague's words.
  if (!isPastEnd) return { db: writingIn(open, cell, { whole: !rowsOfOthers(open).has(cell[0]) }) };
  // At the table's other end the next words would replace what stands there.
  if (direction === "previous" || rows >= maxTableSize) return undefined;
  // The new row goes below all others, colleagues' rows included, and writing starts in its first
  // cell.
  return { db: writingIn(stored(open, withAddedLines(open, "row", rows)), [rows, 0]) };
});

/**
 * Preview and stored change share this, so that both refit columns and rows alike.
 */
const styled = (open: OpenTable, style: CellStyle) => fitted(open, styleCells(open.table, open.edit.selected, style));

regTableEvent("table/preview-cell-style", (open, style) => ({
  db: previewChanges(open.db, open.slide, [styled(open, style)]),
}));

regTableEvent("table/set-cell-style", (open, style) =>
  tracked(open, stored(open, styled(open, style)).db, Object.keys(style)),
);

regTableEvent("table/step-font-size", (open, direction) => {
  const stepped = open.edit.selected.reduce((table, cell) => {
    // Each cell steps from the size it is drawn with, inherited or its own, so cells of different
    // sizes aren't made equal. The table is refitted once, after the last of them.
    const { fontSize = 1 } = cellLook(open.table, cell, open.slide.theme).text;
    return styleCells(table, [cell], { fontSize: nextFontSize(fontSize, direction) });
  }, open.table);
  return tracked(open, stored(open, fitted(open, stepped)).db, ["fontSize"]);
});

regTableEvent("table/reset-cell-style", (open) => {
  // Without an entry the look of the header, band or table shows again. Formats inside the text
  // stay.
  const plain = mapStyles(open.table, open.edit.selected, () => undefined);
  return tracked(open, stored(open, fitted(open, plain)).db, ["cellStyles"]);
});

type Line = "underline" | "line-through";

const hasLine = (html: RichTextHtml, line: Line) =>
  [...(htmlFormats(html).textDecoration ?? [])].some((decoration) => decoration.includes(line));

/**
 * Runs the editor's own command on a state that has no view, with the whole text selected. Each
 * turn replaces `state`.
 */
function withLine(html: RichTextHtml, line: Line, on: boolean): RichTextHtml {
  const doc = htmlToDoc(html);
  let state = EditorState.create({ doc, selection: new AllSelection(doc) });
  const toggle = () => toggleDecoration(line)(state, (change) => (state = state.apply(change)));
  // If all of the text is underlined already and should be, this turn removes the line and the
  // second one puts it back.
  toggle();
  // The first turn gives the line to all of a text that had it in part.
  if (hasLine(docToHtml(state.doc), line) !== on) toggle();
  return docToHtml(state.doc);
}

regSelectedTable("table/toggle-format", (open, format) => {
  const { table, slide, edit } = open;
  // The first cell decides for all, so that a mixed selection ends up alike. Its drawn weight
  // counts, a header's too: 600 turns into 400, and 500 into 700.
  const [first = [0, 0]] = edit.selected;
  const { fontWeight = 400, fontStyle } = cellLook(table, first, slide.theme).text;
  // Bold and italic are styles of the cell and take the way of any other style. Lines are formats
  // inside the text, and are changed in the words below.
  const styling = (style: CellStyle): EffectMap => ({ "dispatch-after": [["table/set-cell-style", table.id, style]] });
  if (format === "bold") return styling({ fontWeight: fontWeight >= 600 ? 400 : 700 });
  if (format === "italic") return styling({ cellFontStyle: fontStyle === "italic" ? "normal" : "italic" });
  // Empty cells are passed over, so the first one with words decides.
  const [text] = edit.selected.flatMap(([row, column]) => table.cells[row]?.[column] || []);
  const on = !text || !hasLine(text, format);
  const lined = mapCells(table, edit.selected, (html) => html && withLine(html, format, on));
  return tracked(open, stored(open, lined).db, ["textDecoration"]);
});

regSelectedTable("table/clear-cells", (open) => {
  const cleared = mapCells(open.table, open.edit.selected, () => "");
  // The cells stay selected and keep their styles; only their words and the caret go.
  return { db: withEdit(stored(open, fitted(open, cleared)), { editing: undefined }) };
});

regSelectedTable("table/copy-cells", ({ table, edit }, { cut } = { cut: false }) => {
  const { id, frame } = table;
  // Sizes are filled in before the part is cut out, so that it keeps those it is drawn with. The
  // whole table's frame is only a start, replaced below by one that fits the part.
  const part = { ...subTable({ ...table, sizes: sizesOf(table) }, edit.selected), id, frame };
  const text = printOwnContent([{ ...part, frame: withSizes(part, {}).frame }]);
  // The clearing is handed to the clipboard effect and not dispatched here.
  return { "clipboard/write": { text, event: cut ? ["table/clear-cells"] : undefined } };
});

regSelectedTable("table/paste-cells", (open, content) => {
  const isText = typeof content === "string";
  // One more than the largest table holds is enough for `pasteCells` to notice a cut, without
  // making HTML of a huge sheet's every cell.
  const fitting = <Item>(items: readonly Item[]) => items.slice(0, maxTableSize + 1);
  const block = isText
    ? { cells: fitting(parseRows(content, "\t")).map((row) => fitting(row).map(cellHtml)) }
    : content;
  // Plain text brings no looks, so the cells keep theirs; copied cells replace them.
  const { table, pasted, isCut } = pasteCells(open.table, open.edit.selected, block, { withStyles: !isText });
  const message = t("table/paste-cut", { most: maxTableSize });
  const fitted = withWholeWords(withinSlide(open.table, open.slide, table), open.slide.theme);
  // Selecting comes after storing, as the pasted addresses may lie in rows and columns that have
  // just been added.
  return {
    db: selecting(stored(open, fitted), pasted, { focus: pasted.at(-1) }),
    dispatch: isCut ? ["alerts/show", { type: "error", message, timeout: 6000 }] : undefined,
  };
});

function changedLines(open: OpenTable, table: TableBlock, axis: string, selected: readonly CellAddress[]): EffectMap {
  // `selected` must hold addresses of the changed table, not of the one that was open.
  return tracked(open, selecting(stored(open, table), selected, { focus: selected.at(-1) }), [`${axis}s`]);
}

regSelectedTable("table/insert", (open, axis, index) => {
  const lines = linesOf(axis, open.edit.selected);
  const before = dimensions(open.table.cells)[`${axis}s`];
  // With rows 1 and 2 selected, two new ones go in at 3. With nothing selected one goes to the
  // end, and a given index adds one there.
  const at = index ?? (lines.at(-1) ?? before - 1) + 1;
  // Near the largest size fewer are added than were selected, and none at all once it is reached.
  const count = Math.min(index === undefined ? lines.length || 1 : 1, maxTableSize - before);
  if (count === 0) return undefined;
  const table = withAddedLines(open, axis, at, count);
  const added = axisCells(axis, at, at + count - 1, dimensions(table.cells));
  // What is typed next goes into a cell that is selected alone.
  return changedLines(open, table, axis, count === 1 ? added.slice(0, 1) : added);
});

regSelectedTable("table/delete", (open, axis, index) => {
  const lines = index === undefined ? linesOf(axis, open.edit.selected) : [index];
  const left = rearranged(withSizes(inOwnSizes(open.table), {}), (one) => deleteLines(one, axis, lines));
  const table = withinSlide(open.table, open.slide, left);
  const size = dimensions(table.cells);
  // Selects what has moved into the first deleted line's place, or the last line if there is none:
  // deleting row 2 of three selects row 1. If no cell was selected, none is afterwards.
  const at = Math.min(lines[0] ?? 0, size[`${axis}s`] - 1);
  return changedLines(open, table, axis, open.edit.selected.length > 0 ? axisCells(axis, at, at, size) : []);
});

regSelectedTable("table/move", (open, axis, by) => {
  const { selected } = open.edit;
  const lines = linesOf(axis, selected);
  // All lines move or none: with rows 0 and 1 selected, a step up would take row 0 out of the
  // table.
  if (lines.some((line) => line + by < 0 || line + by >= dimensions(open.table.cells)[`${axis}s`])) return undefined;
  const moved = selected.map(
    ([row, column]): CellAddress => (axis === "row" ? [row + by, column] : [row, column + by]),
  );
  const table = rearranged(open.table, (one) => moveLines(one, axis, lines, by));
  // Heights are measured again, since a row that becomes the header may need more with the
  // header's font.
  return changedLines(open, withRoomForText(table, open.slide.theme), axis, moved);
});

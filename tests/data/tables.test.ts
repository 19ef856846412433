/*
 * Plays one or two people at work in a slide's table, in browser windows opened on one deck, and
 * compares the cells, boxes and undo steps that they end with. A test builds the table with
 * tableOf, opens it, acts by pointer, keys or dispatched events, and then checks through
 * eventually, since a change takes time to reach the other window. Places are in px of a slide of
 * 1920 × 1080, while the model keeps fractions of it. Where two changes have to cross, holdPushes
 * keeps one window's changes back until its release is called, or a window goes offline.
 */
import { delay } from "lib/async/promise";
import { move } from "lib/geometry";
import { entityToOps } from "model/entities/core";
import { pixelFrame } from "model/slide-size";
import { defaultTheme } from "model/theme/core";
import type { Block, Op, StyleEntity } from "model/types";
import { shape, text } from "playground/stories/slides/samples";
import type { AppEvent } from "store/registry";
import { expect, it } from "vitest";
import { createDeck, type Editor, meet, openEditor } from "../editor/support";
import { eventually, setUpOstrel } from "../support/browser";
import { setOp } from "../support/documents";
import { bodyOf, rewrite as rewriteText, writeIn as writeText } from "../text/support";
import { blockOf, cell, holdPushes, paste, press, tableOf, texts, wholeTexts } from "./support";

const ostrel = setUpOstrel();

const FARES = [
  ["Stop", "Seat", "Cabin"],
  ["Brack", "19", "69"],
  ["Inch", "36", "129"],
];

/**
 * Waits until the table can be edited, since a click before that could miss its cells. The table
 * that comes back is the one given to the deck, not what it becomes later: tests use its id and
 * its first frame.
 */
async function opened(table = tableOf(FARES), ...others: readonly Block[]) {
  const editor = await openEditor(ostrel, await createDeck(ostrel, [table, ...others]));
  await editor.page.locator(".editable-table").waitFor();
  return { editor, table };
}

/**
 * Writes each cell as its row and column without a separator, so "21" is row 2, column 1; that is
 * clear as long as both stay below ten. Sorting makes the result independent of the order of
 * selecting, and no selection gives an empty string.
 */
const selectedCells = async (editor: Editor, id: string) =>
  (await editor.app.sub("table/edit-state", id)).selected
    .map((one) => one.join(""))
    .sort()
    .join(" ");

/**
 * A double click opens the cell, and the keys go into its words once the editor is there. End puts
 * the caret behind them, so that what a test types next is added and not written over the old
 * words.
 */
async function writeIn(editor: Editor, row: number, column: number): Promise<void> {
  await editor.click(cell(editor, row, column), { count: 2 });
  await editor.page.getByTestId("table-cell-editor").waitFor();
  await press(editor, "End");
}

it("builds a table by keyboard, watched from a second window", async () => {
  const deck = await createDeck(ostrel, []);
  const [editor, watcher] = await Promise.all([openEditor(ostrel, deck), openEditor(ostrel, deck, "jonas")]);
  const { keyboard } = editor.page;
  await editor.app.dispatch(["editor/insert-table", { rows: 2, columns: 2 }]);
  await editor.page.locator(".editable-table:focus").waitFor();
  // Five words for four cells: the Tab after "36" leaves the last cell and so makes a third row,
  // where "Bracken" goes.
  for (const words of ["Stop", "Fare", "Inch", "36", "Bracken"])
    await keyboard.type(words).then(() => press(editor, "Tab"));
  // What is typed after Tab takes the place of what is there.
  await press(editor, "Shift+Tab");
  await keyboard.type("Brack");
  await press(editor, "Tab");
  await keyboard.type("19x");
  // Backspace makes "19" of "19x". Escape leaves the words but keeps the cell, so that Alt+ArrowUp
  // moves its row from 2 to 1, above "Inch".
  await press(editor, "Backspace", "Escape", "Alt+ArrowUp");
  const built = [
    ["Stop", "Fare"],
    ["Brack", "19"],
    ["Inch", "36"],
  ];
  await eventually(() => texts(watcher)).toEqual(built);

  // Takes in both cells of row 1. Bold becomes a style of the cells, while the underline goes into
  // their words, hence the two different checks. The "n" must write nothing with two cells
  // selected: one undo of the Delete below is enough to get the old words back.
  await press(editor, "Shift+ArrowLeft", "Control+b", "Control+u", "n");
  await eventually(async () => (await blockOf(watcher, "table"))?.cellStyles).toEqual({
    "1,0": { fontWeight: 700 },
    "1,1": { fontWeight: 700 },
  });
  await eventually(async () => (await blockOf(watcher, "table"))?.cells[1]?.[0]).toContain("underline");
  await press(editor, "Delete");
  await eventually(() => texts(watcher)).toEqual(built.with(1, ["", ""]));
  await press(editor, "Control+z");
  await eventually(() => texts(watcher)).toEqual(built);
  // Escape goes from the cells to the table itself, and Delete then removes the whole block.
  await press(editor, "Escape", "Delete");
  await eventually(() => watcher.children()).toEqual([]);
  expect([...editor.app.errors, ...watcher.app.errors]).toEqual([]);
});

it("makes room on the slide for a column that is asked for by their number", async () => {
  // 0.05 × 1920 gives the left edge of 96 px, which has to stay. The three columns of 0.3 already
  // fill 1728 px, so a fourth can only fit if the others give up some width; the table may not
  // shrink much either, hence the 1600.
  const wide = { ...tableOf(FARES), frame: { xStart: 0.05, xEnd: 0.95, yStart: 0.2, yEnd: 0.4 } };
  const { editor, table } = await opened({ ...wide, sizes: { columns: [0.3, 0.3, 0.3], rows: [0.06, 0.06, 0.06] } });
  await editor.click([300, 240]);
  const field = editor.page.getByTestId("inline-table-column-count");
  await field.fill("4");
  await field.press("Enter");
  await eventually(() => editor.undoSteps()).toBe(1);
  const [left = 0, , width = 0] = (await editor.box(table.id)) ?? [];
  expect([left, left + width < 1870, width > 1600]).toEqual([96, true, true]);
});

it("keeps off the slide's footer when more rows are asked for by their number", async () => {
  // The table goes from 648 to 940 px, and the footer starts at 990. More than 400 px above that
  // line are possible only with a top above 590, so the check on the height also proves that the
  // table has moved up.
  const table = { ...tableOf(FARES), frame: { xStart: 0.05, xEnd: 0.95, yStart: 0.6, yEnd: 0.87 } };
  const footer = text("small-text", [96, 990, 800, 40], "Fares from May");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [table, footer]));
  await editor.click([300, 700]);
  const field = editor.page.getByTestId("inline-table-row-count");
  await field.fill("5");
  await field.press("Enter");
  await eventually(() => editor.undoSteps()).toBe(1);
  const [, top = 0, , height = 0] = (await editor.box(table.id)) ?? [];
  expect([top + height < 990, height > 400]).toEqual([true, true]);
});

it("keeps off the footer under a long headline when rows are added, and gets its letters back when they are deleted", async () => {
  const title = text("headline-big", [96, 60, 1100, 230], "A headline that needs two lines");
  const rows = Array.from({ length: 6 }, (_, row) => [`Row ${row}`, "Some words"]);
  const sizes = { columns: [0.4, 0.4], rows: rows.map(() => 0.1) };
  // Room for the rows lies between the headline's end at 60 + 230 = 290 px and the footer at 1000.
  // Twelve rows of 108 px would need about 1300, so they must get lower and the letters smaller.
  const table = { ...tableOf(rows, { sizes }), frame: { xStart: 0.05, xEnd: 0.85, yStart: 0.3, yEnd: 0.9 } };
  const footer = text("small-text", [96, 1000, 800, 40], "Fares from May");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [title, table, footer]));
  const field = editor.page.getByTestId("inline-table-row-count");
  const setRows = async (count: number) => {
    await field.fill(`${count}`);
    await field.press("Enter");
    await eventually(async () => (await blockOf(editor, "table"))?.cells?.length).toBe(count);
  };
  await editor.click([300, 700]);
  await setRows(12);
  const [, top = 0, , height = 0] = (await editor.box(table.id)) ?? [];
  expect([top > 290, top + height < 1000]).toEqual([true, true]);
  expect((await blockOf(editor, "table"))?.fontSize).toBeDefined();
  await setRows(6);
  // A size that is merely set back to its old number would fail here: the block must have no size
  // of its own again, as at the start.
  expect((await blockOf(editor, "table"))?.fontSize).toBeUndefined();
});

it("selects, styles and resizes by pointer, and adds and deletes lines", async () => {
  const { editor, table } = await opened();
  const { page } = editor;
  const selected = () => selectedCells(editor, table.id);
  // The first click on a table selects the block and no cell; the next one reaches a cell. Many
  // tests below therefore click twice.
  await editor.click(cell(editor, 0, 0));
  expect(await selected()).toBe("");
  await editor.click(cell(editor, 1, 1));
  // A way of 290 px right and 90 px down is about one column and one row, so the drag from (1,0)
  // ends in (2,1) and takes in four cells.
  await editor.drag(cell(editor, 1, 0), [290, 90]);
  await eventually(selected).toBe("10 11 20 21");
  await editor.click(cell(editor, 2, 1), { keys: ["Control"] });
  await eventually(selected).toBe("10 11 20");

  // The button keeps the focus, and the key still belongs to the cells.
  await page.getByTestId("inline-editor-table-cell-toolbar-font-italic").click();
  // The three cells that are still selected lose their words; "36" stands in (2,1), which the
  // click with Control has taken out.
  await press(editor, "Backspace");
  await eventually(() => texts(editor)).toEqual([FARES[0], ["", "", "69"], ["", "36", "129"]]);
  await page.getByRole("button", { name: "Reset" }).click();
  await eventually(async () => (await blockOf(editor, "table"))?.cellStyles).toBeUndefined();

  const [box, steps] = [await editor.box(table.id), await editor.undoSteps()];
  const border = page.getByTestId("table-edit-ui-resize-handle-col-0");
  // Columns in units of 10 px: each starts at 0.15 × 192 = 28.8. The border carries 60 px over
  // from one neighbour to the other, 34.8 and 22.8, so the table's own box stays as it was;
  // tidying the last two then gives each (22.8 + 28.8) / 2 = 25.8.
  const widths = async () => (await blockOf(editor, "table"))?.sizes?.columns.map((width) => Math.round(width * 192));
  await editor.drag(border, [60, 0]);
  await eventually(widths).toEqual([35, 23, 29]);
  expect([await editor.box(table.id), await editor.undoSteps()]).toEqual([box, steps + 1]);
  await editor.click(cell(editor, 0, 1));
  await editor.click(cell(editor, 0, 2), { keys: ["Control"] });
  await page.getByTestId("inline-editor-tidy-btn").click();
  await eventually(widths).toEqual([35, 26, 26]);
  await editor.click(border, { button: "right" });
  await page.getByRole("menuitem", { name: "Duplicate" }).waitFor();
  await press(editor, "Escape");

  // These steps build on each other. The new empty column comes second, the deleted row is the one
  // with "69", and the last deletion takes the column with "Stop", so that the empty column is now
  // the first.
  await page.getByRole("button", { name: "Insert column 2" }).click();
  await page.getByTestId("table-edit-ui-row-edit-1").hover();
  await page.getByRole("button", { name: "Delete row 2" }).click();
  await editor.click(cell(editor, 0, 0), { button: "right" });
  await page.getByRole("menuitem", { name: "Delete column" }).click();
  await eventually(() => texts(editor)).toEqual([
    ["", "Seat", "Cabin"],
    ["", "36", "129"],
  ]);
  const { sizes } = (await blockOf(editor, "table")) ?? {};
  await press(editor, "Space");
  expect(await blockOf(editor, "table")).toMatchObject({ sizes });

  const marked = page.locator(".highlight-handler");
  await editor.moveTo(border);
  await marked.waitFor({ state: "attached" });
  // Takes the table's borders away while the pointer lies on one of them. When they are drawn
  // again after the click, none may still be marked from before.
  await editor.app.dispatch(["editor/select", {}]);
  await border.waitFor({ state: "detached" });
  await editor.click(cell(editor, 0, 0));
  await border.waitFor();
  expect(await marked.count()).toBe(0);
  expect(editor.app.errors).toEqual([]);
});

it("takes a figure that was typed over another back in one step, in its cell and outside, on a slow machine too", async () => {
  const { editor } = await opened();
  await editor.page.evaluate(() => {
    function work() {
      const end = performance.now() + 300;
      while (performance.now() < end);
    }
    // Keeps the page busy for 300 ms at each key, before listeners further down hear of it,
    // because this one is on the document and captures.
    document.addEventListener("keydown", work, { capture: true });
  });
  await editor.click(cell(editor, 0, 0));
  await editor.click(cell(editor, 1, 1));
  // Both ways of ending must give one undo step: staying in the cell, or leaving it by Escape.
  // Three keys at 300 ms take some 900 ms, and still count as typed in one go.
  for (const leaving of [[], ["Escape"]]) {
    // Without waiting for the page, as a person's keys come: that would be a pause.
    await Promise.all([..."250"].map((key) => editor.page.keyboard.press(key)));
    await press(editor, ...leaving);
    await eventually(async () => (await texts(editor))?.[1]).toEqual(["Brack", "250", "69"]);
    await press(editor, "Control+z");
    await eventually(() => texts(editor)).toEqual(FARES);
    expect(await editor.undoSteps()).toBe(0);
    await press(editor, "Escape");
  }
});

it("goes on to the next cell after a press in a bar or panel, but not for somebody who is there by Tab", async () => {
  const { editor } = await opened();
  const { page } = editor;
  const panel = page.getByTestId("design-panel");
  await editor.click(cell(editor, 0, 0));
  await editor.click(cell(editor, 1, 1));
  // A press in the bar takes the focus out of the table, yet Tab still goes on from (1,1) to
  // (1,2), and after the press in the panel from there to (2,0).
  await page.getByTestId("inline-editor-text-toolbar-font-align").click();
  await page.getByTestId("inline-editor-text-toolbar-align-left").click();
  await press(editor, "Tab", "5");
  await panel.getByRole("radio", { name: "Centre" }).click();
  await press(editor, "Tab", "6");
  const filled = [FARES[0], ["Brack", "19", "5"], ["6", "36", "129"]];
  await eventually(() => texts(editor)).toEqual(filled);

  // Here the click goes into a field of the panel, where Tab has its usual meaning: after three of
  // them the focus is still in the panel and no cell has changed.
  await panel.getByRole("textbox", { name: "Font size" }).click();
  await press(editor, "Tab", "Tab", "Tab");
  expect(await panel.locator(":focus").count()).toBe(1);
  expect(await texts(editor)).toEqual(filled);
});

it("keeps the bar below the words selected in a cell, wherever they stand in it", async () => {
  const { editor } = await opened(tableOf(FARES, { verticalAlign: "bottom" }));
  await writeIn(editor, 1, 1);
  await press(editor, "Control+a");
  const bar = editor.page.getByRole("toolbar", { name: "Selected text" });
  // Reads the lower edge of the selected words and not of the cell, as it is the words that have
  // to stay free; the bar's top must lie more than 5 px below it.
  const words = () =>
    editor.page.evaluate(() => document.getSelection()?.getRangeAt(0).getBoundingClientRect().bottom ?? 0);
  await eventually(async () => ((await bar.boundingBox())?.y ?? 0) - (await words())).toBeGreaterThan(5);
});

it("leads into a row that was just added, and deletes it while it is written in", async () => {
  const { editor } = await opened();
  const { page } = editor;
  await editor.click(cell(editor, 0, 0));
  // No cell is selected at this moment, only the table, so the words get into the new row only if
  // the insertion itself leads into its first cell.
  await page.getByRole("button", { name: "Insert row 2" }).click();
  await page.keyboard.type("Aber");
  await press(editor, "Tab");
  await page.keyboard.type("25");
  const [head = [], ...others] = FARES;
  const grown = [head, ["Aber", "25", ""], ...others];
  await eventually(() => texts(editor)).toEqual(grown);
  await page.getByTestId("table-edit-ui-row-edit-1").hover();
  // The "0" goes into a cell that is still open when the row is deleted. The undo brings back
  // "250" and not "25", so the last letter must be kept before the row goes.
  await page.keyboard.type("0");
  await page.getByRole("button", { name: "Delete row 2" }).click();
  await eventually(() => texts(editor)).toEqual(FARES);
  await press(editor, "Control+z");
  await eventually(() => texts(editor)).toEqual(grown.with(1, ["Aber", "250", ""]));
});

it("copies a range into other cells, and grows for rows from a spreadsheet", async () => {
  const { editor } = await opened(tableOf(FARES, { cellStyles: { "1,0": { fontWeight: 700 } } }));
  await editor.app.context.grantPermissions(["clipboard-read", "clipboard-write"]);
  await editor.click(cell(editor, 1, 0));
  await editor.click(cell(editor, 1, 0));
  await press(editor, "Shift+ArrowRight", "Control+x");
  await eventually(async () => (await texts(editor))?.[1]).toEqual(["", "", "69"]);
  // The arrows go on from (1,0), where the range began: down to (2,0), right to (2,1). The pasted
  // cells start there, and the bold of "1,0" comes along to "2,1".
  await press(editor, "ArrowDown", "ArrowRight", "Control+v");
  await eventually(async () => (await texts(editor))?.[2]).toEqual(["Inch", "Brack", "19"]);
  expect((await blockOf(editor, "table"))?.cellStyles?.["2,1"]).toEqual({ fontWeight: 700 });
  // Two rows of three from (2,1) reach to row 3 and column 3, so a table of 3 × 3 grows to 4 × 4.
  // The line break at the end adds no row.
  await paste(editor, "a\tb\tc\nd\te\tf\n");
  await eventually(async () => (await texts(editor))?.slice(2)).toEqual([
    ["Inch", "a", "b", "c"],
    ["", "d", "e", "f"],
  ]);
  // The cell is open here, but a text with tabs is still laid over cells and not put between the
  // letters. From (3,0) it needs a row more, the fifth, and leaves "e" and "f" beside it alone.
  await writeIn(editor, 3, 0);
  await paste(editor, "g\th\ni\tj\n");
  await eventually(async () => (await texts(editor))?.slice(3)).toEqual([
    ["g", "h", "e", "f"],
    ["i", "j", "", ""],
  ]);
  // After Tab the next words take the place of what is there.
  await writeIn(editor, 3, 0);
  await press(editor, "Tab");
  await paste(editor, "k\tl\nm\tn");
  await eventually(async () => (await texts(editor))?.slice(3)).toEqual([
    ["g", "k", "l", "f"],
    ["i", "m", "n", ""],
  ]);
  // A double click has only opened the cell.
  await writeIn(editor, 3, 1);
  // Replaces "k" instead of joining it, although the caret stands behind it: nothing has been
  // typed since the cell was opened.
  await paste(editor, "o\tp\nq\tr");
  await eventually(async () => (await texts(editor))?.slice(3)).toEqual([
    ["g", "o", "p", "f"],
    ["i", "q", "r", ""],
  ]);
  expect(await editor.children()).toHaveLength(1);
});

it("keeps pasted words whole where other columns have room to spare", async () => {
  const { editor } = await opened();
  await editor.click(cell(editor, 0, 0));
  await editor.click(cell(editor, 0, 0));
  const stops = ["Lighthouse", "34", "4", "555-0199", "2019", "26", "3", "18", "Ida"];
  await paste(editor, stops.join("\t"));
  await eventually(async () => (await texts(editor))?.[0]).toEqual(stops);
  // wholeTexts leaves out a text that takes more than one line, so only nine unbroken ones make
  // the lists equal. The paste has made nine columns of three, and "Lighthouse" needs more width
  // than "4" does.
  expect(await wholeTexts(editor, 0)).toEqual(stops);
});

it("keeps words in their cell while somebody else adds, writes and deletes around them", async () => {
  const { editor, table } = await opened();
  const other = await openEditor(ostrel, editor.deck, "jonas");
  await other.page.locator(".editable-table").waitFor();
  await writeIn(editor, 2, 0);
  await writeIn(other, 1, 2);
  await Promise.all([
    editor.page.keyboard.type(" by the sea", { delay: 60 }),
    other.page.keyboard.type(" a night", { delay: 60 }),
  ]);
  // Puts the caret in front of "sea". What the colleague does next moves the row from 2 to 3 and
  // takes column 1 out, and "open " must still land at this place between the words.
  await press(editor, "ArrowLeft", "ArrowLeft", "ArrowLeft");
  await other.app.dispatch(["table/insert", "row", 0]);
  await other.app.dispatch(["table/delete", "column", 1]);
  await eventually(async () => (await texts(editor))?.[0]).toEqual(["", ""]);
  await editor.page.keyboard.type("open ");
  const written = [
    ["", ""],
    ["Stop", "Cabin"],
    ["Brack", "69 a night"],
    ["Inch by the open sea", "129"],
  ];
  await eventually(() => texts(other)).toEqual(written);

  // Row 3 is the one that is written in. Words in work outweigh the deletion, so the row returns
  // in the colleague's window, with the caret still in (3,0) and between the same letters: "blue "
  // follows "open ".
  await other.app.dispatch(["table/delete", "row", 3]);
  // Gone there, until the one who is writing in it has heard of that.
  await eventually(() => texts(other)).toEqual(written);
  await eventually(() => selectedCells(editor, table.id)).toBe("30");
  await editor.page.keyboard.type("blue ");
  await eventually(() => texts(other)).toEqual(written.with(3, ["Inch by the open blue sea", "129"]));
  expect([...editor.app.errors, ...other.app.errors]).toEqual([]);
});

it.each(["row", "column"] as const)(
  "takes back only the words that somebody has written in a %s, after they have kept a colleague from deleting it",
  async (axis) => {
    const { editor } = await opened();
    const other = await openEditor(ostrel, editor.deck, "jonas");
    await meet(editor, other);
    await writeIn(editor, 1, 1);
    await editor.page.keyboard.type(" a night");
    const written = FARES.with(1, ["Brack", "19 a night", "69"]);
    await eventually(() => texts(other)).toEqual(written);
    await other.click(cell(other, 0, 0));
    await other.app.dispatch(["table/delete", axis, 1]);
    // Gone there, until the one who is writing in it has heard of that.
    await eventually(() => texts(other)).toEqual(written);
    // Takes back " a night" and nothing else: the row or column stays, although it was the writing
    // that had kept it. The redo then brings the same words again.
    await press(editor, "Control+z");
    for (const who of [editor, other]) await eventually(() => texts(who)).toEqual(FARES);
    await press(editor, "Control+Shift+z");
    for (const who of [editor, other]) await eventually(() => texts(who)).toEqual(written);
  },
);

it.each([
  { from: "a cell in the last row", axis: "row", line: 2, isWriting: true },
  { from: "a cell in a column", axis: "column", line: 1, isWriting: true },
  { from: "a selected cell", axis: "row", line: 1, isWriting: false },
] as const)(
  "keeps what somebody types from the other cells after a colleague has deleted $from",
  async ({ axis, line, isWriting }) => {
    const { editor, table } = await opened();
    const other = await openEditor(ostrel, editor.deck, "jonas");
    await other.page.locator(".editable-table").waitFor();
    await other.click(cell(other, 0, 0));
    // Picks a cell on the line that will be deleted: (2,0), (1,1) and (1,0) in the three cases.
    const [row, column] = axis === "row" ? [line, 0] : [1, line];
    if (isWriting) await writeIn(editor, row, column);
    else for (const _ of [1, 2]) await editor.click(cell(editor, row, column));
    // Nothing has been typed yet, so unlike in the test above there are no words that would keep
    // the line, and it goes in both windows.
    await other.app.dispatch(["table/delete", axis, line]);
    const left = axis === "row" ? FARES.toSpliced(line, 1) : FARES.map((row) => row.toSpliced(line, 1));
    await eventually(() => texts(editor)).toEqual(left);
    await eventually(() => selectedCells(editor, table.id)).toBe("");
    // These keys have lost their cell. They must neither fall into a neighbour nor act on the
    // block, which is still selected and which Delete would otherwise remove as a whole.
    await editor.page.keyboard.type("45 Nights");
    await press(editor, "Backspace", "Enter", "ArrowDown", "Delete");
    expect([await texts(editor), await editor.children()]).toEqual([left, await other.children()]);
    expect((await editor.app.sub("editor/selection")).blocks).toEqual([table.id]);
    // They look up, and see the table framed.
    await delay(1600);
    // After the pause keys count again: Enter goes into the first cell, and after a click a figure
    // takes the place of what stands in (1,0).
    await press(editor, "Enter");
    await eventually(() => selectedCells(editor, table.id)).toBe("00");
    await editor.click(cell(editor, 1, 0));
    await press(editor, "7");
    await eventually(() => texts(other)).toEqual(left.with(1, ["7", ...(left[1]?.slice(1) ?? [])]));
    expect(editor.app.errors).toEqual([]);
  },
);

it.each([true, false])(
  "writes in an empty row when a colleague has deleted another one (caret there: %s)",
  async (isWriting) => {
    const { editor } = await opened(
      tableOf([
        ["Stop", "Fare"],
        ["", ""],
        ["", ""],
        ["", ""],
      ]),
    );
    if (isWriting) await writeIn(editor, 3, 0);
    else for (const _ of [1, 2]) await editor.click(cell(editor, 3, 0));
    const other = await openEditor(ostrel, editor.deck, "jonas");
    await other.page.locator(".editable-table").waitFor();
    await other.click(cell(other, 0, 0));
    // The empty rows look alike, so their content cannot tell which one is gone. The writer's row
    // 3 must become row 2 and not stay with its number, which no longer exists.
    await other.app.dispatch(["table/delete", "row", 1]);
    await eventually(async () => (await texts(editor))?.length).toBe(3);
    await editor.page.keyboard.type("Peas");
    await eventually(() => texts(other)).toEqual([
      ["Stop", "Fare"],
      ["", ""],
      ["Peas", ""],
    ]);
  },
);

it("writes on in its own new row when a colleague has added one in the same moment", async () => {
  const { editor, table } = await opened(tableOf([["Stop", "Fare"]]));
  const { writer, documentId } = editor.deck;
  // Keeps the writer's new row from being stored, so that the colleague's row is stored first and
  // comes above it.
  const release = await holdPushes(editor);
  await writeIn(editor, 0, 1);
  await press(editor, "Tab");
  await eventually(() => texts(editor)).toEqual([
    ["Stop", "Fare"],
    ["", ""],
  ]);
  const { cells } = table;
  const added = [...cells, ["", ""]];
  // Puts both the old and the new value into the op. The second write therefore has to start from
  // `added`, the value that the first one has left, and not from the table's first cells.
  const write = (oldValue: unknown, value: unknown) =>
    writer.push(documentId, [{ ...setOp(table.id, "cells", value), oldValue } as Op]);
  await write(cells, added);
  await eventually(async () => (await texts(editor))?.length).toBe(3);
  // At this moment two empty rows follow each other, and "Brack" has to go into the writer's own
  // one, the lower, although it has moved from 1 to 2.
  await editor.page.keyboard.type("Brack");
  await write(added, [...cells, ["<p>Inch</p>", ""]]);
  release();
  await eventually(() => texts(editor)).toEqual([
    ["Stop", "Fare"],
    ["Inch", ""],
    ["Brack", ""],
  ]);
});

it("leads from the last row into a new one of one's own, past a row that a colleague has added meanwhile", async () => {
  const { editor, table } = await opened(tableOf([["Stop", "Fare"]]));
  const { writer, documentId } = editor.deck;
  await writeIn(editor, 0, 0);
  const { cells } = table;
  const cellsOp = setOp(table.id, "cells", [...cells, ["<p>Inch</p>", ""]]);
  await writer.push(documentId, [{ ...cellsOp, oldValue: cells } as Op]);
  await eventually(async () => (await texts(editor))?.length).toBe(2);
  // The first Tab goes to "Fare". From there the next cell would be (1,0), but that row is the
  // colleague's and came after the writing began, so the second Tab passes it and makes row 2.
  await press(editor, "Tab", "Tab");
  await editor.page.keyboard.type("Brack");
  await eventually(() => texts(editor)).toEqual([
    ["Stop", "Fare"],
    ["Inch", ""],
    ["Brack", ""],
  ]);
});

it("keeps a colleague's words by Tab: past the row they have begun, and behind those in a row they write in", async () => {
  const { editor } = await opened(tableOf([["Stop", "Fare"]]));
  const other = await openEditor(ostrel, editor.deck, "jonas");
  await other.page.locator(".editable-table").waitFor();
  await meet(editor, other);
  await writeIn(other, 0, 1);
  await press(other, "Tab");
  await other.page.keyboard.type("Inch");
  await eventually(() => texts(editor)).toEqual([
    ["Stop", "Fare"],
    ["Inch", ""],
  ]);
  await writeIn(editor, 0, 1);
  // The row with "Inch" is where the colleague writes now, so Tab goes past it and opens a new one
  // for "Brack".
  await press(editor, "Tab");
  await editor.page.keyboard.type("Brack");
  // Goes back from (2,0) to (1,1), which is empty and can take "36", and then to (1,0). There
  // nothing is selected, as it would be after other Tabs, and the caret stands behind "Inch", so
  // that the comma joins the word.
  await press(editor, "Shift+Tab");
  await editor.page.keyboard.type("36");
  await press(editor, "Shift+Tab");
  // No letter first: while the other still writes, a blank would part the two words.
  await editor.page.keyboard.type(", Holm");
  await eventually(() => texts(other)).toEqual([
    ["Stop", "Fare"],
    ["Inch, Holm", "36"],
    ["Brack", ""],
  ]);
});

it("brings new words back that took the place of a cell's old ones, were deleted again and left", async () => {
  const { editor } = await opened();
  const stop = () => eventually(async () => (await texts(editor))?.[1]?.[0]);
  await writeIn(editor, 1, 0);
  await press(editor, "Control+a");
  await editor.page.keyboard.type("Upper Brack", { delay: 20 });
  await stop().toBe("Upper Brack");
  await press(editor, "Control+a", "Backspace");
  await stop().toBe("");
  // Replacing and deleting are kept as two steps though both happen in one stay in the cell. The
  // first undo brings "Upper Brack", the second "Brack", and then none is left.
  await press(editor, "Escape", "Control+z");
  await stop().toBe("Upper Brack");
  await press(editor, "Control+z");
  await stop().toBe("Brack");
  expect([await editor.undoSteps(), editor.app.errors]).toEqual([0, []]);
});

it.each([
  { first: "headline", isHeadlineFirst: true },
  { first: "cells", isHeadlineFirst: false },
])(
  "keeps its rows on the slide when the $first and then the rest get longer, and gets its room back",
  async ({ isHeadlineFirst }) => {
    const title = text("headline-big", [192, 60, 1100, 115], "Fares");
    const rows = ["Stop", "Brack", "Inch", "Saltby", "Holm", "Aber"].map((stop) => [stop, "Quay"]);
    const sizes = { columns: [0.3, 0.3], rows: rows.map(() => 0.1) };
    // The height comes from the rows: 6 × (108 + 2) + 2 = 662 px. The table ends at 878, which
    // leaves 122 px to the footer at 1000, and 41 lie between it and the headline, which ends at
    // 175.
    const table = tableOf(rows, { sizes, frame: pixelFrame(192, 216, 1158, 662) });
    const footer = text("paragraph", [192, 1000, 600, 52], "From May");
    const editor = await openEditor(ostrel, await createDeck(ostrel, [title, table, footer]));
    const place = async () => {
      const { fontSize, sizes } = (await blockOf(editor, "table")) ?? {};
      return [await editor.box(table.id), fontSize, sizes?.rows.map((height) => Math.round(height * 1080))];
    };
    const writeHeadline = async (words: string) => {
      // The bar of a selected table may lie on it.
      await editor.click([1800, 540]);
      await writeText(editor, title.id);
      await press(editor, "Control+a");
      await editor.page.keyboard.insertText(words);
      await bodyOf(editor, title.id).toContain(words);
      await press(editor, "Escape", "Escape");
    };
    const writeCells = async (words: string) => {
      for (const row of [1, 3, 4]) {
        await writeIn(editor, row, 1);
        await press(editor, "Control+a");
        await editor.page.keyboard.insertText(words);
        await eventually(async () => (await texts(editor))?.[row]?.[1]).toBe(words);
        await press(editor, "Escape", "Escape");
      }
    };
    // The order decides who takes the free room first, the headline or the cells; the result has
    // to fit in both cases.
    const writeAll = async (headline: string, words: string) => {
      if (isHeadlineFirst) await writeHeadline(headline);
      await writeCells(words);
      if (!isHeadlineFirst) await writeHeadline(headline);
    };
    await editor.click(cell(editor, 0, 0));
    const atFirst = await place();
    await writeAll(
      "Fares from here to the islands, and back again",
      "The quay behind the old harbour, where the ferries leave",
    );
    const [, above = 0, , height = 0] = (await editor.box(title.id)) ?? [];
    const [, top = 0, , grown = 0] = (await editor.box(table.id)) ?? [];
    expect([top >= above + height, top + grown <= 1000]).toEqual([true, true]);
    await writeAll("Fares", "Quay");
    await eventually(place).toEqual(atFirst);
  },
);

it("makes a row that has grown with its words as high as the others again, in a later stay too", async () => {
  const { editor } = await opened();
  const heights = async () => (await blockOf(editor, "table"))?.sizes?.rows.map((height) => Math.round(height * 1080));
  const before = await heights();
  await writeIn(editor, 1, 0);
  await editor.page.keyboard.type(" and a long way round by the old harbour, where nobody waits");
  await press(editor, "Escape", "Escape");
  expect((await heights())?.[1]).toBeGreaterThan(before?.[1] ?? 0);
  // The second stay starts from a row that is already high. Its old height must still be known
  // then, or the short word would leave the row as high as the long ones made it.
  await writeIn(editor, 1, 0);
  await press(editor, "Control+a", ..."Quay");
  await eventually(heights).toEqual(before);
});

it("leads into a row as high as the others are by themselves, also when all of these have grown with their words", async () => {
  const { editor } = await opened();
  const heights = async () => (await blockOf(editor, "table"))?.sizes?.rows.map((height) => Math.round(height * 1080));
  const [own = 0] = (await heights()) ?? [];
  // Writes in each row, so that none is left with a height that could simply be copied. The new
  // one has to get the height that the rows have without long words, which is 92 px.
  for (const row of [0, 1, 2]) {
    await writeIn(editor, row, 2);
    await editor.page.keyboard.type(" for those who come home late");
  }
  await press(editor, "Tab");
  await eventually(async () => (await heights())?.length).toBe(4);
  const [grown = 0, , , added] = (await heights()) ?? [];
  expect([grown > own, added]).toEqual([true, own]);
});

it("moves up into free room when what is written would reach below the slide, but not over what is above", async () => {
  const above = text("paragraph", [200, 600, 900, 51], "Fares");
  const low = tableOf(FARES);
  // The table begins at 730 px and is about 283 high, so it ends at 1013 and has some 67 px left
  // on the slide.
  const table = { ...low, frame: move(low.frame, [0, 530 / 1080]) };
  const editor = await openEditor(ostrel, await createDeck(ostrel, [above, table]));
  await editor.page.locator(".editable-table").waitFor();
  await editor.click(cell(editor, 0, 0));
  await writeIn(editor, 1, 0);
  await editor.page.keyboard.type(" by the harbour");
  const place = async () => (await editor.box(table.id))?.map(Math.round);
  // A second line makes row 1 higher and the table 328 px. From 730 that would end at 1058, so it
  // goes up to 720 and ends at 1048.
  await eventually(place).toEqual([200, 720, 872, 328]);
  await editor.page.keyboard.type(", where nobody waits in the night for a train that nobody has seen");
  // Goes up as far as it can: the text above ends at 651, and 11 px stay free.
  await eventually(async () => (await place())?.[1]).toBe(662);
  await eventually(async () => (await texts(editor))?.[1]?.[0]).toMatch(/^Brack by the harbour, where nobody .* seen$/);
});

it("pushes the text below down while a row grows, and lets it come back", async () => {
  const table = tableOf(FARES);
  const note = text("paragraph", [100, table.frame.yEnd * 1080 + 11, 900, 51], "Fares from May");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [table, note]));
  const gap = async () => {
    const [below, above] = await Promise.all([editor.box(note.id), editor.box(table.id)]);
    return below && above && Math.round(below[1] - above[1] - above[3]);
  };
  const top = (await editor.box(note.id))?.[1] ?? 0;
  await writeIn(editor, 2, 0);
  await editor.page.keyboard.type(" by the river, where the ferry leaves at nine and the kiosk sells tea");
  await eventually(async () => (await editor.box(note.id))?.[1]).toBeGreaterThan(top + 50);
  await eventually(gap).toBe(11);
  // One undo takes the words back and the note up with them, to the very px where it began.
  await press(editor, "Escape", "Control+z");
  await eventually(async () => (await editor.box(note.id))?.[1]).toBe(top);
});

it("keeps the text below close and on the slide, moving up into free room for both", async () => {
  const low = tableOf(FARES);
  // The table begins at 670 px, and the note ends at about 1015, so there is little room below and
  // a lot above.
  const table = { ...low, frame: move(low.frame, [0, 470 / 1080]) };
  const note = text("paragraph", [200, table.frame.yEnd * 1080 + 11, 600, 51], "Fares from May");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [table, note]));
  const places = async () => {
    const [below = [], above = []] = await Promise.all([editor.box(note.id), editor.box(table.id)]);
    const [top = 0, height = 0, topAbove = 0, heightAbove = 0] = [below[1], below[3], above[1], above[3]];
    return { table: Math.round(topAbove), gap: Math.round(top - topAbove - heightAbove), foot: top + height };
  };
  const before = await places();
  await writeIn(editor, 1, 0);
  for (const words of [
    " by the harbour, where nobody waits",
    " in the night for a train",
    " that nobody has seen yet, or ever will",
  ]) {
    await editor.page.keyboard.type(words);
    await eventually(async () => (await places()).gap).toBe(11);
  }
  await press(editor, "Escape");
  await editor.click(cell(editor, 2, 2));
  const written = await places();
  expect(written.table).toBeLessThan(before.table);
  // Opens the last cell and adds a row after it, for which both blocks have to go up once more.
  await press(editor, "Enter", "Tab");
  await eventually(async () => (await places()).table).toBeLessThan(written.table);
  expect((await places()).gap).toBe(11);
  expect((await places()).foot).toBeLessThan(1050);
  // The undo takes back the new row and leaves the words: the places must be those from before the
  // Tab.
  await press(editor, "Escape", "Escape", "Control+z");
  await eventually(places).toEqual(written);
});

it("stays a table, where it was put, when the text above grows again", async () => {
  const table = tableOf(FARES);
  const note = text("paragraph", [200, table.frame.yStart * 1080 - 62, 600, 51], "Fares from May");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [note, table]));
  const write = async (words: string) => {
    const height = (await editor.box(note.id))?.[3] ?? 0;
    await editor.click([250, 150], { count: 2 });
    await editor.page.locator("#read-layer .ProseMirror:focus").waitFor();
    await press(editor, "Control+End");
    await editor.page.keyboard.type(words);
    await eventually(async () => (await editor.box(note.id))?.[3]).toBeGreaterThan(height + 40);
    await press(editor, "Escape", "Escape");
  };
  await write(" for everybody who lives by the river");
  await editor.click(cell(editor, 0, 0));
  await press(editor, "Escape");
  // Puts the table at 600 by hand, well away from the note. From here on the note may grow without
  // taking the table along or drawing it back up.
  await editor.app.dispatch(["editor/set-layout", [table.id], { y: 600 }]);
  const place = await editor.box(table.id);
  await write(" or works there at night, in any month of the year, and for the guests whom they bring");
  expect([await texts(editor), await editor.box(table.id)]).toEqual([FARES, place]);
});

it("gives back what the words needed in another style or size, but no height that somebody gave a row", async () => {
  const { editor, table } = await opened();
  const { app, deck } = editor;
  const style: StyleEntity = {
    ...defaultTheme,
    id: crypto.randomUUID(),
    kind: "style",
    styles: { ...defaultTheme.styles, table: { ...defaultTheme.styles.table, fontSize: 1.8 } },
  };
  await deck.writer.push(deck.documentId, entityToOps(style));
  await eventually(() => app.sub("styles/all")).toHaveLength(1);
  await editor.click(cell(editor, 0, 0));
  // Gives row 1 a height by hand. This is a lower limit from now on: larger letters may make the
  // row higher, but the way back must end at `made` and not below it.
  await editor.drag(editor.page.getByTestId("table-edit-ui-resize-handle-row-1"), [0, 30]);
  const rows = async () =>
    (await blockOf(editor, "table"))?.sizes?.rows.map((height) => Math.round(height * 1080)) ?? [];
  const [head = 0, made = 0, last] = await rows();
  expect(made).toBeGreaterThan(head);
  const box = await editor.box(table.id);
  // Two pairs of there and back: by the style of the slide, and by a size on the table itself.
  // After each way back the rows and the box have to be the old ones, so the next pair starts from
  // the same place.
  const ways: readonly (readonly [there: AppEvent, back: AppEvent])[] = [
    [
      ["styles/apply", style.id, deck.slideIds],
      ["styles/apply", "light", deck.slideIds],
    ],
    [
      ["editor/set-attributes", [table.id], { fontSize: 8 }],
      ["editor/set-attributes", [table.id], { fontSize: undefined }],
    ],
  ];
  for (const [there, back] of ways) {
    await app.dispatch(there);
    await eventually(async () => (await rows())[1]).toBeGreaterThan(made);
    await app.dispatch(back);
    await eventually(async () => [await rows(), await editor.box(table.id)]).toEqual([[head, made, last], box]);
  }

  // The step back only knows what the rows had before somebody else wrote in them.
  await app.dispatch(["editor/set-attributes", [table.id], { fontSize: 2 }]);
  const other = await openEditor(ostrel, deck, "jonas");
  await other.page.locator(".editable-table").waitFor();
  await writeIn(other, 0, 0);
  await other.page.keyboard.type(" of the night train");
  await press(other, "Escape");
  await eventually(async () => (await texts(editor))?.[0]?.[0]).toBe("Stop of the night train");
  const [large = 0] = await rows();
  await press(editor, "Control+z");
  // Row 0 has new words from the colleague, so its old height no longer fits and it is only held
  // against half of the large one. The other rows return to their exact heights.
  await eventually(async () => (await rows()).slice(1)).toEqual([made, last]);
  expect((await rows())[0]).toBeLessThan(large / 2);
});

it("has the letters and the rows of one style when two people choose different ones in the same moment", async () => {
  const { editor, table } = await opened();
  const { deck } = editor;
  const other = await openEditor(ostrel, deck, "jonas");
  const { table: letters } = defaultTheme.styles;
  // Both styles have the same letters and differ in id and name. So the heights must be alike
  // whichever wins, and the id tells which one did.
  const styles = { ...defaultTheme.styles, table: { ...letters, fontSize: 1.8 } };
  const [large, alike] = ["Large", "Alike"].map(
    (name): StyleEntity => ({ ...defaultTheme, id: crypto.randomUUID(), kind: "style", name, styles }),
  ) as [StyleEntity, StyleEntity];
  await deck.writer.push(deck.documentId, [large, alike].flatMap(entityToOps));
  for (const { app } of [editor, other]) await eventually(() => app.sub("styles/all")).toHaveLength(2);
  const themeIn = async ({ app }: Editor) => (await app.sub("slide/resolved", deck.slideIds[0] ?? ""))?.theme.id;
  const choose = async (who: Editor, id: string) => {
    await who.app.dispatch(["styles/apply", id, deck.slideIds]);
    await eventually(() => themeIn(who)).toBe(id);
  };
  const small = await editor.box(table.id);
  await choose(editor, large.id);
  await eventually(() => themeIn(other)).toBe(large.id);
  const high = await other.box(table.id);
  expect(high?.[3]).toBeGreaterThan((small?.[3] ?? 0) + 50);

  const release = await holdPushes(other);
  // Three choices cross: the second window takes "Alike", unsent, while the first goes back to
  // "light". The rows there follow "light" for now, and get high again when the held choice is
  // stored last and wins.
  await choose(other, alike.id);
  await choose(editor, "light");
  await eventually(() => other.box(table.id)).toEqual(small);
  release();
  await eventually(() => themeIn(editor)).toBe(alike.id);
  for (const who of [editor, other]) {
    await eventually(() => who.box(table.id)).toEqual(high);
    const drawn = await who.drawnBox(who.page.locator("#read-layer table"));
    // A precision of -0.7 allows 10^0.7 / 2, about 2.5 px, between the stored box and the drawn
    // one.
    expect(drawn).toEqual(high?.map((px) => expect.closeTo(px, -0.7)));
  }
});

it("breaks no word when a new column takes some of the others' width", async () => {
  const cells = [
    ["Task", "Who", "By"],
    ["Ask who wants a Sunday shift", "Nadia", "Wednesday"],
    ["Apply to the town for the permit", "Omar", "Friday"],
  ];
  // The widths and their borders fill the frame: 1072 + 300 + 300 + 4 × 2 = 1680 px.
  const sizes = { columns: [1072, 300, 300].map((width) => width / 1920), rows: cells.map(() => 0.11) };
  const table = tableOf(cells, { sizes, fontSize: 1.05, frame: pixelFrame(120, 340, 1680, 360) });
  const editor = await openEditor(ostrel, await createDeck(ostrel, [table]));
  await editor.click(cell(editor, 0, 0));
  await editor.app.dispatch(["table/insert", "column", 1]);
  await eventually(async () => (await blockOf(editor, "table"))?.cells[0]?.length).toBe(4);
  const [, second, third] = (await blockOf(editor, "table"))?.sizes?.rows ?? [];
  // If "Wednesday" were broken, it would need another line and make its row higher than that of
  // "Friday". The table must not have got the room for it by becoming wider either, which the next
  // check holds to 1 px.
  expect(second).toBeCloseTo(third ?? 0, 4);
  expect((await editor.box(table.id))?.[2]).toBeLessThanOrEqual(1681);
});

it.each([
  { when: "one after the other", isAtOnce: false },
  { when: "at the same moment", isAtOnce: true },
])(
  "keeps a table on the slide when two people add a column $when, and as wide as it was once both undo",
  async (one) => {
    // The four columns end at 1513 px. A fifth of 0.16 would still fit, up to about 1822, but a
    // sixth would reach 2131, so the others have to give way.
    const columns = [0.24, 0.16, 0.16, 0.16];
    const table = tableOf([["Stop", "Seat", "Cabin", "Bed"]], {
      sizes: { columns, rows: [0.1] },
      frame: pixelFrame(120, 200, 1393, 112),
    });
    const { editor } = await opened(table);
    const other = await openEditor(ostrel, editor.deck, "jonas");
    await meet(editor, other);
    const addColumn = async (who: Editor, at: number, count: number) => {
      await who.click(cell(who, 0, 0));
      await who.app.dispatch(["table/insert", "column", at]);
      // Counts in the second window in both cases. While its own changes are held, the first
      // window cannot see them and would stay at one column less.
      await eventually(async () => (await texts(other))?.[0]?.length).toBe(count);
    };
    const release = one.isAtOnce ? await holdPushes(other) : () => undefined;
    await addColumn(other, 1, 5);
    await addColumn(editor, 3, 6);
    release();
    const look = async (who: Editor) => {
      const { sizes, frame } = (await blockOf(who, "table")) ?? {};
      return [sizes?.columns.length, frame && frame.xEnd < 0.95, frame && frame.xEnd > table.frame.xEnd - 0.001];
    };
    for (const who of [editor, other]) await eventually(() => look(who)).toEqual([6, true, true]);
    await press(other, "Escape", "Escape", "Control+z");
    for (const who of [editor, other]) await eventually(() => look(who)).toEqual([5, true, true]);
    await press(editor, "Escape", "Escape", "Control+z");
    const widths = async () => (await blockOf(other, "table"))?.sizes?.columns;
    // Both undos together must give the old widths, to within 0.00005 of the slide's width, or
    // about 0.1 px.
    await eventually(widths).toEqual(columns.map((width) => expect.closeTo(width, 4)));
  },
);

it("resizes no other column when a colleague deletes the one whose border is held", async () => {
  const table = tableOf(FARES);
  const deck = await createDeck(ostrel, [table]);
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  const widths = async () => (await blockOf(mira, "table"))?.sizes?.columns;
  await mira.click(cell(mira, 0, 0));
  const before = await widths();
  // Begins to drag and does not let go. The column that the border belongs to is deleted while the
  // pointer is down.
  await mira.startDrag(mira.page.getByTestId("table-edit-ui-resize-handle-col-0"), [-60, 0]);
  await tomas.click(cell(tomas, 0, 0));
  await tomas.app.dispatch(["table/delete", "column", 0]);
  await eventually(async () => (await widths())?.length).toBe((before?.length ?? 0) - 1);
  const left = await widths();
  // The rest of the drag must come to nothing. If it went on by its number, the border of another
  // column would move.
  await mira.page.mouse.move(500, 500);
  await mira.page.mouse.up();
  expect(await widths()).toEqual(left);
});

it("gets lower when it is made wider, but for a row that somebody made higher", async () => {
  const { editor, table } = await opened();
  const { page } = editor;
  const rows = async () => (await blockOf(editor, "table"))?.sizes?.rows.map((height) => Math.round(height * 1080));
  const border = page.getByTestId("table-edit-ui-resize-handle-col-1");
  await editor.click(cell(editor, 0, 0));
  // 92 + 70 = 162 px is the height that row 1 is given by hand. Words can make it higher, as they
  // do here, but more width may not bring it below that.
  await editor.drag(page.getByTestId("table-edit-ui-resize-handle-row-1"), [0, 70]);
  for (const row of [1, 2]) {
    await writeIn(editor, row, 1);
    await page.keyboard.type(" come home late, by the last tram");
    await press(editor, "Escape", "Escape");
  }
  const narrow = await rows();
  const [box, steps] = [await editor.box(table.id), await editor.undoSteps()];
  expect(narrow).toEqual([92, 232, 232]);
  // Three ways to more width: the right edge, the left edge and a border inside the table. With
  // the first, row 2 falls to 136, while row 1 stops at its 162; with the others both need 184 for
  // their words.
  const ways: readonly (readonly [wider: () => Promise<void>, lower: readonly number[]])[] = [
    [() => editor.drag(editor.handle("right"), [780, 0]), [92, 162, 136]],
    [() => editor.drag(editor.handle("left"), [-150, 0]), [92, 184, 184]],
    [() => editor.drag(border, [100, 0]), [92, 184, 184]],
  ];
  for (const [wider, lower] of ways) {
    await wider();
    await eventually(rows).toEqual(lower);
    expect(await editor.undoSteps()).toBe(steps + 1);
    await press(editor, "Control+z");
    await eventually(async () => [await rows(), await editor.box(table.id)]).toEqual([narrow, box]);
  }
});

it("undoes its own words only, after somebody else has written in the table", async () => {
  const { editor } = await opened();
  const other = await openEditor(ostrel, editor.deck, "jonas");
  await other.page.locator(".editable-table").waitFor();
  await writeIn(editor, 1, 0);
  await press(editor, "!", "Escape");
  await eventually(async () => (await texts(other))?.[1]?.[0]).toBe("Brack!");
  await writeIn(other, 2, 0);
  await press(other, "?", "Escape");
  const stops = async (who: Editor) => (await texts(who))?.map(([stop]) => stop);
  await eventually(() => stops(editor)).toEqual(["Stop", "Brack!", "Inch?"]);
  // The last change in the table is the colleague's. The undo must pass over it and take the "!"
  // only, and the redo must not touch the "?" either.
  await press(editor, "Control+z");
  await eventually(() => stops(other)).toEqual(["Stop", "Brack", "Inch?"]);
  await press(editor, "Control+Shift+z");
  await eventually(() => stops(other)).toEqual(["Stop", "Brack!", "Inch?"]);
});

it("gives a cell its old words back when two people have pasted into it, and the first one undoes first", async () => {
  const { editor } = await opened();
  const other = await openEditor(ostrel, editor.deck, "jonas");
  await meet(editor, other);
  const is = async (text: string) => {
    for (const who of [editor, other]) await eventually(async () => (await texts(who))?.[1]?.[1]).toBe(text);
  };
  for (const [who, figure] of [[editor, "20"] as const, [other, "21"] as const]) {
    await who.click(cell(who, 1, 1));
    await who.click(cell(who, 1, 1));
    await paste(who, figure);
    await is(figure);
  }
  await press(editor, "Control+z");
  // What the cell shows is not checked here, as the colleague's "21" came after this paste; only
  // the step must be used up. When the colleague's undo shows "20" again, another undo still has
  // to lead back to "19".
  await eventually(() => editor.undoSteps()).toBe(0);
  await press(other, "Control+z");
  await is("20");
  await press(editor, "Control+z");
  await is("19");
});

it("keeps all rows above the footer when both have added some and one then changes the headline", async () => {
  const title = text("headline-medium", [96, 126, 1100, 86], "Costs");
  const rows = Array.from({ length: 5 }, (_, row) => [`Row ${row}`, "Some words"]);
  const sizes = { columns: [0.4, 0.4], rows: rows.map(() => 0.109) };
  // The table ends at 942 px, 58 above the footer, while each new row of some 118 px needs more
  // than that.
  const table = { ...tableOf(rows, { sizes }), frame: { xStart: 0.05, xEnd: 0.85, yStart: 0.315, yEnd: 0.872 } };
  const footer = text("small-text", [96, 1000, 800, 40], "Fares from May");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [title, table, footer]));
  const other = await openEditor(ostrel, editor.deck, "jonas");
  await meet(editor, other);
  const addRow = async (one: Editor, words: string) => {
    const opened = one.page.getByTestId("table-cell-editor");
    // Turns a timeout into false, which lets the loop click again instead of ending the test.
    const opens = () =>
      opened.waitFor({ timeout: 3000 }).then(
        () => true,
        () => false,
      );
    // Where the other's row comes between a press and its release, no cell opens, and one clicks again.
    do await one.click(cell(one, -1, 1), { count: 2 });
    while (!(await opens()));
    await press(one, "End", "Tab");
    await one.page.keyboard.type(words);
    await press(one, "Escape", "Escape", "Escape");
  };
  const addRows = async (length: number) => {
    // A headline may still push the table down there.
    await eventually(async () => other.box(table.id)).toEqual(await editor.box(table.id));
    await Promise.all([addRow(editor, "Tea"), addRow(other, "Wages")]);
    for (const one of [editor, other]) await eventually(async () => (await texts(one))?.length).toBe(length);
  };
  await addRows(7);
  await rewriteText(editor, title.id, "Costs grew half as fast as revenue did in the spring of last year, they say");
  await addRows(9);
  await rewriteText(editor, title.id, "Costs");
  for (const one of [editor, other]) {
    const end = async () => {
      const [last, below] = await Promise.all([cell(one, -1, 0).boundingBox(), one.block(footer.id).boundingBox()]);
      return last && below && last.y + last.height < below.y;
    };
    await eventually(end).toBe(true);
  }
});

it("brings a row back after a colleague's rows have made the letters smaller, and larger again", async () => {
  const rows = Array.from({ length: 7 }, (_, row) => [`Row ${row}`, "Some words"]);
  const sizes = { columns: [0.4, 0.4], rows: rows.map(() => 0.094) };
  // Seven rows of some 101 px end at 988 of the 1080, so the rows that follow find too little room
  // below, and the letters have to shrink.
  const table = { ...tableOf(rows, { sizes }), frame: { xStart: 0.05, xEnd: 0.85, yStart: 0.24, yEnd: 0.915 } };
  const title = text("headline-medium", [96, 126, 1100, 86], "Costs");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [title, table]));
  const other = await openEditor(ostrel, editor.deck, "jonas");
  const change = async (one: Editor, by: "table/insert" | "table/delete", count: number) => {
    await one.click(cell(one, 1, 0));
    await one.app.dispatch([by, "row", 2]);
    for (const each of [editor, other]) await eventually(async () => (await texts(each))?.length).toBe(count);
  };
  for (const count of [8, 9, 10]) await change(other, "table/insert", count);
  await change(editor, "table/insert", 11);
  await change(editor, "table/delete", 10);
  for (const count of [9, 8, 7]) await change(other, "table/delete", count);
  // The last step of this window is its own deletion, made at 11 rows. Undone now, at 7 rows in
  // letters of the old size, it makes 8.
  await press(editor, "Escape", "Escape", "Control+z");
  await eventually(async () => (await texts(editor))?.length).toBe(8);
});

/** It goes up when its words need another line. */
function tableAboveFooter() {
  const rows = Array.from({ length: 5 }, (_, row) => [`Row ${row}`, "Some words"]);
  const sizes = { columns: [0.4, 0.2], rows: rows.map(() => 0.109) };
  // Begins at 0.315 × 1080 = 340 px and ends at 942. A row that grows from 118 to 184 px would
  // bring that to 1008, over the footer at 1000.
  const table = { ...tableOf(rows, { sizes }), frame: { xStart: 0.05, xEnd: 0.65, yStart: 0.315, yEnd: 0.872 } };
  return { rows, table, footer: text("small-text", [96, 1000, 800, 40], "Fares from May") };
}

async function writeOn(who: Editor, row: number, words: string): Promise<void> {
  await writeIn(who, row, 1);
  await press(who, "End");
  // Adds the words in one go, without a key for each letter, and then leaves the cell, so that one
  // undo takes them back as a whole.
  await who.page.keyboard.insertText(words);
  await press(who, "Escape", "Escape", "Escape");
}

it("comes back down when two have undone the words for which it had gone up, and a row that was deleted meanwhile", async () => {
  const { rows, table, footer } = tableAboveFooter();
  const editor = await openEditor(ostrel, await createDeck(ostrel, [table, footer]));
  const other = await openEditor(ostrel, editor.deck, "jonas");
  const both = [editor, other];
  const top = async (who: Editor) => (await who.box(table.id))?.[1];
  for (const [who, row, words] of [
    [other, 2, " and everybody else there"] as const,
    [editor, 3, " of Nadia too"] as const,
  ]) {
    await writeOn(who, row, words);
    for (const one of both) await eventually(async () => (await texts(one))?.[row]?.[1]).toContain(words);
  }
  expect(await top(editor)).toBeLessThan(335);
  await editor.click(cell(editor, 1, 0));
  // Deletes a row above both changed ones: the colleague's words now stand in row 1 and the
  // editor's in row 2. The undos that follow have to find them there.
  await editor.app.dispatch(["table/delete", "row", 1]);
  for (const one of both) await eventually(async () => (await texts(one))?.length).toBe(4);
  await press(editor, "Escape", "Escape");
  await press(other, "Control+z");
  for (const one of both) await eventually(async () => (await texts(one))?.[1]?.[1]).toBe("Some words");
  // First the deleted row, then the words: the editor's steps go back in reverse order, although
  // the colleague's undo has come in between.
  await press(editor, "Control+z");
  await eventually(async () => (await texts(editor))?.length).toBe(5);
  await press(editor, "Control+z");
  await eventually(() => texts(editor)).toEqual(rows);
  // Words that have met a colleague's get their room anew.
  await editor.app.dispatch(["editor/settled"]);
  for (const one of both) await eventually(() => top(one)).toBe(340);
});

it("has each row as high as its words once a colleague has undone as many in another row", async () => {
  const { rows, table, footer } = tableAboveFooter();
  const editor = await openEditor(ostrel, await createDeck(ostrel, [table, footer]));
  const other = await openEditor(ostrel, editor.deck, "jonas");
  const heights = async () => (await blockOf(other, "table"))?.sizes?.rows.map((height) => Math.round(height * 1080));
  for (const [who, row] of [[other, 2] as const, [editor, 3] as const]) {
    await writeOn(who, row, " and everybody else there");
    for (const one of [editor, other]) await eventually(async () => (await texts(one))?.[row]?.[1]).toContain("else");
  }
  await press(other, "Control+z");
  await eventually(() => texts(editor)).toEqual(rows.with(3, ["Row 3", "Some words and everybody else there"]));
  await other.app.dispatch(["editor/settled"]);
  // Row 3 keeps the 184 px that its words need, and row 2 is back at 0.109 × 1080 = 118. As both
  // had got the same words, a height taken from the wrong row would leave the table's box the
  // same.
  await eventually(heights).toEqual([118, 118, 118, 184, 118]);
});

it("stays where it has come down again when somebody writes in it who has only seen it higher up", async () => {
  const { rows, table, footer } = tableAboveFooter();
  const other = await openEditor(ostrel, await createDeck(ostrel, [table, footer]), "jonas");
  const changes = () => other.app.state(({ document }) => document?.seqId ?? 0);
  const stored = await changes();
  await writeOn(other, 2, " and everybody else there");
  // Waits until the words are stored, so that the window that opens next reads the table in its
  // higher place.
  await eventually(changes).toBeGreaterThan(stored);
  const editor = await openEditor(ostrel, other.deck);
  const top = async (who: Editor) => (await who.box(table.id))?.[1];
  // With a row of 184 px instead of 118 the table is about 667 high; from 322 it ends at 989, 11
  // above the footer.
  expect(await top(editor)).toBe(322);
  await press(other, "Control+z");
  await eventually(() => texts(editor)).toEqual(rows);
  // The added word fits into its line, so the table needs no more room. The 322 that this window
  // saw first must not count as the table's own place.
  await writeOn(editor, 3, " too");
  await eventually(async () => (await texts(other))?.[3]?.[1]).toBe("Some words too");
  await editor.app.dispatch(["editor/settled"]);
  for (const one of [editor, other]) await eventually(() => top(one)).toBe(340);
});

it.each(["row", "column"] as const)("brings a %s back below a colleague's that has come back first", async (axis) => {
  const { editor } = await opened(tableOf(["abcd", "efgh", "ijkl", "mnop"].map((row) => [...row])));
  const other = await openEditor(ostrel, editor.deck, "jonas");
  await meet(editor, other);
  const before = await texts(editor);
  const haveCells = async (count: number) => {
    for (const one of [editor, other]) await eventually(async () => (await texts(one))?.flat().length).toBe(count);
  };
  for (const [one, left] of [[editor, 12] as const, [other, 8] as const]) {
    await one.click(cell(one, 0, 0));
    await one.app.dispatch(["table/delete", axis, 1]);
    await press(one, "Escape", "Escape");
    await haveCells(left);
  }
  await press(editor, "Control+z");
  await haveCells(12);
  await press(other, "Control+z");
  await haveCells(16);
  expect(await texts(editor)).toEqual(before);
});

it("brings a row back below one that a colleague has added without a network, and lets them undo what they did", async () => {
  const [head = [], hours = [], quotes = [], keys = [], mayor = []] = ["What", "Hours", "Quotes", "Keys", "Mayor"].map(
    (words) => [words, `${words} by May`],
  );
  const empty = ["", ""];
  const { editor } = await opened(tableOf([head, hours, quotes, keys, mayor]));
  const other = await openEditor(ostrel, editor.deck, "jonas");
  await other.page.locator(".editable-table").waitFor();
  await other.app.context.setOffline(true);
  await other.click(cell(other, 3, 0));
  await other.click(cell(other, 3, 0));
  // Offline, "Keys" goes below "Mayor" and an empty row comes above "Quotes". Meanwhile the first
  // window deletes "Quotes", the row that the empty one was put before.
  await other.app.dispatch(["table/move", "row", 1]);
  await other.app.dispatch(["table/insert", "row", 2]);
  await press(other, "Escape", "Escape");
  await editor.click(cell(editor, 2, 0));
  await editor.app.dispatch(["table/delete", "row", 2]);
  await press(editor, "Escape", "Escape");
  await eventually(() => texts(editor)).toEqual([head, hours, keys, mayor]);

  await other.app.context.setOffline(false);
  for (const one of [editor, other]) await eventually(() => texts(one)).toEqual([head, hours, empty, mayor, keys]);
  // "Quotes" comes back between the empty row and "Mayor", by its neighbours and not by its old
  // number 2, which is now the empty row's.
  await press(editor, "Control+z");
  for (const one of [editor, other])
    await eventually(() => texts(one)).toEqual([head, hours, empty, quotes, mayor, keys]);
  // Takes back the empty row first and the move after it, each without touching the restored
  // "Quotes".
  await press(other, "Control+z");
  await eventually(() => texts(editor)).toEqual([head, hours, quotes, mayor, keys]);
  await press(other, "Control+z");
  await eventually(() => texts(editor)).toEqual([head, hours, quotes, keys, mayor]);
});

it("keeps both people's rows, formats and heights when one of them was offline, and undoes one's own", async () => {
  const { editor } = await opened(tableOf(FARES, { cellStyles: { "2,2": { textAlign: "right" } } }));
  const other = await openEditor(ostrel, editor.deck, "jonas");
  await other.page.locator(".editable-table").waitFor();
  await other.app.context.setOffline(true);
  await other.click(cell(other, 2, 1));
  await other.click(cell(other, 2, 1));
  await press(other, "Control+b");
  // Row 3 is behind the last one, and takes over the formats of the row above: that is why "4,1"
  // and "4,2" appear below.
  await other.app.dispatch(["table/insert", "row", 3]);
  await editor.click(cell(editor, 1, 0));
  // Pushes the rows below down by one. The colleague's bold was set on "2,1" offline and has to
  // arrive as "3,1", as the alignment of "2,2" has to become that of "3,2".
  await editor.app.dispatch(["table/insert", "row", 1]);
  await writeIn(editor, 1, 0);
  await editor.page.keyboard.type("Aber");
  await press(editor, "Escape");

  await other.app.context.setOffline(false);
  async function look(who: Editor) {
    const { cells = [], sizes, cellStyles = {} } = (await blockOf(who, "table")) ?? {};
    const stops = cells.map(([stop]) => stop?.replace(/<[^>]*>/g, ""));
    return [stops, Object.keys(cellStyles).sort(), sizes?.rows];
  }
  const height = 0.085;
  const stops = ["Stop", "Aber", "Brack", "Inch"];
  const heights = stops.map(() => height);
  for (const who of [editor, other]) {
    await eventually(() => look(who)).toEqual([
      [...stops, ""],
      ["3,1", "3,2", "4,1", "4,2"],
      [...heights, height],
    ]);
  }
  // The first undo takes the added row with its formats and its height, the second the bold, which
  // leaves "3,2", the format from the start.
  await press(other, "Control+z");
  await eventually(() => look(editor)).toEqual([stops, ["3,1", "3,2"], heights]);
  await press(other, "Control+z");
  await eventually(() => look(editor)).toEqual([stops, ["3,2"], heights]);
});

// Three kinds of limit for seven rows. With two more, rows of 0.13 would end at 0.32 + 0.91 =
// 1.23, far below the slide; those of 0.09 at 0.95 or 1026 px, over the caption at 1000; those of
// 0.085 at 0.915 or 988 px, over a text at 880 that can move down.
it.each([
  { place: "on the slide", height: 0.13, others: [] },
  { place: "above a caption", height: 0.09, others: [text("small-text", [200, 1000, 900, 30], "Table 1")] },
  {
    place: "above a text that makes way",
    height: 0.085,
    others: [text("small-text", [200, 880, 900, 30], "In euros")],
  },
])("stays $place when two people have added a row in the same moment", async ({ height, others }) => {
  const rows = ["We try", "No fines", "Exam nights", "Fifty books", "A quiet room"].map((words) => [words, "Mei"]);
  const sizes = { columns: [0.4, 0.4], rows: rows.map(() => height) };
  const frame = { xStart: 0.06, xEnd: 0.86, yStart: 0.32, yEnd: 0.32 + 5 * height };
  const { editor } = await opened(tableOf(rows, { sizes, frame }), ...others);
  const other = await openEditor(ostrel, editor.deck, "jonas");
  await other.page.locator(".editable-table").waitFor();
  const release = await holdPushes(other);
  for (const who of [other, editor]) {
    await writeIn(who, 4, 1);
    await press(who, "Tab");
    await eventually(async () => (await texts(who))?.length).toBeGreaterThan(5);
  }
  release();
  async function look(who: Editor) {
    const { sizes, frame } = (await blockOf(who, "table")) ?? {};
    const heights = sizes?.rows.map((height) => height.toFixed(3));
    const end = others.length > 0 ? (await blockOf(who, "text"))?.frame.yStart : 0.98;
    // One height after rounding to three digits means that the rows are even. The limit is read
    // anew each time, since the text below may have moved.
    return { rows: heights?.length, heights: new Set(heights).size, isInPlace: frame && end && frame.yEnd < end };
  }
  const even = { rows: 7, heights: 1, isInPlace: true };
  for (const who of [editor, other]) await eventually(() => look(who)).toEqual(even);
  // Both type the same word, since the order of the two new rows is left open.
  for (const who of [editor, other]) await who.page.keyboard.type("Maps");
  for (const who of [editor, other]) {
    await eventually(async () => (await texts(who))?.slice(5)).toEqual([
      ["Maps", ""],
      ["Maps", ""],
    ]);
    expect(await look(who)).toEqual(even);
  }
});

it("keeps off the headline when somebody writes before the size of a colleague's new row has come", async () => {
  const title = text("headline-big", [192, 60, 1100, 115], "Fares");
  const rows = Array.from({ length: 7 }, (_, row) => [`Stop ${row}`, "Quay"]);
  const sizes = { columns: [0.3, 0.3], rows: rows.map(() => 0.1) };
  // Ends at 230 + 762 = 992 px, 8 above the footer, and begins 55 below the headline. Two more
  // rows fit only if the table moves up and its rows get lower.
  const table = tableOf(rows, { sizes, frame: pixelFrame(192, 230, 1158, 762) });
  const footer = text("paragraph", [192, 1000, 600, 52], "From May");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [title, table, footer]));
  const other = await openEditor(ostrel, editor.deck, "jonas");
  await other.page.locator(".editable-table").waitFor();
  const release = await holdPushes(other);
  for (const who of [other, editor]) {
    await writeIn(who, 6, 1);
    await press(who, "Tab");
  }
  await eventually(async () => (await texts(other))?.length).toBe(9);
  // Goes into row 8, the last one: the editor's row was stored first, while this one is still
  // held.
  await other.page.keyboard.type("Brack");
  await eventually(async () => (await texts(other))?.[8]).toEqual(["Brack", ""]);
  release();
  await eventually(async () => (await texts(editor))?.[8]).toEqual(["Brack", ""]);
  for (const who of [editor, other]) {
    const [, top = 0, , height = 0] = (await who.box(table.id)) ?? [];
    expect([top > 190, top + height < 1000]).toEqual([true, true]);
  }
});

it("draws a table whose cells, sizes and styles disagree, and edits on", async () => {
  const { editor, table } = await opened();
  // Stores sizes for one column and five rows in a table of 3 × 3, and a style for a cell that is
  // not there, without going through a window.
  await editor.deck.writer.push(editor.deck.documentId, [
    setOp(table.id, "sizes", { columns: [0.2], rows: [0.1, 0.1, 0.1, 0.1, 0.1] }),
    setOp(table.id, "cellStyles", { "7,7": { fontSize: 3 } }),
  ]);
  await eventually(async () => (await blockOf(editor, "table"))?.sizes?.columns).toEqual([0.2]);
  await writeIn(editor, 2, 2);
  await press(editor, "Enter", "a", "Enter", "b", "Escape");
  await eventually(async () => (await texts(editor))?.[2]).toEqual(["Inch", "36", "129ab"]);
  const mended = await blockOf(editor, "table");
  // The edit has mended the block: a width and a height for each line, and no style without a
  // cell.
  expect([mended?.sizes?.columns.length, mended?.sizes?.rows.length, mended?.cellStyles]).toEqual([3, 3, {}]);
  const drawn = await editor.drawnBox(editor.page.locator("#read-layer table"));
  expect(await editor.box(table.id)).toEqual(drawn.map((px) => expect.closeTo(px, -0.7)));
});

it("takes a card below it along with the words on that, and lets both come back", async () => {
  const table = tableOf(FARES);
  const top = table.frame.yEnd * 1080 + 40;
  const card = shape("rectangle", [200, top, 600, 160]);
  const words = text("paragraph", [240, top + 40, 500, 52], "Children ride for free");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [table, card, words]));
  const places = () => Promise.all([card, words].map(async ({ id }) => (await editor.box(id))?.[1] ?? 0));
  const before = await places();
  await writeIn(editor, 1, 0);
  await editor.page.keyboard.type(" and a long way round by the old harbour, where nobody waits in the rain");
  await press(editor, "Escape", "Escape");
  const ways = async () => (await places()).map((y, index) => Math.round(y - (before[index] ?? 0)));
  const [way = 0, wayOfWords] = await ways();
  // The words go down by exactly as much as their card, or they would slip on it.
  expect([way > 20, wayOfWords]).toEqual([true, way]);
  await press(editor, "Control+z");
  await eventually(ways).toEqual([0, 0]);
});

it("makes way once for a headline that two people make longer in the same moment", async () => {
  const title = text("headline-big", [200, 20, 700, 115], "Three votes");
  const table = tableOf(FARES);
  const deck = await createDeck(ostrel, [title, table]);
  const editors = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")] as const;
  const [mira, tomas] = editors;
  const release = await holdPushes(tomas);
  // Each alone makes the headline two lines high, 230 px instead of 115. With the words of both it
  // is still two lines, so the table may not go down a second time.
  for (const [editor, words] of [
    [tomas, " in May"],
    [mira, " for all"],
  ] as const) {
    await writeText(editor, title.id);
    await editor.page.keyboard.type(words);
    await eventually(async () => (await editor.box(title.id))?.[3]).toBe(230);
  }
  // Taken where the colleague's words are not known yet: one push for one more line. Both windows
  // have to end with this box.
  const lowered = await mira.box(table.id);
  expect(lowered?.[1]).toBeGreaterThan(230);
  const both = "<p>Three votes in May for all</p>";
  // Whose words come first depends on who is stored first.
  await bodyOf(tomas, title.id).toBe(both);
  release();
  for (const editor of editors) {
    await bodyOf(editor, title.id).toBe(both);
    await eventually(() => editor.box(table.id)).toEqual(lowered);
  }
});

it("comes back when a colleague shortens the headline that it has made way for, and has written in it", async () => {
  const title = text("headline-big", [200, 20, 700, 115], "Three votes");
  const table = tableOf(FARES);
  const deck = await createDeck(ostrel, [title, table]);
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  const atFirst = await tomas.box(table.id);
  const words = " for all";
  await writeText(mira, title.id);
  await mira.page.keyboard.type(words);
  await eventually(async () => (await tomas.box(table.id))?.[1]).toBeGreaterThan(230);
  await bodyOf(tomas, title.id).toBe(`<p>Three votes${words}</p>`);
  // Makes the cell's words longer, and with them perhaps the row, so the last check compares left
  // and top only.
  await tomas.click(cell(tomas, 2, 2), { count: 2 });
  await tomas.page.keyboard.type(" euros for each person and night");
  await tomas.click([1800, 1000]);
  await writeText(tomas, title.id);
  await press(tomas, ...Array<string>(words.length).fill("Backspace"));
  await eventually(async () => (await tomas.box(table.id))?.slice(0, 2)).toEqual(atFirst?.slice(0, 2));
});

/** Mira has written in a headline above a table, and Tomas has given it other letters. */
async function writtenAndResized(size: number) {
  const title = text("headline-big", [200, 20, 700, 115], "Three votes");
  const table = tableOf(FARES);
  const deck = await createDeck(ostrel, [title, table]);
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  const boxesIn = async (editor: Editor) => [await editor.box(title.id), await editor.box(table.id)];
  const atFirst = await boxesIn(tomas);
  await writeText(mira, title.id);
  await mira.page.keyboard.type(" for all");
  await bodyOf(tomas, title.id).toBe("<p>Three votes for all</p>");
  // Waits for the boxes to change too, and not just for the words, so that the letters are changed
  // in a window that has already made way.
  await eventually(() => boxesIn(tomas)).not.toEqual(atFirst);
  await tomas.app.dispatch(["editor/set-attributes", [title.id], { fontSize: size }]);
  await eventually(async () => (await blockOf(mira, "text"))?.fontSize).toBe(size);
  return { mira, tomas, title, table, boxesIn, atFirst };
}

it.each([
  ["larger", 4],
  ["smaller", 1.2],
])(
  "comes back when a headline's %s letters are undone, after a colleague has taken back words in it",
  async (_, size) => {
    const { mira, tomas, title, boxesIn, atFirst } = await writtenAndResized(size);
    // The undos come in the order of the changes: first the words, then the letters. Between them
    // the headline has its first words in the other size, and the boxes are right again only after
    // the second.
    await press(mira, "Escape", "Control+z");
    await bodyOf(tomas, title.id).toBe("<p>Three votes</p>");
    await press(tomas, "Control+z");
    for (const editor of [tomas, mira]) await eventually(() => boxesIn(editor)).toEqual(atFirst);
  },
);

it.each([
  ["comes back", undefined],
  ["stays where it is put", 260],
])("%s when the letters are undone before a colleague's window has put its place right", async (_, y) => {
  const { mira, tomas, title, table, boxesIn, atFirst } = await writtenAndResized(4);
  // Lets one push through, meant for the undo, and holds what her window sends after it as a
  // correction of the table's place.
  const releaseMira = await holdPushes(mira, 1);
  await press(mira, "Escape", "Control+z");
  await bodyOf(tomas, title.id).toBe("<p>Three votes</p>");
  const releaseTomas = await holdPushes(tomas);
  await press(tomas, "Control+z");
  await eventually(() => boxesIn(tomas)).toEqual(atFirst);
  const changes = () => tomas.app.state(({ document }) => document?.seqId ?? 0);
  releaseMira();
  // On a busy machine her window's correction may have gone with the first push, or come long after the release.
  const isQuiet = async () => {
    const seen = await changes();
    await delay(1000);
    return (await changes()) === seen;
  };
  await eventually(isQuiet).toBe(true);
  if (y) await tomas.app.dispatch(["editor/set-layout", [table.id], { y }]);
  releaseTomas();
  const [titleBox, [x, top, ...size] = []] = atFirst;
  // Without a y the table has its first top again; with 260 it keeps that, and the rest of both
  // boxes is the same in either case.
  for (const editor of [mira, tomas])
    await eventually(() => boxesIn(editor)).toEqual([titleBox, [x, y ?? top, ...size]]);
  // The letters are gone for good, also for the next words.
  await writeText(tomas, title.id);
  await tomas.page.keyboard.type(" for all");
  await bodyOf(mira, title.id).toBe("<p>Three votes for all</p>");
  expect((await blockOf(mira, "text"))?.fontSize).toBeUndefined();
});

it("comes back when words are undone that a headline had in larger letters", async () => {
  const title = text("headline-big", [200, 20, 700, 115], "Three votes");
  const table = tableOf(FARES);
  const deck = await createDeck(ostrel, [title, table]);
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  const atFirst = await tomas.box(table.id);
  const top = async () => Math.round((await tomas.box(table.id))?.[1] ?? 0);
  await mira.app.dispatch(["editor/set-attributes", [title.id], { fontSize: 3.6 }]);
  await eventually(top).toBe(403);
  await writeText(tomas, title.id);
  // Six characters are " votes", so "Three" is left, and the table goes up by 172 px, from 403 to
  // 231.
  await press(tomas, ...Array<string>(6).fill("Backspace"));
  await eventually(top).toBe(231);
  await press(tomas, "Escape");
  // The letters go back while the words are still short, then the words come back in the first
  // size. Their step was made at 3.6, with the table at 403, and that place must not come back
  // with them.
  await press(mira, "Control+z");
  await eventually(async () => (await blockOf(tomas, "text"))?.fontSize).toBeUndefined();
  await press(tomas, "Control+z");
  await bodyOf(tomas, title.id).toBe("<p>Three votes</p>");
  await eventually(() => tomas.box(table.id)).toEqual(atFirst);
});

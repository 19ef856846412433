/*
 * Drives the editor in a real browser to test chart data from import and pasting through editing
 * in the grid to undo, outside services and colleagues who write at the same moment. Each test
 * creates its own deck on the shared setup, opens one or two editors on it, acts through keys and
 * clicks, and polls with eventually, since changes reach the page and other windows late. A
 * colleague is either a second editor or deck.writer, which pushes an op that mostly carries the
 * data it replaces as oldValue. Most expectations read the chart's rows through dataOf, so cells
 * there appear joined by spaces.
 */
import { newChartBlock } from "model/chart/core";
import type { Block, Op } from "model/types";
import { block, shape } from "playground/stories/slides/samples";
import { expect, it } from "vitest";
import { createDeck, type Editor, openEditor } from "../editor/support";
import { eventually, setUpOstrel } from "../support/browser";
import { setOp, workspace } from "../support/documents";
import { blockOf, cell, chooseFile, holdPushes, openSource, paste, press, tableOf, texts, wholeTexts } from "./support";

const ostrel = setUpOstrel();

/**
 * Besides being pressed, this button serves as the sign that the importer is open: tests wait for
 * it to appear or to be detached.
 */
const apply = ({ page }: Editor) => page.getByTestId("spreadsheet-importer--apply-changes-btn");
/**
 * Row and column count from 0 among the data cells. The grid's aria indices count from 1 and give
 * the first place to the headings, hence the 2: gridCell(editor, 0, 0) is rowindex 2, colindex 2.
 * A row equal to the number of data rows is the empty one below them.
 */
const gridCell = ({ page }: Editor, row: number, column: number) =>
  page.locator(`.data-grid [aria-rowindex="${row + 2}"] [aria-colindex="${column + 2}"]`);
const chartOf = (editor: Editor) => blockOf(editor, "chart");
/**
 * Empty cells stay visible as spaces: ["Jan", "3", ""] becomes "Jan 3 " and ["", "7"] becomes "
 * 7", so spaces in the expected strings matter. Without a chart the result is undefined, which
 * lets eventually poll before there is one.
 */
const dataOf = async (editor: Editor) => (await chartOf(editor))?.data.map((row) => row.join(" "));

async function showAs({ page }: Editor, type: string): Promise<void> {
  await page.getByTestId("inspector-data-visualization-option-trigger").click();
  await page.getByTestId(`visualization-${type}`).click();
}

/**
 * Starts from a bar chart with the rows Jan 3 and Feb 5. One click selects the chart and its
 * button opens the workbench; with two clicks the workbench has to open by itself. Waiting for the
 * first cell makes sure that later keys find the grid.
 */
async function inWorkbench(clicks: 1 | 2 = 1, others: readonly Block[] = []): Promise<Editor> {
  // The frame that comes with a new chart is left out, so that the one handed to block below
  // places it. The click at 950, 400 relies on that place.
  const { frame: _, ...chart } = newChartBlock("bar", [
    ["Jan", "3"],
    ["Feb", "5"],
  ]);
  const editor = await openEditor(
    ostrel,
    await createDeck(ostrel, [block("chart", [400, 240, 1100, 600], chart), ...others]),
  );
  await editor.click([950, 400], { count: clicks });
  if (clicks === 1) await editor.page.getByTestId("inline-editor-edit-chart-data").click();
  await gridCell(editor, 0, 0).waitFor();
  return editor;
}

// The second window shows that the result reaches other users, not only the page that made it.
it("takes a file to a chart, watched from a second window", async () => {
  const deck = await createDeck(ostrel, []);
  const [editor, watcher] = await Promise.all([openEditor(ostrel, deck), openEditor(ostrel, deck, "jonas")]);
  await openSource(editor, "CSV file");
  // The grid keeps the title and the blank line as rows, so the headings stand in row 3 and "Mär"
  // in row 6. Decimal commas and the thousands point in 1.041 count as figures; only "n/a" and "?"
  // are marked.
  await chooseFile(editor, "\uFEFFBetten\r\n\r\nMonat;Sitze;Liegen\r\nJan;1,5;22\r\nFeb;n/a;30\r\nMär;?;1.041\r\n");
  await eventually(() => editor.page.locator(".workbench-cell-invalid").allTextContents()).toEqual(["n/a", "?"]);

  await editor.page.getByTestId("data-grid-cursor").focus();
  await editor.page.keyboard.type("x");
  // It gives up the word, and leaves the dialog open.
  await press(editor, "Escape");
  // Row index 5 is the sixth line, "Mär", and column 1 holds its "?". Once corrected, "n/a" is the
  // only cell left without a figure.
  await gridCell(editor, 5, 1).click();
  await editor.page.keyboard.type("2,5\n");
  // A small letter will do for a cell's name, and the end may lie past the data: a3 to C99 yields
  // the headings and the three months, with no empty rows after them.
  await editor.page.getByTestId("selected-range-label-start").fill("a3");
  await press(editor, "Enter");
  await editor.page.getByTestId("selected-range-label-end").fill("C99");
  await press(editor, "Enter");
  await showAs(editor, "bar");
  await apply(editor).click();

  await eventually(() => dataOf(watcher)).toEqual(["Jan 1,5 22", "Feb n/a 30", "Mär 2,5 1.041"]);
  await eventually(() => watcher.page.locator("#read-layer .chart-legend li").allTextContents()).toEqual([
    "Sitze",
    "Liegen",
  ]);
  // Three months with two series would be six bars; "n/a" is stored as it stands but draws none.
  await eventually(() => watcher.page.locator("#read-layer .chart-bar").count()).toBe(5);
  // The whole import, with the correction and the choice of range, is a single step to undo.
  expect([await editor.undoSteps(), editor.app.errors]).toEqual([1, []]);

  // Enter acts on the new chart, not on the button that led to it.
  await press(editor, "Enter");
  await gridCell(editor, 0, 0).waitFor();
  expect(await editor.app.state((db) => db.popover.open)).toBeUndefined();
});

it("says that a file is no table or too large, and makes a table of pasted cells", async () => {
  const editor = await openEditor(ostrel, await createDeck(ostrel, []));
  const { page } = editor;
  await openSource(editor, "CSV file");
  // 6 × 2^20 bytes is 6,291,456, which is above the limit of 5 MB that the message names.
  await chooseFile(editor, Buffer.alloc(6 * 2 ** 20, "a"), "huge.csv");
  await page.getByText("“huge.csv” is larger than 5 MB").waitFor();
  await openSource(editor, "CSV file");
  await chooseFile(editor, Buffer.from([0x50, 0x4b, 3, 4, 0]));
  await page.getByText("There is no table in it").waitFor();
  await press(editor, "Escape");
  await page.getByRole("dialog").waitFor({ state: "detached" });

  // Words alone give a chart nothing to draw, so the button is there but disabled. As a table such
  // cells can be applied, which the next test does.
  await paste(editor, "Rule\tHolds\na < b\tyes\n");
  await apply(editor).waitFor();
  expect(await apply(editor).isDisabled()).toBe(true);
  await press(editor, "Escape");
  await apply(editor).waitFor({ state: "detached" });
  // The quotes keep a cell with a line break in one piece, and the tags have to arrive as visible
  // characters, not as bold type.
  await paste(editor, 'Rule\tUses\t"Holds\ntrue"\na < b\t3\t<b>yes</b>\n');
  // The Tabs below count from the grid's cursor, so it must have the focus first.
  await page.locator(".data-grid-cursor:focus").waitFor();
  // Past the cells, which stay selected as suggested.
  await press(editor, "Tab", "Tab");
  // The suggested range ends at B2, as column C holds no figures. Choosing a table takes column C
  // in as well, as the three cells expected below show.
  expect(await page.locator(":focus").inputValue()).toBe("B2");
  await showAs(editor, "table");
  await apply(editor).click();
  await eventually(() => page.locator("#read-layer .table td").allTextContents()).toEqual(["a < b", "3", "<b>yes</b>"]);
  // The line break inside the heading leaves no character in the text that is read, hence
  // "Holdstrue".
  expect((await texts(editor))?.[0]).toEqual(["Rule", "Uses", "Holdstrue"]);
});

// A bar parts the cells here for legibility. It is turned into tabs for pasting, and the words
// read back are joined by it again, so they can be compared with the same rows.
it.each([
  ["beside a wide column", ["Who|When", "Neighbours|Every day, before lunch", "School|In May"]],
  [
    "in many columns",
    ["May|Community|Membership|Rooms|Commonwealth|Wednesday|Programme", "June|Hammersmith|A|1|B|2|C"],
  ],
])("keeps the words of pasted cells whole %s, also where the table has to be small", async (_, rows) => {
  // This shape takes up a good part of the slide, which leaves the table little room and puts
  // pressure on its words to break.
  const picture = shape("rectangle", [528, 250, 864, 580]);
  const editor = await openEditor(ostrel, await createDeck(ostrel, [picture]));
  await paste(editor, rows.join("\n").replaceAll("|", "\t"));
  await showAs(editor, "table");
  await apply(editor).click();
  const whole = () => Promise.all(rows.map(async (_row, index) => (await wholeTexts(editor, index)).join("|")));
  await eventually(whole).toEqual(rows);
});

it("edits data as in a spreadsheet: keys, blocks, columns and undo", async () => {
  const editor = await inWorkbench();
  const { page } = editor;
  // The cursor begins in the first cell, so this leads to Jan's figure. Each Enter then moves
  // down: 1200 goes to Jan and "soon" to Feb. The data keep what was typed, while the grid shows
  // 1,200 and marks "soon" without refusing it.
  await press(editor, "ArrowRight");
  await page.keyboard.type("1200\nsoon\n");
  await eventually(() => dataOf(editor)).toEqual(["Jan 1200", "Feb soon"]);
  await eventually(() => gridCell(editor, 0, 1).textContent()).toBe("1,200");
  expect(await page.locator(".workbench-cell-invalid").allTextContents()).toEqual(["soon"]);

  // The cursor stands in the empty row below Feb, and Home takes it to the month. After a Tab,
  // Enter goes back to the column where the row was begun, so that the next month lands in the
  // first column.
  await press(editor, "Home");
  for (const [month, value] of ["Mar 7", "Apr 9"].map((row) => row.split(" "))) {
    await page.keyboard.type(month ?? "");
    await press(editor, "Tab");
    await page.keyboard.type(`${value}\n`);
  }
  await eventually(() => dataOf(editor)).toEqual(["Jan 1200", "Feb soon", "Mar 7", "Apr 9"]);
  // From the empty row after Apr this leads up to Mar. The pasted block is a column wider than the
  // data, so the rows above get an empty third cell: "Jan 1200 ".
  await press(editor, "ArrowUp", "ArrowUp");
  await paste(editor, "Mar\t7\t8\nApr\t9\t10\n");
  await eventually(() => dataOf(editor)).toEqual(["Jan 1200 ", "Feb soon ", "Mar 7 8", "Apr 9 10"]);
  // The pasted block is still selected. Deleting it empties two whole rows, and those go from the
  // data, but the added column stays. A single undo brings both rows back.
  await press(editor, "Control+c", "Delete");
  await eventually(() => dataOf(editor)).toEqual(["Jan 1200 ", "Feb soon "]);
  await eventually(() => page.evaluate(() => navigator.clipboard.readText())).toBe("Mar\t7\t8\nApr\t9\t10");
  await press(editor, "Control+z");
  await eventually(async () => (await dataOf(editor))?.length).toBe(4);

  await page.getByLabel("Name of series 2").click();
  await page.keyboard.type("Cabins");
  await page.getByTestId("data-workbench--add-column").click();
  // The column of the first series goes, and the others keep their names: the newest one is still
  // "Series 3" although it is now the second. Apr turns from "9 10" and an empty cell into "10"
  // and an empty cell.
  await gridCell(editor, 0, 1).click({ button: "right" });
  await page.getByRole("menuitem", { name: "Remove column" }).click();
  await eventually(async () => (await chartOf(editor))?.seriesNames).toEqual(["Cabins", "Series 3"]);
  expect((await dataOf(editor))?.[3]).toBe("Apr 10 ");

  await page.getByTestId("data-workbench--format").click();
  await page.getByTestId("column-type-btn").click();
  await page.getByRole("option", { name: "Currency" }).click();
  await eventually(() => gridCell(editor, 3, 1).textContent()).toBe("$10");
  // Clearing the selection on the slide must not close the workbench.
  await editor.app.dispatch(["editor/clear-selection"]);
  expect([await page.getByTestId("data-workbench").count(), editor.app.errors]).toEqual([1, []]);
});

it("names the columns one after the other by Tab, and closes with Escape from a panel too", async () => {
  const editor = await inWorkbench();
  const { page } = editor;
  await page.getByTestId("data-workbench--add-column").click();
  // Puts the cursor in Feb's row, so that the last Tab below is seen to lead to the first cell of
  // the grid and not back to the cell chosen before.
  await gridCell(editor, 1, 1).click();
  await page.getByLabel("Name of series 1").click({ clickCount: 3 });
  // Two names for two series, then the Tab after "Berths" leaves the headings, and "Jun" replaces
  // "Jan" in the first row.
  for (const name of ["Cabins", "Berths", "Jun"]) {
    await page.keyboard.type(name);
    await press(editor, "Tab");
  }
  await eventually(async () => (await chartOf(editor))?.seriesNames).toEqual(["Cabins", "Berths"]);
  await eventually(() => dataOf(editor)).toEqual(["Jun 3 ", "Feb 5 "]);
  // The column, each name and the month.
  expect(await editor.undoSteps()).toBe(4);

  await editor.app.dispatch(["option-panels/open", "design"]);
  await page.getByTestId("inspector-chart-type-option-trigger").click();
  await page.getByTestId("design-panel-chart-type-line").click();
  // The focus is in the design panel now, not in the grid. Escape still closes the workbench, and
  // the chart stays selected.
  await press(editor, "Escape");
  await page.getByTestId("data-workbench").waitFor({ state: "detached" });
  expect(await editor.selected()).toEqual([(await chartOf(editor))?.id]);
});

it("takes the names of series back in their fields, each as a whole", async () => {
  const { frame: _, ...chart } = newChartBlock("bar", [["Jan", "3", "5"]]);
  const named = { ...chart, seriesNames: ["North", "South"] };
  const editor = await openEditor(ostrel, await createDeck(ostrel, [block("chart", [400, 240, 1100, 600], named)]));
  const { page } = editor;
  await editor.click([950, 400]);
  await page.getByTestId("inline-editor-edit-chart-data").click();
  await page.getByLabel("Name of series 1").click({ clickCount: 3 });
  await page.keyboard.type("Cabins");
  await press(editor, "Tab");
  await page.keyboard.type("Berths");
  // Names are stored while they are typed, before the field is left, yet undo takes each back
  // whole: first "Berths", then "Cabins". Escape changes no name, and the undo after it still
  // works. It takes back the one redone step, so none is left at the end.
  for (const [key, names] of [
    [undefined, ["Cabins", "Berths"]],
    ["Control+z", ["Cabins", "South"]],
    ["Control+z", ["North", "South"]],
    ["Control+Shift+z", ["Cabins", "South"]],
    ["Escape", ["Cabins", "South"]],
    ["Control+z", ["North", "South"]],
  ] as const) {
    if (key) await press(editor, key);
    await eventually(async () => (await chartOf(editor))?.seriesNames).toEqual(names);
  }
  expect([await editor.undoSteps(), editor.app.errors]).toEqual([0, []]);
});

it("keeps a name and a colour with their series while a colleague changes columns, and undoes a name in one step", async () => {
  const { frame: _, ...chart } = newChartBlock("bar", [["Jan", "3", "5", ""]]);
  const named = { ...chart, seriesNames: ["North", "South", "East"] };
  const deck = await createDeck(ostrel, [block("chart", [400, 240, 1100, 600], named)]);
  const editors = await Promise.all([openEditor(ostrel, deck), openEditor(ostrel, deck, "jonas")]);
  const [mira, jonas] = editors;
  for (const editor of editors) {
    await editor.click([950, 400]);
    await editor.page.getByTestId("inline-editor-edit-chart-data").click();
  }
  const names = async (editor: Editor) => (await chartOf(editor))?.seriesNames;
  // Acts on whatever series stands first at that moment: inserting puts a new one after it,
  // removing takes that first one away.
  async function changeColumns(item: string): Promise<void> {
    await gridCell(jonas, 0, 1).click({ button: "right" });
    await jonas.page.getByRole("menuitem", { name: item }).click();
  }

  await mira.page.getByLabel("Name of series 3").click({ clickCount: 3 });
  // Which begins as the old one did.
  await mira.page.keyboard.type("East ");
  await eventually(() => names(jonas)).toEqual(["North", "South", "East "]);
  // The name being typed belongs to the third series, which becomes the fourth here. The words
  // typed next must follow it and not go to "South", which now stands third.
  await changeColumns("Insert column right");
  await eventually(() => names(mira)).toEqual(["North", "Series 4", "South", "East "]);
  // It asks for its name first.
  await eventually(() => jonas.page.evaluate(() => document.activeElement?.ariaLabel)).toBe("Name of series 2");
  await mira.page.keyboard.type("by the ");
  await eventually(() => names(jonas)).toEqual(["North", "Series 4", "South", "East by the "]);
  await changeColumns("Remove column");
  await eventually(() => names(mira)).toEqual(["Series 4", "South", "East by the "]);
  await mira.page.keyboard.type("wall");
  await press(mira, "Tab");
  await eventually(() => names(jonas)).toEqual(["Series 4", "South", "East by the wall"]);

  // The name was typed in three parts with two changes by the colleague in between, and still
  // counts as one step. Undoing it restores "East" in its present place and does not bring "North"
  // back.
  expect(await mira.undoSteps()).toBe(1);
  await press(mira, "Control+z");
  await eventually(() => names(jonas)).toEqual(["Series 4", "South", "East"]);

  const colours = ({ page }: Editor) => page.getByRole("button", { name: "Colour of the series" });
  const inWords = (editor: Editor) => colours(editor).evaluateAll((buttons) => buttons.map((one) => one.ariaLabel));
  // Opens the picker for "South", the second series. The colleague then inserts a column before
  // it, so the open picker must follow it to the third place.
  await colours(mira).nth(1).click();
  await changeColumns("Insert column right");
  // The colours must be read after the new column has arrived; otherwise the comparison by
  // position below would be off by one.
  await eventually(() => inWords(mira)).toHaveLength(4);
  const before = await inWords(mira);
  await mira.page.locator(".color-picker-popover [aria-pressed=false]").last().click();
  const kept = async () => (await inWords(jonas)).map((colour, series) => colour === before[series]);
  // Only index 2, where "South" stands now, has another colour. A picker that held on to its
  // position would have coloured the new series at index 1.
  await eventually(kept).toEqual([true, true, false, true]);
});

it("leaves the data and the chart alone when Delete follows a press on one of its parts", async () => {
  const editor = await inWorkbench();
  // Leaves the cursor on Jan's figure, the cell that Delete would empty if the keys still went to
  // the grid. Jan 3 at the end shows that it was spared.
  await press(editor, "ArrowRight");
  await editor.page.getByTestId("chart-selection-marker-category-labels").click();
  await press(editor, "Delete", "Backspace");
  await gridCell(editor, 1, 1).click();
  await editor.page.keyboard.type("6\n");
  await eventually(() => dataOf(editor)).toEqual(["Jan 3", "Feb 6"]);
});

it("leads on among the cells by arrow keys after a press beside them, and leaves the chart in its place", async () => {
  const editor = await inWorkbench();
  const before = (await chartOf(editor))?.frame;
  const grid = await editor.page.locator(".data-grid").boundingBox();
  // This point lies near the right edge of the grid, beside the few columns. The arrows go on from
  // the first cell all the same, right and down to Feb's figure.
  await editor.page.locator(".data-grid").click({ position: { x: (grid?.width ?? 0) - 30, y: 60 } });
  await press(editor, "ArrowRight", "ArrowDown");
  await editor.page.keyboard.type("6\n");
  await eventually(() => dataOf(editor)).toEqual(["Jan 3", "Feb 6"]);
  // Had the arrow keys reached the slide, they would have moved the chart.
  expect((await chartOf(editor))?.frame).toEqual(before);
  // On the slide they are the chart's again.
  await editor.click([950, 400]);
  await press(editor, "ArrowRight");
  await eventually(async () => (await chartOf(editor))?.frame.xStart).toBeGreaterThan(before?.xStart ?? 1);
});

it("takes the words of a table's cells as data, and removes the row whose number was pressed", async () => {
  // The tags belong to the table's text; the data must receive a plain 8.
  const table = tableOf([
    ["Mar", "<b>8</b>"],
    ["Apr", "9"],
  ]);
  const editor = await inWorkbench(1, [table]);
  const { page } = editor;
  await editor.app.context.grantPermissions(["clipboard-read", "clipboard-write"]);
  await press(editor, "Escape");
  // The slide gets its room back and moves.
  await page.getByTestId("data-workbench").waitFor({ state: "detached" });
  await editor.click(cell(editor, 0, 0));
  await editor.click(cell(editor, 0, 0));
  await editor.click(cell(editor, 1, 1), { keys: ["Shift"] });
  await press(editor, "Control+c");
  await editor.click([950, 400]);
  await page.getByTestId("inline-editor-edit-chart-data").click();
  // Pasting begins in Feb's row, so Mar replaces Feb and Apr extends the data by a row.
  await gridCell(editor, 1, 0).click();
  await press(editor, "Control+v");
  await eventually(() => dataOf(editor)).toEqual(["Jan 3", "Mar 8", "Apr 9"]);
  // Counted from 1 with the headings first, row 3 is the second row of data, Mar. The exact name
  // keeps longer menu items from matching as well.
  await page.locator('.data-grid [aria-rowindex="3"] th').click({ button: "right" });
  await page.getByRole("menuitem", { name: "Remove row", exact: true }).click();
  await eventually(() => dataOf(editor)).toEqual(["Jan 3", "Apr 9"]);
  // The chart and the table and nothing else: pasting in the grid put no further block on the
  // slide.
  expect(await editor.children()).toHaveLength(2);
});

it("writes in rows and columns that have just been added", async () => {
  const editor = await inWorkbench();
  const { page } = editor;
  const { keyboard } = page;
  await gridCell(editor, 0, 1).click({ button: "right" });
  await page.getByRole("menuitem", { name: "Insert row below" }).click();
  // There is no click in between: the new row's first cell must take the keys at once.
  await keyboard.type("Mid");
  await press(editor, "Tab");
  await keyboard.type("4\n");
  await eventually(() => dataOf(editor)).toEqual(["Jan 3", "Mid 4", "Feb 5"]);
  await page.getByTestId("data-workbench--add-column").focus();
  await press(editor, "Enter");
  // A new column asks for its name first. Enter there leads to its top cell, so 8 goes to Jan and
  // 9 to Mid.
  await keyboard.type("Berths\n8\n9\n");
  await eventually(() => dataOf(editor)).toEqual(["Jan 3 8", "Mid 4 9", "Feb 5 "]);
  expect((await chartOf(editor))?.seriesNames?.[1]).toBe("Berths");
  // Tab has led here before, from the row's first cell.
  await gridCell(editor, 1, 1).click();
  // Here Enter goes straight down, from Mid to Feb. An earlier Tab in this row must not send it
  // back to the first column.
  await keyboard.type("6\n7\n");
  await eventually(() => dataOf(editor)).toEqual(["Jan 3 8", "Mid 6 9", "Feb 7 "]);
  // The cell shows as chosen all the while.
  await gridCell(editor, 1, 1).click();
  await page.getByText("Edit data", { exact: true }).click();
  // The press on the title leaves Mid's figure chosen, so Backspace empties just that cell, which
  // gives two spaces in "Mid  9".
  await press(editor, "Backspace");
  await eventually(() => dataOf(editor)).toEqual(["Jan 3 8", "Mid  9", "Feb 7 "]);
});

it("stores what is typed in its own cell, while a colleague adds and removes rows and columns around it", async () => {
  const editor = await inWorkbench();
  const { writer, documentId } = editor.deck;
  const id = (await chartOf(editor))?.id ?? "";
  // Feb's row moves from index 1 to 0, then to 2, and stays there while a column and a row are
  // added.
  const steps = [
    ["Jan 3", "Feb 5"],
    ["Feb 5"],
    ["Dec 1", "Jan 3", "Feb 5"],
    ["Dec 1 8", "Jan 3 9", "Feb 5 8", "Mar 4 6"],
  ].map((rows) => rows.map((row) => row.split(" ")));
  await gridCell(editor, 1, 1).click();
  await editor.page.keyboard.type("7");
  // The index counts from 0 over the list without its first entry, so steps[index] is the state
  // just before value. For the first round that is both rows as oldValue and Feb alone as value.
  for (const [index, value] of steps.slice(1).entries()) {
    await writer.push(documentId, [{ ...setOp(id, "data", value), oldValue: steps[index] } as Op]);
    await eventually(async () => (await chartOf(editor))?.data).toEqual(value);
  }
  // The first 7 has been waiting in the open cell through these changes. The second completes it
  // to 77, in Feb's row at its new place.
  await editor.page.keyboard.type("7\n");
  await eventually(() => dataOf(editor)).toEqual(["Dec 1 8", "Jan 3 9", "Feb 77 8", "Mar 4 6"]);
});

it("follows its cell also when a colleague's undo and redo bring the same rows again, and keeps what it is in", async () => {
  const editor = await inWorkbench();
  const { writer, documentId } = editor.deck;
  const id = (await chartOf(editor))?.id ?? "";
  // Writes as the colleague and returns only when this editor has the rows. The next key would
  // otherwise be typed before the change it is meant to follow.
  async function show(...rows: readonly string[]): Promise<void> {
    const [oldValue, value] = [(await chartOf(editor))?.data, rows.map((row) => row.split(" "))];
    await writer.push(documentId, [{ ...setOp(id, "data", value), oldValue } as Op]);
    await eventually(() => dataOf(editor)).toEqual(rows);
  }
  await show("Dec 1", "Jan 3", "Feb 5");
  await gridCell(editor, 2, 1).click();
  await editor.page.keyboard.type("7\n");
  await eventually(() => dataOf(editor)).toEqual(["Dec 1", "Jan 3", "Feb 7"]);
  await show("Jan 3", "Feb 7");
  await gridCell(editor, 1, 1).click();
  await editor.page.keyboard.type("8");
  // These are the same rows as before Dec was removed. Feb is back at index 2, and its cell has to
  // be found there, not at index 1 where typing began.
  await show("Dec 1", "Jan 3", "Feb 7");
  await editor.page.keyboard.type("8\n");
  await eventually(() => dataOf(editor)).toEqual(["Dec 1", "Jan 3", "Feb 88"]);

  await gridCell(editor, 1, 1).click();
  await editor.page.keyboard.type("5");
  // Jan's row goes while its cell is being edited and then comes back. The 5 typed before and the
  // 6 typed after still meet in it as 56.
  await show("Dec 1", "Feb 88");
  await show("Dec 1", "Jan 3", "Feb 88");
  await editor.page.keyboard.type("6\n");
  await eventually(() => dataOf(editor)).toEqual(["Dec 1", "Jan 56", "Feb 88"]);

  await gridCell(editor, 1, 1).click();
  await editor.page.keyboard.type("4");
  // This time the row stays away. Finishing the entry writes it anew at the end, with its month:
  // "Jan 42".
  await show("Dec 1", "Feb 88");
  await editor.page.keyboard.type("2\n");
  await eventually(() => dataOf(editor)).toEqual(["Dec 1", "Feb 88", "Jan 42"]);

  await gridCell(editor, 1, 1).click();
  await editor.page.keyboard.type("9");
  // None of the old rows is left. Feb's is appended with the finished 99, and the colleague's
  // figures are untouched.
  await show("Rent 10", "Power 20", "Water 30");
  await editor.page.keyboard.type("9\n");
  await eventually(() => dataOf(editor)).toEqual(["Rent 10", "Power 20", "Water 30", "Feb 99"]);
});

// Here the cell is only selected when its line goes; nothing has been typed yet. The 7 gets a new
// row without a month: three cells in " 7 " when the row was removed, two in " 7" when the column
// was.
it.each([
  { line: "row", before: ["Jan 3 8", "Feb 5 9"], value: ["Feb 5 9"], expected: ["Feb 5 9", " 7 "] },
  { line: "column", before: ["Jan 3 8", "Feb 5 9"], value: ["Jan 8", "Feb 9"], expected: ["Jan 8", "Feb 9", " 7"] },
])(
  "writes below the data, and over no other figure, when a colleague has removed the selected cell's $line",
  async ({ before, value, expected }) => {
    const editor = await inWorkbench();
    const { id = "" } = (await chartOf(editor)) ?? {};
    async function show(rows: readonly string[]): Promise<void> {
      const oldValue = (await chartOf(editor))?.data;
      const op = {
        ...setOp(
          id,
          "data",
          rows.map((row) => row.split(" ")),
        ),
        oldValue,
      } as Op;
      await editor.deck.writer.push(editor.deck.documentId, [op]);
      await eventually(() => dataOf(editor)).toEqual(rows);
    }
    await show(before);
    await gridCell(editor, 0, 1).click();
    await show(value);
    await editor.page.keyboard.type("7\n");
    await eventually(() => dataOf(editor)).toEqual(expected);
  },
);

// The colleague puts "Mar" in the empty row while typing is under way. The figure 17 finds its own
// cell still free and joins that row, whereas "Apr" wants the cell that "Mar" has taken and gets a
// row below.
it.each([
  { column: 1, typed: "17", expected: ["Mar 17"] },
  { column: 0, typed: "Apr", expected: ["Mar ", "Apr "] },
])(
  "fills an empty row together with a colleague, but never the same cell: $typed",
  async ({ column, typed, expected }) => {
    const editor = await inWorkbench();
    const { id = "", data = [] } = (await chartOf(editor)) ?? {};
    await gridCell(editor, 2, column).click();
    // Only the first character goes in before the colleague's write, so that the change comes in
    // the middle of an entry.
    await editor.page.keyboard.type(typed.slice(0, 1));
    const value = [...data, ["Mar", ""]];
    await editor.deck.writer.push(editor.deck.documentId, [{ ...setOp(id, "data", value), oldValue: data } as Op]);
    await eventually(async () => (await chartOf(editor))?.data).toEqual(value);
    await editor.page.keyboard.type(`${typed.slice(1)}\n`);
    await eventually(() => dataOf(editor)).toEqual(["Jan 3", "Feb 5", ...expected]);
  },
);

it("begins an empty row where its own new one was undone", async () => {
  const editor = await inWorkbench();
  await gridCell(editor, 2, 0).click();
  await editor.page.keyboard.type("Mar");
  await press(editor, "Tab");
  await editor.page.keyboard.type("4\n");
  await eventually(() => dataOf(editor)).toEqual(["Jan 3", "Feb 5", "Mar 4"]);
  await gridCell(editor, 2, 1).click();
  // One step for the 4 and one for "Mar", after which the row is gone while the cursor stays in
  // its place. The 6 then begins a new row there, without the undone month.
  await press(editor, "Control+z", "Control+z");
  await eventually(() => dataOf(editor)).toEqual(["Jan 3", "Feb 5"]);
  await editor.page.keyboard.type("6\n");
  await eventually(() => dataOf(editor)).toEqual(["Jan 3", "Feb 5", " 6"]);
});

it("writes on in its own new column when a colleague has added one in the same moment", async () => {
  const editor = await inWorkbench();
  const { page, deck } = editor;
  const { id = "" } = (await chartOf(editor)) ?? {};
  // The space at the end of "Jan 3 " matters: splitting gives a third, empty cell, which is the
  // colleague's new column.
  const [before, added, filled] = ["Jan 3|Feb 5", "Jan 3 |Feb 5 ", "Jan 3 7|Feb 5 6"].map((rows) =>
    rows.split("|").map((row) => row.split(" ")),
  );
  const write = (oldValue: unknown, value: unknown) =>
    deck.writer.push(deck.documentId, [{ ...setOp(id, "data", value), oldValue } as Op]);
  // Holding this editor's pushes back lets the colleague's column be stored first, although both
  // were added at the same time.
  const release = await holdPushes(editor);
  await page.getByTestId("data-workbench--add-column").click();
  await write(before, added);
  await eventually(() => dataOf(editor)).toEqual(["Jan 3  ", "Feb 5  "]);
  // The first Enter leaves the field for the new column's name; 8 and 9 then go down that column.
  // The colleague's 7 and 6 must end up in the other one, which comes first.
  await page.keyboard.type("\n8\n9\n");
  await write(added, filled);
  release();
  await eventually(() => dataOf(editor)).toEqual(["Jan 3 7 8", "Feb 5 6 9"]);
});

it("changes the data of now from a menu that was opened before a colleague wrote in them", async () => {
  const editor = await inWorkbench();
  const { writer, documentId } = editor.deck;
  const { id = "", data: oldValue } = (await chartOf(editor)) ?? {};
  await gridCell(editor, 0, 1).click({ button: "right" });
  const value = ["Dec 1", "Jan 4", "Feb 5"].map((row) => row.split(" "));
  await writer.push(documentId, [{ ...setOp(id, "data", value), oldValue } as Op, setOp(id, "seriesNames", ["Beds"])]);
  await eventually(async () => (await chartOf(editor))?.data).toEqual(value);
  // The menu was opened on Jan when it was the first row. The new row has to go below Jan where it
  // stands now, and must not bring back the old 3 or the old series name.
  await editor.page.getByRole("menuitem", { name: "Insert row below" }).click();
  await eventually(() => dataOf(editor)).toEqual(["Dec 1", "Jan 4", " ", "Feb 5"]);
  expect(await chartOf(editor)).toMatchObject({ seriesNames: ["Beds"] });
});

it("picks a part on the chart, and changes it in the bar and the panel", async () => {
  const editor = await inWorkbench(2);
  const { page } = editor;
  await editor.app.dispatch(["option-panels/open", "design"]);
  await page.getByTestId("chart-selection-marker-scale-labels").click({ position: { x: 10, y: 30 } });
  await page.getByTestId("inline-editor-text-toolbar-font-weight").click();
  // The count of steps is a whole number, so 7.6 is stored as 8.
  await page.getByTestId("chart-scale-steps-count").fill("7.6");
  await press(editor, "Enter");
  await eventually(() => chartOf(editor)).toMatchObject({ "scale-labels/font-weight": 700, scaleSteps: 8 });

  await page.getByTestId("toggle-chart-value-labels").click();
  await eventually(() => page.locator("#read-layer .chart-value-label").count()).toBe(0);
  await page.getByTestId("inspector-chart-type-option-trigger").click();
  await page.getByTestId("design-panel-chart-type-pie").click();
  await page.getByTestId("expand-chart-section-legend").click();
  // A pie's legend lists the categories, not the series. The button for adding a column is gone
  // with this type too.
  await eventually(() => page.locator("#read-layer .chart-legend li").allTextContents()).toEqual(["Jan", "Feb"]);
  expect([await page.getByTestId("data-workbench--add-column").count(), editor.app.errors]).toEqual([0, []]);
});

it("replaces a chart's data with a sheet of a Google spreadsheet", async () => {
  const editor = await inWorkbench();
  const { page } = editor;
  await page.getByTestId("data-workbench--replace-data-button").click();
  await page.getByTestId("chart-popover-category-Google Sheets").click();
  await page.getByTestId("chart-popover-connect-integration-button").click();
  await page.getByRole("button", { name: "Beds sold" }).click();
  await eventually(() => page.locator(".importer-sheets .sheet").allTextContents()).toEqual(["By month", "By route"]);
  await page.getByRole("button", { name: "By route" }).click();
  await apply(editor).click();
  await eventually(() => page.locator("#read-layer .chart-value-label").allTextContents()).toContain("$61,950.50");
  // The sheet replaced the data of the chart that was there; no second block was made.
  expect([(await editor.children()).length, editor.app.errors]).toEqual([1, []]);
});

it("says a refused and a withdrawn connection, and charts a service's figures", async () => {
  const editor = await openEditor(ostrel, await createDeck(ostrel, []));
  const { page } = editor;
  async function answer(name: string): Promise<void> {
    // Waiting for the popup has to begin before the press, or a window that opens quickly would be
    // missed.
    const [popup] = await Promise.all([
      page.waitForEvent("popup"),
      page.getByTestId("chart-popover-connect-integration-button").click(),
    ]);
    await popup.getByRole("button", { name }).click({ noWaitAfter: true });
  }
  await openSource(editor, "Team Analytics");
  await answer("Refuse");
  await page.getByText("Access was refused").waitFor();
  // After a refusal the same button is still there to try again.
  await answer("Allow");
  await page.getByTestId("analytics-add-chart-devices").click();
  await eventually(async () => (await chartOf(editor))?.data.map(([name]) => name)).toEqual([
    "mobile",
    "desktop",
    "tablet",
  ]);

  async function connect(key: string): Promise<void> {
    // The selector also demands the password type, so a key shown in clear text would fail here.
    await page.locator("[name=chart-mogul-api-key][type=password]").fill(key);
    await press(editor, "Enter");
  }
  await openSource(editor, "ChartMogul");
  await connect("guess");
  await page.getByText("That key wasn’t accepted").waitFor();
  await connect("demo");
  await page.getByTestId("chartmogul-add-chart-mrr").click();
  await eventually(async () => (await chartOf(editor))?.data.length).toBe(12);

  const context = { workspaceId: workspace[1] };
  // The connection is ended on the server without this editor's doing. It still offers the
  // service's charts, and learns of the end only when one is requested; opened again, it asks for
  // a key.
  await editor.deck.writer.client.call("/integration/disconnect", { integration: "chartmogul", context });
  await openSource(editor, "ChartMogul");
  await page.getByTestId("chartmogul-add-chart-arr").click();
  await page.getByText("The connection has ended").waitFor();
  await openSource(editor, "ChartMogul");
  await page.locator("[name=chart-mogul-api-key]").waitFor();
});

it("says a blocked window and being offline, where a dropped file still makes a chart", async () => {
  const editor = await openEditor(ostrel, await createDeck(ostrel, []));
  const { page, context } = editor.app;
  // Stands in for a popup blocker, under which window.open returns null.
  await page.evaluate(() => Object.assign(window, { open: () => null }));
  await openSource(editor, "Google Analytics");
  await page.getByTestId("chart-popover-connect-integration-button").click();
  await page.getByText("Your browser blocked the window").waitFor();

  await context.setOffline(true);
  // The message has to replace what is shown with no further press.
  await page.getByText("Google Analytics can’t be reached while you are offline.").waitFor();
  await page.getByTestId("chart-popover-category-CSV file").click();
  // The file has to be made inside the page, since a DataTransfer exists only there; the handle
  // carries it to both events.
  const dataTransfer = await page.evaluateHandle(() => {
    const carried = new DataTransfer();
    carried.items.add(new File(["Month,Seats\nJan,3\nFeb,5"], "seats.csv", { type: "text/csv" }));
    return carried;
  });
  await page.locator(".csv-drop-zone").dispatchEvent("dragover", { dataTransfer });
  // The drop is sent only once dragover has marked the zone with file-over, as the selector waits
  // for that class.
  await page.locator(".csv-drop-zone.file-over").dispatchEvent("drop", { dataTransfer });
  await apply(editor).click();
  await eventually(() => dataOf(editor)).toEqual(["Jan 3", "Feb 5"]);
  expect(await editor.children()).toHaveLength(1);
});

/*
 * Follows imported text from its bytes to the chart or table made of it. Most cases go through
 * `drawn`, which chains detection, reading, preselection and building as the importer's defaults
 * would, and compares what a reader would see. The rest call single steps for limits, refusals and
 * edge cases that a drawn chart would not show.
 */
import { cellType, type FilledRows, pasteRows } from "app/data/chart/data-import";
import { cellName, cellReference } from "app/data/chart/ranges";
import { decodeText, detectDelimiter, readRows } from "app/data/importer/files";
import { preselection, selectionRegions, shownRows, shrunk } from "app/data/importer/regions";
import { buildChart, buildTable, isTooMuch } from "app/data/importer/visualizations";
import { chartSeries } from "model/chart/layout";
import { expect, it } from "vitest";

/** What the chart shows when nothing is changed in the importer: the names, then a line for each category. */
function drawn(text: string, label?: string): string[] {
  const delimiter = detectDelimiter(text);
  // The cast holds for texts that make a table; for others `readRows` returns a reason instead of
  // rows.
  const rows = readRows(text, delimiter) as FilledRows;
  const { ranges, settings, transposed } = preselection(rows, label);
  // The ranges count rows and columns as they are after turning, so they fit `shownRows` and not
  // `rows`. A semicolon tips the notation when both read equally many values: 1.200 beside 980
  // then means twelve hundred.
  const chart = buildChart(
    shownRows(rows, transposed),
    selectionRegions(ranges.chart, settings),
    "line",
    delimiter === "semicolon",
  );
  // The "!" keeps a word apart from a gap: "n/a" gives "!", a missing cell an empty text.
  const lines = chartSeries(chart).map(({ label, values }) => [
    label.text,
    ...values.map((cell) => (cell.type === "invalid" ? "!" : cell.text)),
  ]);
  // Formatted amounts can hold no-break spaces, which would look the same in the expected lines
  // and yet not match.
  return [chart.seriesNames ?? [], ...lines].map((line) => line.join("|").replaceAll("\u00a0", " "));
}

// One format serves all series. "$1,234.50" has one decimal that counts, since closing zeros
// don't, but a currency gets at least two. 72% beside 120 beds is drawn as 72, because the percent
// sign needs every series with numbers to be mostly shares.
it.each([
  ["a byte-order mark and mixed line ends", "\uFEFFMonth,Beds\r\nJan,1.5\nFeb,2\r\n", ["Beds", "Jan|1.5", "Feb|2.0"]],
  ["semicolons and decimal commas", "Monat;Preis\nJan;1,5\nFeb;1.200,25", ["Preis", "Jan|1,50", "Feb|1.200,25"]],
  ["points for thousands beside semicolons", "Monat;Betten\nJan;1.200\nFeb;980", ["Betten", "Jan|1.200", "Feb|980"]],
  ["decimal points beside semicolons", "Month;Share\nJan;0.125\nFeb;2.5", ["Share", "Jan|0.125", "Feb|2.500"]],
  ["tabs and thousands", "Month\tBeds\nJan\t1,200\nFeb\t12,000", ["Beds", "Jan|1,200", "Feb|12,000"]],
  ["dollars in quotes", 'Route,Revenue\nBrack,"$1,234.50"\nInch,-$20', ["Revenue", "Brack|$1,234.50", "Inch|-$20.00"]],
  ["euros", "Ort;Umsatz\nBrack;1.234,50 €\nInch;20 €", ["Umsatz", "Brack|1.234,50 €", "Inch|20,00 €"]],
  ["currencies by name", "Ort;Umsatz\nBrack;EUR 1.234,50\nInch;EUR 20", ["Umsatz", "Brack|1.234,50 €", "Inch|20,00 €"]],
  ["crowns", "Stop;Sales\nBrack;1 234,50 kr.\nInch;-20 kr", ["Sales", "Brack|1.234,50 kr", "Inch|-20,00 kr"]],
  ["quarters", "Quarter,Beds\nQ1,3\nQ2,4", ["Beds", "Q1|3", "Q2|4"]],
  ["times of day", "Departure,Beds\n08:15,3\n21:45,4", ["Beds", "08:15|3", "21:45|4"]],
  ["months of years, in a row", ",Jan 2024,Feb 2024\nBeds,3,4", ["Jan 2024|Feb 2024", "Beds|3|4"]],
  ["per cent", "Topic,Liked\nSleep,72%\nPrice,4.5 %", ["Liked", "Sleep|72.0%", "Price|4.5%"]],
  ["beds beside shares", "Month,Sold,Beds\nJan,72%,120\nFeb,80%,135", ["Sold|Beds", "Jan|72|120", "Feb|80|135"]],
  [
    "shares beside a revenue",
    "Region\tRevenue\tMargin\tGrowth\nNorth\t1,250,000\t12%\t3%\nSouth\t980,000\t9%\t-2%",
    ["Revenue|Margin|Growth", "North|1,250,000|12|3", "South|980,000|9|-2"],
  ],
  [
    "a quoted line break",
    'Stop,Beds\n"Lower\nTarn, ""north""",3\nInch,4',
    ["Beds", 'Lower\nTarn, "north"|3', "Inch|4"],
  ],
  [
    "titles, notes and remarks",
    "Beds, by month\n\nSold\nMonth;Beds;Note\nJan;3;snow\nFeb;4\n\nSource: us",
    ["Beds", "Jan|3", "Feb|4"],
  ],
  ["ragged rows, gaps and words", "Month,A,B\nJan,1\nFeb,,2\nMar,n/a,3", ["A|B", "Jan|1|", "Feb||2", "Mar|!|3"]],
  ["one number in another notation", 'Month,A\nJan,1.5\nFeb,2.5\nMar,"3,5"', ["A", "Jan|1.5", "Feb|2.5", "Mar|!"]],
  ["a named separator", "sep=|\nMonth|A\nJan|1\nFeb|2", ["A", "Jan|1", "Feb|2"]],
  ["no names above the figures", "Bread,120\nCakes,85", ["Series 1", "Bread|120", "Cakes|85"]],
  ["a year above the figures", "Month,2025\nJan,120\nFeb,85", ["2025", "Jan|120", "Feb|85"]],
  ["one column", "Beds\n3\n4", ["Beds", "|3", "|4"]],
])("reads a file with %s", (_, text, lines) => {
  expect(drawn(text)).toEqual(lines);
});

// The days start in column 2, so the range starts at column 1 with the segments and leaves out the
// events. The empty row ends it before the formula. The label matters too: without "Event
// Segmentation" in it, the rows would not be turned.
it("turns an export of event segments so that its days are the categories", () => {
  const text = "Chart\n\nEvents,Segment,2024-01-01,2024-01-02\nBook,All,5,6\nBook,New,1,2\n\nFormula,Uniques";
  expect(drawn(text, " Event Segmentation.csv")).toEqual(["All|New", "2024-01-01|5|1", "2024-01-02|6|2"]);
});

it("takes the remarks beside the figures into a table, but not into a chart", () => {
  const rows = readRows("A plan\n\nDay\tHours\tWho\nMonday\t1\tLeyla\n", "tab") as FilledRows;
  // Both start at row 2, below the title and the empty row. The chart ends at column 1, the last
  // with digits, and the table at column 2, the last that is filled.
  expect(preselection(rows).ranges).toEqual({ chart: [2, 0, 3, 1], table: [2, 0, 3, 2] });
});

// The last text has just 8,001 characters, but its first row would widen some 2,000 others to
// about four million cells, so it is the limit on cells that refuses it.
it.each([
  ["nothing but separators", " \n,,\n", "no-table"],
  ["a workbook", "PK\u0003\u0004a,b\nc,d", "no-table"],
  ["one endless row among many", `${"a,".repeat(2000)}\n${"b\n".repeat(2000)}`, "too-large"],
])("refuses %s", (_, text, reason) => {
  expect(readRows(text, "comma")).toBe(reason);
});

// UTF-16 and UTF-8 behind their marks, which the decoder drops, then a lone byte that is invalid
// as UTF-8 and so falls back to windows-1252.
it.each([[[0xff, 0xfe, 0xe4, 0]], [[0xef, 0xbb, 0xbf, 0xc3, 0xa4]], [[0xe4]]])("decodes the bytes %j", (bytes) => {
  expect(decodeText(Uint8Array.from(bytes))).toBe("ä");
});

// The way a cell is written decides, not its worth: 12.00 and 12.0 differ, and so do an empty text
// and a missing cell.
it.each([
  ["-5", "number"],
  ["12.0", "text"],
  ["12.00", "currency"],
  ["1.234,50 €", "currency"],
  ["USD 12", "text"],
  ["2023|01|15", "date"],
  ["2023-1-15", "text"],
  ["", "text"],
  [undefined, "empty"],
])("takes %j for %s", (cell, type) => {
  expect(cellType(cell)).toBe(type);
});

it("pastes at an offset, and no further than allowed", () => {
  // Row 1 is filled up to bridge the gap. "y" would land in column 2 and "z" in row 3, both just
  // past the limits.
  const pasted = pasteRows([["a", "b"]], [["x", "y"], ["z"]], { row: 2, column: 1, maxRows: 3, maxColumns: 2 });
  expect(pasted).toEqual([
    ["a", "b"],
    ["", ""],
    ["", "x"],
  ]);
});

it("leaves empty rows out of a selection, unless it has no others", () => {
  const rows = [[""], ["a"], ["b"], [""]];
  // The first selection was drawn upwards from row 9, beyond the four rows there are. The second
  // meets no filled row and stays as it is, even past the end.
  expect([shrunk(rows, [9, 0, 0, 0]), shrunk(rows, [3, 0, 5, 0])]).toEqual([
    [1, 0, 2, 0],
    [3, 0, 5, 0],
  ]);
});

// AA is 1 × 26 + 1 = 27, so column 26 from 0, and is named AA again on the way back.
it.each([
  ["AA12", "AA12"],
  ["b3", "B3"],
  ["7", "A7"],
  ["", "A1"],
])("reads the address %j", (typed, name) => {
  expect(cellName(...cellReference(typed))).toBe(name);
});

it.each([
  ["line", 2, 8, true],
  ["bar", 61, 2, true],
  ["stack-bar", 120, 7, false],
  ["pie", 151, 1, true],
  ["pie", 150, 1, false],
  ["table", 25, 25, false],
  ["table", 26, 1, true],
] as const)("knows whether a %s of %i × %i is too much", (type, rows, columns, isMuch) => {
  // A range that starts at 1, 1 ends at its own counts. Bars multiply, 61 × 2 = 122 being over
  // 120, while stacked ones count their rows alone.
  expect(isTooMuch(type, [1, 1, rows, columns])).toBe(isMuch);
});

it("puts values into a table's cells as words, never as markup", () => {
  expect(buildTable([["a < b", "<b>x</b>", " "]]).cells).toEqual([
    ["<p>a &lt; b</p>", "<p>&lt;b&gt;x&lt;/b&gt;</p>", ""],
  ]);
});

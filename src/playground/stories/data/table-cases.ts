/*
 * Holds the sample tables, which vary one timetable. Each case spreads the base block and
 * overrides single fields, so a change to the base shows in all those that don't replace the
 * field.
 */
import { toRgb } from "lib/color";
import { pixelFrame } from "model/slide-size";
import type { RichTextHtml, TableBlock } from "model/types";

/**
 * The first row holds the column titles, but is a row like the others until a case sets a header.
 */
const TIMETABLE = [
  ["Train", "Leaves", "Arrives", "Sleepers"],
  ["Vienna to Paris", "19:40", "09:42", "48"],
  ["Berlin to Stockholm", "18:37", "09:57", "36"],
  ["Zurich to Zagreb", "20:40", "10:43", "30"],
  ["Milan to Palermo", "20:10", "16:55", "42"],
];

/**
 * Row heights and cells are both derived from TIMETABLE, so a new row gets its height by itself; a
 * new column needs its own number in the list. The texts go into the HTML unescaped and must not
 * contain markup characters.
 */
const timetable: TableBlock = {
  id: "table",
  kind: "block",
  type: "table",
  frame: pixelFrame(190, 250, 1540, 580),
  sizes: { columns: [0.32, 0.16, 0.16, 0.16], rows: TIMETABLE.map(() => 0.105) },
  cells: TIMETABLE.map((row) => row.map((text) => `<p>${text}</p>` as RichTextHtml)),
  verticalAlign: "center",
};

/**
 * Sizes are set to undefined explicitly where a table should have none, as the spread would bring
 * the base's along. The last case replaces cells and sizes together: two rows of three, the middle
 * column only 0.001 wide.
 */
export const tableCases: Readonly<Record<string, TableBlock>> = {
  "As it is inserted": { ...timetable, borders: true, header: true, alternateRows: true },
  "Header on two sides": { ...timetable, borders: true, header: true, headerPosition: "both", textAlign: "center" },
  "Header below, no borders": { ...timetable, header: true, headerPosition: "bottom", alternateRows: true },
  "Cells of their own": {
    ...timetable,
    borders: true,
    borderWidth: 6,
    cellStyles: {
      "1,3": {
        background: toRgb("#ffd166"),
        textColor: toRgb("#1c1c28"),
        fontWeight: 700,
        fontSize: 1.5,
        textAlign: "right",
      },
      "2,0": { cellFontStyle: "italic", verticalAlign: "bottom" },
    },
  },
  "Without sizes": { ...timetable, sizes: undefined, borders: true, header: true, headerPosition: "left" },
  "Long, rich and empty": {
    ...timetable,
    borders: true,
    verticalAlign: "top",
    sizes: { columns: [0.4, 0.001, 0.3], rows: [0.1, 0.1] },
    cells: [
      ["<p>A long text wraps inside its cell and makes the whole row as tall as it needs to be.</p>", "<p>ab</p>", ""],
      ["", "", '<ul><li><p>A list</p></li><li><p>with a <a href="https://example.org">link</a></p></li></ul>'],
    ] as RichTextHtml[][],
  },
};

/*
 * Checks how table sizes are shared out and how the frame follows them. Sizes are fractions of the
 * slide, so the cases convert from pixels or round before comparing. Resizing is tried from either
 * edge and from the centre, and new lines are tried beside unusually large or small ones.
 */
import { resizeTable, withNewLines, withSizes } from "app/data/table/resize";
import { rectToUnits, roundTo } from "lib/geometry";
import { makeBlock } from "model/block/make";
import { id } from "model/entities/fixtures";
import { pixelFrame } from "model/slide-size";
import { fitSizes } from "model/table/widths";
import { defaultTheme } from "model/theme/core";
import type { TableBlock } from "model/types";
import { expect, it } from "vitest";

it.each([
  [[0.1, 0.1, 0.1], [0.05, 0.05, 0.05], 0.45, [0.15, 0.15, 0.15]],
  [[0.2, 0.1], [0.05, 0.09], 0.2, [0.11, 0.09]],
  [[0.2, 0.1], [0.15, 0.15], 0.2, [0.15, 0.15]],
])("sizes %j with the minimums %j in %d", (sizes, minimums, total, expected) => {
  expect(fitSizes(sizes, minimums, total).map((size) => roundTo(size, 6))).toEqual(expected);
});

// Three rows of 50 and 8 for borders make 158, though only 10 is asked for. The edge that isn't
// dragged stays at 100 or 500, or the centre at 300.
it.each([
  [{ handle: { y: "yEnd" } }, pixelFrame(100, 100, 900, 10), [100, 258]],
  [{ handle: { y: "yStart" } }, pixelFrame(100, 490, 900, 10), [342, 500]],
  [{ handle: { y: "yEnd" }, fromCenter: true }, pixelFrame(100, 295, 900, 10), [221, 379]],
] as const)("a table is never lower than its rows and borders: %j", (resize, frame, expected) => {
  const table = makeBlock(id(2), { type: "table", frame: pixelFrame(100, 100, 900, 400) });
  const resized = resizeTable(table, {
    ...resize,
    frame,
    theme: defaultTheme,
    minRowHeights: Array(3).fill(50 / 1080),
  });
  const { yStart, yEnd } = roundTo(rectToUnits(resized.frame), 3);
  expect([yStart, yEnd]).toEqual(expected);
});

it("a new column beside a wide one takes no more than most", () => {
  const sizes = { columns: [0.56, 0.16, 0.16], rows: [0.1] };
  const table = makeBlock(id(2), { type: "table", cells: [["", "", ""]], sizes }) as TableBlock;
  expect(withNewLines(table, "column", 1).sizes?.columns).toEqual([0.56, 0.16, 0.16, 0.16]);
});

// The lower middle height sets the limit: 93 of the first four. After the header that limit is
// 140, but the inserted row comes with 60 and keeps it.
it.each([
  ["below a row with three lines", [93, 93, 93, 158], 4, 93],
  ["below rows that are all high", [140, 140, 140], 3, 140],
  ["below a low header", [60, 140, 140], 1, 60],
] as const)("a new row %s takes no more than the others", (_, heights, at, expected) => {
  const cells = heights.map(() => [""] as const);
  const sizes = { columns: [0.4], rows: heights.map((height) => height / 1080) };
  const table = makeBlock(id(2), { type: "table", cells, sizes }) as TableBlock;
  const { sizes: { rows = [] } = {}, frame } = withNewLines(table, "row", at);
  expect(Math.round((rows[at] ?? 0) * 1080)).toBe(expected);
  expect(frame).toEqual(withSizes({ ...table, cells: [...cells, [""] as const] }, { rows }).frame);
});

import { fitSizes, resizeTable } from "app/data/table/resize";
import { rectToUnits, roundTo } from "lib/geometry";
import { makeBlock } from "model/block/make";
import { id } from "model/entities/fixtures";
import { pixelFrame } from "model/slide-size";
import { defaultTheme } from "model/theme/core";
import { expect, it } from "vitest";

it.each([
  [[0.1, 0.1, 0.1], [0.05, 0.05, 0.05], 0.45, [0.15, 0.15, 0.15]],
  [[0.2, 0.1], [0.05, 0.09], 0.2, [0.11, 0.09]],
  [[0.2, 0.1], [0.15, 0.15], 0.2, [0.15, 0.15]],
])("sizes %j with the minimums %j in %d", (sizes, minimums, total, expected) => {
  expect(fitSizes(sizes, minimums, total).map((size) => roundTo(size, 6))).toEqual(expected);
});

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

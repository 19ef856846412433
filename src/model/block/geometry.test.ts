/*
 * Checks the geometry of blocks by worked numbers: the crop of an image, the anchor of a resized
 * frame, drawn outlines and paths, and lines that turn into bars. For the wide shapes, the corners
 * that polygonPoints writes go through crossings, so the margins of textMargins are held against
 * the figure as drawn. The cases for paths and lines build their blocks with shape, which fills in
 * the fields that they don't vary.
 */
import { center, rectHeight, rectToUnits, rectWidth, roundTo } from "lib/geometry";
import { alignResizedRect } from "model/block/core";
import { imageCropRect, imageVisibleRegion } from "model/block/image";
import { normalizeLine } from "model/block/line";
import { customPath, polygonPoints, textMargins } from "model/block/outline";
import { pixelFrame } from "model/slide-size";
import type { ShapeBlock } from "model/types";
import { expect, it } from "vitest";

const shape = (own: Partial<ShapeBlock>): ShapeBlock => ({
  id: "a",
  kind: "block",
  type: "shape",
  shapeType: "custom-shape",
  frame: pixelFrame(0, 0, 1, 1),
  ...own,
});

it("finds where a cropped image lies, and the part that shows", () => {
  // At a ratio of 2 the image must be 200 wide to cover a height of 100. The spare 100 is split
  // evenly, so it starts at 50 - 100 * 0.5 = 0.
  const image = { frame: { xStart: 50, xEnd: 150, yStart: 0, yEnd: 100 }, imageRatio: 2 };
  const mirrored = { ...image, frame: { ...image.frame, xStart: 150, xEnd: 50 }, focalPoint: { x: 20, y: 50 } };

  expect(imageCropRect(image)).toEqual([0, 0, 200, 100]);
  expect(imageVisibleRegion(image)).toBe("0.25,0,0.5,1");
  // A focal point at 20 % gives 50 - 100 * 0.2 = 30. Mirrored it counts as 80 %, hence 50 - 80 =
  // -30.
  expect([imageCropRect(mirrored)[0], imageCropRect(mirrored, { mirrorFocalPoint: true })[0]]).toEqual([30, -30]);
});

it.each([
  ["left", 0.2],
  ["center", 0.15],
  ["right", 0.1],
] as const)("keeps a resized frame anchored %s", (alignment, xStart) => {
  const before = { xStart: 0.2, xEnd: 0.5, yStart: 0, yEnd: 1 };
  // The width grows from 0.3 to 0.4. Centered, the middle stays at 0.35, so the start is 0.35 -
  // 0.2 = 0.15.
  expect(alignResizedRect({ ...before, xEnd: 0.6 }, before, alignment, "x").xStart).toBeCloseTo(xStart);
});

/** Where the outline crosses a row, from the left. */
function crossings(points: string, y: number): readonly number[] {
  const corners = points.split(", ").map((point) => point.split(" ").map(Number) as [number, number]);
  const xs = corners.flatMap(([x1, y1], index) => {
    const [x2, y2] = corners[(index + 1) % corners.length] ?? [x1, y1];
    // An edge counts if just one of its ends lies at or above the row. So a corner on the row
    // isn't counted twice by edges that pass through it, and a level edge never divides by zero.
    return y1 <= y !== y2 <= y ? [x1 + ((y - y1) / (y2 - y1)) * (x2 - x1)] : [];
  });
  return xs.toSorted((a, b) => a - b);
}

it.each(["wide-shape-1", "wide-shape-2", "wide-shape-3", "wide-shape-4"] as const)(
  "keeps two lines of words on the shape %s",
  (shapeType) => {
    for (const [width, height] of [
      [500, 320],
      [320, 320],
      [700, 200],
    ] as const) {
      const [before, behind] = textMargins({ shapeType, frame: pixelFrame(0, 0, width, height) });
      // A line's letters take about 36 px, and short words seldom fill it to its ends.
      const rows = [-20, 0, 20].map((y) => crossings(polygonPoints(shapeType, { width, height }), height / 2 + y));
      for (const [start = 0, end = 0] of rows) {
        expect(start).toBeLessThanOrEqual(before * width + 20);
        expect(end).toBeGreaterThanOrEqual((1 - behind) * width - 20);
      }
    }
  },
);

it("stands a star upright", () => {
  const points = polygonPoints("star", { width: 100, height: 100 })
    .split(", ")
    .map((point) => point.split(" ").map((value) => roundTo(Number(value), 2)));
  // The tips have the even indexes. Number 8 is at 8 * 36 - 18 = 270 degrees, which points
  // straight up because y grows downwards.
  expect([points.length, points[0], points[8]]).toEqual([10, [99.88, 36.93], [50, 0]]);
});

it.each([
  [{}, "M0,0 100,0a50 50 0 01-1e2.5z"],
  [{ scaleWithHeight: true }, "M 0 0 L 50 0 a 25 50 0 0 1 -50 0.5 z"],
  [{ scaleWithWidth: true }, "M 0 0 L 100 0 a 50 100 0 0 1 -100 1 z"],
  [{ scaleWithWidth: true, scaleWithHeight: true }, "M 0 0 L 25 0 a 12.5 25 0 0 1 -25 0.25 z"],
])("scales a custom path with %o", (pathOptions, scaled) => {
  // Without a viewBox the path refers to 100 by 100. Drawn at 400 by 200, it keeps its size with
  // the factors 100 / 400 and 100 / 200, so 100 becomes 25 and .5 becomes 0.25.
  expect(customPath(shape({ path: "M0,0 100,0a50 50 0 01-1e2.5z", pathOptions }), { width: 400, height: 200 })).toBe(
    scaled,
  );
});

it.each([
  ["plain-line", 300, 400, 0, 306.87],
  ["plain-line", -300, 400, 0, 53.13],
  ["plain-line", -300, -400, 0, 306.87],
  ["plain-line", 300, 400, 90, 36.87],
  ["arrow-line", -300, 400, 0, 233.13],
  ["arrow-line", -300, -400, 0, 126.87],
] as const)(
  "turns a %s of %i by %i at %i degrees into a bar that points the same way",
  (shapeType, width, height, rotation, turned) => {
    // A negative width or height mirrors the frame. Plain lines are then turned around, as they
    // have no head, while an arrow must keep its direction: 233.13 rather than 53.13.
    const line = shape({ shapeType, frame: pixelFrame(500, 500, width, height), rotation, borderWidth: 8 });
    const bar = normalizeLine(line);
    const rect = rectToUnits(bar.frame);

    expect([
      bar.shapeType,
      ...[rectWidth(rect), rectHeight(rect), bar.rotation ?? 0].map((value) => roundTo(value, 2)),
    ]).toEqual([`${shapeType}2`, 500, 8, turned]);
    expect(roundTo(center(bar.frame), 6)).toEqual(roundTo(center(line.frame), 6));
  },
);

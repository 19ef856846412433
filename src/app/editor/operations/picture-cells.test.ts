/*
 * Lays cells on a slide with one headline and checks their count, overlaps and edges, then two
 * cases that must yield an empty list.
 */
import { pictureCells } from "app/editor/operations/picture-cells";
import { overlaps } from "lib/geometry";
import { image, slide, text } from "playground/stories/slides/samples";
import { expect, it } from "vitest";

const headline = text("headline-medium", [100, 110, 1720, 200], "Our\nboats");

it.each([2, 3, 4, 5, 7, 10])(
  "%i pictures that are added together cover neither each other nor the headline",
  (count) => {
    const cells = pictureCells(count, slide([headline]));
    const taken = [headline.frame, ...cells];
    expect(cells).toHaveLength(count);
    expect(taken.filter((cell, index) => taken.some((other, at) => at > index && overlaps(cell, other)))).toEqual([]);
    expect(cells.filter(({ xStart, xEnd, yEnd }) => xStart < 0 || xEnd > 1 || yEnd > 1)).toEqual([]);
  },
);

// The headline ends at 310 of 1080, about 0.29 and within the limit of 0.35; the image ends at
// 800, about 0.74, which rules out any cells.
it.each([
  ["for a single picture", 1, [headline]],
  ["where something stands in that room", 3, [headline, image([600, 500, 300, 300])]],
])("gives no cells %s", (_, count, children) => {
  expect(pictureCells(count, slide(children))).toEqual([]);
});

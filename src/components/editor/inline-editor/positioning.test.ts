/*
 * Checks where the bar is placed for a target and when a held place is given up. Both run as plain
 * functions on one fixed viewport, so no DOM or rendering is needed.
 */
import { heldPosition } from "components/editor/inline-editor/holding";
import { inlineEditorPosition } from "components/editor/inline-editor/positioning";
import { pixelFrame } from "model/slide-size";
import type { ResolvedBlock } from "model/types";
import { expect, it } from "vitest";

// Half size, with 20 px beside the slide and 30 above and below.
const viewport = {
  area: { width: 1000, height: 600 },
  slide: { width: 960, height: 540 },
  editor: { width: 300, height: 40 },
};
/**
 * Takes left, top, width and height in pixels of a 1920 by 1080 slide; `rest` can replace the type
 * or add a rotation.
 */
const at = (box: readonly [number, number, number, number], rest: object = {}) =>
  ({ kind: "block", type: "shape", frame: pixelFrame(...box), ...rest }) as ResolvedBlock;

// The first row by hand: the block's top is at 400 / 1080 * 540 = 200, less a gap of 16 and the
// bar's 40 gives 144. Its middle is at 480, less half the bar's 300 gives 330.
it.each<[string, Parameters<typeof inlineEditorPosition>[0], number, number]>([
  ["above a block", [at([800, 400, 320, 200])], 330, 144],
  ["above a table's handles", [at([800, 400, 320, 200], { type: "table" })], 330, 104],
  ["above what a turned block covers", [at([760, 500, 400, 80], { rotation: 90 })], 330, 114],
  ["below the rotater of a block at the top", [at([800, 0, 320, 200])], 330, 164],
  ["close below several at the top", [at([800, 0, 100, 200]), at([1020, 0, 100, 100])], 330, 116],
  ["inside what fills the slide", [at([0, 0, 1920, 1080])], 330, 8],
  ["inside the area at its right edge", [at([1800, 400, 120, 200])], 672, 144],
  ["in sight for a block far outside", [at([-9000, -9000, 100, 100])], -12, 34],
  ["over the slide's lower edge where the area ends", "slide", 330, 522],
])("stands %s", (_, target, x, y) => {
  expect(inlineEditorPosition(target, viewport)).toEqual({ x, y });
});

// The area starts 20 px left of the slide, so with the margin of 8 the smallest x is -12. A right
// end of 288 gives just that; 287 gives -13 and is refused.
it("is held by its end, unless its start would be hidden", () => {
  expect([288, 287].map((right) => heldPosition({ right, y: 7 }, viewport))).toEqual([{ x: -12, y: 7 }, undefined]);
});

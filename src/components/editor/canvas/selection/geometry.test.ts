/*
 * Checks which handles a block of a given size shows, and how many a frame around several blocks
 * gets.
 */
import { ALL_HANDLES, handleName, handlesAround, isHandleVisible } from "components/editor/canvas/selection/geometry";
import type { ResolvedBlock } from "model/types";
import { expect, it } from "vitest";

const corners = ["top-left", "top-right", "bottom-right", "bottom-left"];

// The sizes lie just beside the limits: 39 px of height is one too few for left and right. Names
// are expected in the order of ALL_HANDLES.
it.each<[readonly [number, number], string[]]>([
  [
    [40, 39],
    [...corners, "top", "bottom"],
  ],
  [[39, 20], corners],
  [
    [19, 50],
    ["bottom-right", "left", "right"],
  ],
])("a block of %j px shows %j", (size, names) => {
  expect(ALL_HANDLES.filter((handle) => isHandleVisible(size, handle)).map(handleName)).toEqual(names);
});

// A half turn counts as straight, so there the text decides.
it.each([
  [{ type: "text", rotation: 45 }, 4],
  [{ type: "text", rotation: 180 }, 2],
  [{ type: "shape", rotation: 90 }, 8],
])("the frame around an image and %j has %i handles", (other, count) => {
  expect(handlesAround([{ type: "image" }, other] as ResolvedBlock[])).toHaveLength(count);
});

/*
 * Checks the two scroll calculations as plain numbers, without a page: the offset for one frame of
 * a drag near an edge, and the offset that reveals an item.
 */
import { nextScrollOffset, revealOffset } from "components/kit/dragging/sortable/auto-scroll";
import { expect, test } from "vitest";

test.each([
  ["stays in the middle", { pointer: 200 }, undefined],
  ["goes at top speed at the far edge", { pointer: 400 }, 175],
  ["goes back no further than the start", { pointer: -20, offset: 30 }, 0],
  ["is slow at the zone's inner half", { pointer: 360 }, 100 + 75 / 8],
  ["waits while the pointer is no nearer to the edge than at the start", { pointer: 360, start: 370 }, undefined],
  ["stops at the end", { pointer: 400, offset: 240 }, undefined],
  ["comes back from beyond the end", { pointer: 200, offset: 300 }, 240],
])("a dragged-over list %s", (_, situation, expected) => {
  // The zone is min(0.2 * 400, 200) = 80 px. At 360 the edge is 40 px away, so the speed is 75 *
  // (1 - 40 / 80) ** 3 = 75 / 8.
  expect(nextScrollOffset({ viewport: 400, offset: 100, maxOffset: 240, start: 200, ...situation })).toBe(expected);
});

// Item 1 starts at 40, before the view; item 4 ends at 200, inside it; item 9 ends at 400, so 400
// - 200.
test("an item is revealed by the least scrolling", () => {
  expect([1, 4, 9].map((index) => revealOffset(index, 40, 100, 200))).toEqual([40, 100, 200]);
});

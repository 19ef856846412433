/*
 * Checks the arithmetic of placing and pinning on plain numbers, without a page. The first tests
 * put a 60 by 40 element at a 100 by 20 anchor in a 400 by 300 view; the last turns finished boxes
 * into styles.
 */
import { type Placing, pinnedStyle, place } from "headless/positioning/core";
import { expect, test } from "vitest";

const view = { left: 0, top: 0, width: 400, height: 300 };
const size = { width: 60, height: 40 };
const anchorAt = (left: number, top: number) => ({ left, top, width: 100, height: 20 });

// Where no delta is given, the margin is 5: above, the top is 100 - 40 - 5 = 55. In the flipped
// case, below would start at 290 + 24 = 314, past the last fitting 260, so the top margin goes
// along to the other side: 270 - 40 - 24 = 206.
test.each<[string, [number, number], Placing, [number, number]]>([
  ["above, centred", [100, 100], { position: "top" }, [120, 55]],
  ["to the left, centred", [100, 100], { position: "left" }, [35, 90]],
  ["below, left edges together", [100, 100], { position: "bottom-left", delta: 0 }, [100, 120]],
  ["beside, upper edges together", [100, 100], { position: "right-top", delta: [0, 8] }, [208, 100]],
  ["corner on corner", [100, 100], { position: ["bottom-right", "bottom-right"], delta: [1, 2, 3, 4] }, [138, 77]],
  ["in the middle, without margins", [100, 100], { position: "center" }, [120, 90]],
  ["out of view when not asked to care", [100, 270], { position: "bottom" }, [120, 295]],
  [
    "flipped with its margin",
    [100, 270],
    { position: "bottom", strategy: "corner-adjust", delta: [24, 0, 0, 0] },
    [120, 206],
  ],
  ["flipped on both axes", [330, 270], { position: "right-top", strategy: "corner-adjust", delta: 0 }, [270, 250]],
  ["moved where flipping can't help", [-60, 100], { position: "top", strategy: "corner-adjust" }, [0, 55]],
  ["moved, never flipped", [100, 270], { position: "bottom", strategy: "adjust-xy" }, [120, 260]],
])("places %s", (_, anchor, placing, [left, top]) => {
  expect(place(anchorAt(...anchor), size, view, placing)).toMatchObject({ left, top });
});

test("what is larger than the view keeps its start in view", () => {
  // Wanted are -100 across and 125 down. The upper limit never falls below the view's start, so
  // both end at 0.
  expect(
    place(anchorAt(100, 100), { width: 500, height: 400 }, view, { position: "bottom", strategy: "corner-adjust" }),
  ).toMatchObject({ left: 0, top: 0 });
});

// The box at -30, -20 has its centre exactly on the anchor's; a tie pins right and bottom, at 400
// + 30 - 60 = 370 and 300 + 20 - 40 = 280.
test.each([
  [[12, 40], "inset", { inset: "40px auto auto 12px" }],
  [[12, 40], "translate", { inset: "0px auto auto 0px", transform: "translate(12px,40px)" }],
  [[-30, -20], "inset", { inset: "auto 370px 280px auto" }],
  [[-30, -20], "translate3d", { inset: "auto 0px 0px auto", transform: "translate3d(-370px,-280px,0)" }],
] as const)("pins a box at %j towards its anchor, as %s", ([left, top], output, style) => {
  expect(pinnedStyle({ left, top, ...size }, { left: 0, top: 0, width: 0, height: 0 }, view, output)).toEqual(style);
});

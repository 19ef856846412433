/*
 * Pins the arithmetic of placeAtTrigger and placeAtPoint with plain numbers, without a DOM. The
 * cases share one window and one content size, so a row differs only in where the trigger or point
 * lies and in the placing options. toMatchObject lets a row name just the values it is about.
 */
import {
  type MenuPlace,
  type MenuPlacing,
  placeAtPoint,
  placeAtTrigger,
} from "components/kit/overlays/popover/menu-place";
import { expect, test } from "vitest";

const window = { width: 900, height: 600 };
const content = { width: 200, height: 150 };

// The trigger is 80 by 30. At top 100 the content starts at 100 + 30 + 5 = 135, and 600 - 135 - 6
// = 459 remains.
test.each<[string, [number, number], MenuPlacing, Partial<MenuPlace>]>([
  ["below in the upper half", [100, 100], {}, { left: 100, top: 135, maxHeight: 459 }],
  ["above in the lower half", [100, 400], {}, { top: 245, maxHeight: 389 }],
  ["centred where left edges don't fit", [740, 100], {}, { left: 680 }],
  ["by right edges where centred doesn't fit either", [810, 100], {}, { left: 690 }],
  ["by left edges as the last resort", [10, 100], { align: "center" }, { left: 10 }],
  ["in the window's middle", [10, 100], { align: "window-center", offsetX: 6 }, { left: 356 }],
  [
    "on the side asked for, less high",
    [100, 400],
    { vertical: "bottom", bottomMargin: 20 },
    { top: 435, maxHeight: 139 },
  ],
  ["whole, over its trigger", [100, 430], { vertical: "bottom", whole: true }, { top: 444, maxHeight: 588 }],
  ["on the other side where that has no room", [100, 560], { vertical: "bottom" }, { top: 405 }],
  ["inside the window whatever the offset", [10, 100], { offsetX: -48 }, { left: 0 }],
])("a menu opens %s", (_, [left, top], placing, wanted) => {
  expect(placeAtTrigger({ left, top, width: 80, height: 30 }, content, window, placing)).toMatchObject(wanted);
});

// x turns left beyond two thirds of the width, 600 here, so 700 becomes 500.
test.each([
  [[100, 0], {}, [100, 0]],
  [[700, 400], {}, [500, 250]],
  [[100, 550], { vertical: "bottom" }, [100, 450]],
] as const)("at the point %j with %j", (point, placing, [left, top]) => {
  expect(placeAtPoint(point, content, window, placing)).toMatchObject({ left, top });
});

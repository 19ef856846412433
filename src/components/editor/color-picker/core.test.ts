/*
 * Checks which texts parseColor reads as a colour. The current colour is half opaque, so 0.5 in a
 * result shows that the opacity was kept, and another value that the text named its own.
 */
import { parseColor } from "components/editor/color-picker/core";
import { expect, test } from "vitest";

const halfBlack = { r: 0, g: 0, b: 0, a: 0.5 };

test.each([
  ["EE4B26", { r: 238, g: 75, b: 38, a: 0.5 }],
  [" #ee4b26; ", { r: 238, g: 75, b: 38, a: 0.5 }],
  ["f00", { r: 255, g: 0, b: 0, a: 0.5 }],
  ["Tomato", { r: 255, g: 99, b: 71, a: 0.5 }],
  ["rgb(1, 2, 3)", { r: 1, g: 2, b: 3, a: 0.5 }],
  ["rgb(999, -4, 3)", { r: 255, g: 0, b: 3, a: 0.5 }],
  ["#ee4b26ff", { r: 238, g: 75, b: 38, a: 1 }],
  ["rgba(1, 2, 3, 0.2)", { r: 1, g: 2, b: 3, a: 0.2 }],
  ["rgb(1 2 3 / 100%)", { r: 1, g: 2, b: 3, a: 1 }],
  ["transparent", { r: 0, g: 0, b: 0, a: 0 }],
])("%j is read, and keeps the opacity unless it names one", (text, color) => {
  expect(parseColor(text, halfBlack)).toEqual(color);
});

// Hex of 2, 4, 5 or 7 digits counts as unfinished, and 400 nines are digits of no accepted length.
// "constructor" is here because a plain object used as a table of names would find it by
// inheritance.
test.each(["", "#", "ee", "#ee4b", "ee4b2", "ee4b26f", "rgb(1, 2", "url(x)", "constructor", "9".repeat(400)])(
  "%j is no colour",
  (text) => expect(parseColor(text, halfBlack)).toBeUndefined(),
);

test("a colour typed over a transparent one can be seen", () => {
  expect(parseColor("f00", { ...halfBlack, a: 0 })?.a).toBe(1);
});

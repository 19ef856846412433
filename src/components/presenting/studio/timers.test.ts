/*
 * Checks that midnight reads 12 with AM on one clock and 00 without a day half on the other.
 */
import { clockDigits } from "components/presenting/studio/timers";
import { expect, test } from "vitest";

test.each([
  [false, { hours: "12", minutes: "05", seconds: "09", dayHalf: "AM" }],
  [true, { hours: "00", minutes: "05", seconds: "09" }],
])("five past midnight on a clock with 24 hours: %s", (is24h, digits) => {
  // toEqual passes over undefined properties, so the second case may omit dayHalf.
  expect(clockDigits(new Date(2024, 0, 1, 0, 5, 9), is24h)).toEqual(digits);
});

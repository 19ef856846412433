import { roundTicks } from "lib/ticks";
import { expect, it } from "vitest";

it.each([
  [0, 97.0001, [0, 20, 40, 60, 80, 100]],
  [0, 0.85, [0, 0.2, 0.4, 0.6, 0.8, 1]],
  [-0.0001, 0.3, [-0.1, 0, 0.1, 0.2, 0.3]],
  // Rounded outwards, this one is long enough for steps of 5 instead of 2.
  [-1, 11.6, [-5, 0, 5, 10, 15]],
  [0, 1e-310, [0, 1e-310]],
  [-1.7e308, 1.7e308, [-1.7e308, 1.7e308]],
])("marks %d to %d at round numbers", (low, high, ticks) => {
  expect(roundTicks(low, high, 4)).toEqual(ticks);
});

/*
 * Gives a pie new figures in an unchanged frame, so that its labels alone can newly reach the
 * headline, and compares where it ends up from two starting heights.
 */
import { withPieRoom } from "app/editor/operations/pie-room";
import { pieLabelFrames } from "app/slides/chart/pie-labels";
import { overlaps } from "lib/geometry";
import { newChartBlock } from "model/chart/core";
import type { ChartBlock } from "model/types";
import { block, slide, text } from "playground/stories/slides/samples";
import { expect, it } from "vitest";

const figures = (...values: readonly number[]) => values.map((value, index) => [`Part ${index + 1}`, `${value}`]);

it("moves a pie down whose names have come onto a headline with other figures, and leaves one alone that was put there", () => {
  const headline = text("headline-medium", [100, 110, 1720, 95], "Where the money comes from");
  const { frame: _, ...chart } = newChartBlock("pie", figures(32, 54, 41, 23));
  const pieAt = (top: number) => block("chart", [672, top, 576, 576], chart);
  const typed = (pie: ChartBlock) => {
    const there = slide([headline, pie]);
    const [after] = withPieRoom(there, [{ ...pie, data: figures(529, 454, 360, 118, 64, 31, 22) }]) as [ChartBlock];
    return { after, covers: pieLabelFrames(after, there.theme).some((label) => overlaps(label, headline.frame)) };
  };
  // The headline ends at 205. At 270 the pie begins 65 below that, so only labels can come onto
  // it; at 150 the pie itself overlaps it already, and what was covered before the change doesn't
  // count as a hit.
  const [free, covering] = [pieAt(270), pieAt(150)];
  expect(typed(free).covers).toBe(false);
  expect(typed(free).after.frame.yStart).toBeGreaterThan(free.frame.yStart);
  expect(typed(covering).after.frame).toEqual(covering.frame);
});

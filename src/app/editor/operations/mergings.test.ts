// @vitest-environment happy-dom
// The second text is below the first one, with a shape beside it. Numbers are px.
import { isMovedByWords, isRewritten, reachOf } from "app/editor/operations/mergings";
import { makeBlock } from "model/block/make";
import { html, id } from "model/entities/fixtures";
import { pixelFrame } from "model/slide-size";
import { defaultTheme } from "model/theme/core";
import type { ResolvedSlide } from "model/types";
import { expect, it } from "vitest";

type Box = readonly [left: number, top: number, width: number, height: number];

/**
 * Ids stay the same from slide to slide, since frames and heights are looked up by id. Only the
 * first text takes other words, so it alone can count as rewritten.
 */
const slideWith = (body: string, ...[first, second, beside]: readonly [Box, Box, Box]): ResolvedSlide => ({
  id: id(1000),
  kind: "slide",
  index: 0,
  theme: defaultTheme,
  children: [
    makeBlock(id(1), { type: "text", body: html(body), frame: pixelFrame(...first) }),
    makeBlock(id(2), { type: "text", body: html("<p>Below</p>"), frame: pixelFrame(...second) }),
    makeBlock(id(3), { type: "shape", frame: pixelFrame(...beside) }),
  ],
});

/**
 * The shape shares a row with the second text but lies left of its column.
 */
const [NAME, BELOW, DOT]: readonly [Box, Box, Box] = [
  [200, 100, 460, 50],
  [200, 200, 460, 50],
  [100, 200, 50, 50],
];
const before = slideWith("<p>Name</p>", NAME, BELOW, DOT);

// Where the first text grows from 50 to 100, the reach is 1.5 × 50 = 75: going down by 50 passes,
// by 200 doesn't. A rewritten text may shift one edge, here the right one by 30, but a shape must
// keep both. With the same words and heights the reach is 0, so 30 down is by hand.
it.each<[what: string, is: boolean, after: ResolvedSlide]>([
  ["goes down with longer words", true, slideWith("<p>Long</p>", [200, 100, 460, 100], [200, 250, 460, 50], DOT)],
  ["is narrower with them", true, slideWith("<p>Long</p>", [200, 100, 430, 100], [200, 250, 460, 50], DOT)],
  ["goes farther", false, slideWith("<p>Long</p>", [200, 100, 460, 100], [200, 400, 460, 50], DOT)],
  ["goes aside", false, slideWith("<p>Long</p>", [200, 100, 460, 100], BELOW, [130, 200, 50, 50])],
  ["moves without words", false, slideWith("<p>Name</p>", NAME, BELOW, [100, 230, 50, 50])],
])("takes it for a move by words, or by hand, when something %s", (_what, is, after) => {
  expect(isMovedByWords({ before, after, reach: reachOf(before, after) })).toBe(is);
});

// Sizes are evened out before the words are compared, so only "Names" differs.
it("takes a size that is chosen for a whole text for no new words", () => {
  const larger = slideWith('<p><span style="font-size:1.5em">Name</span></p>', NAME, BELOW, DOT);
  const other = slideWith("<p>Names</p>", NAME, BELOW, DOT);
  expect([isRewritten(larger, before), isRewritten(larger, other)]).toEqual([false, true]);
});

/*
 * Hands `withRules` a slide and the frames that its texts get, then reads in pixels where the
 * lines end up. A line that needn't move is missing from the result, unless it was among the
 * placed ones. What `withRules` remembers of a line is kept by its id from call to call, so the
 * order of calls on the same line matters.
 */
import type { SlideChild } from "app/editor/operations/edit";
import { withRules } from "app/text/styles/lines";
import { shape, slide, text } from "playground/stories/slides/samples";
import { expect, it } from "vitest";

const topOf = (children: readonly SlideChild[], id: string) => {
  const found = children.find((child) => child.id === id);
  return found && Math.round(found.frame.yStart * 1080);
};

it("a line goes along with the words below it, out of the way of those above, and back", () => {
  const figure = (bottom: number) => ({ ...text("headline-big", [100, 400, 300, bottom - 400], "1"), id: "figure" });
  const words = (top: number) => ({ ...text("headline-small", [100, top, 300, 40], "Keep the shops"), id: "words" });
  const rule = shape("rectangle", [100, 520, 300, 2]);
  const old = slide([figure(510), rule, words(528)]);
  const moved = withRules(old, [figure(510), words(578)]);
  expect(topOf(moved, rule.id)).toBe(570);
  const grown = withRules(slide(moved), [figure(596), words(600)]);
  expect(topOf(grown, rule.id)).toBe(596);
  expect(topOf(withRules(slide(grown), [figure(510), words(528)]), rule.id)).toBe(520);
});

it("a line stays where it is when somebody has moved the words away from it, also after another style", () => {
  const rule = shape("rectangle", [100, 520, 300, 2]);
  const words = (top: number) => ({ ...text("headline-small", [100, top, 300, 40], "Keep the shops"), id: "words" });
  expect(withRules(slide([rule, words(528)]), [words(528)])).toHaveLength(1);
  // The words are no longer at the remembered 528, so the line's design is taken afresh. The gap
  // is then 278 pixels, beyond the 54 that count as near; by the old design the line would follow.
  expect(topOf(withRules(slide([rule, words(800)]), [words(800)]), rule.id)).toBeUndefined();
});

it("lines between rows stay apart when words of a row need less room than in the style before", () => {
  const words = (id: string, top: number, lines: 1 | 2) => ({
    ...text("headline-small", [600, top + (2 - lines) * 30, 500, lines * 60], "The shop"),
    id,
  });
  const rules = [345, 500, 655].map((top) => shape("rectangle", [100, top, 1600, 2]));
  const rows = slide([...rules, words("first", 365, 2), words("second", 520, 1), words("third", 675, 2)]);
  // The first words shrink from 365–485 to 395–455 about the same middle, so their way counts as
  // 0. By their upper edge, the first line would sink by 30.
  const next = withRules(rows, [words("first", 365, 1), words("third", 675, 1)]);
  expect(rules.map(({ id }) => topOf(next, id) ?? topOf(rows.children, id))).toEqual([345, 500, 655]);
});

it("lines halfway between rows go the same way when the words of all rows need more room", () => {
  const tops = [339, 494, 649, 804];
  const rules = tops.map((top) => shape("rectangle", [100, top, 1600, 2]));
  const words = (height: number) =>
    tops.map((top) => ({
      ...text("headline-small", [600, top + 78.5 - height / 2, 500, height], "The shop"),
      id: `row ${top}`,
    }));
  // Each text grows by 12 both ways. Lines between two rows are 40.5 from either, and the lower
  // text decides: 494 becomes 482.
  const next = withRules(slide([...rules, ...words(72)]), words(96));
  expect(rules.map(({ id }) => topOf(next, id))).toEqual([327, 482, 637, 792]);
});

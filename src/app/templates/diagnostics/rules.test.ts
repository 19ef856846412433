/*
 * Runs the whole set of rules over small drawn slides and checks which defects come back, in which
 * order, and what two of the fixes make of the slide. Drafts become blocks b0, b1 and so on, pass
 * through `slideOf` and end in `defectsOf`, which builds the rules from that slide alone. A rule
 * that compares slides therefore compares it with itself.
 */
import { diagnoseSlide } from "app/templates/diagnostics/core";
import { rules } from "app/templates/diagnostics/rules";
import { BLACK } from "lib/color";
import { type BlockDraft, makeBlock } from "model/block/make";
import { defaultTheme } from "model/theme/core";
import type { Block, ResolvedSlide, RichTextHtml } from "model/types";
import { expect, test } from "vitest";

/**
 * A square on the slide's diagonal, 0.2 wide unless an end is given: at(0.85) ends at 1.05, over
 * the edge.
 */
const at = (start: number, end = start + 0.2) => ({ xStart: start, xEnd: end, yStart: start, yEnd: end });
const html = (markup: string) => markup as RichTextHtml;
const text = (own = {}): BlockDraft => ({ type: "text", frame: at(0.1), body: html("<p>Hi</p>"), ...own });
const image = (own = {}): BlockDraft => ({ type: "image", frame: at(0.5), ...own });
const shape = (own = {}): BlockDraft => ({ type: "shape", frame: at(0.1), ...own });
const blocks = (...drafts: readonly BlockDraft[]): Block[] =>
  drafts.map((draft, index) => makeBlock(`b${index}`, draft));

function slideOf(drafts: readonly BlockDraft[], own = {}): ResolvedSlide {
  return { id: "s", kind: "slide", index: 0, theme: defaultTheme, children: blocks(...drafts), ...own };
}

const defectsOf = (slide: ResolvedSlide, annotation = {}) => diagnoseSlide(slide, rules([slide]), [annotation]).defects;
/**
 * The alpha of one end, 0.05, is under the limit of 0.1, so a shape with this fill doesn't count
 * as covering a text.
 */
const fading = { start: { ...BLACK, a: 0.05 }, stop: BLACK, angle: 0 };

// The lists are complete: a row also fails when a further rule finds something. Texts 0.0005 apart
// are stacked but not inconsistent, those 0.01 apart the reverse, and those 0.05 apart neither.
test.each<[string, BlockDraft[], string[]]>([
  ["a sound slide", [text(), image()], []],
  ["an empty text", [text({ body: html("<p></p>") })], ["empty-text"]],
  ["an unseen text", [text({ textColor: { ...BLACK, a: 0 } })], ["transparent-text-color"]],
  ["a picture on its side", [image({ rotation: -90 })], ["rotated-image"]],
  ["a slanted picture", [image({ rotation: 45 })], []],
  ["a mirrored picture", [image({ frame: { ...at(0.5), xStart: 0.9 } })], ["coords-start-end-flipped"]],
  ["texts on one spot", [text(), text({ frame: at(0.1005) })], ["stacked-blocks"]],
  ["a shape over a text", [text(), shape()], ["block-overlaps-text"]],
  ["a fading shape over a text", [text(), shape({ fillGradient: fading })], []],
  ["a text on a shape", [shape(), text()], ["text-in-shape"]],
  ["a filter", [image({ filter: { sepia: 1 } })], ["image-filter"]],
  ["a picture over the edge", [image({ frame: at(0.85) })], ["non-cropped-image-outside-canvas"]],
  ["a picture in a picture", [image({ frame: at(0.55, 0.6) }), image()], ["enclosed-images"]],
  ["the same words nearly on one spot", [text(), text({ frame: at(0.11) })], ["inconsistent-positions"]],
  ["the same words well apart", [text(), text({ frame: at(0.15) })], []],
])("%s", (_, drafts, found) => {
  expect(defectsOf(slideOf(drafts)).map(({ rule }) => rule)).toEqual(found);
});

test("decoration and the background may reach over the edge", () => {
  const drafts = [image({ frame: at(0.85) })];
  expect(defectsOf(slideOf(drafts), { decorative: new Set(["b0"]) })).toEqual([]);
  expect(defectsOf(slideOf(drafts, { backgroundImage: "b0" }))).toEqual([]);
});

test("what lies beside the slide is removed, and blanks around a text are cut", () => {
  const body = html('<p></p><p><span style="color: red"> One </span>two <br></p><p> </p>');
  // Taken apart by position: the rule for blocks outside the slide runs before the one for
  // untrimmed texts.
  const [outside, untrimmed] = defectsOf(slideOf([text({ body }), shape({ frame: at(1.1) })]));
  expect(outside?.fix?.children).toMatchObject([{ id: "b0" }]);
  // The blank after "One" stays, since more text follows it.
  expect(untrimmed?.fix?.children[0]).toHaveProperty("body", '<p><span style="color: red">One </span>two</p>');
});

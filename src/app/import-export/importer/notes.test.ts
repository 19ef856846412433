// @vitest-environment happy-dom
import { settleNotes } from "app/import-export/importer/notes";
import { noteBlock } from "app/import-export/importer/pptx/unsupported";
import { BLACK, type Color, WHITE } from "lib/color";
import { makeBlock } from "model/block/make";
import { html, id } from "model/entities/fixtures";
import { pixelFrame } from "model/slide-size";
import { expect, it } from "vitest";

const blue: Color = { r: 0, g: 0, b: 200, a: 1 };
/**
 * Only the opacity is compared, which tells the veil from the other fills.
 */
const faint = { a: 0.06 };
/**
 * At 900 px high, the note has three places for its words: 0 to 300, 300 to 600 and 600 to 900.
 */
const noteOf = (own: Color) => noteBlock(id(1), { frame: pixelFrame(0, 0, 1000, 900) }, "custom-geometry", own);
const note = noteOf(blue);
/**
 * Each text is 200 px high, so its top decides which third it takes: 350 blocks the centre, and
 * 50, 350 and 650 together leave no place.
 */
const words = (textColor: Color, top: number) => {
  const frame = pixelFrame(100, top, 800, 200);
  return { block: makeBlock(id(2), { type: "text", textStyle: "paragraph", body: html("a"), textColor, frame }) };
};
const disc = { block: makeBlock(id(3), { type: "shape", shapeType: "ellipse", frame: pixelFrame(0, 0, 900, 900) }) };

// White words can't be read on the white slide, so the note beneath them keeps its own blue.
it.each([
  ["alone", [note], faint, "center"],
  ["on another shape", [disc, note], { ...WHITE, a: 0.9 }, "center"],
  ["for an outline around another shape", [disc, noteOf({ ...BLACK, a: 0 })], faint, "center"],
  ["under the slide's words", [note, words(BLACK, 350)], faint, "top"],
  ["under words made for its element", [note, words(WHITE, 0)], blue, "center"],
  ["over words", [words(BLACK, 0), note], faint, "center"],
  ["under words everywhere", [note, words(BLACK, 50), words(BLACK, 350), words(BLACK, 650)], faint, undefined],
])("keeps the words of a slide readable: a note %s", (_, blocks, fillColor, place) => {
  const style = { id: id(9), kind: "style", name: "a" } as const;
  const slide = {
    slide: { id: id(8), kind: "slide", backgroundColor: WHITE } as const,
    style,
    blocks,
    lost: new Map(),
  };
  const settled = settleNotes(slide).blocks.find(({ unsupported }) => unsupported)?.block;
  expect(settled).toMatchObject({ fillColor, verticalAlign: place });
  // A note without a free place must lose its words rather than cover those of the slide.
  expect(Boolean(settled?.type === "shape" && settled.body)).toBe(place !== undefined);
});

/*
 * Checks where a table goes when it outgrows the room below it. Frames are given in pixels of a
 * slide 1080 high, and results are multiplied back from fractions. The slide holds the table as it
 * was and the grown one is passed separately, because the way up is worked out from the
 * difference.
 */
import { lowestEnd, movedOffFoot } from "app/data/table/foot";
import { makeBlock } from "model/block/make";
import { id } from "model/entities/fixtures";
import { pixelFrame } from "model/slide-size";
import { defaultTheme } from "model/theme/core";
import type { TableBlock } from "model/types";
import { expect, it } from "vitest";

const tableAt = (top: number, bottom: number) =>
  makeBlock(id(1), { type: "table", cells: [[""]], frame: pixelFrame(100, top, 900, bottom - top) }) as TableBlock;

// The gap is about 11 px. A text ending at 500 stops the table at 511, and a card starting at 450
// at 461, since its own bottom lies below the table's. A text that reaches into the table leaves
// no room, so it stays at 600. With nothing above, it goes the full 200 up.
it.each<[what: string, top: number, bottom: number, moved: number]>([
  ["a text above it", 100, 500, 511],
  ["a text that has grown into it", 500, 640, 600],
  ["a card that holds it", 450, 1080, 461],
  ["nothing but what is below", 1010, 1060, 400],
])("a table that has grown 200 px past the slide's foot moves up to %s", (_, top, bottom, moved) => {
  const before = tableAt(600, 1047.6);
  const thing = makeBlock(id(2), { type: "shape", frame: pixelFrame(100, top, 900, bottom - top) });
  const slide = { id: id(3), kind: "slide", children: [before, thing], theme: defaultTheme, index: 0 } as never;
  const grown = tableAt(600, 1247.6);
  const { frame } = movedOffFoot(grown, slide, [grown]);
  expect(Math.round(frame.yStart * 1080)).toBe(moved);
});

// It would end at 1040, so it goes up 51 to end a gap above the footer at 1000.
it("a table that has stood above a footer moves up rather than onto it", () => {
  const [before, grown] = [tableAt(600, 900), tableAt(600, 1040)];
  const footer = makeBlock(id(2), { type: "text", frame: pixelFrame(100, 1000, 900, 33) });
  const slide = { id: id(3), kind: "slide", children: [before, footer], theme: defaultTheme, index: 0 } as never;
  const { frame } = movedOffFoot(grown, slide, [grown]);
  expect(Math.round(frame.yEnd * 1080)).toBe(989);
});

it("a table that has moved up for more rows comes down again with fewer", () => {
  const footer = makeBlock(id(2), { type: "text", frame: pixelFrame(100, 1000, 900, 33) });
  const slideOf = (table: TableBlock) =>
    ({ id: id(3), kind: "slide", children: [table, footer], theme: defaultTheme, index: 0 }) as never;
  // Pairs each end with the one before it, as only the difference is applied: the table may have
  // moved meanwhile. Growing by 140 lifts it by 51 to 549; losing 100 leaves room to return to
  // 600, and losing 40 more must not take it below that.
  const tops = [1040, 940, 900].map((bottom, index, ends) => [bottom, ends[index - 1] ?? 900] as const);
  let table = tableAt(600, 900);
  const topsAfter = tops.map(([bottom, before]) => {
    const changed = { ...table, frame: { ...table.frame, yEnd: table.frame.yEnd + (bottom - before) / 1080 } };
    table = movedOffFoot(changed, slideOf(table), [changed]);
    return Math.round(table.frame.yStart * 1080);
  });
  expect(topsAfter).toEqual([549, 600, 600]);
});

// Above the footer there is room down to 989. A text ending at 400 adds about 167 px of way up,
// which the slide's foot then caps; one ending at 589 adds none.
it.each([
  [400, 1048],
  [589, 989],
])(
  "with a text above it that ends at %i a table grows down to %i, as far as it can move off a footer",
  (above, end) => {
    const table = tableAt(600, 900);
    const texts = [
      [100, above],
      [1000, 1033],
    ].map(([top = 0, bottom = 0], index) =>
      makeBlock(id(2 + index), { type: "text", frame: pixelFrame(100, top, 900, bottom - top) }),
    );
    const slide = { id: id(9), kind: "slide", children: [table, ...texts], theme: defaultTheme, index: 0 } as never;
    expect(Math.round(lowestEnd(table, slide) * 1080)).toBe(end);
  },
);

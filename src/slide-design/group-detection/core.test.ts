/*
 * Checks the detection of repeated groups on slides built from cards, each an image, a small
 * headline and a paragraph. A block's id tells its card and its part, so the expected groups can
 * be written as plain lists of ids. The same row of three cards serves for the searches that
 * should fail, for the archetype and for the outliers.
 */
import { makeBlock } from "model/block/make";
import { id } from "model/entities/fixtures";
import { pixelFrame } from "model/slide-size";
import { defaultTheme } from "model/theme/core";
import type { Block, ResolvedSlide } from "model/types";
import {
  arrangement,
  detectGroups,
  detectionPasses,
  expandArchetype,
  groupItems,
  outliers,
  searchGroups,
} from "slide-design/group-detection/core";
import { expect, it } from "vitest";

const text = (
  number: number,
  textStyle: "headline-big" | "headline-small" | "paragraph",
  ...box: [number, number, number, number]
) => makeBlock(id(number), { type: "text", textStyle, frame: pixelFrame(...box) });

/** The blocks of card 3 are 31, 32 and 33. */
const card = (number: number, x: number, y: number): Block[] => [
  makeBlock(id(number * 10 + 1), { type: "image", frame: pixelFrame(x, y, 300, 150) }),
  text(number * 10 + 2, "headline-small", x, y + 160, 300, 50),
  text(number * 10 + 3, "paragraph", x, y + 220, 300, 40 + number * 5),
];

/**
 * Cards are numbered from 1 in the order of their places, which is also the order in which the
 * groups are expected.
 */
const cardsAt = (...places: readonly (readonly [number, number])[]) =>
  places.flatMap(([x, y], index) => card(index + 1, x, y));
const slideOf = (children: readonly Block[]): ResolvedSlide => ({
  id: id(1),
  kind: "slide",
  index: 0,
  theme: defaultTheme,
  children,
});
const idsOfCards = (count: number) =>
  Array.from({ length: count }, (_, index) => [1, 2, 3].map((part) => id(index * 10 + 10 + part)));
const row = cardsAt([200, 400], [800, 400], [1400, 400]);

// Two cards placed diagonally still count as 2 columns and 2 rows, but have no direction.
it.each([
  ["horizontal", 3, 1, row],
  ["vertical", 1, 3, cardsAt([800, 30], [800, 380], [800, 730])],
  ["grid", 2, 2, cardsAt([400, 150], [1100, 150], [400, 600], [1100, 600])],
  ["grid", 4, 2, cardsAt(...[150, 600].flatMap((y) => [150, 600, 1050, 1500].map((x) => [x, y] as const)))],
  ["none", 2, 2, cardsAt([200, 100], [1160, 640])],
])("finds cards arranged %s, %i by %i, under a title and in any order", (direction, columns, rows, cards) => {
  // Reversed, so that the order of the input can't help. The title belongs to no card and must be
  // missing from the groups.
  const blocks = [text(2, "headline-big", 110, 0, 1700, 20), ...cards].toReversed();
  const grouping = detectGroups(slideOf(blocks)) ?? new Set();
  expect(groupItems(grouping, blocks)).toEqual(idsOfCards(cards.length / 3));
  expect(arrangement(blocks, grouping)).toEqual({ groupSize: 3, columns, rows, direction });
});

it("finds nothing where the kinds don't divide evenly, or the items differ", () => {
  // Without the first image there are 2 images for 3 headlines and 3 paragraphs, so no equal
  // groups can be made.
  expect(searchGroups(row.slice(1))).toBeUndefined();
  // The same kinds as in a card, but stacked from the bottom: the image at 700, the headline at
  // 540, the paragraph at 380.
  const upsideDown = card(2, 1000, 400).map((block, index) => ({
    ...block,
    frame: pixelFrame(1000, 700 - index * 160, 300, 150),
  }));
  expect(detectGroups(slideOf([...card(1, 200, 400), ...upsideDown]))).toBeUndefined();
});

it("finds the repetitions of a given item among other things", () => {
  // The extra headline has the same kind as a card's second part, so the kind alone must not bring
  // it into a group.
  const blocks = [...row, text(2, "headline-small", 200, 100, 900, 60)];
  expect(groupItems(expandArchetype([id(21), id(22), id(23)], blocks) ?? [], blocks)).toEqual(idsOfCards(3));
});

it.each([
  [{ rotation: 45 }, [true, true, true]],
  [{ opacity: 0.05 }, [true, true, true]],
  [{ opacity: 0.15 }, [false, true, true]],
  [{}, [false, false, false]],
])("a block with %j is left out by the passes: %j", (looks, expected) => {
  const blocks = row.map((block) => (block.id === id(11) ? { ...block, ...looks } : block));
  expect(detectionPasses.map(({ params }) => outliers(blocks, params).has(id(11)))).toEqual(expected);
});

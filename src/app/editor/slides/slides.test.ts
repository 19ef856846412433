/*
 * Checks how slides are selected, moved and deleted, mostly by running the operations on a small
 * made-up state and reading back the slide order as plain numbers. No store is involved: each
 * operation takes a state and returns a new one or a set of effects, so cases can't influence each
 * other.
 */
import { initialState } from "app/db";
import { restingEditor, setSelection, targetSlideIds, updateEditor } from "app/editor/db";
import { extendSelection, moveSlides, slideOrder } from "app/editor/operations/slides";
import { removeSlides } from "app/editor/slides/deletion";
import type { AppState } from "app/state";
import { applyTransactions } from "model/entities/apply";
import { deck, documentId, id } from "model/entities/fixtures";
import type { Transaction } from "model/types";
import { expect, test } from "vitest";

const slide = (number: number) => id(number * 1000);
/**
 * Turns the order of ids back into numbers; a slide that is none of the first four shows as 0,
 * which is how a newly made one is recognised.
 */
const numbers = (state: AppState | undefined) =>
  state && slideOrder(state).map((one) => [1, 2, 3, 4].find((number) => slide(number) === one) ?? 0);

function opened(slides: number, current = 1): AppState {
  const editors = { [documentId]: { ...restingEditor, currentSlideId: slide(current) } };
  return { ...initialState(), document: { id: documentId, entities: deck(slides, 1) }, editors };
}

// The focus is the end that stays, and the other end moves. With c, d and e selected from e, up
// adds b and down drops c. Without a selection it starts from the focus alone, and at the top of
// the list up adds nothing.
test.each<[focus: string, selected: string, "up" | "down", string]>([
  ["e", "cde", "up", "bcde"],
  ["e", "cde", "down", "de"],
  ["c", "cde", "down", "cdef"],
  ["c", "cde", "up", "cd"],
  ["c", "", "up", "bc"],
  ["a", "", "up", "a"],
])("from %s with %j selected, Shift and %s selects %s", (focus, selected, direction, expected) => {
  expect(extendSelection(focus, new Set(selected), [..."abcdef"], direction)).toEqual(new Set(expected));
});

// The index counts gaps in the order before the move: 1 and 3 moved to 2 land between 2 and 3,
// which gives 2, 1, 3, 4. Moved slides keep their order in the deck, so [4, 2] arrives as 2, 4.
test.each([
  [[1], 4, [2, 3, 4, 1]],
  [[4, 2], 0, [2, 4, 1, 3]],
  [[1, 3], 2, [2, 1, 3, 4]],
])("slides %j moved to %i give %j", (moved, index, expected) => {
  expect(numbers(moveSlides(opened(4), moved.map(slide), index))).toEqual(expected);
});

test("slides keep clear of those that they were moved past: a colleague may have deleted them meanwhile", () => {
  const { entities } = opened(4).document as NonNullable<AppState["document"]>;
  // Both transactions start from the same untouched deck, as two people working at once would make
  // them. The deletion is applied first, so the move meets a deck without slide 3.
  const [deletion, move] = [removeSlides(opened(4), [slide(3)], undefined)?.db, moveSlides(opened(4), [slide(2)], 3)];
  const both = applyTransactions(entities, [deletion?.transaction, move.transaction] as Transaction[]);
  expect(numbers({ ...move, document: { id: documentId, entities: both } })).toEqual([1, 2, 4]);
});

test("a slide dropped where it was is no undo step", () => {
  // Gap 2 lies right behind slide 2, so the order stays the same.
  expect(moveSlides(opened(4), [slide(2)], 2).transaction).toBeUndefined();
});

// The next slide that remains after the current one is shown; if none follows, the one before.
// From 4, with 3 and 4 deleted, that is 2.
test.each([
  [[2, 3], 2, 4],
  [[3, 4], 4, 2],
])("deleting %j while on %i leads to %i", (deleted, current, next) => {
  const effects = removeSlides(opened(4, current), deleted.map(slide), undefined);
  expect(effects?.["dispatch-after"]).toEqual([["editor/go-to-slide", slide(next)]]);
});

test("whoever goes on with a block is done with the slides chosen before: the next key would take them all", () => {
  const chosen = updateEditor(opened(4), { selectedSlideIds: new Set([1, 2, 3].map(slide)) });
  expect(targetSlideIds(setSelection(chosen, {}))).toHaveLength(3);
  // Selecting a block empties the choice of slides for good: once the block is let go, only the
  // current slide is the target.
  expect(targetSlideIds(setSelection(setSelection(chosen, { blocks: [id(1001)] }), {}))).toEqual([slide(1)]);
});

test("deleting every slide leaves an empty one, and deleting that changes nothing", () => {
  // The 0 below stands for the new empty slide, whose id is not one of the old ones.
  const emptied = removeSlides(opened(3), [1, 2, 3].map(slide), undefined)?.db as AppState;
  expect(numbers(emptied)).toEqual([0]);
  expect(removeSlides(emptied, slideOrder(emptied), undefined)).toBeUndefined();
});

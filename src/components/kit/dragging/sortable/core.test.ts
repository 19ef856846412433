/*
 * Checks how a pointer becomes a drop place and how that place becomes item styles, with a bare
 * object as the scrolled region.
 */
import { type SortableDrag, stackedItemStyle, trackPointer } from "components/kit/dragging/sortable/core";
import { expect, it } from "vitest";

const list = { id: "list", axis: "y", itemWidth: 50, itemHeight: 100, itemCount: 8 } as const;
const region = { getBoundingClientRect: () => ({ left: 10, top: 20 }), scrollLeft: 0, scrollTop: 300 } as Element;
const drag: SortableDrag = {
  listId: "list",
  grabOffset: [0, 30],
  grabbedKey: "b",
  draggedKeys: [..."abcdef"],
  lists: {},
};

// At 50 the corner is at 50 - 20 + 300 - 30 = 300, place 3; at 101 it is at 351, which rounds to
// 4. Far off values are clamped to 0 and 700, the first and last place.
it.each([
  [50, 3],
  [101, 4],
  [-900, 0],
  [9000, 7],
])("drops at a pointer %i px down a scrolled list at place %i", (y, dropIndex) => {
  expect(trackPointer(drag, list, region, [0, y]).lists.list?.dropIndex).toBe(dropIndex);
});

it("fans dragged items out behind the grabbed one, and moves the others out of its way", () => {
  // The corner is at 60 - 20 + 300 - 30 = 310, so the drop place is 3: index 2 stays at 200 and
  // index 3 moves on to 400. "f" is fifth behind "b", one more than the fan shows.
  const tracked = trackPointer(drag, list, region, [0, 60]);
  const [grabbed, second, sixth] = [..."baf"].map((key) => stackedItemStyle(tracked, list, 0, key));

  expect(grabbed).toMatchObject({
    draggedCount: 6,
    style: { zIndex: 99, transform: "translate(0px, 310px) rotate(0deg)" },
  });
  expect(second).toMatchObject({
    draggedCount: undefined,
    style: { zIndex: 98, transform: "translate(0px, 310px) rotate(-2.5deg)" },
  });
  expect([second?.style.visibility, sixth?.style.visibility]).toEqual([undefined, "hidden"]);
  expect([2, 3].map((index) => stackedItemStyle(tracked, list, index, "x").style.transform)).toEqual([
    "translate(0px, 200px)",
    "translate(0px, 400px)",
  ]);
});

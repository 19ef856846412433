/*
 * Pins down how a list ranks what is searched for, how it forms sections and how its highlight
 * wraps round the ends.
 */
import { filterItems, groupItems, moveHighlight } from "components/kit/controls/list/core";
import { expect, test } from "vitest";

const search = (labels: readonly string[], query: string) =>
  filterItems(
    labels.map((label) => ({ label })),
    ["label"],
    query,
  ).map(({ label }) => label);

// The first case has one label for each rank, from equal down to scattered; "Nothing" lacks an s
// and drops out. Scattered letters must lie within less than twice their number: the 7 of
// "outline" span 10 characters in "Outer lines", but 17 in "Talks about platform nine".
test.each([
  [
    "by kind of match",
    ["Lines", "Inset", "Nothing", "New slide", "To NS", "NS Lab", "ns"],
    "ns",
    ["ns", "NS Lab", "To NS", "New slide", "Inset", "Lines"],
  ],
  ["initials before a part of a word", ["Insert", "New slide"], "ns", ["New slide", "Insert"]],
  ["equals in their order", ["Slide b", "Slide a"], "slide", ["Slide b", "Slide a"]],
  ["without case and accents", ["Zürich", "Graz"], "ZUR", ["Zürich"]],
  ["blanks and hyphens alike", ["Bring-to-front", "Bring it"], "  bring   to ", ["Bring-to-front"]],
  ["no letters from all over a long name", ["Talks about platform nine", "Outer lines"], "outline", ["Outer lines"]],
  ["signs as they are", ["a+b", "aab"], "a+", ["a+b"]],
  ["everything for no query", ["b", "a"], " ", ["b", "a"]],
])("ranks %s", (_, labels, query, found) => {
  expect(search(labels, query)).toEqual(found);
});

test("an earlier key wins between equal matches only", () => {
  // "Image" and "Crop" both match exactly, by label and by group; "Replace image" matches only as
  // a word, so its weightier key doesn't help.
  const items = [{ label: "Crop", group: "Image" }, { label: "Replace image" }, { label: "Image", group: "Insert" }];
  expect(filterItems(items, ["label", "group"], "image").map(({ label }) => label)).toEqual([
    "Image",
    "Crop",
    "Replace image",
  ]);
});

test("items without a section come first, the others by first mention", () => {
  const groups = groupItems(["b1", "-2", "a3", "b4", "-5"], (item) => item.match(/[ab]/)?.[0]);
  // toEqual treats the undefined title of the first section as absent.
  expect(groups).toEqual([{ items: ["-2", "-5"] }, { title: "b", items: ["b1", "b4"] }, { title: "a", items: ["a3"] }]);
});

test.each([
  [-1, 1, 3, 0],
  [-1, -1, 3, 2],
  [2, 1, 3, 0],
  [0, -1, 3, 2],
  [-1, 1, 0, -1],
] as const)("the highlight goes from %i by %i among %i rows to %i", (from, step, count, to) =>
  expect(moveHighlight(from, step, count)).toBe(to),
);

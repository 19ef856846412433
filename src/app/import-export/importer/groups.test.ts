// @vitest-environment happy-dom
import { groupBlocks } from "app/import-export/importer/groups";
import {
  group,
  imported,
  picture,
  place,
  pptxFile,
  preset,
  shape,
  solid,
  words,
  xfrm,
} from "app/import-export/importer/pptx/fixtures";
import { rectToUnits, roundTo } from "lib/geometry";
import { memberToSlide } from "model/entities/groups";
import type { Block, Entity } from "model/types";
import { expect, it } from "vitest";

const box = (left: number, text = "") => shape(xfrm([left, 0, 100, 50]) + preset("rect") + solid("FF0000"), text);
/**
 * The group's inner space is as large as its frame, so members are only shifted by 400: a box at
 * 200 ends at 600, and one at 100 within two groups at 900.
 */
const around = (members: string) => group(xfrm([400, 400, 400, 200], "", [0, 0, 400, 200]), members);
const video = picture("image", place, "", '<a:videoFile r:link="video"/>');
const related = {
  image: ["image", "../media/a.png"],
  video: ["video", "https://video.example/1"],
} as const;

/** The left edges of what each group holds, and of each loose block. */
function leftEdges([first, ...members]: readonly Entity[]): unknown {
  // Rounded because the way into a group's measures and back leaves small errors of floating
  // point.
  const left = (block: Block) => roundTo(rectToUnits(block.frame).xStart, 3);
  // Members are stored in the measures of their group and must be brought back to the slide to be
  // compared. The list marks a group, a bare number a loose block.
  if (first?.kind === "group") return members.map((member) => left(memberToSlide(first, member as Block)));
  return left(first as Block);
}

// A group of one is expected loose. The left edge of a text depends on its layout, so any number
// will do there.
it.each([
  ["a group among others", box(0) + around(box(0) + box(200)) + box(900), [0, [400, 600], 900]],
  ["a group in a group", around(box(0) + around(box(0) + box(100))), [[400, 800, 900]]],
  ["a group of one", around(box(0)), [400]],
  [
    "a shape whose text lies over it",
    shape(place + preset("star5") + solid("FF0000"), words("a")),
    [[100, expect.any(Number)]],
  ],
  ["a group with an embedded page, which can't be in one", around(box(0) + video), [400, 500]],
])("keeps together what moves as one: %s", async (_, shapes, expected) => {
  const [slide] = await imported(pptxFile([{ shapes, related }], { "ppt/media/a.png": "" }));
  const stacks = groupBlocks(slide?.blocks ?? [], () => crypto.randomUUID());
  expect(stacks.map(({ entities }) => leftEdges(entities))).toEqual(expected);
});

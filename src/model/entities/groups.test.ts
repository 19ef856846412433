/*
 * Checks that a member keeps its place when it is converted between its group's frame and the
 * slide, and when the group is fitted. One table of plain, turned and mirrored groups serves both
 * the way there and back and the fitting. Poses are compared as five rounded numbers: the four
 * edges, then the rotation.
 */
import { id, textBlock } from "model/entities/fixtures";
import { fitGroup, memberToSlide, slideToMember } from "model/entities/groups";
import type { Block, EdgeRect, ImageBlock, Placed, ResolvedGroup } from "model/types";
import { expect, it } from "vitest";

const rect = (xStart: number, xEnd: number, yStart: number, yEnd: number): EdgeRect => ({ xStart, xEnd, yStart, yEnd });
/**
 * Rounding hides floating-point noise, and `+ 0` turns -0 into 0, which `toEqual` would tell
 * apart.
 */
const pose = ({ frame, rotation = 0 }: Block) =>
  [frame.xStart, frame.xEnd, frame.yStart, frame.yEnd, rotation].map((value) => Math.round(value * 1e6) / 1e6 + 0);

// 0.18 wide and 0.32 high is a square on the slide; the member is its top-left quarter.
const square = rect(0.2, 0.38, 0.1, 0.42);
const image: ImageBlock = {
  id: id(5),
  kind: "block",
  type: "image",
  url: "",
  frame: rect(0, 0.09, 0, 0.16),
  rotation: 30,
};

/**
 * Mirrored on one axis, the member's left edge goes from 0.2 to 2 * 0.29 - 0.2 = 0.38 and its
 * rotation from 30 to -30, kept as 330. A turn by 90 then makes that 60.
 */
const groups: [string, Placed, number[]][] = [
  ["plain", { frame: square }, [0.2, 0.29, 0.1, 0.26, 30]],
  ["turned", { frame: square, rotation: 90 }, [0.29, 0.38, 0.1, 0.26, 120]],
  ["mirrored", { frame: rect(0.38, 0.2, 0.1, 0.42) }, [0.38, 0.29, 0.1, 0.26, 330]],
  ["mirrored twice", { frame: rect(0.38, 0.2, 0.42, 0.1) }, [0.38, 0.29, 0.42, 0.26, 30]],
  ["mirrored and turned", { frame: rect(0.38, 0.2, 0.1, 0.42), rotation: 90 }, [0.38, 0.29, 0.26, 0.42, 60]],
];

it.each(groups)("puts the member of a %s group on the slide and back", (_, group, expected) => {
  const onSlide = memberToSlide(group, image);
  expect(pose(onSlide)).toEqual(expected);
  expect(pose(slideToMember(group, onSlide))).toEqual(pose(image));
});

it("never mirrors a text", () => {
  const text = textBlock(id(5), { frame: image.frame });
  expect(pose(memberToSlide({ frame: rect(0.38, 0.2, 0.1, 0.42) }, text))).toEqual([0.29, 0.38, 0.1, 0.26, 0]);
});

it.each(groups)("fits a %s group without moving anything", (_, placed) => {
  // The image sticks out on the left, so the members span -0.1 to 0.5 across and 0.1 to 0.3 down:
  // hence 0.6 and 0.2 below.
  const children = [{ ...image, rotation: 0, frame: rect(-0.1, 0, 0.2, 0.3) }, textBlock(id(6))];
  const group: ResolvedGroup = { ...placed, id: id(4), kind: "group", children };
  const fitted = fitGroup(group);
  const shown = (shownGroup: ResolvedGroup) =>
    shownGroup.children.map((member) => pose(memberToSlide(shownGroup, member)));
  expect(shown(fitted)).toEqual(shown(group));
  expect(Math.abs(fitted.frame.xEnd - fitted.frame.xStart)).toBeCloseTo(0.6);
  expect(Math.abs(fitted.frame.yEnd - fitted.frame.yStart)).toBeCloseTo(0.2);
});

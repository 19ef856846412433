import type { SlideChild } from "app/editor/operations/edit";
import { atFreePlace } from "app/editor/operations/placing";
import { block, frameAt, type Place, shape, slide, text } from "playground/stories/slides/samples";
import { expect, test } from "vitest";

const headline = text("headline-big", [460, 490, 1000, 100], "When we are here");

test.each<readonly ["table" | "chart", Place, isText: boolean, top: number]>([
  ["table", [360, 300, 1200, 400], true, 710.8],
  ["table", [360, 300, 1200, 400], false, 490],
  ["table", [360, 300, 1200, 750], true, 189.2],
  ["chart", [360, 270, 1200, 540], true, 159.2],
  // There is room nowhere.
  ["chart", [0, 40, 1920, 980], true, 490],
])("a headline over a %s at %j, as a new text: %s", (type, place, isText, top) => {
  const data =
    type === "table" ? block(type, place, { cells: [] }) : block(type, place, { chartType: "bar", data: [] });
  const [placed] = atFreePlace([headline], slide([data]), { isText });
  const { xStart, yStart } = frameAt([460, top, 1000, 100]);
  expect([placed?.frame.xStart, placed?.frame.yStart]).toEqual([expect.closeTo(xStart), expect.closeTo(yStart)]);
});

test("texts added one after the other lie below each other, though their heights differ", () => {
  const heights = [95, 54, 55, 54, 95, 54];
  const texts = heights.reduce<readonly SlideChild[]>((others, height) => {
    const centred = text("paragraph", [100, 540 - height / 2, 1720, height], "Words");
    return others.concat(atFreePlace([centred], slide(others), { isText: true }));
  }, []);
  const gaps = texts.slice(1).map(({ frame }, index) => frame.yStart - (texts[index]?.frame.yEnd ?? 0));
  expect(gaps.every((gap) => gap > 0 && gap < 0.06)).toBe(true);
});

test("new shapes go where there is room, and overlap only when there is none", () => {
  const shapes = [1, 2, 3, 4].reduce<readonly SlideChild[]>(
    (others) => [...others, ...atFreePlace([shape("rectangle", [760, 360, 400, 360])], slide(others))],
    [],
  );
  const corners = shapes.map(({ frame }) => [Math.round(frame.xStart * 1920), Math.round(frame.yStart * 1080)]);
  expect(corners).toEqual([
    [760, 360],
    [1179, 360],
    [341, 360],
    [1199, 380],
  ]);
});

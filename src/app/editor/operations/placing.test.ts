import type { SlideChild } from "app/editor/operations/edit";
import { atFreePlace } from "app/editor/operations/placing";
import { block, frameAt, type Place, shape, slide, text } from "playground/stories/slides/samples";
import { expect, test } from "vitest";

const headline = text("headline-big", [460, 490, 1000, 100], "When we are here");

test.each<readonly ["table" | "chart", Place, avoidsData: boolean, top: number]>([
  ["table", [360, 300, 1200, 400], true, 710.8],
  ["table", [360, 300, 1200, 400], false, 490],
  ["table", [360, 300, 1200, 750], true, 189.2],
  ["chart", [360, 270, 1200, 540], true, 159.2],
  // There is room nowhere.
  ["chart", [0, 40, 1920, 980], true, 490],
])("a headline over a %s at %j, which it avoids: %s", (type, place, avoidsData, top) => {
  const data =
    type === "table" ? block(type, place, { cells: [] }) : block(type, place, { chartType: "bar", data: [] });
  const [placed] = atFreePlace([headline], slide([data]), { avoidsData });
  const { xStart, yStart } = frameAt([460, top, 1000, 100]);
  expect([placed?.frame.xStart, placed?.frame.yStart]).toEqual([expect.closeTo(xStart), expect.closeTo(yStart)]);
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

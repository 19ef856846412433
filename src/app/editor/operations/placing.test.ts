import type { SlideChild } from "app/editor/operations/edit";
import { atFreePlace } from "app/editor/operations/placing";
import { block, frameAt, type Place, shape, slide, text } from "playground/stories/slides/samples";
import { expect, test } from "vitest";

const headline = text("headline-big", [460, 490, 1000, 100], "When we are here");

test.each<readonly [table: Place, avoidsTables: boolean, landing: Place]>([
  [[360, 300, 1200, 400], true, [460, 710.8, 1000, 100]],
  [[360, 300, 1200, 400], false, [460, 490, 1000, 100]],
  // It ends too low for anything below it.
  [[360, 300, 1200, 750], true, [460, 490, 1000, 100]],
])("over a table at %j, avoids it: %s", (place, avoidsTables, landing) => {
  const table = block("table", place, { cells: [] });
  const [placed] = atFreePlace([headline], slide([table]), { avoidsTables });
  const { xStart, yStart, xEnd, yEnd } = frameAt(landing);
  expect([placed?.frame.xStart, placed?.frame.yStart, placed?.frame.xEnd, placed?.frame.yEnd]).toEqual(
    [xStart, yStart, xEnd, yEnd].map((edge) => expect.closeTo(edge)),
  );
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

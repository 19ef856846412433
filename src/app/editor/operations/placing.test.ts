// @vitest-environment happy-dom
import { isBlock, isText, type SlideChild } from "app/editor/operations/edit";
import { inFreeRoom } from "app/editor/operations/new-places";
import { atFreePlace, placedLike } from "app/editor/operations/placing";
import { wordLines } from "app/slides/block/dom";
import { isPie, pieLabelFrames } from "app/slides/chart/pie-labels";
import { minX, minY, overlaps, rectHeight, rectToUnits, rectWidth } from "lib/geometry";
import { type BlockDraft, makeBlock } from "model/block/make";
import { newTable } from "model/table/core";
import { defaultTheme } from "model/theme/core";
import type { EdgeRect, TextBlock } from "model/types";
import { block, frameAt, html, image, shape, slide, text } from "playground/stories/slides/samples";
import { expect, test, vi } from "vitest";

/** Nothing is laid out here: each text is one line of letters that are about so wide. */
vi.mock("app/slides/block/dom", async (original) => ({
  ...(await original<typeof import("app/slides/block/dom")>()),
  wordLines: ({ body, frame, textStyle }: TextBlock) => {
    const letters = Math.max(
      ...String(body)
        .split(/<[^>]+>/)
        .map(({ length }) => length),
    );
    const width = letters * (textStyle === "paragraph" ? 20 : 40);
    return [{ ...frame, xEnd: Math.min(frame.xEnd, frame.xStart + width / 1920) }];
  },
}));

const drafts = {
  headline: { type: "text", textStyle: "headline-medium", frame: frameAt([100, 0, 1720, 95]) },
  heading: { type: "text", textStyle: "headline-medium", frame: frameAt([100, 0, 1720, 62]) },
  text: { type: "text", textStyle: "paragraph", body: html("<p>Normal text</p>"), frame: frameAt([100, 0, 1720, 54]) },
  list: {
    type: "text",
    textStyle: "paragraph",
    body: html("<ul><li>Bullet list</li></ul>"),
    frame: frameAt([100, 0, 1720, 54]),
  },
  chart: { type: "chart", chartType: "bar" },
  pie: { type: "chart", chartType: "pie" },
  table: { type: "table" },
  shape: { type: "shape" },
  arrow: { type: "shape", shapeType: "arrow-line" },
  picture: { type: "image" },
  portrait: { type: "image", frame: frameAt([0, 0, 512, 540]) },
} satisfies Record<string, BlockDraft>;

type Thing = keyof typeof drafts;

function added(there: readonly SlideChild[], things: readonly Thing[]): readonly SlideChild[] {
  const children = [...there];
  for (const thing of things)
    children.push(inFreeRoom(makeBlock(crypto.randomUUID(), drafts[thing] as BlockDraft), slide([...children])));
  return children.slice(there.length);
}

/** "left,top widthxheight" */
function boxOf({ frame }: SlideChild): string {
  const rect = rectToUnits(frame);
  const [left, top, width, height] = [minX(rect), minY(rect), rectWidth(rect), rectHeight(rect)].map(Math.round);
  return `${left},${top} ${width}x${height}`;
}

/** With the labels around a pie. The rest of a list's width is free for what comes beside its words. */
function coveredBy(child: SlideChild): readonly EdgeRect[] {
  if (isText(child) && child.body) return wordLines(child, defaultTheme);
  return isBlock(child) && isPie(child) ? [child.frame, ...pieLabelFrames(child, defaultTheme)] : [child.frame];
}

const title = text("headline-medium", [120, 110, 1680, 96], "The quarter at a glance");
const cards = [120, 547, 974, 1401].flatMap((left) => [
  shape("rectangle", [left, 340, 399, 400]),
  text("headline-big", [left + 36, 510, 349, 104], "64 %"),
]);
const slides = {
  empty: [],
  cards: [title, ...cards],
  "chart at the right": [
    text("headline-medium", [120, 110, 600, 286], "The north is now our largest region"),
    block("chart", [800, 110, 1000, 850], { chartType: "bar", data: [] }),
  ],
  "small chart at the left": [title, block("chart", [160, 300, 700, 480], { chartType: "bar", data: [] })],
  paragraphs: [
    title,
    text(
      "paragraph",
      [120, 330, 1560, 300],
      "Begin with what you found, and say why it matters to those who have to decide this week.",
    ),
  ],
  picture: [image([0, 0, 1920, 1080]), text("headline-big", [120, 300, 1680, 190], "Harbour Lane")],
  "picture beside words": [
    image([960, 0, 960, 1080]),
    text("headline-medium", [120, 424, 740, 96], "Show, then tell"),
    text("paragraph", [120, 560, 720, 108], "The picture sets the mood."),
  ],
  "words at the right": [
    text("headline-medium", [1060, 290, 740, 230], "Look closer"),
    text("paragraph", [1060, 560, 720, 108], "Point to the one detail that people would miss."),
  ],
  "picture above the headline": [
    image([0, 0, 1920, 800]),
    text("headline-medium", [120, 892, 1680, 96], "Where we are"),
  ],
  "drawing below the headline": [
    shape("rectangle", [0, 460, 1920, 620]),
    text("headline-medium", [120, 340, 1680, 110], "Your questions"),
  ],
  "headline on a card": [
    shape("rectangle", [120, 110, 1680, 860]),
    text("headline-medium", [220, 290, 1400, 300], "How might we get teenagers into the library?"),
  ],
  "rows down to the footer": [
    title,
    block("table", [120, 340, 1680, 580], { cells: [] }),
    text("small-text", [120, 1000, 800, 33], "Week 42"),
  ],
  "a plan down to the margin": [title, image([120, 290, 1680, 640])],
  "a low headline beside notes": [
    text("headline-big", [120, 380, 1680, 150], "Bring bad ideas"),
    shape("rectangle", [1100, 540, 400, 400]),
  ],
  "a plan with names at its left": [
    title,
    ...[445, 583, 721, 859].map((top) => text("headline-small", [120, top, 340, 53], "Research")),
    shape("rectangle", [471, 330, 1326, 630]),
    text("small-text", [120, 1000, 800, 33], "Week 42"),
  ],
  "two columns": [
    title,
    text("paragraph", [120, 400, 800, 300], "Order the winter stock"),
    text("paragraph", [1000, 400, 800, 200], "Call the landlord"),
    text("small-text", [120, 1000, 800, 33], "Week 42"),
  ],
  "a figure of two lines": [
    text("headline-big", [120, 110, 1680, 700], "97.5% or more"),
    text("headline-small", [120, 840, 1240, 154], "of the power leaves as heat, through the roof"),
    text("paragraph", [1360, 830, 341, 132], "<ul><li>Warm air</li><li>Warm water</li></ul>"),
  ],
  "a headline moved down towards cards": [
    text("headline-medium", [180, 150, 1680, 96], "Four people to know"),
    ...[120, 547, 974, 1401].map((left) => shape("rectangle", [left, 310, 399, 660])),
  ],
  "a caption above a chart": [
    title,
    text("small-text", [120, 310, 1000, 41], "Thousand euros a month"),
    block("chart", [120, 360, 1680, 610], { chartType: "bar", data: [] }),
  ],
  "a low headline with room below": [
    text("headline-medium", [120, 560, 1680, 260], "Glad you are here"),
    text("paragraph", [120, 828, 1680, 98], "Friday, three o’clock, in the kitchen. You choose the cake."),
  ],
  "lists above a strip of room": [
    title,
    ...[120, 980].map((left) =>
      text("paragraph", [left, 400, 800, 400], "<ul><li>Dense cover cools the air we breathe</li></ul>"),
    ),
  ],
  "a list above a plan down to the margin": [
    title,
    text("paragraph", [120, 226, 1720, 132], "<ul><li>Warm air</li><li>Warm water</li></ul>"),
    image([120, 362, 1680, 680]),
  ],
  full: [title, block("table", [120, 230, 1680, 800], { cells: [] })],
} satisfies Record<string, readonly SlideChild[]>;

test.each<readonly [keyof typeof slides, things: string, boxes: readonly string[]]>([
  ["empty", "headline text chart table", ["100,110 1720x95", "100,236 1720x54", "480,341 960x540", "640,892 639x156"]],
  ["empty", "heading heading heading", ["100,110 1720x62", "100,203 1720x62", "100,296 1720x62"]],
  ["empty", "chart headline text", ["480,270 960x540", "100,110 1720x95", "100,821 1720x54"]],
  ["empty", "headline portrait list", ["100,110 1720x95", "704,270 512x540", "100,236 516x54"]],
  ["empty", "headline chart list", ["100,110 1720x95", "480,270 960x540", "100,821 1720x54"]],
  ["empty", "headline list chart", ["100,110 1720x95", "100,236 1720x54", "480,495 960x540"]],
  ["empty", "text headline picture", ["100,330 1720x54", "100,110 1720x95", "480,435 960x540"]],
  ["empty", "shape shape shape text", ["100,340 400x400", "519,340 400x400", "938,340 400x400", "100,751 1720x54"]],
  ["empty", "shape arrow shape", ["100,340 400x400", "519,536 600x8", "1138,340 400x400"]],
  ["cards", "text headline", ["120,226 1720x54", "120,751 1720x95"]],
  ["chart at the right", "text", ["120,427 600x54"]],
  ["paragraphs", "chart", ["480,641 960x378"]],
  ["small chart at the left", "pie", ["1067,278 576x576"]],
  ["empty", "pie headline", ["672,252 576x576", "100,85 1720x95"]],
  ["empty", "pie text", ["672,252 576x576", "100,865 1720x54"]],
  ["empty", "chart pie", ["480,270 960x540", "1459,281 392x518"]],
  ["picture", "text", ["120,521 1720x54"]],
  ["picture beside words", "text text", ["120,708 740x54", "120,802 740x54"]],
  ["words at the right", "picture", ["81,270 960x540"]],
  ["picture above the headline", "text", ["120,843 1720x54"]],
  ["drawing below the headline", "list", ["120,110 1720x54"]],
  ["drawing below the headline", "text text", ["120,110 1720x54", "120,175 1720x54"]],
  ["headline on a card", "list", ["220,621 1548x54"]],
  ["rows down to the footer", "list", ["120,226 1720x54"]],
  ["rows down to the footer", "text text", ["120,226 1720x54", "120,275 1720x54"]],
  ["rows down to the footer", "text picture list", ["120,226 1720x54", "480,270 960x540", "120,280 1720x54"]],
  ["a plan down to the margin", "list list", ["120,226 1720x54", "980,226 860x54"]],
  ["two columns", "list", ["120,740 1720x54"]],
  ["headline on a card", "list list", ["220,621 1548x54", "994,621 774x54"]],
  ["chart at the right", "list list", ["120,427 600x54", "120,532 600x54"]],
  ["a low headline beside notes", "list", ["120,561 860x54"]],
  ["a plan with names at its left", "list", ["120,226 1720x54"]],
  ["a figure of two lines", "list", ["1360,962 341x54"]],
  ["a headline moved down towards cards", "list", ["180,246 1680x54"]],
  ["a caption above a chart", "list", ["120,226 1720x54"]],
  ["a low headline with room below", "list", ["120,926 1720x54"]],
  ["lists above a strip of room", "table", ["495,811 930x227"]],
  ["a list above a plan down to the margin", "text", ["980,226 860x54"]],
  ["full", "chart", ["480,270 960x540"]],
])("on the slide with %s: %s", (there, things, boxes) => {
  expect(added(slides[there], things.split(" ") as Thing[]).map(boxOf)).toEqual(boxes);
});

test("three things cover nothing, in whatever order they are added to an empty slide", () => {
  const things = Object.keys(drafts) as Thing[];
  const orders = things.flatMap((a) => things.flatMap((b) => things.map((c) => [a, b, c] as const)));
  const covering = orders.filter((order) => {
    const children = added([], order);
    const covered = children.map(coveredBy);
    return covered.some((frames, index) =>
      frames.some((frame) => covered.slice(index + 1).some((others) => others.some((one) => overlaps(frame, one)))),
    );
  });
  expect(covering).toEqual([]);
});

test("copies go where there is room, and overlap only when there is none", () => {
  const shapes = [shape("rectangle", [760, 360, 400, 360])];
  while (shapes.length < 4) shapes.push(...atFreePlace([shape("rectangle", [760, 360, 400, 360])], slide([...shapes])));
  expect(shapes.map(boxOf)).toEqual(["760,360 400x360", "1179,360 400x360", "341,360 400x360", "780,380 400x360"]);
});

test("a copied row hides no other one, and shows when there is no free room", () => {
  const rowAt = (top: number) => [
    shape("rectangle", [120, top, 1680, 140]),
    text("paragraph", [160, top + 40, 800, 54], "9:00"),
  ];
  const rows = [330, 490, 650, 810].map(rowAt);
  const title = text("headline-medium", [120, 110, 1680, 95], "Monday, hour by hour");
  const [first = []] = rows;
  expect(atFreePlace(first, slide([title, ...rows.flat()])).map(boxOf)).toEqual(["140,350 1680x140", "180,390 800x54"]);
  expect(atFreePlace(first, slide([title, ...rows.slice(0, 3).flat()])).map(boxOf)).toEqual([
    "120,801 1680x140",
    "160,841 800x54",
  ]);
});

test("a copy stays beside its twin when there is room only far away from that", () => {
  const notes = [shape("rectangle", [1500, 700, 230, 230]), shape("rectangle", [700, 110, 1100, 940])];
  expect(atFreePlace(notes.slice(0, 1), slide(notes)).map(boxOf)).toEqual(["1520,720 230x230"]);
});

test("a copied card stands in line with its column, also where it goes back to the free place", () => {
  const cards = [120, 692, 1264].flatMap((left) =>
    [436, 614, 792].map((top) => shape("rectangle", [left, top, 536, 156])),
  );
  const [free, copied] = [cards[2], cards[5]];
  const others = cards.filter((card) => card !== free);
  expect(atFreePlace(copied ? [copied] : [], slide(others)).map(boxOf)).toEqual(["120,792 536x156"]);
});

test.each([
  ["row", { rows: 4 }],
  ["column", { columns: 5 }],
])("a table with another %s keeps its sizes where it lay without that", (_, size) => {
  const [before, after] = [{}, size].map((one) =>
    makeBlock("t", { ...newTable(one), frame: frameAt([100, 0, 800, 300]) }),
  );
  expect(placedLike(after as SlideChild, before)).toEqual(after);
});

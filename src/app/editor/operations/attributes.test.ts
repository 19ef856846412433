// @vitest-environment happy-dom
import "app/editor/operations/fx/embeds";
import "app/editor/operations/fx/images";
import { editorState } from "app/editor/db";
import type { BlockAttributes, Layout } from "app/editor/operations/attributes";
import {
  type Box,
  block,
  boxOf,
  group,
  heard,
  openEditor,
  order,
  otherSlideId,
  placed,
  run,
  select,
  slide,
  slideId,
  undoSteps,
} from "app/editor/operations/fixtures";
import { insertFiles, mediaFrame, pointFrame } from "app/editor/operations/media";
import { reflowTextBlocks } from "app/editor/operations/text";
import { BLACK } from "lib/color";
import { isFlippedX, rectHeight, rectToUnits, rectWidth } from "lib/geometry";
import { type BlockDraft, makeBlock } from "model/block/make";
import { documentId, html, id } from "model/entities/fixtures";
import { pixelFrame } from "model/slide-size";
import { defaultTheme } from "model/theme/core";
import type { TextBlock } from "model/types";
import { regFx } from "store/effects";
import type { AppEvent } from "store/registry";
import { getState } from "store/state";
import { readSub, regSub } from "store/subs";
import { describe, expect, it } from "vitest";

const red = { r: 255, g: 0, b: 0, a: 1 };
const gradient = { start: red, stop: red, angle: 0 };
const box = [100, 100, 400, 200] as const;
/**
 * The presentation's name as the editor reads it. Hearing `document/rename` doesn't change it, so
 * a test that follows several renames has to assign each name itself. It outlives a test, so those
 * that depend on it set it first.
 */
let title = "";
regSub("document/title", ({ select }) => select(() => title));

// Each case gives the block as it was, the attributes set, and what is to be found afterwards. An
// expected `undefined` says that the attribute must be gone, or never have come. In the case of
// the whole text, the span loses its weight but the words ";font-weight:700" are content and stay;
// in the table, the cell loses its own colour and keeps its weight.
it.each<[string, Partial<BlockDraft>, BlockAttributes, Record<string, unknown>]>([
  [
    "a colour takes the gradient away",
    { fillGradient: gradient },
    { fillColor: red },
    { fillColor: red, fillGradient: undefined },
  ],
  [
    "a shadow keeps its other values",
    { shadow: { enabled: false, preset: "large", opacity: 0.7 } },
    { shadow: { enabled: true } },
    { shadow: { enabled: true, preset: "large", opacity: 0.7 } },
  ],
  ["an overlay gets its strength", { type: "image" }, { overlayColor: red }, { overlayOpacity: 0.3 }],
  [
    "what the type doesn't know is left out",
    { type: "image" },
    { fontSize: 2, opacity: 0.5 },
    { fontSize: undefined, opacity: 0.5 },
  ],
  [
    "a chart loses its snapshot and its automatic labels",
    { type: "chart", svgString: "<svg/>" },
    { "value-labels/font-color": red },
    { svgString: undefined, labelColor: undefined },
  ],
  [
    "the names in a pie's legend come to the columns' axis",
    { type: "chart", chartType: "pie", showLegend: true, showCategoryLabels: false },
    { chartType: "bar" },
    { showLegend: undefined, showCategoryLabels: undefined, margin: undefined },
  ],
  [
    "a pie names its slices once, and has room for the values of narrow columns",
    { type: "chart", chartType: "bar", data: [["Spring", "32", "21"]], showLegend: true, showValueLabels: false },
    { chartType: "pie" },
    { showLegend: undefined, showValueLabels: undefined },
  ],
  [
    "a legend tells the series apart that a pie didn't show",
    { type: "chart", chartType: "pie", data: [["Spring", "32", "21"]] },
    { chartType: "bar" },
    { showLegend: true, showValueLabels: false },
  ],
  [
    "a scale tells the figures that find no room beside each other any more",
    { type: "chart", chartType: "stack-bar", data: [["Spring", "32", "21"]] },
    { chartType: "horizontal-bar" },
    { showValueLabels: false, showScaleLabels: true },
  ],
  [
    "the values of a chart that never had two series get their places in the stacks, but for a chosen one",
    { type: "chart", chartType: "bar", labelSegmentStroke: "none" },
    { chartType: "stack-bar" },
    { labelPosition: "center", labelOverflow: "hide", labelSegmentStroke: "none" },
  ],
  [
    "another text style shows, in the colour chosen",
    { type: "text", fontSize: 5, textColor: red },
    { textStyle: "small-text" },
    { fontSize: undefined, textColor: red },
  ],
  [
    "a format holds for the whole text, and words that look like one stay",
    { type: "text", body: html('<p><b>a</b><span style="font-weight:700;color:#ff0000">;font-weight:700</span></p>') },
    { fontWeight: 400 },
    { body: expect.stringMatching(/^<p>a<span style="color:[^;]+">;font-weight:700<\/span><\/p>$/) },
  ],
  [
    "a table's colour holds for all cells",
    { type: "table", cellStyles: { "0,0": { textColor: red, fontWeight: 700 } } },
    { textColor: red },
    { cellStyles: { "0,0": { fontWeight: 700 } } },
  ],
])("%s", async (_, draft, attributes, expected) => {
  openEditor([block(2, box, draft)]);
  await run(["editor/set-attributes", [id(2)], attributes]);
  const changed: Record<string, unknown> = { ...placed(2) };
  // Looks just at the attributes that the case names, so that other changes to the block don't
  // fail it. Building the object from these keys also lets a missing attribute match `undefined`.
  expect(Object.fromEntries(Object.keys(expected).map((key) => [key, changed[key]]))).toEqual(expected);
});

/**
 * Goes through the same event as a choice in the panel, so that the change of frame is tested
 * along with the type.
 */
const become = (chartType: "pie" | "bar") => run(["editor/set-attributes", [id(2)], { chartType }]);

it.each<[string, Box, Box]>([
  ["below a long headline", [760, 528, 1040, 445], [1078.4, 548.9, 403.2, 403.2]],
  ["with room around it", [760, 330, 1040, 640], [992, 362, 576, 576]],
])("a pie finds room for the names around it %s, and the columns come back", async (_, columns, pie) => {
  // The headline begins at 110 and ends 100 px above the chart in both cases: 110 + 528 - 210 =
  // 428, and 110 + 330 - 210 = 230.
  const headline = block(3, [120, 110, 1680, columns[1] - 210], { type: "text", body: html("<p>The week</p>") });
  const data = ["Mon", "Tue", "Wed", "Thu", "Fri", "Sat"].map((day, index) => [day, `${220 + 40 * index}`]);
  openEditor([headline, block(2, columns, { type: "chart", chartType: "bar", data })]);
  await become("pie");
  expect(boxOf(2)).toEqual(pie);
  await become("bar");
  // Compared exactly: going there and back must not shrink the chart or shift it by rounding.
  expect(boxOf(2)).toEqual(columns);
});

it("columns take the room that a pie had, or had before a colleague made it one", async () => {
  // Without names and values around it, the pie needs no room besides its own.
  const names = { showCategoryLabels: false, showValueLabels: false };
  const pieAt = (place: Box) => block(2, place, { type: "chart", chartType: "pie", ...names });
  // This chart was a pie from the start, so there is no earlier frame to go back to, and the
  // columns take over the one it has.
  openEditor([pieAt([120, 345, 640, 615])]);
  await become("bar");
  expect(boxOf(2)).toEqual([120, 345, 640, 615]);

  openEditor([block(2, [760, 400, 1000, 400], { type: "chart", chartType: "bar" })]);
  const theirs = pieAt([1110, 450, 300, 300]);
  // The state still holds the columns while the event brings entities in which the same block is a
  // pie. This is the moment at which the frame of the columns can be remembered.
  await run(["editor/others-changed", { ...getState().document?.entities, [theirs.id]: theirs }, [], []]);
  // From here on the document knows the pie alone, at 300 by 300. The box expected below can only
  // come from what was kept at the event before.
  openEditor([theirs]);
  await become("bar");
  expect(boxOf(2)).toEqual([760, 400, 1000, 400]);
});

it("gives a chart its size back that was a pie for a while, where it is now", async () => {
  openEditor([block(2, [100, 100, 1300, 660], { type: "chart", chartType: "bar" })]);
  await become("pie");
  // Centred in the columns: 100 + 650 - 288 = 462, and 100 + 330 - 288 = 142.
  expect(boxOf(2)).toEqual([462, 142, 576, 576]);
  await run(["editor/set-layout", [id(2)], { x: 562 }]);
  await become("bar");
  // The size comes back but not the old place: the pie was moved by 100 px, so the columns begin
  // at 200 instead of 100.
  expect(boxOf(2)).toEqual([200, 100, 1300, 660]);
});

/**
 * An em counts from the size around it, so spans within each other multiply.
 */
const sized = (em: number, words: string) => `<span style="font-size:${em}em">${words}</span>`;

// The block's own size is 1 each time. A step changes that size and leaves the spans alone, while
// a chosen size removes them. In the third case "31" has 3 em and "nights" 1.5 times 2, which is 3
// as well: all words agree, so the spans go. In the last, the step therefore starts from 3 and
// leads to 4, not from 1 to 1.2.
it.each<[string, string, AppEvent, { readonly fontSize: number; readonly body: string }]>([
  [
    "a step keeps the large words large",
    `<p>${sized(3, "31")}</p><p>nights</p>`,
    ["editor/step-font-size", [id(2)], 1],
    { fontSize: 1.2, body: `<p>${sized(3, "31")}</p><p>nights</p>` },
  ],
  [
    "a chosen size is that of all words",
    `<p>${sized(3, "31")}</p><p>nights</p>`,
    ["editor/set-attributes", [id(2)], { fontSize: 2 }],
    { fontSize: 2, body: "<p>31</p><p>nights</p>" },
  ],
  [
    "words that have all been given one size get the size asked for",
    `<p>${sized(3, "31")} ${sized(1.5, sized(2, "nights"))}</p>`,
    ["editor/set-attributes", [id(2)], { fontSize: 1 }],
    { fontSize: 1, body: "<p>31 nights</p>" },
  ],
  [
    "and a step from the one they have",
    `<p>${sized(3, "31")}</p>`,
    ["editor/step-font-size", [id(2)], 1],
    { fontSize: 4, body: "<p>31</p>" },
  ],
])("%s", async (_, body, event, expected) => {
  openEditor([block(2, box, { type: "text", fontSize: 1, body: html(body) })]);
  await run(event);
  expect(placed(2)).toMatchObject(expected);
});

it("steps each text from its own size, in one step, and none past the largest", async () => {
  // Two sizes within one text, so that its spans have to survive the step.
  const several = html(`<p>a ${sized(2, "b")}</p>`);
  openEditor([
    block(2, box, { type: "text", fontSize: 2.4 }),
    block(3, box, { type: "shape", fontSize: 0.8, body: several }),
    block(4, box, { type: "text", fontSize: 10, body: several }),
    block(5, box, { type: "image" }),
  ]);
  await run(["editor/step-font-size", [id(2), id(3), id(4), id(5)], 1]);
  // Each text goes to the next size above its own: 2.4 to 3, and 0.8 to 0.9. At 10 there is none
  // above, and the block stays as it was.
  expect([2, 3, 4, 5].map((number) => placed(number))).toMatchObject([
    { fontSize: 3 },
    { fontSize: 0.9, body: several },
    { fontSize: 10, body: several },
    {},
  ]);
  // The empty object above matches anything, so the picture is checked here again: it must not be
  // given a font size. The four blocks share one undo step.
  expect([placed(5), undoSteps()]).toEqual([expect.not.objectContaining({ fontSize: expect.anything() }), 1]);
});

it("previews without storing, then stores one step for all blocks, and nothing for no change", async () => {
  // Block 7 is a member of a turned group, so previewing and storing are tested for nested blocks
  // as well as for those on the slide itself.
  openEditor([
    block(2, box),
    group(9, box, [block(7, [0, 0, 33, 33]), block(8, [367, 167, 33, 33])], { rotation: 17 }),
  ]);
  const ids = [id(2), id(7)];
  await run(["editor/preview-attributes", ids, { opacity: 0.2 }]);
  // The subscription shows the previewed opacity, and the stored block still has none.
  expect([readSub("editor/block", id(7)), placed(7).opacity]).toMatchObject([{ opacity: 0.2 }, undefined]);
  // The second event sets what is there already and must not add a step.
  await run(["editor/set-attributes", ids, { opacity: 0.4 }], ["editor/set-attributes", ids, { opacity: 0.4 }]);
  const [step] = Object.values(getState().histories)[0]?.undoStack ?? [];
  // Storing also clears the preview; otherwise 0.2 would go on covering the stored 0.4.
  expect([undoSteps(), editorState(getState())?.preview]).toEqual([1, {}]);
  // One step holds an operation for each block, in the order of the ids.
  expect(step).toMatchObject({ ops: ids.map((entity) => ({ entity, attribute: "opacity" })) });
});

it("a shape whose text can't be measured keeps shrinking it", async () => {
  // happy-dom lays nothing out, so the height of the text is unknown here. The factor must then
  // stay at 0.5 rather than be reckoned from nothing.
  openEditor([block(2, box, { textFit: 0.5 })]);
  await run(["editor/set-layout", [id(2)], { width: 50 }]);
  expect(placed(2)).toMatchObject({ textFit: 0.5 });
});

// All start from the box 100, 100, 400, 200. With locked proportions half the height means half
// the width. The bar line keeps its middle at 200, so 20 px of thickness begin at 190. `NaN`
// changes nothing, a huge width ends at 19,200 px, and a negative height becomes 1.
it.each<[string, Partial<BlockDraft>, Layout, readonly number[]]>([
  ["locked proportions", { type: "image", lockProportions: true }, { height: 100 }, [100, 100, 200, 100]],
  ["a bar line thickens about its middle", { shapeType: "marker-line" }, { lineThickness: 20 }, [100, 190, 400, 20]],
  ["absurd numbers", {}, { x: Number.NaN, width: 1e30, height: -5 }, [100, 100, 19_200, 1]],
  ["a locked block", { lock: { type: "position" } }, { x: 0 }, box],
])("typed layout: %s", async (_, draft, layout, expected) => {
  openEditor([block(2, box, draft)]);
  await run(["editor/set-layout", [id(2)], layout]);
  expect(boxOf(2)).toEqual(expected);
});

it("typed layout keeps mirroring, wraps the angle, and means the slide for a member of a group", async () => {
  openEditor([
    block(2, [500, 100, -400, 200]),
    group(9, [400, 200, 300, 100], [block(7, [0, 0, 100, 100]), block(8, [200, 0, 100, 100])]),
  ]);
  await run(
    ["editor/set-layout", [id(2), id(7)], { x: 10, width: 50 }],
    ["editor/set-layout", [id(2)], { rotation: -90 }],
  );
  // The box is given upright, so `isFlippedX` is needed to see that the mirroring is still there.
  // -90 degrees are stored as 270.
  expect([boxOf(2), isFlippedX(placed(2).frame), placed(2).rotation]).toEqual([[10, 100, 50, 200], true, 270]);
  // The group grows to hold its moved member: from 10 to 700, the end of block 8, makes 690. Block
  // 8 keeps its place on the slide, though its place within the group changes.
  expect([boxOf(7), boxOf(8), boxOf(9)]).toEqual([
    [10, 200, 50, 100],
    [600, 200, 100, 100],
    [10, 200, 690, 100],
  ]);
});

// A name follows when it is empty or the same as the headline was. Any other was chosen by
// somebody, and no renaming is expected.
it.each([
  ["", "New"],
  ["Old", "New"],
  ["Chosen by hand", undefined],
])("a presentation called %j follows its first headline to %j", async (name, expected) => {
  openEditor([
    block(2, box, { type: "text", body: html("<p>Small print</p>") }),
    block(3, box, { type: "text", textStyle: "headline-big", body: html("<p>Old</p>") }),
  ]);
  title = name;
  await run(["editor/set-attributes", [id(2)], { body: html("<p>Smaller print</p>") }]);
  expect(heard.find((event) => event[0] === "document/rename")).toBeUndefined();
  // Of several paragraphs, the first alone becomes the name.
  await run(["editor/set-attributes", [id(3)], { body: html("<p>New</p><p>second line</p>") }]);
  expect(heard.find((event) => event[0] === "document/rename")?.[2]).toBe(expected);
});

it("a presentation keeps the name that somebody chose, also when its headline is the same on the way to a longer one", async () => {
  openEditor([block(2, box, { type: "text", textStyle: "headline-big", body: html("<p></p>") })]);
  title = "A garden";
  // At the second step the headline happens to be the chosen name. The third must not take this
  // for a name that came from the headline, which comparing the two alone would do.
  for (const words of ["A", "A garden", "A garden: plan"]) {
    await run(["editor/set-attributes", [id(2)], { body: html(`<p>${words}</p>`) }]);
  }
  expect(heard.find((event) => event[0] === "document/rename")).toBeUndefined();
});

it("a presentation's name goes back and forth with its headline, and never is a new text's first word", async () => {
  // The headline has words before the test writes any, while the presentation has no name yet.
  openEditor([block(2, box, { type: "text", textStyle: "headline-big", body: html("<p>Title</p>") })]);
  title = "";
  const write = (words: string): AppEvent => ["editor/set-attributes", [id(2)], { body: html(`<p>${words}</p>`) }];
  const names: string[] = [];
  // Undoing and redoing change the headline as well, so the name has to follow them as it follows
  // typing.
  for (const event of [write("A"), write("A garden"), ["history/undo"], ["history/undo"], ["history/redo"]] as const) {
    await run(event);
    // The events heard pile up, so the last renaming counts. Its name is assigned to `title`, or
    // the next step would be compared with an outdated one.
    title = String(heard.findLast(([name]) => name === "document/rename")?.[2]);
    names.push(title);
  }
  // The second undo leads back to the time before the first name, so the presentation is
  // "Untitled" again, and isn't called "Title" after the words that its headline had.
  expect(names).toEqual(["A", "A garden", "A", "Untitled", "A"]);
  title = "Chosen by hand";
  // The earlier renamings have to be forgotten, or the search below would find one of them.
  heard.length = 0;
  await run(["history/undo"]);
  expect(heard.find(([name]) => name === "document/rename")).toBeUndefined();
});

it("a presentation is called after its first slide that has words", async () => {
  const second = block(2, box, { type: "text", textStyle: "headline-big", body: html("<p>Old</p>") });
  const entities = [second, { id: id(30), kind: "slide", children: [second.id] }] as const;
  // The editor is on the first slide, which is empty, and the text changed lies on the second. The
  // document's list of slides decides which comes first.
  openEditor([], {}, ...entities, { id: documentId, kind: "document", slides: [slideId, id(30)] });
  title = "";
  await run(["editor/set-attributes", [second.id], { body: html("<p>New</p>") }]);
  expect(heard.find((event) => event[0] === "document/rename")?.[2]).toBe("New");
});

/**
 * All have the same left edge and width, so that they stand in one column and can push each other.
 */
const textAt = (number: number, top: number, height: number) =>
  makeBlock(id(number), { type: "text", frame: pixelFrame(100, top, 800, height) });
/**
 * Top and bottom in whole pixels; the rest of the frame plays no part in these tests.
 */
const rows = ({ frame }: TextBlock) => {
  const { yStart, yEnd } = rectToUnits(frame);
  return [yStart, yEnd].map(Math.round);
};

it("texts that grow push those stacked under them, each other too, and leave far ones alone", () => {
  const texts = [textAt(2, 100, 50), textAt(3, 160, 50), textAt(4, 220, 50), textAt(5, 800, 50)];
  const reflowed = reflowTextBlocks([textAt(2, 100, 100), textAt(3, 160, 80)], texts, defaultTheme);
  // The first text now ends at 200 and the second follows at 210, as there were 10 px between them
  // before. It has grown itself, to 290, so the third begins at 300. The one at 800 isn't reached
  // and is missing from the result, which holds changed texts only.
  expect(reflowed.map(rows)).toEqual([
    [100, 200],
    [210, 290],
    [300, 350],
  ]);
});

it("lines push a far text as soon as they reach it, typed or pasted, and leave it where it was when they are deleted", () => {
  const [far, footer] = [textAt(3, 400, 50), textAt(4, 1000, 30)];
  const start = [textAt(2, 100, 100), far, footer];
  let texts: readonly TextBlock[] = start;
  // Heights of the first text, one after the other, as when lines are typed, deleted, pasted and
  // deleted again.
  const tops = [200, 280, 380, 280, 900, 100, 50].map((height) => {
    // Starts from the texts as they have been pushed so far, and gets the first arrangement as
    // `resting`. Without that it couldn't tell how far up a pushed text may return.
    const changed = reflowTextBlocks([textAt(2, 100, height)], texts, defaultTheme, { resting: start });
    // The result lacks the texts that didn't change, so those are kept from before.
    texts = texts.map((text) => changed.find((one) => one.id === text.id) ?? text);
    return texts.slice(1).map((text) => rows(text)[0]);
  });
  // At a height of 200 the first text ends at 300 and pushes nothing; at 280 it ends at 380, and
  // the far one moves to 415. At 900 that would be 1035, but it stops at 1030, where its 50 px end
  // with the slide at 1080. The footer stays at 1000 throughout.
  expect(tops).toEqual([400, 415, 515, 415, 1030, 400, 400].map((top) => [top, 1000]));
});

describe("inserting", () => {
  it("gives a new table its looks and the frame of its lines, and a second shape a place of its own", async () => {
    openEditor([]);
    await run(
      ["editor/insert-block", { type: "shape" }],
      ["editor/insert-block", { type: "shape" }],
      ["editor/insert-table", { rows: 2, columns: 2 }],
    );
    // The second shape would cover the first in the same place. It begins 19.2 px after the first
    // ends, which is a hundredth of the slide's width.
    expect([boxOf(900), boxOf(901)]).toEqual([
      [100, 340, 400, 400],
      [519.2, 340, 400, 400],
    ]);
    // New entities get the ids 900, 901 and so on, in the order in which they are inserted; the
    // table is the third.
    expect(placed(902)).toMatchObject({ borders: true, header: true, alternateRows: true });
    expect(boxOf(902).slice(2)).toEqual([582, 189.6]);
  });

  it.each([
    ["a chart", [block(3, [120, 340, 1680, 620], { type: "chart" })]],
    ["cards", [120, 692, 1264].map((left, index) => block(3 + index, [left, 340, 536, 580]))],
  ])("lets %s make way for a list below a headline of two lines, until that is undone", async (_, below) => {
    const body = html("<p>What we found, and what it means for you</p>");
    // The headline ends at 300 and what follows begins at 340, so the list can't fit between them
    // unless that makes way.
    openEditor([block(2, [120, 110, 1680, 190], { type: "text", textStyle: "headline-medium", body }), ...below]);
    const tops = () => below.map((_, index) => boxOf(3 + index)[1]);
    const list = { type: "text", textStyle: "paragraph", body: html("<ul><li><p>Bullet list</p></li></ul>") } as const;
    await run(["editor/insert-block", list]);
    const [left, top, , height] = boxOf(900);
    // Relations instead of exact places: the list begins at the left margin and not above the
    // headline's end, and the highest of the blocks below begins no sooner than the list ends.
    expect([left, top >= 300, Math.min(...tops()) >= top + height]).toEqual([120, true, true]);
    await run(["history/undo"]);
    // One undo has to take back both the list and the making way, so these belong to the same
    // step.
    expect(tops()).toEqual(below.map(() => 340));
  });

  it("a picture for a slide that was left goes there, as undo does; one for a deleted slide goes nowhere", async () => {
    openEditor([block(2, box)]);
    const image = { url: "https://example.com/a.png", aspectRatio: 1 };
    await run(
      select(2),
      ["editor/insert-image", { ...image, slideId: otherSlideId }],
      ["editor/insert-image", { ...image, slideId: id(5) }],
    );
    // The current slide and its selection stay untouched, and the one step belongs to the other
    // slide. Its undo leads there, so that the person sees what is taken back.
    expect([order(), undoSteps(), readSub("editor/selection").blocks]).toEqual([[2], 1, [id(2)]]);
    await run(["history/undo"]);
    expect(heard).toContainEqual(["editor/go-to-slide", otherSlideId]);
  });

  it("pictures dropped together in a corner lie on the slide, and none hides another", async () => {
    openEditor([]);
    // Centred on the corner, three quarters of the picture would lie off the slide; the frame is
    // moved in to begin at 0, 0.
    const frame = mediaFrame({ width: 400, height: 300 }, pointFrame({ x: 0, y: 0 }));
    const insertion: AppEvent = [
      "editor/insert-image",
      { url: "https://example.com/a.png", aspectRatio: 4 / 3, frame },
    ];
    await run(insertion, insertion);
    // Both were to have the same frame. The second goes below the first, 10.8 px after its end, a
    // hundredth of the slide's height.
    expect(order().map(boxOf)).toEqual([
      [0, 0, 400, 300],
      [0, 310.8, 400, 300],
    ]);
  });

  it("a new background takes the old one's place and overlay in one step", async () => {
    const overlay = { overlayColor: BLACK, overlayOpacity: 0.3 };
    openEditor([block(2, box, { type: "image", ...overlay })], { backgroundImage: id(2) });
    await run(["editor/insert-image", { url: "https://example.com/a.png", aspectRatio: 1, background: true }]);
    // The old picture is gone, and the slide points to the new one. With one step, undoing can't
    // leave a slide with no background or with both.
    expect([order(), slide().backgroundImage, undoSteps()]).toEqual([[900], id(900), 1]);
    expect(placed(900)).toMatchObject(overlay);
  });

  it("an embed is selected while its page is asked, outlives previews, and is stored in the page's shape or not at all", async () => {
    // Asking for the page does nothing here, so that the test itself decides when an answer comes,
    // and which.
    regFx("editor/resolve-embed", () => undefined);
    openEditor([]);
    await run(
      ["editor/insert-embed", { url: "https://a.example" }],
      ["editor/insert-embed", { url: "https://b.example" }],
      ["editor/end-preview"],
    );
    // Both embeds are shown, but none is stored, and ending the preview has not removed them.
    expect([readSub("editor/current-slide")?.children.length, order()]).toEqual([2, []]);
    const selected = () => editorState(getState())?.selection.blocks;
    expect(selected()).toEqual([id(901)]);
    const metadata = {
      rel: ["player"],
      links: { player: [{ href: "", media: { aspectRatio: 1 } }] },
      meta: { title: "A" },
    };
    // The embed that failed was the selected one. It leaves the slide and the selection, which
    // doesn't pass to the other.
    await run(["editor/embed-failed", [id(901)]]);
    expect(selected()).toEqual([]);
    // The answer comes late and must not select the embed again, since the person may be at
    // something else by then.
    await run(["editor/embed-resolved", [id(900)], metadata]);
    expect(selected()).toEqual([]);
    // With the ratio 1 the embed becomes a square of 720 px in the middle of the slide: (1920 -
    // 720) / 2 = 600, and (1080 - 720) / 2 = 180. Now it is stored, as a single step.
    expect([readSub("editor/current-slide")?.children.length, boxOf(900), undoSteps()]).toEqual([
      1,
      [600, 180, 720, 720],
      1,
    ]);
  });

  it("undo takes back an embed that still waits for its page, and not the step before it", async () => {
    regFx("editor/resolve-embed", () => undefined);
    openEditor([block(2, box)]);
    const shown = () => readSub("editor/current-slide")?.children.length;
    await run(["editor/insert-block", { type: "shape" }], ["editor/insert-embed", { url: "https://a.example" }]);
    await run(["history/undo"]);
    // The embed is gone from what is shown, while the shape and its step remain.
    expect([shown(), undoSteps()]).toEqual([2, 1]);
    await run(["editor/insert-embed", { url: "https://b.example" }], ["editor/insert-block", { type: "shape" }]);
    await run(["history/undo"]);
    // This time the shape came last, so undoing takes that and its step. The three shown include
    // the embed that still waits.
    expect([shown(), undoSteps()]).toEqual([3, 1]);
  });

  // A small picture keeps its size. A tall one is brought down to 540 px, half the slide's height,
  // and keeps its ratio: 1000 / 4000 * 540 = 135. A size that can't be used gives way to half the
  // slide each way.
  it.each([
    [{ width: 100, height: 50 }, [100, 50]],
    [{ width: 1000, height: 4000 }, [135, 540]],
    [{ width: 0, height: Number.NaN }, [960, 540]],
  ])("a picture of %j gets the size %j", (size, expected) => {
    const rect = rectToUnits(mediaFrame(size));
    expect([rectWidth(rect), rectHeight(rect)].map(Math.round)).toEqual(expected);
  });

  // Has content unless told otherwise, because an empty file is a case of its own.
  const file = (type: string, content = "x") => new File([content], type, { type });
  // Ten files are accepted; with eleven none is, and a single message says so. In the last case
  // the video and the picture go their own ways, while the other type and the empty picture are
  // turned away.
  it.each([
    [Array(10).fill(file("image/png")), Array(10).fill("paste/image-files")],
    [Array(11).fill(file("image/png")), ["too-many-files"]],
    [
      [file("video/mp4"), file("text/x-tex"), file("image/png"), file("image/gif", "")],
      ["video/upload-file", "paste/image-files", "unsupported-files", "dropped-files-notice"],
    ],
  ])("dropped files, case %#", (files, expected) => {
    const events = insertFiles(getState(), files, (one) => ["paste/image-files", [one]])["dispatch-n"] ?? [];
    // Stands for each event by its last string: the name itself where nothing but objects follow
    // it, otherwise a more telling part such as the type of a message.
    expect(events.map((event) => event?.findLast((part) => typeof part === "string"))).toEqual(expected);
  });
});

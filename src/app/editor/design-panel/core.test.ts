/*
 * Checks which sections and controls a selection is offered, and how the design panel turns stored
 * values into shown ones and back. Small fake blocks go straight into the functions, without a
 * store or a drawn panel. The table of selections runs through `listsOf`, which builds the lists
 * of each block and keeps what they share. The remaining tests call one function each with
 * hand-picked edge cases.
 */
import {
  type BlockSituation,
  blockControls,
  blockPanels,
  mergeLists,
  slidePanelTargets,
} from "app/editor/design-panel/core";
import {
  canLockProportions,
  degrees,
  layersOf,
  lineThickness,
  posterTimes,
  shownLayout,
} from "app/editor/design-panel/values";
import { reactorNames } from "app/editor/option-panels/reactions";
import { html } from "model/entities/fixtures";
import { pixelFrame } from "model/slide-size";
import type { ResolvedBlock, ResolvedSlide } from "model/types";
import { expect, it } from "vitest";

const frame = pixelFrame(0, 0, 400, 200);
/**
 * The type doubles as the id, so two blocks of one type share an id; the layer test reads its
 * result by these names. The cast lets a block go without the fields its test doesn't need.
 */
const block = (type: ResolvedBlock["type"], rest: object = {}) =>
  ({ id: type, kind: "block", type, frame, ...rest }) as ResolvedBlock;
const photo = block("image", { url: "https://example.org/a.jpg" });
/**
 * Differs from `photo` only in its address, yet it loses "filter" and gains "image-color" below.
 */
const drawing = block("image", { url: "https://example.org/a.svg" });
const rectangle = block("shape", { shapeType: "rectangle" });
const locked = { lock: { type: "position" } } as const;

/**
 * `alone` follows from the number of blocks unless `more` overrides it. Joining the ids into one
 * string makes their order count as well.
 */
const listsOf = (blocks: readonly ResolvedBlock[], more: Partial<BlockSituation> = {}) => {
  const situation = {
    background: false,
    cropping: false,
    cells: false,
    inGroup: false,
    alone: blocks.length === 1,
    ...more,
  };
  return [
    mergeLists(blocks.map((one) => blockPanels(one, situation))).join(" "),
    mergeLists(blocks.map((one) => blockControls(one, situation))).join(" "),
  ];
};

// The first block sets the order and the others only strike out. For a text and a wordless
// rectangle, "text-style" falls away because the shape lacks it, and no control is left, as the
// shape has only "fill" and "shadow". Being locked or in a group takes "background-image" and
// "crop" from a single image but leaves "link", which depends on `alone` only. The unknown type
// reaches the default branches and gets nothing.
it.each<[string, readonly ResolvedBlock[], Partial<BlockSituation>, string, string]>([
  ["a text and a shape without words", [block("text"), rectangle], {}, "text text-align opacity shadow", ""],
  [
    "a text and a shape with words",
    [block("text"), block("shape", { shapeType: "star", body: html("<p>Hi</p>") })],
    {},
    "text text-align opacity shadow",
    "font-size text-color text-align bold italic",
  ],
  ["an image and a video", [photo, block("video")], {}, "filter effects corners opacity shadow", "shadow"],
  ["a text and a chart", [block("text"), block("chart", { chartType: "bar" })], {}, "opacity", ""],
  ["a shape and a line", [rectangle, block("shape", { shapeType: "marker-line" })], {}, "opacity shadow", ""],
  [
    "a line without dashes",
    [block("shape", { shapeType: "plain-line" })],
    {},
    "line opacity shadow",
    "line-color line-thickness",
  ],
  ["two images", [photo, photo], {}, "replace-image filter effects corners opacity shadow", "replace-image shadow"],
  [
    "a locked image",
    [{ ...photo, ...locked }],
    {},
    "replace-image filter effects corners link opacity shadow",
    "replace-image shadow",
  ],
  [
    "an image in a group",
    [photo],
    { inGroup: true },
    "replace-image filter effects corners link opacity shadow",
    "replace-image shadow",
  ],
  [
    "a vector image",
    [drawing],
    {},
    "replace-image background-image crop effects corners link opacity shadow",
    "replace-image crop image-color shadow",
  ],
  ["an image being cropped", [photo], { cropping: true }, "exit-crop", "crop-zoom crop-done"],
  [
    "the background image",
    [photo],
    { background: true },
    "replace-image background-image filter effects opacity",
    "replace-image",
  ],
  [
    "a background video",
    [block("video")],
    { background: true },
    "background-image playback filter effects opacity",
    "playback",
  ],
  ["a block of a later version", [block("hologram" as "text")], {}, "", ""],
])("offers for %s only what can act on all of it", (_, blocks, situation, sections, controls) => {
  expect(listsOf(blocks, situation)).toEqual([sections, controls]);
});

it("edits the shown slide first, and each selected one once", () => {
  // A set keeps the place of the first insertion, so the second "b" neither moves nor repeats it.
  expect(slidePanelTargets("b", new Set(["a", "b", "c"]))).toEqual(["b", "a", "c"]);
});

it("shows whole pixels of a mirrored frame, and once round as no turn", () => {
  // Swapping the two x edges below mirrors the frame, yet x must still be the left edge and the
  // width positive. A rotation of 359.6 rounds to 360, which is shown as 0.
  const mirrored = pixelFrame(-0.2, 99.8, 960, 100.4);
  const shown = shownLayout({ frame: { ...mirrored, xStart: mirrored.xEnd, xEnd: mirrored.xStart }, rotation: 359.6 });
  // `toEqual` tells -0 from 0, so the -0.2 must not come out as the -0 that `Math.round` gives.
  expect(shown).toEqual({ x: 0, y: 100, width: 960, height: 100, rotation: 0 });
});

// Angles wrap into one turn: -90 + 360 = 270, and 720 is two whole turns. What holds no number
// gives undefined instead of 0.
it.each([
  ["-90", 270],
  ["720", 0],
  ["360°", 0],
  ["45.6", 46],
  ["steep", undefined],
])("reads the angle %s as %s", (typed, stored) => {
  expect(degrees.parse(typed)).toBe(stored);
});

it("takes a line's thickness from where its kind keeps it", () => {
  // Both lines get both values, so the result shows which one was read: the frame's height for
  // "marker-line", 0.0037 × 1080 ≈ 4 px, and the border width for "curved-line".
  const thin = { frame: { ...frame, yEnd: 0.0037 }, borderWidth: 9 };
  const lines = ["marker-line", "curved-line"].map((shapeType) => block("shape", { shapeType, ...thin }));
  expect(lines.map(lineThickness)).toEqual([4, 9]);
});

it("offers to keep proportions only where they are free", () => {
  const icon = block("image", { url: "https://img.icons8.com/a.png" });
  // Each of these is refused for its own reason; the icon is an unlocked image like `photo` and
  // differs by its address alone.
  const fixed = [icon, { ...photo, ...locked }, block("text"), block("table"), block("chart", { chartType: "pie" })];
  expect([photo, rectangle, ...fixed].filter(canLockProportions)).toEqual([photo, rectangle]);
});

it("offers five posters of a recording, and only the first of a very short one", () => {
  // The times count from the recording's start: offsets of 0, 1000, 3000, 5000 and 7000 on top of
  // 2000.
  expect(posterTimes({ start: 2000, duration: 9000 })).toEqual([2000, 3000, 5000, 7000, 9000]);
  // Fractions are cut off: rounding 500.5 to the nearest would give 501.
  expect(posterTimes({ start: 500.5, duration: 800 })).toEqual([500]);
});

it("lists layers from the front, and the background last wherever it stands", () => {
  // Children run from back to front. Turned round with the group opened, they read image, video,
  // text, shape; the image, though frontmost here, then goes last as the background.
  const children = [rectangle, { kind: "group", children: [block("text"), block("video")] }, photo];
  const layers = layersOf({ children, backgroundImage: photo.id } as unknown as ResolvedSlide);
  expect(layers.map(({ id }) => id)).toEqual(["video", "text", "shape", "image"]);
});

it("names those who reacted by age, and oneself last", () => {
  // `createdAt` falls from 9 to 7, so Mira reacted first although she is listed last.
  const reactions = ["Ada", "Tomas", "Mira"].map((name, index) => ({ editorId: name, name, createdAt: 9 - index }));
  expect(reactorNames(reactions, "Tomas")).toBe("Mira, Ada and\u00a0you");
  // Without a reaction of one's own, no "you" is added.
  expect(reactorNames(reactions.slice(0, 1), "Tomas")).toBe("Ada");
});

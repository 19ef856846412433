/*
 * Drives the slide editor in a real browser with pointer and keyboard and checks where blocks end
 * up, what is selected and how many undo steps it took. Each test builds a deck from sample
 * blocks, opens one or two editors on it and reads the result back through `box`, `drawnBox` or a
 * subscription, with `eventually` wherever a change arrives late. Positions are in slide units as
 * left, top, width and height, and the pair given to `drag` is a distance, not a target. Tests
 * with two people use the second window to see what reaches a colleague, and some cut its requests
 * off for a while, so the order of cutting, writing and reconnecting matters there.
 */
import { demoVideos } from "backend/seed/videos";
import type { Point } from "lib/geometry";
import { newChartBlock } from "model/chart/core";
import type { BlockId } from "model/types";
import { block, frameAt, group, image, shape, text } from "playground/stories/slides/samples";
import { cell, tableOf } from "tests/data/support";
import { createDeck, type Editor, meet, openEditor } from "tests/editor/support";
import { eventually, setUpOstrel } from "tests/support/browser";
import { bodyOf, press, writeIn, writing } from "tests/text/support";
import { expect, it } from "vitest";

const ostrel = setUpOstrel();

/** A pixel of the screen is a little more than two of the slide. */
const near = (values: readonly number[], tolerance = 2) =>
  values.map((value) => expect.toSatisfy((actual: number) => Math.abs(actual - value) <= tolerance, `near ${value}`));
const guideCount = (editor: Editor) => editor.page.getByTestId("slide-guide").count();

it("moves, sizes, turns and copies by pointer, watched from a second window, and undoes it step by step", async () => {
  const [box, other] = [shape("rectangle", [300, 300, 300, 200]), shape("ellipse", [1200, 700, 200, 200])];
  const deck = await createDeck(ostrel, [box, other]);
  const [mira, jonas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];

  await meet(mira, jonas);
  // The left edge would come to 300 + 894 = 1194, six short of the ellipse's left edge at 1200.
  // The block snaps to 1200 and one guide shows for it.
  await mira.startDrag(mira.block(box.id), [894, -120]);
  expect(await guideCount(mira)).toBe(1);
  await eventually(() => jonas.page.locator(".presence-label").allInnerTexts()).toEqual(["Mira Sato"]);
  await eventually(() => jonas.drawnBox(jonas.block(box.id))).toEqual(near([1200, 180, 300, 200]));
  // The colleague already sees the block drawn at its new place, but the stored box is still the
  // old one and there is no undo step. Both change when the button is released.
  expect([await jonas.box(box.id), await mira.undoSteps()]).toEqual([[300, 300, 300, 200], 0]);
  await mira.page.mouse.up();
  await eventually(() => jonas.box(box.id)).toEqual([1200, 180, 300, 200]);
  expect(await guideCount(mira)).toBe(0);

  // The top right corner stays: the right edge is at 1500 before and after, the left edge goes
  // from 1200 to 1050, and the height grows from 200 to 300.
  await mira.drag(mira.handle("bottom-left"), [-150, 100]);
  await eventually(() => jonas.box(box.id)).toEqual(near([1050, 180, 450, 300]));
  const [, rotaterY] = await mira.pointOf(mira.page.locator(".rotation-handler"));
  // The block's centre is at (1275, 330). The pointer ends 300 to the left of the handle and at y
  // = 330 + 20 = 350, so it is a few degrees off a quarter turn, and Shift makes it exactly 90.
  await mira.drag(mira.page.locator(".rotation-handler"), [-300, 330 - rotaterY + 20], ["Shift"]);
  await eventually(() => jonas.app.sub("editor/block", box.id)).toMatchObject({ rotation: 90 });
  // With Alt the drag leaves the original where it is and puts down a copy, which makes three
  // children. Move, resize, turn and copy are the four undo steps counted below.
  await mira.drag(mira.block(box.id), [-700, 100], ["Alt"]);
  await eventually(async () => (await jonas.children()).length).toBe(3);
  expect([await mira.box(box.id), await mira.undoSteps()]).toEqual([near([1050, 180, 450, 300]), 4]);

  // Each undo takes back one whole gesture. After four of them the slide equals the blocks it was
  // made from, and the selection is back on the original, as the copy has gone.
  for (let step = 0; step < 4; step++) await mira.page.keyboard.press("Control+z");
  await eventually(() => jonas.children()).toEqual([box, other]);
  await eventually(() => jonas.drawnBox(jonas.block(box.id))).toEqual(near([300, 300, 300, 200]));
  expect(await mira.selected()).toEqual([box.id]);

  // The others are shown which part of a slide is in view: all of it still, when a panel has made room.
  const widths = () =>
    mira.app.state(({ editors, canvas }) => [canvas.width, Object.values(editors)[0]?.visibleRect?.[2]] as const);
  const [narrow] = await widths();
  await mira.page.getByRole("button", { name: "Design", exact: true }).click();
  // The wait for a wider canvas comes first, since the two widths may already be equal before the
  // panel has changed anything, and the next check would then pass too early.
  await eventually(async () => (await widths())[0]).toBeGreaterThan(narrow);
  await eventually(async () => new Set(await widths()).size).toBe(1);
  expect([...mira.app.errors, ...jonas.app.errors]).toEqual([]);
});

it("leaves nothing half done when a drag doesn't end well", async () => {
  const box = shape("rectangle", [300, 300, 300, 200]);
  const deck = await createDeck(ostrel, [box]);
  const mira = await openEditor(ostrel, deck);
  const { page } = mira;
  // The four ways in which a drag can be broken off: by two keys, by the window losing focus and
  // by the browser cancelling the pointer. The button is still down after each of them.
  const endings = [
    () => page.keyboard.press("Escape"),
    () => page.keyboard.press("Control+z"),
    () => page.evaluate(() => window.dispatchEvent(new Event("blur"))),
    () => page.evaluate(() => window.dispatchEvent(new PointerEvent("pointercancel", { pointerId: 1 }))),
  ];
  for (const [index, end] of endings.entries()) {
    // Even turns drag the block and odd ones its right handle, so moving is broken off by Escape
    // and blur, sizing by undo and pointercancel.
    await mira.startDrag(index % 2 ? mira.handle("right") : mira.block(box.id), [510, 140]);
    // Makes sure that the gesture had an effect. Without this, the comparison after the loop's
    // endings would also pass if nothing had been dragged.
    expect(await mira.box(box.id)).not.toEqual([300, 300, 300, 200]);
    await end();
    await eventually(() => mira.app.sub("canvas/mode")).toBe("idle");
    // The pointer goes on with the button held, and is released afterwards. Neither may bring the
    // ended drag back to life or store a new box.
    await mira.moveTo([1500, 900]);
    await page.mouse.up();
    expect([await mira.box(box.id), await mira.selected(), await guideCount(mira)]).toEqual([
      [300, 300, 300, 200],
      [box.id],
      0,
    ]);
  }

  await mira.startDrag(mira.block(box.id), [510, 140]);
  // The dragged block is taken from the slide's children through the deck's writer, not through
  // this editor. The drag has to end by itself, with an empty selection, no undo step and no
  // error.
  await deck.writer.push(deck.documentId, [
    { op: "delete-after", entity: deck.slideIds[0] ?? "", attribute: "children", value: box.id },
  ]);
  await eventually(() => mira.app.sub("canvas/mode")).toBe("idle");
  await mira.moveTo([1500, 900]);
  await page.mouse.up();
  expect([await mira.children(), await mira.selected(), await mira.undoSteps(), mira.app.errors]).toEqual([
    [],
    [],
    0,
    [],
  ]);
});

it("keeps the opposite corner where it is on the screen, for what is turned, mirrored or in a group", async () => {
  // A negative width stands for a mirrored block. The group below is mirrored as well and turned
  // by 40, and its member is turned by 20 within it, so handles and pointer pass through several
  // nested transforms.
  const mirrored = image([200, 200, -400, 250], { rotation: 30 });
  const member = shape("rectangle", [0, 0, 250, 200], { rotation: 20 });
  const grouped = group([1000, 400, -600, 200], [member, shape("star", [400, 0, 200, 200])], { rotation: 40 });
  const mira = await openEditor(ostrel, await createDeck(ostrel, [mirrored, grouped]));
  for (const { id } of [mirrored, member]) {
    // One click selects the image, but the member of the group takes a double click, because a
    // single one would stop at the group.
    await mira.click(mira.block(id), { count: id === member.id ? 2 : 1 });
    // Both corners are read before the drag. For a turned block the stored left and top change
    // when it is sized, so what has to stay the same is the handle's place as it is seen.
    const [fixed, [x, y]] = [
      await mira.pointOf(mira.handle("top-left")),
      await mira.pointOf(mira.handle("bottom-right")),
    ];
    const way: Point = [40, 110];
    await mira.drag(mira.handle("bottom-right"), way);
    expect(await mira.pointOf(mira.handle("top-left"))).toEqual(near(fixed, 0.5));
    // The dragged corner has to follow the pointer by the same (40, 110), however the block is
    // turned or mirrored.
    expect(await mira.pointOf(mira.handle("bottom-right"))).toEqual(near([x + way[0], y + way[1]]));
    // The selection's frame is drawn apart from the block itself, so the two are compared: they
    // must not drift from each other by more than half a unit.
    expect(await mira.drawnBox(mira.block(id))).toEqual(
      near(await mira.drawnBox(mira.page.getByTestId("block-selection")), 0.5),
    );
  }
});

it("selects by a rectangle, wraps a narrowed text and pushes the next one down until it is wide again, crops and swaps", async () => {
  const first = text("paragraph", [200, 150, 900, 48], "The train waits an hour in the hills before breakfast");
  const second = text("paragraph", [200, 210, 900, 48], "Nobody minds");
  const third = text("paragraph", [200, 330, 900, 48], "The driver sleeps");
  const [picture, star] = [image([200, 600, 400, 300]), shape("star", [1300, 600, 300, 300])];
  const deck = await createDeck(ostrel, [first, second, third, picture, star]);
  const [mira, jonas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];

  // The rectangle ends at (560, 310). It touches the first two texts without enclosing them, as
  // they reach to 1100, and stops short of the third, which starts at 330. Touching is enough to
  // be selected.
  await mira.drag([60, 60], [500, 250]);
  expect(await mira.selected()).toEqual([first.id, second.id]);
  await mira.click([1700, 300]);
  expect(await mira.selected()).toEqual([]);
  const besideSlide = [60, -60] as const;
  // Starts above the slide and ends at the same (560, 310), so it has to select the same two
  // texts. A click out there clears the selection as one on the empty slide does.
  await mira.drag(besideSlide, [500, 370]);
  expect(await mira.selected()).toEqual([first.id, second.id]);
  await mira.click(besideSlide);
  expect(await mira.selected()).toEqual([]);

  await mira.click([300, 170]);
  // The text goes from 900 to 400 wide and wraps, so it becomes higher than its 48.
  await mira.drag(mira.handle("right"), [-500, 0]);
  const [, top = 0, , height = 0] = (await mira.box(first.id)) ?? [];
  expect(height).toBeGreaterThan(80);
  // The gap is kept: it was 210 - (150 + 48) = 12, and the second text now stands 12 below the new
  // bottom edge.
  expect(await mira.box(second.id)).toEqual(near([200, top + height + 12, 900, 48]));
  // Widening the text again has to bring back the ones below, not leave them where they were
  // pushed to.
  await mira.drag(mira.handle("right"), [500, 0]);
  expect([await mira.box(second.id), await mira.box(third.id)]).toEqual([
    near([200, 210, 900, 48], 4),
    near([200, 330, 900, 48]),
  ]);
  // A click on the text that is selected already opens it for writing, which the colleague sees
  // from the label on her pointer.
  await mira.click([300, 170]);
  await jonas.page.locator(".presence-label.is-typing").waitFor();

  // The double click opens the picture for cropping. From here on the handle cuts the frame and a
  // drag shifts the image inside it, until Escape.
  await mira.click(mira.block(picture.id), { count: 2 });
  // The `img` is measured apart from its block: cropping narrows the block from 400 to 300, while
  // the image behind it has to stay as large and where it was.
  const whole = await mira.drawnBox(mira.block(picture.id).locator("img"));
  await mira.drag(mira.handle("right"), [-100, 0]);
  expect([await mira.box(picture.id), await mira.drawnBox(mira.block(picture.id).locator("img"))]).toEqual([
    near([200, 600, 300, 300]),
    near(whole, 0.5),
  ]);
  await mira.drag(mira.block(picture.id), [-60, 0]);
  expect((await mira.drawnBox(mira.block(picture.id).locator("img"))).slice(0, 1)).toEqual(near([whole[0] - 60]));
  await mira.page.keyboard.press("Escape");

  await mira.drag(mira.page.getByLabel("Drag to swap"), [1100, 0]);
  await eventually(() => jonas.box(star.id)).toEqual([200, 600, 300, 300]);
  // Narrowing, widening, cropping, shifting the image and swapping make five steps. The errors are
  // spread into the same array, so a single one in either window makes it longer and fails the
  // comparison.
  expect([await mira.undoSteps(), ...mira.app.errors, ...jonas.app.errors]).toEqual([5]);
});

it("ends texts that are dragged to the right at the margin, until they are back", async () => {
  const [short, long] = [
    text("paragraph", [100, 300, 1720, 51], "We need"),
    text(
      "paragraph",
      [100, 400, 1720, 51],
      "The train waits an hour in the hills before breakfast, and nobody minds at all",
    ),
  ];
  const mira = await openEditor(ostrel, await createDeck(ostrel, [short, long]));
  // The rectangle from (60, 250) to (460, 550) touches both texts, so the drag that follows moves
  // them together.
  await mira.drag([60, 250], [400, 300]);
  // The left edge goes to about 900 and the right one stays at the margin, 1820, which leaves a
  // width of 920. The short text keeps one line of 51, the long one needs two and becomes 102
  // high.
  await mira.drag([150, 325], [803, 0]);
  expect([await mira.box(short.id), await mira.box(long.id)]).toEqual([
    near([900, 300, 920, 51], 10),
    near([900, 400, 920, 102], 12),
  ]);
  await mira.click([1000, 325], { count: 2 });
  await mira.page.keyboard.press("End");
  await mira.page.keyboard.type(" somebody with a van who can fetch the compost from the farm twice a year");
  // Two lines are about 102 high, so more than 90 tells that the typed words have wrapped at the
  // margin instead of running past it.
  await eventually(async () => (await mira.box(short.id))?.[3]).toBeGreaterThan(90);
  await press(mira, "Escape", "Escape");
  const width = async () => (await mira.box(long.id))?.[2];
  // Back at left 100 the text has its full width again, 1820 - 100 = 1720. This one moves alone;
  // the short text stays on the right.
  await mira.drag([953, 470], [-803, 0]);
  await eventually(width).toBe(1720);
  await mira.click([200, 460], { count: 2 });
  await mira.page.keyboard.press("End");
  await mira.page.keyboard.type(".");
  // The dot in `<.p>` matches the slash of the closing tag, so that it needs no escape. Waiting
  // for the typed full stop makes sure the width is read after the edit has been stored.
  await bodyOf(mira, long.id).toMatch(/all\.<.p>$/);
  expect(await width()).toBe(1720);
});

it("breaks the lines of a sentence that another is put on, but leaves words alone that a picture covers", async () => {
  const sentence = (top: number) =>
    text("paragraph", [100, top, 1720, 51], "Cleaners start before the first tram and pay for a taxi twice a week");
  const [left, below, right, picture] = [sentence(300), sentence(360), sentence(500), image([100, 700, 400, 300])];
  const mira = await openEditor(ostrel, await createDeck(ostrel, [left, below, right, picture]));
  const boxes = () => Promise.all([left, below, right].map(({ id }) => mira.box(id)));
  const before = await boxes();
  // Puts the picture at (600, 180), where it covers both sentences from 600 to 1000. They keep
  // their boxes, and the undo step shows that the drag did take place.
  await mira.drag([300, 850], [500, -520], ["Control"]);
  await eventually(() => mira.undoSteps()).toBe(1);
  expect(await boxes()).toEqual(before);
  await mira.page.keyboard.press("Control+z");
  await eventually(() => mira.undoSteps()).toBe(0);

  // The dragged sentence lands at (980, 300), right on the first one. That now ends at 980 - 40 =
  // 940 and is 840 wide, and so is the dragged one, which ends at 1820. Both wrap to two lines.
  // The sentence below keeps its gap of 9 and goes from 360 to 300 + 102 + 9 = 411.
  await mira.drag([150, 525], [880, -200], ["Control"]);
  await eventually(boxes).toEqual([
    near([100, 300, 840, 102], 12),
    near([100, 411, 1720, 51], 12),
    near([980, 300, 840, 102], 12),
  ]);
  // The drag and all that gave way to it are one step, so a single undo restores the three boxes.
  await mira.page.keyboard.press("Control+z");
  await eventually(async () => [await boxes(), await mira.undoSteps()]).toEqual([before, 0]);
  // The same place, but with a copy: the originals stay as they are, and the slide has five
  // children instead of four.
  await mira.drag([150, 325], [880, 0], ["Alt"]);
  await eventually(async () => [await boxes(), (await mira.children()).length]).toEqual([before, 5]);
});

it("keeps two sentences apart that stood beside each other and are put below each other again", async () => {
  const [first, second] = [
    text("paragraph", [100, 340, 1720, 51], "Cleaners start before the first tram and pay for a taxi twice a week"),
    text("paragraph", [100, 500, 1720, 51], "Nurses come off shift at two in the morning and walk home"),
  ];
  const mira = await openEditor(ostrel, await createDeck(ostrel, [first, second]));
  const widths = () => Promise.all([first, second].map(async ({ id }) => (await mira.box(id))?.[2]));
  // The second sentence goes to (980, 300), beside the first one at 340, and both are cut to 840.
  await mira.drag([150, 525], [880, -200], ["Control"]);
  await eventually(widths).toEqual([840, 840]);
  await mira.drag([150, 365], [0, -40], ["Control"]);
  await eventually(async () => (await mira.box(first.id))?.[1]).toBe(300);
  // The first stands at 300 by now. The second returns to left 100 and top 420, below it, so that
  // nothing stands beside either of them and both get their 1720 back.
  await mira.drag([1030, 325], [-880, 120], ["Control"]);
  await eventually(widths).toEqual([1720, 1720]);
  await mira.click([200, 325], { count: 2 });
  await mira.page.keyboard.press("End");
  await mira.page.keyboard.type(", which is more than they earn in the first hour of the day, every day");
  // The added words need a second line. The new height is awaited first, because the place of the
  // second sentence tells nothing before the first one has grown.
  await eventually(async () => (await mira.box(first.id))?.[3]).toBeGreaterThan(90);
  const [, top = 0, , height = 0] = (await mira.box(first.id)) ?? [];
  expect((await mira.box(second.id))?.[1]).toBeGreaterThanOrEqual(top + height);
});

// The same slide with its sides exchanged. The frames reach to 1820 whatever their left edge, so
// the ones that start at 100 lie under those at 980, though their words end long before.
it.each([
  ["right", 980, 100],
  ["left", 100, 980],
])("leaves short texts where they are while a list grows at their %s", async (_, listed, short) => {
  const frame = (left: number, top: number) => [left, top, 1820 - left, 51] as const;
  const texts = [
    text("paragraph", frame(short, 300), "Lamps from the old shop"),
    text("paragraph", frame(short, 360), "A shelf for forty loaves"),
  ];
  const list = text("paragraph", frame(listed, 300), "<ul><li><p>Tea</p></li></ul>");
  const mira = await openEditor(ostrel, await createDeck(ostrel, [...texts, list]));
  await mira.click([listed + 70, 325], { count: 2 });
  await mira.page.locator("#read-layer .ProseMirror:focus").waitFor();
  // Two more points make the list three lines high, about 153 instead of 51. It passes the top of
  // the second text at 360, which must stay there because the words don't meet.
  await press(mira, "Control+End", "Enter", "B", "Enter", "C", "Escape");
  await eventually(async () => (await mira.box(list.id))?.[3]).toBeGreaterThan(140);
  expect(await Promise.all(texts.map(async ({ id }) => (await mira.box(id))?.[1]))).toEqual([300, 360]);
});

it("tidies labels by their words, though their frames lie over each other", async () => {
  const label = (left: number, top: number, words: string) => text("paragraph", [left, top, 1820 - left, 51], words);
  // The frames reach to 1820 as well: the first spans the other two, and the second the third.
  // Judged by frames, these labels would lie on top of each other and not in a row.
  const labels = [label(100, 300, "Bread"), label(600, 312, "Rolls"), label(1500, 296, "Cakes")];
  const mira = await openEditor(ostrel, await createDeck(ostrel, labels));
  await press(mira, "ControlOrMeta+a", "Space");
  await eventually(() => mira.undoSteps()).toBe(1);
  // The outer labels keep their left edges and the tops 300, 312 and 296 become one. The middle
  // label goes from 600 to about 809, and its width shrinks to 1011, so that it still ends at
  // 1820.
  expect(await Promise.all(labels.map(({ id }) => mira.box(id)))).toEqual([
    [100, 300, 1720, 51],
    near([809, 300, 1011, 51], 12),
    [1500, 300, 320, 51],
  ]);
});

it("shows what tidying would do with its button still under the pointer, and only while something is selected", async () => {
  const photos = [200, 285, 285].map((top, index) => image([100 + 600 * index, top, 500, 300]));
  const mira = await openEditor(ostrel, await createDeck(ostrel, photos));
  // Takes the top as it is drawn, since hovering over the button shows a result that nobody has
  // chosen yet.
  const top = async () => Math.round((await mira.drawnBox(mira.block(photos[0]?.id ?? "")))[1]);
  const button = mira.page.getByTestId("inline-editor-tidy-btn");
  await press(mira, "ControlOrMeta+a");
  const place = await button.boundingBox();
  await button.hover();
  await eventually(top).toBe(285);
  // The blocks have moved on the screen, but the button must not go with them: it would slip from
  // under the pointer, and the preview would end and start again.
  expect(await button.boundingBox()).toEqual(place);
  await mira.app.dispatch(["editor/select", { blocks: [], groups: [] }]);
  await eventually(top).toBe(200);
  await press(mira, "ControlOrMeta+a");
  // The pointer still rests where the button stands. It has to go away first, so that the next
  // hover enters the button anew.
  await mira.moveTo([900, 1000]);
  await button.hover();
  await eventually(top).toBe(285);
  await mira.moveTo([900, 1000]);
  await eventually(top).toBe(200);
});

it("ends words before a chart that they come to, until it is gone", async () => {
  const list = text("paragraph", [100, 300, 1720, 51], "Nurses");
  // The new chart's own frame is dropped, so that the place given to `block` counts.
  const { frame: _, ...bars } = newChartBlock("bar", [["Jan", "3"]]);
  const chart = block("chart", [980, 500, 800, 400], bars);
  const mira = await openEditor(ostrel, await createDeck(ostrel, [list, chart]));
  const { keyboard } = mira.page;
  const widths = async () => [(await mira.box(list.id))?.[2], await mira.undoSteps()];
  await mira.click([200, 325], { count: 2 });
  await mira.page.locator("#read-layer .ProseMirror:focus").waitFor();
  await keyboard.press("Control+End");
  await keyboard.type(" come off shift at two in the morning and wait for the first tram until five");
  await press(mira, "Escape", "Escape");
  // All the typing is one undo step, and the chart at 500 is still too low to matter, so the text
  // keeps its 1720.
  await eventually(widths).toEqual([1720, 1]);
  // The chart's top goes from 500 to 250, which puts it across the text's line at 300. The text
  // ends 40 before the chart: 980 - 40 - 100 = 840. That belongs to the step of the drag, hence
  // two steps and not three.
  await mira.drag([1300, 800], [0, -250], ["Control"]);
  await eventually(widths).toEqual([840, 2]);

  await mira.drag([1300, 500], [0, 300], ["Control"]);
  await eventually(widths).toEqual([1720, 3]);
  await mira.page.keyboard.press("Control+z");
  await eventually(widths).toEqual([840, 2]);
  // The chart is still selected after the undo, so Delete takes it away. The text widens again
  // within the same step.
  await press(mira, "Delete");
  await eventually(widths).toEqual([1720, 3]);
});

it("ends a headline before a chart beside it, but not before one that is put into its lines from below", async () => {
  const headline = text(
    "headline-medium",
    [100, 100, 1720, 200],
    "Why the last tram of the night should wait for the nurses",
  );
  const { frame: _, ...bars } = newChartBlock("bar", [["Jan", "3"]]);
  const chart = block("chart", [980, 500, 800, 400], bars);
  const mira = await openEditor(ostrel, await createDeck(ostrel, [headline, chart]));
  const widthAt = async (x: number, y: number) => {
    // Sets the chart 200 below the wanted place, then drags it up for the rest, so that each case
    // is reached by a real gesture from below. The grip at (1300, y + 500) lies within the chart
    // for both of the left edges used, 560 and 980.
    await mira.app.dispatch(["editor/set-layout", [chart.id], { x, y: y + 200 }]);
    await mira.drag([1300, y + 500], [0, -200], ["Control"]);
    await eventually(async () => (await mira.box(chart.id))?.[1]).toEqual(near([y], 4)[0]);
    return (await mira.box(headline.id))?.[2];
  };
  // The three cases share one slide and run in this order. At top 260 the chart leaves the
  // headline its 1720, at 110 it cuts it to 980 - 40 - 100 = 840, and from left 560 at 150 it
  // leaves the full width again.
  expect([await widthAt(980, 260), await widthAt(980, 110), await widthAt(560, 150)]).toEqual([1720, 840, 1720]);
});

it("lets a card go down for a headline whose words end before a text put beside them, until that is deleted", async () => {
  const headline = text("headline-big", [100, 80, 1720, 115], "A second shed for our tools");
  const card = shape("rectangle", [100, 230, 520, 400]);
  const words = text("paragraph", [130, 250, 460, 40], "Beside the first one");
  const label = text("paragraph", [1100, 800, 600, 40], "Town meeting");
  const mira = await openEditor(ostrel, await createDeck(ostrel, [headline, card, words, label]));
  const tops = async () => [(await mira.box(card.id))?.[1], (await mira.box(words.id))?.[1]];
  // The label goes from 800 to 100, beside the headline's words. The headline can't run on to the
  // margin any more and takes two lines, 2 * 115 = 230.
  await mira.drag([1120, 820], [0, -700]);
  await eventually(async () => (await mira.box(headline.id))?.[3]).toBe(230);
  // The headline has grown by 115, and so the card and the words on it both go down by 115, from
  // 230 to 345 and from 250 to 365. They keep their places relative to each other.
  expect(await tops()).toEqual([345, 365]);
  await press(mira, "Delete");
  await eventually(tops).toEqual([230, 250]);
});

it("adds a second list beside the first one, and takes back only what that has moved", async () => {
  const title = text("headline-medium", [120, 110, 1680, 96], "The week in figures");
  const list = text("paragraph", [120, 226, 1720, 51], "<ul><li><p>Coat</p></li></ul>");
  const { frame: _, ...bars } = newChartBlock("bar", [["Jan", "3"]]);
  const [figure, chart] = [shape("rectangle", [120, 290, 600, 640]), block("chart", [1000, 290, 800, 640], bars)];
  const mira = await openEditor(ostrel, await createDeck(ostrel, [title, list, figure, chart]));
  const tops = () => Promise.all([figure, chart].map(async ({ id }) => (await mira.box(id))?.[1]));
  await writeIn(mira, list.id);
  // Spreading a word presses its letters one by one, so the list grows as it does under a person's
  // hands.
  await press(mira, "Enter", ..."Ticket", "Enter", ..."Lamp", "Escape", "Escape");
  // With three points the list ends at about 226 + 154 = 380. The figure under its words gives
  // way, but the chart stays at 290, although the list's frame reaches over it.
  await eventually(tops).toEqual([expect.toSatisfy((top) => top > 370), 290]);
  const before = await tops();
  await mira.page.getByRole("button", { name: "Text", exact: true }).click();
  await mira.page.getByText("• Bullet list", { exact: true }).click();
  await writing(mira).waitFor();
  await press(mira, ..."Tea", "Enter", ..."Soup", "Enter", ..."Bread", "Escape", "Escape");
  // The second list stands above the chart, so now the chart goes down, while the figure stays
  // where the first list has pushed it.
  await eventually(tops).toEqual([before[0], expect.toSatisfy((top) => top > 370)]);
  // The new block is the last child. It starts at 980 and ends at 1840, where the first list ends
  // too, and has the same top of 226.
  expect(await mira.box((await mira.children()).at(-1)?.id ?? "")).toEqual(near([980, 226, 860, 154]));
  await press(mira, "ControlOrMeta+z");
  // The undo returns the chart to 290, but not the figure to its first place, since that was moved
  // by an earlier step.
  await eventually(tops).toEqual(before);
});

it("writes a title anew across the picture that the old one lay on", async () => {
  const picture = image([860, 130, 1000, 900]);
  const title = text("headline-big", [120, 110, 1000, 250], "Do trees cool our streets?");
  const mira = await openEditor(ostrel, await createDeck(ostrel, [picture, title]));
  await mira.click([200, 160], { count: 2 });
  await mira.page.locator("#read-layer .ProseMirror:focus").waitFor();
  // The old words are replaced as a whole, and the delay between the keys lets the editor lay the
  // title out for many short states in between. The picture starts at 860, within the title's
  // frame, yet the width must stay 1000.
  await press(mira, "ControlOrMeta+a");
  await mira.page.keyboard.type("Does Sunday opening bring us readers?", { delay: 20 });
  await press(mira, "Escape");
  await bodyOf(mira, title.id).toMatch(/readers\?<.p>$/);
  expect((await mira.box(title.id))?.[2]).toBe(1000);
});

it("writes a huge title below a text that only its line touches, and not its letters", async () => {
  // This text ends at 196 + 53 = 249, and the title's frame starts at 243, so the frames overlap
  // by 6. If that counted as a collision, writing would move the title or the text.
  const above = text("paragraph", [960, 196, 400, 53], "Money until spring");
  const title = text("headline-big", [72, 243, 1776, 765], "May", { fontSize: 21.25, lineHeight: 0.9 });
  const mira = await openEditor(ostrel, await createDeck(ostrel, [above, title]));
  await mira.click([300, 700], { count: 2 });
  await mira.page.locator("#read-layer .ProseMirror:focus").waitFor();
  await press(mira, "ControlOrMeta+a");
  await mira.page.keyboard.type("Jul", { delay: 60 });
  await press(mira, "Escape");
  await bodyOf(mira, title.id).toBe("<p>Jul</p>");
  expect(await mira.box(title.id)).toEqual([72, 243, 1776, 765]);
});

it("writes a list's next point beside the picture that it was moved to, and across the slide once that is deleted", async () => {
  const points = "<ul><li><p>Nurses come off shift at two</p></li><li><p>Students walk home</p></li></ul>";
  const [list, picture] = [text("paragraph", [100, 200, 1720, 102], points), image([900, 600, 900, 400])];
  const mira = await openEditor(ostrel, await createDeck(ostrel, [list, picture]));
  // Moves the list to top 500. The picture spans 600 to 1000, so further lines will come down
  // beside it.
  await mira.drag([200, 225], [0, 300], ["Control"]);
  await mira.click([200, 525], { count: 2 });
  await mira.page.locator("#read-layer .ProseMirror:focus").waitFor();
  await press(mira, "ControlOrMeta+End", "Enter");
  await mira.page.keyboard.type("Restaurants close at one and their people wait for the first tram");
  // The list ends 40 before the picture, 900 - 40 - 100 = 760. The third point wraps at that
  // width, which makes four lines or about 205.
  await eventually(() => mira.box(list.id)).toEqual(near([100, 500, 760, 205], 12));
  await press(mira, "Escape");

  await mira.click([1400, 800]);
  await press(mira, "Delete");
  // Without the picture each point fits on one line: three lines, about 154, at the full 1720. The
  // undo below brings back the picture and with it the narrow list.
  await eventually(() => mira.box(list.id)).toEqual(near([100, 500, 1720, 154], 12));
  await press(mira, "ControlOrMeta+z");
  await eventually(() => mira.box(list.id)).toEqual(near([100, 500, 760, 205], 12));
  expect((await mira.children()).length).toBe(2);
});

it.each([
  {
    where: "above",
    width: 1200,
    tops: [340, 561, 783],
    bar: (top: number) => shape("rectangle", [120, top + 76, 1680, 76]),
  },
  // They begin a little higher.
  { where: "beside", width: 420, tops: [366, 584, 802], bar: (top: number) => image([600, top + 1, 1196, 120]) },
])(
  "lets the names $where bars make way with these for a new list, until that is deleted",
  async ({ width, tops, bar }) => {
    const title = text("headline-medium", [120, 110, 1680, 96], "How we will know");
    const footer = text("small-text", [120, 1000, 800, 33], "Ferry tickets");
    // Each top gives two neighbours in the list, a name and its bar, so `rows` holds six blocks.
    const rows = tops.flatMap((top) => [text("headline-small", [120, top, width, 56], "By phone"), bar(top)]);
    const mira = await openEditor(ostrel, await createDeck(ostrel, [title, ...rows, footer]));
    await mira.page.getByTestId("title-bar-add-text-btn").click();
    await mira.page.getByTestId("title-bar-popover-text-item").getByText("Bullet list").click();
    await mira.page.getByTestId("text-toolbar").waitFor();
    await mira.page.keyboard.type("A boat leaves the island at nine\nTea\nA view");
    const [list = ""] = await mira.selected();
    const placeOf = async (id: string) => (await mira.box(id)) ?? [];
    const topsNow = () => Promise.all(rows.map(async ({ id }) => (await placeOf(id))[1] ?? 0));
    // The free space between the new list's bottom and the highest of the rows; it is negative
    // while they overlap. An unknown box counts as zeros, which would look like plenty of room, so
    // the list's height has to be awaited before this is asked.
    async function room(): Promise<number> {
      const [, top = 0, , height = 0] = await placeOf(list);
      return Math.min(...(await topsNow())) - top - height;
    }
    await eventually(async () => (await placeOf(list))[3]).toBeGreaterThan(150);
    await eventually(room).toBeGreaterThan(0);
    await press(mira, "Escape", "Delete");
    // Frames are stored as fractions of the slide, whose height is 1080. Rounding takes off what
    // the division has left over, and the result is the top that each row began with.
    await eventually(topsNow).toEqual(rows.map(({ frame }) => Math.round(frame.yStart * 1080)));
  },
);

it("makes room below a new text as soon as it is made narrower", async () => {
  const below = text("paragraph", [100, 460, 1000, 51], "Nobody minds");
  const mira = await openEditor(ostrel, await createDeck(ostrel, [below]));
  await mira.page.getByTestId("title-bar-add-text-btn").click();
  await mira.page.getByTestId("title-bar-popover-text-item").getByText("Normal text").click();
  await mira.page.getByTestId("text-toolbar").waitFor();
  await mira.page.keyboard.press("ControlOrMeta+a");
  await mira.page.keyboard.type("The train waits an hour in the hills before breakfast");
  await mira.page.keyboard.press("Escape");
  // The narrow text wraps into many lines. The check of its bottom edge against 460 makes sure
  // that it really reaches the text below, as otherwise that would have no need to move.
  await mira.drag(mira.handle("right"), [-1450, 0]);
  const [, top = 0, , height = 0] = (await mira.box((await mira.selected())[0] ?? "")) ?? [];
  expect(top + height).toBeGreaterThan(460);
  expect((await mira.box(below.id))?.[1]).toBeGreaterThan(top + height);
});

/**
 * Adds a text through the menu and returns its id, leaving it open for writing. Each line is
 * pressed as one key, so it has to be a single character, and Enter after each leaves an empty
 * line at the end: "A", "B" gives three lines. With no lines given, nothing is typed.
 */
async function write(editor: Editor, ...lines: readonly string[]): Promise<BlockId> {
  await editor.page.getByTestId("title-bar-add-text-btn").click();
  await editor.page.getByTestId("title-bar-popover-text-item").getByText("Normal text").click();
  await editor.page.getByTestId("text-toolbar").waitFor();
  await press(editor, "ControlOrMeta+a", ...lines.flatMap((line) => [line, "Enter"]));
  return (await editor.selected())[0] ?? "";
}

it.each([
  { slide: "a slide with a headline", blocks: [text("headline-medium", [100, 110, 1720, 96], "What we mend next")] },
  { slide: "an empty slide", blocks: [] },
])("parts the texts that two people have added to $slide without hearing of each other", async ({ blocks }) => {
  const deck = await createDeck(ostrel, blocks);
  const [mira, jonas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];
  // The route handlers read this flag at each request, so setting it to false reconnects jonas
  // without removing the routes.
  let isCutOff = true;
  for (const path of ["**/push-transaction", "**/fetch-document-details"])
    await jonas.app.context.route(path, (route) => (isCutOff ? route.abort() : route.continue()));
  // The names follow the order of arrival: jonas writes first, but his text reaches the others
  // later, since his requests are aborted.
  const [later, first] = [await write(jonas, "A", "B"), await write(mira, "C")];
  const place = (await mira.box(first)) ?? [0, 0, 0, 0];
  // Neither editor knows of the other text, so both have chosen the same place for theirs.
  expect((await jonas.box(later))?.slice(0, 2)).toEqual(place.slice(0, 2));
  isCutOff = false;

  const below = expect.toSatisfy((top) => top >= place[1] + place[3]);
  // Both windows have to agree: the text that arrived later stands below, with the same left edge
  // and width, and the one that was there first hasn't moved at all.
  const bothShow = async (height: number) => {
    for (const editor of [mira, jonas]) {
      await eventually(() => editor.box(later)).toEqual([place[0], below, place[2], ...near([height])]);
      expect(await editor.box(first)).toEqual(place);
    }
  };
  // Three lines, A, B and the empty one, are about 154 high. Jonas's text is still open, so D and
  // another Enter make it four lines, 205.
  await bothShow(154);
  await press(jonas, "D", "Enter", "Escape");
  await bothShow(205);
  // One undo takes back all that was written and leaves a single line, the next one the text
  // itself. Parting the texts must not cost a step of its own, so jonas is at 0 in the end, and
  // mira keeps her two.
  await press(jonas, "ControlOrMeta+z");
  await bothShow(51);
  await press(jonas, "ControlOrMeta+z");
  await eventually(() => mira.box(later)).toBeUndefined();
  expect([await mira.box(first), await jonas.undoSteps(), await mira.undoSteps()]).toEqual([place, 0, 2]);
});

it("lets a colleague's new text make way for lines that were written before it was seen", async () => {
  const deck = await createDeck(ostrel, []);
  const [mira, jonas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];
  for (const path of ["**/push-transaction", "**/fetch-document-details"])
    await jonas.app.context.route(path, (route) => route.abort());
  const [later, first] = [await write(jonas, "A"), await write(mira)];
  const transactions = async () => (await deck.writer.details(deck.documentId)).documentDetails;
  // Jonas's pushes are aborted, so his text can't be one of these two. After this wait mira's
  // pushes are cut as well, and the lines that she types next stay in her window.
  await eventually(transactions).toHaveLength(2);
  await mira.app.context.route("**/push-transaction", (route) => route.abort());
  await press(mira, "C", "Enter", "D", "Enter");
  // Jonas is connected again, but mira isn't yet. Her window has to place his text below lines
  // that he can't know of.
  await jonas.app.context.unrouteAll();
  const [left = 0, top = 0, width = 0, height = 0] = (await mira.box(first)) ?? [];
  const below = expect.toSatisfy((y) => y >= top + height);
  await eventually(() => mira.box(later)).toEqual([left, below, width, ...near([102])]);
  await mira.app.context.unrouteAll();
  // Now her lines get out too, and his own window must come to the same place for his text.
  await eventually(() => jonas.box(later)).toEqual([left, below, width, ...near([102])]);
  await press(jonas, "B", "Enter", "Escape");
  for (const editor of [mira, jonas])
    await eventually(() => editor.box(later)).toEqual([left, below, width, ...near([154])]);
  // Writing and adding are two steps, and undoing them removes the text in both windows, although
  // it was moved in between.
  await press(jonas, "ControlOrMeta+z", "ControlOrMeta+z");
  for (const editor of [mira, jonas]) await eventually(() => editor.box(later)).toBeUndefined();
});

it("puts a shape beside the one that a colleague has added without hearing of it", async () => {
  const deck = await createDeck(ostrel, []);
  const [mira, jonas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];
  const add = async (editor: Editor) => {
    await editor.app.dispatch(["editor/insert-block", { type: "shape", shapeType: "ellipse" }]);
    return (await editor.selected())[0] ?? "";
  };
  for (const path of ["**/push-transaction", "**/fetch-document-details"])
    await jonas.app.context.route(path, (route) => route.abort());
  const [later, first] = [await add(jonas), await add(mira)];
  const [left = 0, top, width = 0, height] = (await mira.box(first)) ?? [];
  // Without a connection both ellipses get the same place, exactly on top of each other.
  expect(await jonas.box(later)).toEqual([left, top, width, height]);
  await jonas.app.context.unrouteAll();
  // Either side will do, as long as the distance between the left edges is more than the width, so
  // that a gap remains. Top and size stay as they were.
  const beside = expect.toSatisfy((x) => Math.abs(x - left) > width);
  for (const editor of [mira, jonas]) await eventually(() => editor.box(later)).toEqual([beside, top, width, height]);
  await press(jonas, "ControlOrMeta+z");
  await eventually(() => mira.box(later)).toBeUndefined();
  // One undo is enough for jonas: moving the shape aside has added no step to his list.
  expect([await mira.box(first), await jonas.undoSteps()]).toEqual([[left, top, width, height], 0]);
});

it("keeps texts apart that are made narrower together", async () => {
  const title = text("headline-small", [300, 400, 500, 40], "They run quietly");
  const words = text("paragraph", [300, 445, 500, 51], "No smoke");
  const card = shape("rectangle", [260, 200, 600, 600]);
  const editor = await openEditor(ostrel, await createDeck(ostrel, [card, title, words]));
  await editor.app.dispatch(["editor/select", { blocks: [card.id, title.id, words.id] }]);
  // The card spans the selection, which goes from 600 to 600 - 390 = 210 wide. The title wraps and
  // outgrows the 5 units that lay between it and the words.
  await editor.drag(editor.handle("right"), [-390, 0]);
  const [[, top = 0, , height = 0] = [], [, lower = 0] = []] = [await editor.box(title.id), await editor.box(words.id)];
  expect(height).toBeGreaterThan(60);
  expect(lower).toBeGreaterThanOrEqual(top + height);
});

it("lets a new text make way for a headline that is made larger with it", async () => {
  const headline = text("headline-medium", [100, 110, 1720, 96], "What we mend next");
  const mira = await openEditor(ostrel, await createDeck(ostrel, [headline]));
  await mira.page.getByTestId("title-bar-add-text-btn").click();
  await mira.page.getByTestId("title-bar-popover-text-item").getByText("Normal text").click();
  await mira.page.getByTestId("text-toolbar").waitFor();
  await mira.page.keyboard.press("Escape");
  // After Escape the new text is no longer written in but still selected, which is how its id is
  // found.
  const [added = ""] = await mira.selected();
  // Both texts grow in each step. The headline's own growth has to push the new text down, even
  // though that one is being changed at the same time.
  for (let step = 0; step < 6; step++) await mira.app.dispatch(["editor/step-font-size", [headline.id, added], 1]);
  const [, top = 0, , height = 0] = (await mira.box(headline.id)) ?? [];
  expect(height).toBeGreaterThan(110);
  expect((await mira.box(added))?.[1]).toBeGreaterThanOrEqual(top + height);
});

it("takes a video by its middle, where the button that plays it stands", async () => {
  const sources = [{ type: "mux", playbackId: demoVideos.viaduct.playbackId }] as const;
  const film = block("video", [500, 300, 800, 450], { sources, muted: true });
  const mira = await openEditor(ostrel, await createDeck(ostrel, [film]));
  const paused = () =>
    mira
      .block(film.id)
      .locator("video")
      .evaluate((video: HTMLVideoElement) => video.paused);
  await mira.block(film.id).getByTestId("video-play-button").waitFor();
  // The drag begins on the play button, in the middle of the video. It has to move the block and
  // must not count as a press on the button, so the video is still paused.
  await mira.drag(mira.block(film.id), [100, 50], ["Control"]);
  expect([await mira.box(film.id), await paused()]).toEqual([near([600, 350, 800, 450]), true]);

  await mira.click([100, 100]);
  // A plain click on the same spot does both: it selects the block and starts the video.
  await mira.click(mira.block(film.id));
  expect(await mira.selected()).toEqual([film.id]);
  await eventually(paused).toBe(false);
});

it("takes a block back from beside the slide, while the panel tells where it is", async () => {
  const box = shape("rectangle", [200, 700, 200, 200]);
  const mira = await openEditor(ostrel, await createDeck(ostrel, [box]));
  // The top goes from 700 to 1100, which is past the slide's height of 1080, so the whole block
  // lies outside.
  await mira.drag([300, 800], [0, 400], ["Control"]);
  await mira.click([100, 100]);
  await eventually(() => mira.selected()).toEqual([]);
  await mira.startDrag([300, 1200], [0, -700]);
  // Read while the button is still down: the field has to show 1100 - 700 = 400 during the drag
  // and not just after it.
  await eventually(async () => [Number(await mira.page.locator("#panel-layout-y").inputValue())]).toEqual(
    near([400], 4),
  );
  await mira.page.mouse.up();
  expect(await mira.box(box.id)).toEqual(near([200, 400, 200, 200], 4));
});

it("opens by a double click what lies in a group, and only selects a shape without words", async () => {
  const [words, star] = [text("paragraph", [0, 0, 500, 48], "Night"), shape("star", [600, 0, 300, 300])];
  // Frames in a group count from the group's corner. The members here fill 900 by 700, the same as
  // the group, so nothing is scaled, and the star is found at 200 + 600 = 800.
  const table = tableOf([["Brack", "Inch"]], { frame: frameAt([0, 100, 560, 100]) });
  const { frame: _, ...bars } = newChartBlock("bar", [["Jan", "3"]]);
  const chart = block("chart", [0, 400, 800, 300], bars);
  const card = group([200, 200, 900, 700], [words, star, table, chart]);
  const mira = await openEditor(ostrel, await createDeck(ostrel, [card]));
  const { keyboard } = mira.page;
  await mira.click(mira.block(star.id), { count: 2 });
  expect(await mira.selected()).toEqual([star.id]);
  // The words' frame ends at 700, so this lies to the right of "Night" and puts the caret at its
  // end.
  await mira.click([690, 224], { count: 2 });
  await keyboard.type(" train");
  await mira.block(words.id).getByText("Night train").waitFor();
  await mira.click([100, 100]);
  await mira.click(cell(mira, 0, 1), { count: 2 });
  await keyboard.type("es");
  await mira.block(table.id).getByText("Inches").waitFor();
  await mira.click([100, 100]);
  // The chart covers 200 to 1000 and 600 to 900 on the slide. The double click opens its data
  // grid, and the chart stays the selected block.
  await mira.click([600, 750], { count: 2 });
  await mira.page.getByTestId("data-grid-cursor").waitFor();
  expect(await mira.selected()).toEqual([chart.id]);
});

it("opens by a double click the words that a line's wide reach covers, and leaves the line its own", async () => {
  const below = text("paragraph", [200, 200, 900, 52], "Bread");
  const line = shape("marker-line", [200, 246, 900, 4], { rotation: 0 });
  const editor = await openEditor(ostrel, await createDeck(ostrel, [below, line]));
  // The click is 16 above the line and within the text's frame, to the right of the word. The line
  // lies on top, but the words have to win here, and the caret goes to their end.
  await editor.click([400, 230], { count: 2 });
  await press(editor, ..."s");
  await bodyOf(editor, below.id).toBe("<p>Breads</p>");
  await press(editor, "Escape", "Escape");
  // This one is on the line itself, between 246 and 250, so it selects the line and opens nothing,
  // though the text's frame reaches down to 252.
  await editor.click([700, 248], { count: 2 });
  expect([await editor.selected(), await editor.app.sub("editor/editing-block")]).toEqual([[line.id], undefined]);
});

it("opens by a double click the words that lie under a handle", async () => {
  const [title, below] = [
    text("headline-small", [200, 200, 900, 51], "Rye"),
    text("paragraph", [200, 312, 900, 52], "Bread for all who are up early in the old town"),
  ];
  const editor = await openEditor(ostrel, await createDeck(ostrel, [title, below]));
  await editor.click([220, 240], { count: 2 });
  await press(editor, ..."s", "Escape");
  // The title is still selected after Escape, and its rotation handle hangs over the text below.
  // The place comes from the browser in screen pixels, so the page's mouse is used directly and
  // not the editor's `click`.
  const box = await editor.page.locator(".rotation-handler").boundingBox();
  const [x, y] = [(box?.x ?? 0) + (box?.width ?? 0) / 2, (box?.y ?? 0) + (box?.height ?? 0) / 2];
  await editor.page.mouse.dblclick(x, y);
  await press(editor, "End", ..."!");
  await bodyOf(editor, below.id).toBe("<p>Bread for all who are up early in the old town!</p>");
});

it("opens by a double click the words that the empty part of another text's frame covers", async () => {
  const words = text("paragraph", [200, 900, 900, 52], "In practice");
  const footer = text("small-text", [100, 890, 1200, 80], "Us");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [words, footer]));
  // The footer's frame covers these words, but its own "Us" stands far to the left. The click has
  // to go through the empty part, while one at (115, 910) opens the footer itself.
  await editor.click([280, 925], { count: 2 });
  await press(editor, "End", ..."s");
  await bodyOf(editor, words.id).toBe("<p>In practices</p>");
  await press(editor, "Escape", "Escape");
  await editor.click([115, 910], { count: 2 });
  await press(editor, "End", ..."ed");
  await bodyOf(editor, footer.id).toBe("<p>Used</p>");
});

it("lets somebody write on while a colleague groups, and deletes no slide for a text that has gone", async () => {
  const [words, star] = [text("paragraph", [200, 200, 900, 48], "Night"), shape("star", [1300, 600, 300, 300])];
  const deck = await createDeck(ostrel, [words, star], [], []);
  const [mira, jonas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];
  const { keyboard } = mira.page;
  const writing = mira.page.locator("#read-layer .ProseMirror:focus");
  await mira.click([1000, 220], { count: 2 });
  await writing.waitFor();
  await keyboard.type(" train");
  await jonas.block(words.id).getByText("Night train").waitFor();
  // The rectangle reaches to (1560, 860) and touches both blocks, so Control+g puts them in one
  // group while mira's caret is in the text.
  await jonas.drag([60, 60], [1500, 800]);
  await jonas.page.keyboard.press("Control+g");
  await eventually(() => mira.children()).toHaveLength(1);
  await writing.waitFor();
  await keyboard.type("s");
  await jonas.block(words.id).getByText("Night trains").waitFor();

  // First the text goes from under her keys, then the slide.
  for (const [shown, slides] of [deck.slideIds, deck.slideIds.slice(1)].entries()) {
    await jonas.page.keyboard.press("Backspace");
    await eventually(() => mira.app.sub("editor/current-slide")).toMatchObject({
      id: deck.slideIds[shown],
      children: [],
    });
    if (shown === 0) await mira.page.getByText("Somebody has deleted what you were working on.").waitFor();
    // These keys were meant for the text that has gone. If they were taken as shortcuts, each of
    // them could delete the slide that she is on.
    for (const key of ["Backspace", "Control+x"]) await keyboard.press(key);
    expect(await mira.app.sub("document/slide-ids")).toEqual(slides);
  }
  // Escape ends this protection. The next Backspace is a shortcut again and deletes the slide,
  // which leaves one of the three.
  await keyboard.press("Escape");
  await keyboard.press("Backspace");
  await eventually(() => mira.app.sub("document/slide-ids")).toEqual(deck.slideIds.slice(2));
});

it("lets somebody write on while a colleague deletes her slide and takes that back without a network", async () => {
  const words = text("paragraph", [200, 200, 900, 48], "Night");
  const deck = await createDeck(ostrel, [words], []);
  const [mira, jonas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];
  await mira.click([1000, 220], { count: 2 });
  await press(mira, "End", ..." train");
  await jonas.block(words.id).getByText("Night train").waitFor();

  // Jonas still receives what others do, but his own changes stay with him until the route is
  // removed.
  await jonas.app.context.route("**/push-transaction", (route) => route.abort());
  await press(jonas, "Delete");
  await eventually(() => jonas.app.sub("document/slide-ids")).toEqual(deck.slideIds.slice(1));
  await press(jonas, "ControlOrMeta+z");
  await eventually(() => jonas.app.sub("document/slide-ids")).toEqual(deck.slideIds);
  await jonas.app.context.unrouteAll();
  // The deletion and its undo go out after the reconnection. Mira writes on once the server has
  // more than three transactions, and her caret must have outlived both.
  await eventually(async () => (await deck.writer.details(deck.documentId)).documentDetails.length).toBeGreaterThan(3);
  await press(mira, ..."s to the sea");
  await jonas.block(words.id).getByText("Night trains to the sea").waitFor();
});

it.each([
  ["an empty shape", shape("rectangle", [200, 200, 300, 300])],
  ["a table with a chosen cell", tableOf([["Night"], ["train"]])],
])("takes nothing for a shortcut that was to be written in %s, which a colleague deletes", async (_, block) => {
  const deck = await createDeck(ostrel, [block]);
  const [mira, jonas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];
  for (const editor of [mira, jonas]) await editor.click([250, 230]);
  // The first click selects the table, and a second one on the same spot chooses a cell in it.
  if (block.type === "table") await mira.click([250, 230]);
  await jonas.page.keyboard.press("Delete");
  await mira.page.getByText("Somebody has deleted what you were working on.").waitFor();
  // The words contain an "s", which is the shortcut for the shape menu. No menu may open and no
  // slide may go.
  await press(mira, ..."New seats");
  expect(await mira.app.sub("document/slide-ids")).toEqual(deck.slideIds);
  expect(await mira.app.sub("popover/open-name")).toBeUndefined();
  // After Escape the same letter does open the menu, which proves that the keys before it were
  // held back and not simply without effect.
  await press(mira, "Escape", "s");
  await eventually(() => mira.app.sub("popover/open-name")).toBe("title-bar/shape-popover");
});

it("lets somebody drag on while a colleague groups what she drags", async () => {
  const [box, star] = [shape("rectangle", [200, 200, 200, 200]), shape("star", [1300, 600, 300, 300])];
  const deck = await createDeck(ostrel, [box, star]);
  const [mira, jonas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];
  await mira.startDrag([300, 300], [100, 40]);
  await jonas.app.dispatch(["editor/select-all"]);
  await jonas.page.keyboard.press("Control+g");
  await eventually(() => mira.children()).toHaveLength(1);
  // The distance still counts from the first grip at (300, 300): the pointer is now 200 to the
  // right and 100 down, so the box ends at (400, 300), although it has become a member of a group
  // in the meantime.
  await mira.moveTo([500, 400]);
  await mira.page.mouse.up();
  await eventually(() => jonas.box(box.id)).toEqual([400, 300, 200, 200]);
  expect([await jonas.box(star.id), mira.app.errors]).toEqual([[1300, 600, 300, 300], []]);
});

it("lets somebody follow another from slide to slide", async () => {
  const deck = await createDeck(ostrel, [], []);
  const [mira, jonas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];
  const clientId = await mira.app.state((db) => db.sources.clientId);
  // Jonas has to know of mira's window and its slide before he can follow it, so her presence is
  // awaited first.
  await eventually(() => jonas.app.sub("presence/user", clientId)).toMatchObject({ slideId: deck.slideIds[0] });
  await jonas.app.dispatch(["presence/follow", clientId, deck.slideIds[0] ?? ""]);
  await mira.page.keyboard.press("ArrowDown");
  await eventually(() => jonas.app.sub("editor/current-slide-id")).toBe(deck.slideIds[1]);
  await jonas.page.locator(".follow-badge").click();
  await jonas.page.locator(".follow-frame").waitFor({ state: "detached" });
});

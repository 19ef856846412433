// @vitest-environment happy-dom
// The canvas is 1920 px wide here, so the pointer's way is in px of the slide.
import "app/editor/operations/fx/images";
import type { Gesture, Handle, Modifiers, Pointer } from "app/editor/canvas/interaction";
import { endPoint } from "app/editor/canvas/line-ends";
import { handlePoint, originOf } from "app/editor/canvas/transform";
import { editorState } from "app/editor/db";
import {
  block,
  boxOf,
  colleagueDoes,
  group,
  openEditor,
  order,
  otherSlideId,
  placed,
  run,
  select,
  selected,
  slideId,
  undoSteps,
} from "app/editor/operations/fixtures";
import "app/frame/page/fx";
import "store/timers";
import { center, type Point, rotatePoint, rotateVector, roundTo, scalePoint, scaleRect } from "lib/geometry";
import { imageCropRect } from "model/block/image";
import { id } from "model/entities/fixtures";
import type { Block, ImageBlock, Op, TextBlock } from "model/types";
import { html } from "playground/stories/slides/samples";
import type { AppEvent } from "store/registry";
import { getState } from "store/state";
import { readSub } from "store/subs";
import { describe, expect, it } from "vitest";

type Keys = Partial<Modifiers>;

/**
 * All keys are up unless given.
 */
const at = ([x, y]: Point, keys?: Keys): Pointer => ({ x, y, shift: false, alt: false, mod: false, ...keys });
/**
 * Presses at the origin, so the way is also the place of the pointer, and stops with the pointer
 * still down.
 */
const begin = (gesture: Gesture, way: Point, keys?: Keys): AppEvent[] => [
  ["interaction/start", gesture, at([0, 0])],
  ["interaction/update", at(way, keys)],
];
/**
 * Ends without a pointer, so the release counts where the update left off, with the same keys.
 */
const drag = (gesture: Gesture, way: Point, keys?: Keys) => run(...begin(gesture, way, keys), ["interaction/end"]);
const moving: Gesture = { mode: "moving" };
const resizing = (handle: Handle, ...numbers: number[]): Gesture => ({
  mode: "resizing",
  ids: numbers.map(id),
  handle,
});
const bottomRight: Handle = { x: "xEnd", y: "yEnd" };
/**
 * Frames hold shares of the slide's width and height; this gives px. Adding 0 turns -0 into 0,
 * which toEqual would tell apart.
 */
const px = (point: Point) => scalePoint(point, 1920).map((value) => roundTo(value, 2) + 0);
/**
 * Turns the point about the middle of the block, to where it is drawn.
 */
const onScreen = ({ frame, rotation = 0 }: Block, point: Point) => px(rotatePoint(point, center(frame), rotation));
/**
 * Guides are given as shares too: one at 600 px reads "left 0.3125".
 */
const guides = () => readSub("canvas/guides").map(({ line, position }) => `${line} ${roundTo(position, 4)}`);
const removal = (number: number): Op => ({
  op: "delete-after",
  entity: slideId,
  attribute: "children",
  value: id(number),
});

async function deletedByColleague(): Promise<void> {
  // The hover itself doesn't matter. An event has to run for the hook in selection.ts to notice
  // the changed slide.
  colleagueDoes(removal(5));
  await run(["editor/hover-image"]);
}

describe("moving", () => {
  const open = () => openEditor([block(5, [300, 300, 100, 100]), block(2, [600, 700, 200, 50])]);

  // Block 2 has its left edge at 600. A way of 292 brings block 5 to 592, 8 px off, and it snaps;
  // with 291 it is 9 px off and stays. Mod turns snapping off. With [606, 193] the middle of the
  // block comes to 956 and 543, near the slide's 960 and 540, so both snap. Shift keeps to the
  // longer direction, here across, so the top stays at 300.
  it.each<[Point, Keys, number[], string[]]>([
    [[50, 30], {}, [350, 330], []],
    [[292, 30], {}, [600, 330], ["left 0.3125"]],
    [[291, 30], {}, [591, 330], []],
    [[292, 30], { mod: true }, [592, 330], []],
    [[606, 193], {}, [910, 490], ["center 0.5", "middle 0.5"]],
    [[292, 186], { shift: true }, [600, 300], ["left 0.3125"]],
  ])("by %j with %j ends at %j", async (way, keys, corner, lines) => {
    open();
    await run(select(5), ...begin(moving, way, keys));
    // While the pointer is down there are guides but no edit; after the release it is the other
    // way round.
    expect([guides(), undoSteps()]).toEqual([lines, 0]);
    await run(["interaction/end"]);
    expect([boxOf(5).slice(0, 2), guides(), undoSteps()]).toEqual([corner, [], 1]);
  });

  it("leaves the original with Alt, selects the copy, and stores nothing when it snaps back", async () => {
    open();
    await run(select(5));
    await drag(moving, [50, 30], { alt: true });
    const [copy = 0] = selected();
    expect([boxOf(5), boxOf(copy), order(), undoSteps()]).toEqual([
      [300, 300, 100, 100],
      [350, 330, 100, 100],
      [5, 2, copy],
      1,
    ]);
    // The copy is selected now and goes 80 px away and back. The zero delta stores nothing, so the
    // one step is that of the copy.
    await run(...begin(moving, [80, 0]), ["interaction/end", at([0, 0])]);
    expect(undoSteps()).toBe(1);
  });

  it.each<[string, () => Promise<void>, number[]]>([
    ["Escape", () => run(["editor/escape"]), [5]],
    ["undo", () => run(["history/undo"]), [5]],
    ["another slide", () => run(["slide/set-current", otherSlideId]), []],
    ["its deletion by a colleague", deletedByColleague, []],
  ])("is given up on %s, whatever the pointer does then", async (_, interrupt, selection) => {
    open();
    await run(select(2));
    // A stored move of block 2 comes first, so that undo has something it could wrongly take back.
    // The one step must still be there at the end.
    await drag(moving, [0, 30]);
    await run(select(5), ...begin(moving, [292, 30]));
    await interrupt();
    // The gesture is gone by now, so neither the update nor the release may do anything.
    await run(["interaction/update", at([90, 90])], ["interaction/end"]);
    expect(editorState(getState())).toMatchObject({ mode: "idle", gesture: undefined, guides: [] });
    expect([editorState(getState())?.preview, selected(), undoSteps()]).toEqual([{}, selection, 1]);
  });

  // The area reaches from -500 to 2100 across and from -100 to 1200 down. A pointer at -900 is
  // outside, and the drop is given up. At [-350, -150] it is outside as well, but the block still
  // covers the slide from 0 to 50. At [-450, 900] it is inside, so the block may lie wholly off
  // the slide.
  it.each<[string, Point, Keys, number[]]>([
    ["in the slide list is given up", [-900, 0], {}, [300, 300]],
    ["there with Alt leaves no copy", [-900, 0], { alt: true }, [300, 300]],
    ["there stays where a part of it is still on the slide", [-350, -150], { mod: true }, [-50, 150]],
    ["beside the slide stays", [-450, 900], { mod: true }, [-150, 1200]],
  ])("a drop %s", async (_, way, keys, corner) => {
    open();
    await run(select(5), ["editor/area-resized", { left: -500, top: -100, width: 2600, height: 1300 }]);
    await drag(moving, way, keys);
    expect([boxOf(5).slice(0, 2), order()]).toEqual([corner, [5, 2]]);
  });

  // The text runs from 100 to 1820, where the margin is. Moved by 800 it starts at 900 and is cut
  // to 920. Moved by 90 it ends at 1910, still on the slide. Moved by 1600 only 120 px would be
  // left, so it keeps its width.
  it.each<[string, Partial<TextBlock>, number, number[]]>([
    ["to the right ends at the margin", {}, 800, [900, 920]],
    ["that still ends on the slide keeps its width", {}, 90, [190, 1720]],
    ["too near to the edge for more words does, too", {}, 1600, [1700, 1720]],
    ["that is centred does, too", { textAlign: "center" }, 800, [900, 1720]],
    ["that is turned does, too", { rotation: 10 }, 800, [900, 1720]],
  ])("a text %s", async (_, own, way, place) => {
    openEditor([block(5, [100, 300, 1720, 54], { type: "text", body: html("<p>We need</p>"), ...own })]);
    await run(select(5));
    await drag(moving, [way, 0], { mod: true });
    expect([boxOf(5)[0], boxOf(5)[2], undoSteps()]).toEqual([...place, 1]);
  });

  // From 960 to the margin at 1820 there are 860 px. From 1800 only 20 would be left, so the text
  // starts at 1820 - 288 = 1532.
  it.each([
    ["where it is clicked", 960, [960, 860]],
    ["earlier when there is no room for words", 1800, [1532, 288]],
  ])("a new text begins %s, and ends at the margin", async (_, x, place) => {
    openEditor([]);
    await run(["interaction/insert-on-click", "text"], ["canvas/click", { x: x / 1920, y: 0.5 }, at([0, 0])]);
    expect([boxOf(900)[0], boxOf(900)[2]]).toEqual(place);
  });

  it("is not taken over by a picture that arrives meanwhile", async () => {
    const picture = { url: "https://example.com/sun.png", aspectRatio: 2, late: true };
    open();
    await run(select(5), ...begin(moving, [40, 40], { mod: true }), ["editor/insert-image", picture]);
    // Read before the release, to show that ending the drag leaves the picture where it arrived.
    const arrived = boxOf(900);
    await run(["interaction/end", at([70, 70], { mod: true })]);
    expect([boxOf(5).slice(0, 2), boxOf(900), selected()]).toEqual([[370, 370], arrived, [5]]);
  });

  it("keeps what a colleague changes meanwhile, and goes on with what is left", async () => {
    open();
    await run(select(5, 2), ...begin(moving, [50, 30]));
    // One of the two dragged blocks goes and the other changes its opacity. The release must move
    // what is left without writing back the old opacity.
    colleagueDoes(removal(2), { op: "set", entity: id(5), attribute: "opacity", value: 0.5 });
    await run(["interaction/end"]);
    expect([boxOf(5), placed(5).opacity, order(), selected()]).toEqual([[350, 330, 100, 100], 0.5, [5], [5]]);
  });
});

describe("resizing", () => {
  const handles: Handle[] = [{ x: "xStart" }, { y: "yEnd" }, bottomRight, { x: "xStart", y: "yEnd" }];
  // A negative width means mirrored: 1100 with -400 runs from 1100 back to 700.
  const shapes = {
    turned: () => [block(5, [700, 400, 400, 200], { rotation: 30 })],
    "mirrored and turned": () => [block(5, [1100, 400, -400, 200], { rotation: 200 })],
    "in a turned, mirrored group": () => [
      group(9, [1200, 300, -700, 400], [block(5, [0, 100, 400, 200], { rotation: 15 }), block(2, [600, 0, 100, 400])], {
        rotation: 70,
      }),
    ],
  };

  it.each(Object.entries(shapes).flatMap(([name, make]) => handles.map((handle) => [name, handle, make] as const)))(
    "%s, by %j: the opposite side stays and the handle follows",
    async (_, handle, make) => {
      openEditor(make());
      // Only the group holds a block 2; elsewhere the neighbour is undefined both before and
      // after.
      const [before, neighbour] = [placed(5), placed(2) && boxOf(2)];
      // The way is turned along with the block, so it runs along the block's own sides. A handle
      // on one side only gets no way across it.
      const way = rotateVector([handle.x ? 37 : 0, handle.y ? -21 : 0], before.rotation ?? 0);
      await run(select(5));
      await drag(resizing(handle, 5), way);
      const after = placed(5);
      const [x = 0, y = 0] = onScreen(before, handlePoint(before.frame, handle));
      const [movedX = 0, movedY = 0] = onScreen(after, handlePoint(after.frame, handle));
      // The point opposite the handle must be drawn where it was, even though a new size moves the
      // middle about which the block turns.
      expect(onScreen(after, originOf(after.frame, handle, false))).toEqual(
        onScreen(before, originOf(before.frame, handle, false)),
      );
      // The points are rounded to hundredths of a px, hence the small tolerance.
      expect(Math.hypot(movedX - x - way[0], movedY - y - way[1])).toBeLessThan(0.03);
      expect([placed(2) && boxOf(2), undoSteps()]).toEqual([neighbour, 1]);
    },
  );

  // Alt adds the 100 px on both sides, and Shift keeps 2 to 1, so a width of 500 gets a height of
  // 250 about the same middle. 450 px to the left goes 50 beyond the fixed edge and turns the
  // block over, and a width of 0.1 is raised to 1. The way [-20, 40] is at right angles to the
  // diagonal and changes nothing with Shift. With 294 the right edge comes to 994 and snaps to
  // 1000, the right edge of block 2.
  it.each<[Handle, Point, Keys, number[]]>([
    [{ x: "xEnd" }, [100, 50], {}, [300, 300, 500, 200]],
    [{ x: "xEnd" }, [100, 0], { alt: true }, [200, 300, 600, 200]],
    [{ x: "xEnd" }, [100, 0], { shift: true }, [300, 275, 500, 250]],
    [{ x: "xEnd" }, [-450, 0], {}, [250, 300, 50, 200]],
    [{ x: "xEnd" }, [-399.9, 0], {}, [300, 300, 1, 200]],
    [bottomRight, [-20, 40], { shift: true }, [300, 300, 400, 200]],
    [bottomRight, [294, 50], {}, [300, 300, 700, 250]],
    [bottomRight, [294, 50], { mod: true }, [300, 300, 694, 250]],
    [bottomRight, [294, 147], { shift: true }, [300, 300, 700, 350]],
  ])("%j by %j with %j gives %j", async (handle, way, keys, box) => {
    openEditor([block(5, [300, 300, 400, 200]), block(2, [900, 800, 100, 100])]);
    await run(select(5));
    await drag(resizing(handle, 5), way, keys);
    expect(boxOf(5)).toEqual(box);
  });

  // Turned by 180 degrees, the xEnd side is drawn on the left, at 700. The way takes it to 585,
  // near block 2's left edge at 580, which is 0.3021 of the width. The guide shows, but the edge
  // stays at 585.
  it.each<[Keys, string[]]>([
    [{}, ["left 0.3021"]],
    [{ mod: true }, []],
  ])(
    "what is turned is shown what its drawn edge comes near to, and stays with the pointer, with %j",
    async (keys, lines) => {
      openEditor([block(5, [700, 300, 200, 200], { rotation: 180 }), block(2, [580, 800, 100, 100])]);
      await run(select(5), ...begin(resizing({ x: "xEnd" }, 5), [-115, 0], keys));
      expect(guides()).toEqual(lines);
      await run(["interaction/end"]);
      expect(boxOf(5)).toEqual([585, 300, 315, 200]);
    },
  );

  // Together they cover 400 by 200 px, and the way makes that 600 by 300, a factor of 1.5. Block 5
  // grows to 150. The group's corner goes from 300 to 450 px off the left edge, thus to 650, but
  // the group stays 100 wide.
  it("scales several evenly by a corner; a group keeps its size, what is locked its place", async () => {
    const members = [block(11, [0, 0, 40, 100]), block(12, [60, 0, 40, 100])];
    const locked = block(2, [400, 200, 50, 50], { lock: { type: "position" } });
    openEditor([block(5, [200, 200, 100, 100]), locked, group(3, [500, 300, 100, 100], members)]);
    await run(select(5, 2, 3));
    await drag(resizing(bottomRight, 5, 2, 3), [200, 100], { mod: true });
    expect([5, 2, 3].map(boxOf)).toEqual([
      [200, 200, 150, 150],
      [400, 200, 50, 50],
      [650, 350, 100, 100],
    ]);
  });
});

// The line runs from [300, 300] to [500, 300] and is 6 px thick. A rise of 5 px is levelled while
// the length stays, and √(300² + 5²) gives 300.04. With Shift the end at [480, 540] is 300 px away
// and swings to upright. Alt moves the other end the opposite way. In the last row 794 snaps to
// the left edge of block 2 at 800.
it.each<["xStart" | "xEnd", Point, Keys, number[], number[]]>([
  ["xEnd", [100, -5], {}, [300, 300], [600.04, 300]],
  ["xEnd", [100, -50], {}, [300, 300], [600, 250]],
  ["xStart", [-50, 40], {}, [250, 340], [500, 300]],
  ["xEnd", [-20, 240], { shift: true }, [300, 300], [300, 600]],
  ["xEnd", [50, 60], { alt: true }, [250, 240], [550, 360]],
  ["xEnd", [294, 100], {}, [300, 300], [800, 400]],
])("a line's %s by %j with %j runs from %j to %j", async (end, way, keys, from, to) => {
  openEditor([block(5, [300, 297, 200, 6], { shapeType: "marker-line" }), block(2, [800, 800, 100, 100])]);
  await run(select(5));
  await drag({ mode: "line-end", id: id(5), end }, way, keys);
  expect([px(endPoint(placed(5), "xStart")), px(endPoint(placed(5), "xEnd")), boxOf(5)[3]]).toEqual([from, to, 6]);
});

// The mirrored case shows that crop and pan follow the picture as it is drawn, and not the signs
// in its frame.
describe.each<[string, number, number]>([
  ["upright", 400, 0],
  ["mirrored and turned", -400, 40],
])("an image, %s", (_, width, rotation) => {
  async function open(): Promise<void> {
    // In a frame of 400 by 400 a picture twice as wide as high covers 800 by 400, and the scale
    // makes that 1200 by 600.
    const image = { type: "image", url: "https://example.org/a.png", imageRatio: 2, scale: 1.5, rotation } as const;
    openEditor([block(5, [800, 300, width, 400], image)]);
    await run(["editor/edit-block", id(5)]);
  }
  /** Middle and width of the whole picture on the slide. */
  function picture(): number[] {
    // Works in px, then turns the middle back into shares of 1920 and 1080 for onScreen.
    const image = placed(5) as ImageBlock;
    const [x, y, across, down] = imageCropRect(
      { ...image, frame: scaleRect(image.frame, 1920) },
      { mirrorFocalPoint: true },
    );
    return [...onScreen(image, [(x + across / 2) / 1920, (y + down / 2) / 1080]), roundTo(across, 2)];
  }

  it("stands still while its frame is cropped, which ends at its edge", async () => {
    await open();
    const before = picture();
    await drag(
      { mode: "cropping", id: id(5), handle: { x: "xStart", y: "yEnd" } },
      rotateVector([Math.sign(width) * 150, 999], rotation),
    );
    // The width loses 150 of its 400 px. Downwards the picture reaches 100 px beyond the frame, so
    // the way of 999 ends at a height of 500.
    expect([picture(), boxOf(5).slice(2)]).toEqual([before, [250, 500]]);
  });

  it("follows the pointer under a frame that stands still", async () => {
    await open();
    const [[x = 0, y = 0, size], box] = [picture(), boxOf(5)];
    await drag({ mode: "panning", id: id(5) }, [30, -20]);
    expect([picture(), boxOf(5)]).toEqual([[x + 30, y - 20, size], box]);
  });
});

describe("swapping", () => {
  const open = () =>
    openEditor([block(5, [200, 300, 100, 100]), block(2, [500, 300, 200, 150]), block(3, [1000, 300, 100, 100])]);

  it("keeps the shared top and the outer edges, and exchanges the order", async () => {
    open();
    await run(select(5), ["swap/with-neighbour", "right"]);
    // The pair reaches from 200 to 700. Block 2 now begins at 200 and block 5 ends at 700, so it
    // begins at 600.
    expect([boxOf(5), boxOf(2), order(), undoSteps()]).toEqual([
      [600, 300, 100, 100],
      [200, 300, 200, 150],
      [2, 5, 3],
      1,
    ]);
    // Nothing lies above, so there is no neighbour and no second step.
    await run(["swap/with-neighbour", "up"]);
    expect(undoSteps()).toBe(1);
  });

  it("takes another card for a card, and not the picture that lies on it", async () => {
    const cards = [block(2, [200, 300, 200, 150]), block(3, [600, 300, 200, 150])];
    openEditor([...cards, block(5, [220, 320, 50, 50]), block(6, [610, 320, 50, 50])]);
    await run(select(2), ["swap/with-neighbour", "right"]);
    // The cards change places, while the small pictures stay at 220 and 610 although a card lay
    // under each.
    expect([2, 3, 5, 6].map((one) => boxOf(one)[0])).toEqual([600, 200, 220, 610]);
    await run(select(5), ["swap/with-neighbour", "right"]);
    expect([5, 6].map((one) => boxOf(one)[0])).toEqual([610, 220]);
  });

  it("isn't undone by half when a colleague has moved one of the two since", async () => {
    open();
    await run(select(5), ["swap/with-neighbour", "right"]);
    const { frame } = placed(2);
    // Moves block 2 down by a tenth of the slide's height after the swap.
    const value = { ...frame, yStart: frame.yStart + 0.1, yEnd: frame.yEnd + 0.1 };
    colleagueDoes({ op: "set", entity: id(2), attribute: "frame", oldValue: frame, value });
    await run(["history/undo"]);
    // Undo would have to overwrite the colleague's move to restore block 2, so both blocks stay
    // swapped.
    expect([boxOf(5)[0], boxOf(2)[0]]).toEqual([600, 200]);
  });

  it("goes from one to the next in a drag, as one edit, and stores nothing after the way back", async () => {
    open();
    const swapping: Gesture = { mode: "swapping", id: id(5) };
    await run(
      select(5),
      ...begin(swapping, [350, 0]),
      ["interaction/update", at([220, 0])],
      ["interaction/end", at([20, 0])],
    );
    // The drag reached block 2 and came back, so no edit is left.
    expect([boxOf(5)[0], undoSteps()]).toEqual([200, 0]);
    await run(...begin(swapping, [350, 0]), ["interaction/end", at([800, 0])]);
    // Block 5 passes block 2 and then block 3. The first swap puts 2 at 200 and 5 at 600, the
    // second puts 3 at 600 and 5 at 1000, and both make one undo step.
    expect([[5, 2, 3].map((one) => boxOf(one)[0]), order(), undoSteps()]).toEqual([[1000, 200, 600], [2, 3, 5], 1]);
  });
});

it("selects by a rectangle what it really touches, and gives the selection back on Escape", async () => {
  // Drawn at 45 degrees, the bar runs from about [459, -31] to [741, 251].
  const slanted = block(2, [400, 100, 400, 20], { rotation: 45 });
  openEditor([
    block(5, [100, 100, 100, 100]),
    slanted,
    block(3, [250, 150, 50, 50], { lock: { type: "position" } }),
    block(4, [0, 900, 9, 9]),
  ]);
  const area: Gesture = { mode: "selecting-area", slide: { xStart: 0, xEnd: 1920, yStart: 0, yEnd: 1080 } };
  // The rectangle covers 150 to 550 across and 190 to 300 down. It overlaps the box around the
  // slanted bar, but at 550 the bar is still at about 60, so it isn't touched. The locked block 3
  // is touched and yet left out.
  await run(select(4), ["interaction/start", area, at([150, 300])], ["interaction/update", at([550, 190])]);
  expect(selected()).toEqual([5]);
  // Widened to 750 the rectangle meets the lower end of the bar, and Shift adds to block 4, which
  // was selected before.
  await run(["interaction/update", at([750, 190], { shift: true })]);
  expect(selected()).toEqual([4, 5, 2]);
  await run(["editor/escape"]);
  expect([selected(), undoSteps()]).toEqual([[4], 0]);
});

it("places a block in an area upright, and mirrored as it was", async () => {
  openEditor([block(5, [500, 300, -200, 100], { rotation: 30, cornerRadius: 0.5 })]);
  await run(["editor/place-in-area", [id(5)], "left-third"]);
  // xStart lies right of xEnd, so the block is still mirrored while it fills the left third from
  // top to bottom.
  expect(placed(5)).toMatchObject({ frame: { xStart: 1 / 3, xEnd: 0, yStart: 0, yEnd: 1 } });
  expect(placed(5)).not.toHaveProperty("rotation");
  expect(placed(5)).not.toHaveProperty("cornerRadius");
});

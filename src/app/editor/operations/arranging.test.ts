// @vitest-environment happy-dom
import {
  type Box,
  block,
  boxOf,
  colleagueDoes,
  group,
  heard,
  openEditor,
  order,
  placed,
  run,
  select,
  selected,
  slide,
  slideId,
  undoSteps,
} from "app/editor/operations/fixtures";
import { rectToUnits } from "lib/geometry";
import { documentId, id } from "model/entities/fixtures";
import { pixelFrame } from "model/slide-size";
import type { AppEvent } from "store/registry";
import { getState } from "store/state";
import { readSub } from "store/subs";
import { describe, expect, it } from "vitest";

const lock = { type: "position" } as const;
/**
 * The types of the alerts heard so far, in their order; other events are dropped.
 */
const alerts = () => heard.flatMap((event) => (event[0] === "alerts/show" ? event[1].type : []));
const card: Box = [100, 100, 400, 300];
/**
 * The members' boxes count from the corner of the group: 7 lies at x 400 on the slide, and 8 at
 * 600.
 */
const pair = (rest = {}) =>
  group(9, [400, 200, 300, 100], [block(7, [0, 0, 100, 100]), block(8, [200, 0, 100, 100])], rest);

describe("aligning", () => {
  it("takes one block to the margin, and from there to the edge", async () => {
    openEditor([block(2, [500, 300, 200, 100])]);
    // The margin lies at 110 px. A block that is on it already goes on to the edge, so the second
    // "left" leads to 0.
    await run(select(2), ["arrange/align", "left"]);
    expect(boxOf(2)).toEqual([110, 300, 200, 100]);
    await run(["arrange/align", "left"], ["arrange/align", "middle"], ["arrange/align", "middle"]);
    // Four alignings but three steps: the block is in the middle after the first "middle", at
    // (1080 - 100) / 2 = 490, and the second changes nothing.
    expect([boxOf(2), undoSteps()]).toEqual([[0, 490, 200, 100], 3]);
  });

  it("goes by what is seen of a turned block, and with a locked one that stays", async () => {
    // Turned by 90 degrees about its centre at x 600, the block is seen from 550 to 650. The
    // locked one gives the line at 100, so the turned one moves by -450, and its unturned frame
    // begins at 50.
    openEditor([block(2, [500, 300, 200, 100], { rotation: 90 }), block(3, [100, 600, 50, 50], { lock })]);
    await run(select(2, 3), ["arrange/align", "left"]);
    expect([boxOf(2)[0], boxOf(3)[0]]).toEqual([50, 100]);
  });

  it("moves the whole group for one of its members", async () => {
    openEditor([pair()]);
    await run(select(8), ["arrange/align", "left"]);
    // The group goes from 400 to 110, and both members move by the same -290.
    expect([boxOf(7)[0], boxOf(8)[0]]).toEqual([110, 310]);
  });
});

it("distributes with equal gaps, whatever the order of selection", async () => {
  // From 192 to 1728 there are 1536 px, of which the blocks take 768. That leaves two gaps of 384,
  // and the middle block begins at 192 + 192 + 384 = 768. Tops stay as they are.
  openEditor([block(2, [192, 0, 192, 50]), block(3, [400, 70, 384, 50]), block(4, [1536, 0, 192, 50])]);
  await run(select(4, 2, 3), ["arrange/distribute", "horizontal"]);
  expect([2, 3, 4].map((number) => boxOf(number).slice(0, 2))).toEqual([
    [192, 0],
    [768, 70],
    [1536, 0],
  ]);
});

it("distributes cards with what lies on them, and icons with their labels", async () => {
  // The second block lies within the width of the first, on it or, for number 6, below it. Either
  // way both make one unit, which is spaced as a whole.
  const pair = (number: number, left: number) => [
    block(number, [left, 100, 300, 300]),
    block(number + 1, [left + 50, number === 6 ? 500 : 150, 200, 50]),
  ];
  openEditor([...pair(2, 100), ...pair(4, 500), ...pair(6, 1300)]);
  await run(select(3, 2, 5, 4, 7, 6), ["arrange/distribute", "horizontal"]);
  // Three units of 300 px share the room from 100 to 1600, so the gaps are 300 wide and the second
  // unit begins at 700. Its smaller block keeps its 50 px from the left.
  expect([2, 3, 4, 5, 6, 7].map((number) => boxOf(number)[0])).toEqual([100, 150, 700, 750, 1300, 1350]);
});

// The lists run from the back to the front. In the first case 4 passes 5 and 2 passes 3; in the
// second nothing is in front of 5 and 6 but themselves. The order of selection doesn't count:
// choosing 3 before 2 still leaves 2 behind 3.
it.each([
  ["bring-forward", [2, 4], [3, 2, 5, 4, 6]],
  ["bring-forward", [5, 6], [2, 3, 4, 5, 6]],
  ["send-backward", [2, 4, 5], [2, 4, 5, 3, 6]],
  ["bring-to-front", [3, 2], [4, 5, 6, 2, 3]],
  ["send-to-back", [6, 4], [4, 6, 2, 3, 5]],
] as const)("%s of %j", async (change, chosen, expected) => {
  openEditor([2, 3, 4, 5, 6].map((number) => block(number, [0, 0, 10, 10])));
  await run(select(...chosen), [`arrange/${change}`]);
  expect(order()).toEqual(expected);
});

it("leaves the block that it passes to a colleague who deletes it at the same time", async () => {
  const blocks = [block(2, [0, 0, 9, 9]), block(3, [0, 0, 9, 9])];
  openEditor(blocks);
  await run(select(2), ["arrange/bring-forward"]);
  // The operations of this step are played again on a fresh slide after block 3 is deleted there.
  // If they took 3 out and put it in again, it would come back; so the step has to be told by
  // moving 2.
  const entry = getState().histories[documentId]?.undoStack.at(-1);
  openEditor(blocks);
  colleagueDoes({ op: "delete-after", entity: slideId, attribute: "children", value: id(3), anchors: [id(2)] });
  if (!entry?.action) colleagueDoes(...(entry?.ops ?? []));
  expect(order()).toEqual([2]);
});

it("doesn't spend a step of the order on passing the background", async () => {
  openEditor([block(2, [0, 0, 9, 9]), block(3, [0, 0, 9, 9], { type: "image" }), block(4, [0, 0, 9, 9])], {
    backgroundImage: id(3),
  });
  await run(select(2), ["arrange/bring-forward"]);
  // One step takes block 2 past 4. Had the background counted, 2 would have stopped between 3 and
  // 4.
  expect(order()).toEqual([4, 3, 2]);
});

describe("tidying", () => {
  it("previews, then puts a row on the line that most share and spaces it evenly", async () => {
    openEditor([block(2, [100, 300, 200, 100]), block(3, [350, 320, 200, 100]), block(4, [900, 300, 200, 100])]);
    await run(select(2, 3, 4), ["editor/preview-tidy"]);
    // `boxOf` still gives the stored place, and there is nothing to undo: a preview changes what
    // is shown and the tidy state, not the document.
    expect([readSub("editor/tidy-state"), boxOf(3), undoSteps()]).toEqual(["previewed", [350, 320, 200, 100], 0]);
    await run(["editor/end-preview"]);
    expect(readSub("editor/tidy-state")).toBe("untidy");
    await run(["editor/tidy"]);
    // Two of three tops are 300, so the third follows from 320. The row reaches from 100 to 1100
    // with 600 px of blocks, so the gaps are 200 and the middle block begins at 500.
    expect([readSub("editor/tidy-state"), boxOf(3), undoSteps()]).toEqual(["tidy", [500, 300, 200, 100], 1]);
  });

  it.each([
    ["of two types", block(3, [400, 110, 100, 100], { type: "image" })],
    ["that form neither row nor column", block(3, [400, 400, 100, 100])],
    ["of which one is locked", block(3, [400, 110, 100, 100], { lock })],
  ])("leaves blocks %s alone", async (_, other) => {
    openEditor([block(2, [100, 100, 100, 100]), other]);
    await run(select(2, 3), ["editor/tidy"]);
    // `undefined` means that tidying isn't offered at all, unlike "untidy"; the event then stores
    // nothing.
    expect([readSub("editor/tidy-state"), undoSteps()]).toEqual([undefined, 0]);
  });

  it("leaves columns beside each other below what reaches over both", async () => {
    // The columns' tops differ by just 10 px, so alone they might pass for an untidy row. With the
    // wide block above them, the three form neither one row nor one column.
    const columns = [block(3, [100, 300, 800, 400]), block(4, [1000, 310, 800, 300])];
    openEditor([block(2, [100, 100, 1700, 100]), ...columns]);
    await run(select(2, 3, 4), ["editor/tidy"]);
    expect([readSub("editor/tidy-state"), undoSteps()]).toEqual([undefined, 0]);
  });
});

describe("grouping", () => {
  it("moves nothing, takes the topmost member's place, and is undone in one step", async () => {
    openEditor([
      block(2, [100, 100, 200, 50], { rotation: 30 }),
      block(3, [0, 0, 9, 9]),
      block(4, [600, 400, 80, 80]),
      block(5, [0, 0, 9, 9]),
    ]);
    const before = slide();
    await run(select(4, 2), ["editor/group"]);
    // Block 4 is the topmost member, so the group, which gets the id 900, comes between 3 and 5.
    // It alone is selected, and the turned member keeps its box.
    expect([order(), selected(), boxOf(2), boxOf(4)]).toEqual([
      [3, 900, 5],
      [900],
      [100, 100, 200, 50],
      [600, 400, 80, 80],
    ]);
    await run(["history/undo"]);
    // Compares the whole slide, so one undo has to bring back the order and the members together.
    expect(slide()).toEqual(before);
  });

  // The icon covers a mere strip of the words, 10 px wide, so the group may stay under it. A block
  // as large as the card would cover the words altogether, so the group goes over it.
  it.each<[string, Box, readonly number[]]>([
    ["under an icon on the card", [120, 120, 80, 80], [900, 3]],
    ["over what would hide the words", card, [3, 900]],
  ])("puts a card and its words %s", async (_, between, expected) => {
    openEditor([block(2, card), block(3, between), block(4, [190, 120, 200, 50])]);
    await run(select(2, 4), ["editor/group"]);
    expect(order()).toEqual(expected);
  });

  it("leaves the members of a turned and mirrored group where they are seen", async () => {
    // The negative width mirrors the group, and the rotation turns it as well. Ungrouping has to
    // work both into the members, or they would jump.
    openEditor([
      block(2, [0, 0, 9, 9]),
      pair({ rotation: 90, frame: pixelFrame(700, 200, -300, 100) }),
      block(3, [0, 0, 9, 9]),
    ]);
    const seen = [placed(7), placed(8)];
    await run(select(9), ["editor/ungroup"]);
    expect([order(), selected(), placed(7), placed(8)]).toEqual([[2, 7, 8, 3], [7, 8], ...seen]);
  });

  // Each case expects one alert, also where several reasons hold, and the number of steps stored.
  // In "the others are grouped" the embed is left out while 2 and 3 become a group, hence one step
  // besides the alert.
  it.each<[string, readonly number[], AppEvent, string, number]>([
    ["groups count before locks", [9, 4], ["editor/group"], "group/contains-groups", 0],
    ["a member is in a group already", [7, 2], ["editor/group"], "group/contains-groups", 0],
    ["locks count before types", [4, 5], ["editor/group"], "group/locked-blocks", 0],
    ["one block would be left", [2, 5], ["editor/group"], "group/unsupported-block", 0],
    ["the others are grouped", [2, 3, 5], ["editor/group"], "group/partly-grouped", 1],
    ["the group is locked", [9], ["editor/ungroup"], "ungroup/locked-groups", 0],
  ])("says why when %s", async (_, chosen, event, alert, steps) => {
    const box = [0, 0, 9, 9] as const;
    openEditor([
      block(2, box),
      block(3, box),
      block(4, box, { lock }),
      block(5, box, { type: "embed" }),
      pair({ lock }),
    ]);
    await run(select(...chosen), event);
    expect([alerts(), undoSteps()]).toEqual([[alert], steps]);
  });
});

describe("nudging", () => {
  // A real key press on the window, because the end of a run is noticed there and not by an event
  // of the editor.
  const press = (key: string) => window.dispatchEvent(new KeyboardEvent("keydown", { key }));

  it("shows at once, and stores the whole run as one step before the next key acts", async () => {
    openEditor([block(2, [100, 100, 50, 50]), block(3, [300, 100, 50, 50], { lock })]);
    // `false` moves by 1 px and `true` by 10. Two to the right and one down make 102 and 110.
    await run(select(2, 3), ["editor/nudge", "right", false], ["editor/nudge", "down", true]);
    press("ArrowRight");
    await run(["editor/nudge", "right", false]);
    const shown = readSub("editor/block", id(2));
    // The block is shown at 102 already, though nothing is stored. Pressing an arrow key doesn't
    // end the run; Control does.
    expect([shown && Math.round(rectToUnits(shown.frame).xStart), undoSteps()]).toEqual([102, 0]);
    press("Control");
    expect([boxOf(2), boxOf(3), undoSteps()]).toEqual([[102, 110, 50, 50], [300, 100, 50, 50], 1]);
  });

  it("keeps what a colleague changed meanwhile, and doesn't bring back what they deleted", async () => {
    openEditor([block(2, [100, 100, 50, 50]), block(3, [300, 100, 50, 50])]);
    await run(select(2, 3), ["editor/nudge", "left", true]);
    colleagueDoes(
      { op: "set", entity: id(2), attribute: "opacity", value: 0.5 },
      { op: "delete-after", entity: slideId, attribute: "children", value: id(3) },
    );
    // No key ends the run here, so the test waits until it is stored by itself.
    await expect.poll(undoSteps, { timeout: 5000 }).toBe(1);
    // Storing must write the frame alone: the colleague's opacity stays, and block 3, though it
    // was nudged too, isn't brought back.
    expect([order(), boxOf(2)[0], placed(2).opacity]).toEqual([[2], 90, 0.5]);
  });

  it("moves a picture that is cropped within its frame", async () => {
    // Twice as wide as high, the picture fills the square frame at 200 px and has 100 px to spare.
    // Moving it 10 px to the right therefore takes the focal point from 50 to 40 percent, while
    // the frame stays.
    openEditor([block(2, [100, 100, 100, 100], { type: "image", url: "https://example.org/a.png", imageRatio: 2 })]);
    await run(select(2), ["editor/edit-block", id(2)], ["editor/nudge", "right", true], ["editor/store-nudge"]);
    expect([boxOf(2), placed(2)]).toMatchObject([[100, 100, 100, 100], { focalPoint: { x: 40, y: 50 } }]);
  });

  it("moves a member of a turned group along the screen, and the others not at all", async () => {
    openEditor([pair({ rotation: 90 })]);
    // Taken before the nudge, as seen on the slide. Within the turned group "left" is another
    // direction, and the group's own box changes too, yet 8 must stay in place.
    const [[x, y], other] = [boxOf(7), boxOf(8)];
    await run(select(7), ["editor/nudge", "left", true], ["editor/store-nudge"]);
    expect([boxOf(7).slice(0, 2), boxOf(8)]).toEqual([[x - 10, y], other]);
  });
});

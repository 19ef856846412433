// @vitest-environment happy-dom
// Somebody writes in one of a card's texts, which pushes the one below, while a colleague changes the card.

import type { SlideChild } from "app/editor/operations/edit";
import { type Box, block, boxOf, group, slideId } from "app/editor/operations/fixtures";
import { openTogether, Person } from "app/editor/operations/people";
import { beforeUndo } from "app/text/writing/undone";
import { move, rectToUnits, roundTo } from "lib/geometry";
import { applyTransactions } from "model/entities/apply";
import { documentId, html, id, transactionOf } from "model/entities/fixtures";
import { allBlocks } from "model/entities/groups";
import { resolveSlide } from "model/presentation/resolve";
import type { Op, ResolvedSlide, TextBlock, TextStyleName } from "model/types";
import type { AppEvent } from "store/registry";
import { setState } from "store/state";
import { expect, it, vi } from "vitest";

/**
 * One line as a share of the slide's height. Frames hold such shares, while the boxes in these
 * tests are in units of a slide of 1920 by 1080.
 */
const LINE = 50 / 1080;
// Replaces the measuring in the page, as happy-dom does no layout. Each closing paragraph tag
// counts as a line of 50 units, so two paragraphs split into three parts and make a text 100 high.
// Width and font size play no part, which is what lets the tests reckon with exact heights.
vi.mock("app/slides/text-style/dom", () => ({
  restyleBlock: (text: TextBlock) => {
    const lines = text.body?.split("</p>").length ?? 0;
    return { ...text, frame: { ...text.frame, yEnd: text.frame.yStart + (lines - 1) * LINE } };
  },
}));

const [CARD, HEADING, FIGURE, NOTE, BESIDE, LOOSE] = [9, 3, 4, 5, 7, 8] as const;
/**
 * The body is the text's own number. Tests that write this number again bring back the first
 * words, and undoWords relies on that.
 */
const text = (number: number, top: number) =>
  block(number, [0, top, 400, 50], { type: "text", body: html(`<p>${number}</p>`) });
/**
 * Tops count from the card's own corner. Three texts of 50 with 20 between them end at 190, the
 * height that the group gets in open, and the note at 140 lies at 340 on the slide.
 */
const card = [text(HEADING, 0), text(FIGURE, 70), text(NOTE, 140)];

class Writer extends Person {
  write(number: number, body: string): Promise<void> {
    return this.does(["text-editor/save-text", id(number), html(body), false]);
  }

  /** As the open text does it. */
  async undoWords(number: number): Promise<void> {
    // This has to be read before the old words are written, since the writing changes the state
    // that it looks at. Without anything to undo, the words are written and no undo is reported.
    const before = beforeUndo(this.state);
    await this.write(number, `<p>${number}</p>`);
    if (before) await this.does(["text-editor/undone", before]);
  }

  /**
   * The old value comes from what this person has at the moment of the call, so an operation must
   * be built before the entities change, not when it is sent.
   */
  setting(number: number, attribute: "body" | "frame", value: unknown): Op {
    const { [attribute]: oldValue } = this.entities[id(number)] as TextBlock;
    return { op: "set", entity: id(number), attribute, oldValue, value } as Op;
  }

  /** A colleague's change, which the backend has put before `overtaken`. */
  async hears(ops: readonly Op[], overtaken: readonly Op[] = []): Promise<void> {
    // The operations are applied to this person's own entities once, and both events get the same
    // result: first the news that others have changed something, with the overtaken operations,
    // then the changed document itself.
    const entities = applyTransactions(this.entities, [transactionOf(ops)]);
    await this.does(["editor/others-changed", entities, overtaken, []]);
    await this.does(["entities/document-changed", documentId, entities]);
  }

  boxOf(number: number): Box {
    // The fixture reads from the store, which both writers share. Without putting this person's
    // state there first, the box could be that of the colleague.
    setState(this.state);
    return boxOf(number);
  }

  /**
   * What two people are compared by: order, place on the slide and words. Places are rounded, so
   * that moving there and back in fractions doesn't count as a difference. Opacity isn't in it,
   * which is why tests can change that to get an undo step of its own.
   */
  get shown(): unknown {
    return allBlocks(resolveSlide(this.entities, slideId) as ResolvedSlide).map((one) => [
      one.id,
      roundTo(rectToUnits(one.frame), 2),
      "body" in one && one.body,
    ]);
  }
}

/**
 * Both writers start from the same state and differ in their number alone. Nothing passes between
 * them until one sends and the other receives, so one of them can also serve as a measure for what
 * the other should see. Further blocks come last among the slide's children.
 */
function open(...more: readonly SlideChild[]): readonly [mara: Writer, jonas: Writer] {
  const groupText = { "group-text-reflow": { enabled: true }, "disable-text-reflow": { enabled: false } };
  const beside = [block(BESIDE, [1500, 900, 100, 100]), text(LOOSE, 900)];
  const opened = openTogether([group(CARD, [200, 200, 400, 190], card), ...beside, ...more]);
  const state = { ...opened, featureFlags: { ...opened.featureFlags, merged: groupText } };
  return [new Writer(state, 1), new Writer(state, 2)];
}

/**
 * Makes the figure two lines high, 100 instead of 50, so that the note 20 below it has to make
 * way.
 */
const writes = (mara: Writer) => mara.write(FIGURE, "<p>more</p><p>lines</p>");
const selecting = (...blocks: readonly number[]): AppEvent => ["editor/select", { blocks: blocks.map(id) }];
const selectCard: AppEvent = ["editor/select", { groups: [id(CARD)] }];

/**
 * Each name completes the title of the test. The changes touch the card itself, the text that is
 * written in, or its neighbours above and below, as each of these may meet the push in another
 * way.
 */
const changes: readonly (readonly [string, (jonas: Writer) => Promise<void>])[] = [
  ["moves the card", (jonas) => jonas.does(selectCard, ["arrange/align", "top"])],
  ["takes the card apart", (jonas) => jonas.does(selectCard, ["editor/ungroup"])],
  ["moves the text out of the card", (jonas) => jonas.does(["editor/set-layout", [id(FIGURE)], { x: 20 }])],
  ["makes the text narrower", (jonas) => jonas.does(["editor/set-layout", [id(FIGURE)], { width: 300 }])],
  ["deletes the text below", (jonas) => jonas.does(selecting(NOTE), ["editor/delete-selection"])],
  ["writes above", (jonas) => jonas.write(HEADING, "<p>two</p><p>lines</p>")],
  ["writes below", (jonas) => jonas.write(NOTE, "<p>two</p><p>lines</p>")],
];

// Seven changes in three orders make 21 cases. In the first order the colleague acts on the text
// as already written; in the other two both act without knowing of each other, and who sends first
// decides whose change is put before the other's.
it.each(
  changes.flatMap(([name, change]) =>
    ["having seen it", "sent later", "sent earlier"].map((when) => [name, when, change] as const),
  ),
)("keeps both changes, and undoes each alone, when a colleague %s, %s", async (_, when, change) => {
  // This pair never exchanges anything. It shows what the writing alone and the change alone lead
  // to, and so what has to be left when the other of the two is undone.
  const [alone, other] = open();
  await writes(alone);
  await change(other);

  const [mara, jonas] = open();
  // An earlier step of her own. Undoing the words must leave it alone, which the one remaining
  // undo step shows further down.
  await mara.does(["editor/set-attributes", [id(BESIDE)], { opacity: 0.5 }]);
  await writes(mara);
  if (when === "having seen it") {
    mara.send();
    await jonas.receive();
  }
  await change(jonas);
  for (const person of when === "sent earlier" ? [jonas, mara] : [mara, jonas]) person.send();
  for (const person of [mara, jonas]) await person.receive();
  const both = mara.shown;
  expect(jonas.shown).toEqual(both);

  await mara.undoWords(FIGURE);
  // Without her words the slide must look as if the colleague had been the only one to act,
  // including the place of the text that they had pushed.
  expect([mara.shown, mara.undoSteps]).toEqual([other.shown, 1]);
  await mara.does(["history/redo"]);
  expect(mara.shown).toEqual(both);
  // He has to learn of the words that came back before he undoes his own change, as he is then
  // compared with the slide on which there is only the writing.
  mara.send();
  await jonas.receive();
  await jonas.does(["history/undo"]);
  expect(jonas.shown).toEqual(alone.shown);
  await jonas.does(["history/redo"]);
  expect(jonas.shown).toEqual(both);
});

// Run for a text in the card and for a loose one. He moves it three times before hearing of her
// words, and she has to end up with the last of his places and with the height of 100 that her two
// lines need.
it.each([FIGURE, LOOSE])("keeps all moves of a text in which a colleague writes meanwhile: %i", async (number) => {
  const [mara, jonas] = open();
  await mara.write(number, "<p>more</p><p>lines</p>");
  for (const x of [40, 50, 60]) await jonas.does(["editor/set-layout", [id(number)], { x }]);
  const [left, top] = jonas.boxOf(number);
  mara.send();
  jonas.send();
  await mara.receive();
  expect(mara.boxOf(number)).toEqual([left, top, 400, 100]);
});

// The undone move was made while the text lay loose, but its frame counts from the group's corner
// once it is grouped. Undo and redo therefore have to translate between the two. The two blocks
// that are grouped are neighbours among the slide's children, so the order that is compared stays
// the same.
it("takes texts back to their places after a colleague has grouped one of them, and after taking the group apart", async () => {
  const another = 40;
  const [mara, jonas] = open(text(another, 600));
  const before = mara.shown;
  await mara.does(["editor/set-layout", [LOOSE, another].map(id), { x: 300 }]);
  mara.send();
  await jonas.receive();
  await jonas.does(selecting(LOOSE, BESIDE), ["editor/group"]);
  const moved = jonas.shown;
  jonas.send();
  await mara.receive();
  await mara.does(["history/undo"]);
  expect(mara.shown).toEqual(before);
  await mara.does(["history/redo"]);
  expect(mara.shown).toEqual(moved);

  mara.send();
  await jonas.receive();
  await jonas.does(["editor/ungroup"]);
  jonas.send();
  await mara.receive();
  await mara.does(["history/undo"]);
  expect(mara.shown).toEqual(before);
});

// The words had pushed the note, but the colleague then chose its place himself. When they get
// shorter, it must not go up by the way that it was once pushed. The two writings in a row are
// taken back by a single undo.
it("leaves a text where a colleague has put it when the words that had pushed it go and come back", async () => {
  const [mara, jonas] = open();
  await writes(mara);
  mara.send();
  await jonas.receive();
  await jonas.does(["editor/set-layout", [id(NOTE)], { y: 700 }]);
  jonas.send();
  await mara.receive();
  const written = mara.shown;
  for (const rest of ["<p>more</p><p>l</p>", `<p>${FIGURE}</p>`]) await mara.write(FIGURE, rest);
  expect(mara.boxOf(NOTE)).toEqual([200, 700, 400, 50]);
  await mara.does(["history/undo"]);
  expect(mara.shown).toEqual(written);
});

// The upper text ends at 105 in the group and the lower begins at 125, just 20 further down,
// though it belongs to the next card. As the two lines were there from the start, nothing has been
// pushed, and so nothing may come up: the lower text stays at 300 + 125 = 425.
it("leaves the text of the next row in it when a line above goes that was there from the start", async () => {
  const [above, below] = [20, 21];
  const twoLines = block(above, [0, 5, 400, 100], { type: "text", body: html("<p>two</p><p>lines</p>") });
  const rows = [block(22, [0, 0, 400, 110]), twoLines, block(23, [0, 120, 400, 110]), text(below, 125)];
  const [mara] = open(group(24, [700, 300, 400, 230], rows));
  await mara.write(above, "<p>one</p>");
  expect([mara.boxOf(above), mara.boxOf(below)]).toEqual([
    [700, 305, 400, 50],
    [700, 425, 400, 50],
  ]);
});

const [HEADLINE, SURFACE, TITLE, WORDS, BELOW] = [30, 31, 32, 33, 34] as const;
/**
 * The helper puts texts at the left edge, so all but the card itself are moved 710 units to the
 * right, onto it. The last begins at 520, 20 below the card's end at 500, and has to follow it
 * without lying on it.
 */
const onSurface = [block(SURFACE, [700, 200, 400, 300]), text(TITLE, 220), text(WORDS, 280), text(BELOW, 520)].map(
  (one, index) => (index === 0 ? one : { ...one, frame: move(one.frame, [710 / 1920, 0]) }),
);

// The headline spans both cards. Three lines end at 100 + 150 = 250, beyond their tops at 200, so
// both go down by more than 50, and everything on and below them by the same way.
it("lets cards go down for a longer headline with all that is on and below them, and back with what was written since", async () => {
  const headline = block(HEADLINE, [200, 100, 1000, 50], { type: "text", body: html("<p>30</p>") });
  const [mara, jonas] = open(headline, ...onSurface);
  const things = [HEADING, FIGURE, NOTE, SURFACE, TITLE, WORDS, BELOW];
  const tops = (writer: Writer) => things.map((number) => writer.boxOf(number)[1]);
  const before = tops(mara);
  await mara.write(HEADLINE, "<p>three</p><p>long</p><p>lines</p>");
  const way = mara.boxOf(SURFACE)[1] - 200;
  expect(way).toBeGreaterThan(50);
  expect(tops(mara)).toEqual(before.map((top) => top + way));
  // A much longer headline in between must leave no trace: the way depends on how long it is now,
  // not on what it has been.
  await mara.write(HEADLINE, "<p>line</p>".repeat(12));
  await mara.write(HEADLINE, "<p>three</p><p>long</p><p>lines</p>");
  expect(tops(mara)).toEqual(before.map((top) => top + way));
  // A step in between, so that the undo below takes back the two writings after it and stops at
  // the lowered cards.
  for (const writer of [mara, jonas]) await writer.does(["editor/set-attributes", [id(BESIDE)], { opacity: 0.5 }]);
  const lowered = mara.shown;
  await mara.write(BELOW, "<p>two</p><p>lines</p>");
  await mara.write(HEADLINE, "<p>line</p>".repeat(4));
  await mara.does(["history/undo"]);
  expect(mara.shown).toEqual(lowered);

  // The colleague never hears of the longer headline. With the same words in the figure and the
  // title his slide shows where things belong once the headline has a single line again.
  for (const writer of [mara, jonas]) {
    await writer.write(FIGURE, "<p>two</p><p>lines</p>");
    await writer.write(TITLE, "<p>two</p><p>lines</p>");
  }
  await mara.write(HEADLINE, "<p>30</p>");
  expect(mara.shown).toEqual(jonas.shown);
  for (const _ of things.slice(0, 6)) await mara.does(["history/undo"]);
  expect(tops(mara)).toEqual(before);
});

it("leaves what a longer headline has lowered where it is when one of these is changed, undone and redone", async () => {
  const [mara] = open(block(HEADLINE, [200, 100, 1000, 50], { type: "text", body: html("<p>30</p>") }), ...onSurface);
  await mara.write(HEADLINE, "<p>three</p><p>long</p><p>lines</p>");
  const lowered = mara.shown;
  // The last layout puts the card back to the top that it had before the headline lowered it,
  // where it could be mistaken for one that has never made way. The second undo of each round
  // restores the lowered slide for the next, and soft expectations let the remaining layouts run
  // after a failure.
  for (const layout of [{ height: 310 }, { x: 1300 }, { y: 700 }, { y: 200 }]) {
    await mara.does(["editor/set-layout", [id(SURFACE)], layout]);
    const changed = mara.shown;
    await mara.does(["history/undo"]);
    expect.soft(mara.shown, JSON.stringify(layout)).toEqual(lowered);
    await mara.does(["history/redo"]);
    expect.soft(mara.shown, JSON.stringify(layout)).toEqual(changed);
    await mara.does(["history/undo"]);
  }
});

// The second writing changes words but not the number of lines. The opacity step keeps it apart
// from the writing that lowered the chart, so undo and redo concern the words alone and must not
// move the chart.
it("leaves a chart where a longer headline has lowered it when words in the same lines are undone and redone", async () => {
  const chart = block(150, [700, 210, 1000, 640], { type: "chart", chartType: "bar", data: [["May", "3"]] });
  const [mara] = open(block(HEADLINE, [700, 100, 1000, 50], { type: "text", body: html("<p>30</p>") }), chart);
  await mara.write(HEADLINE, "<p>two</p><p>lines</p>");
  await mara.does(["editor/set-attributes", [id(BESIDE)], { opacity: 0.5 }]);
  const lowered = mara.boxOf(150);
  expect(lowered[1]).toBeGreaterThan(210);
  await mara.write(HEADLINE, "<p>two</p><p>lines more</p>");
  for (const way of ["history/undo", "history/redo"] as const) {
    await mara.does([way]);
    expect(mara.boxOf(150)).toEqual(lowered);
  }
});

// Eight lines end at 100 + 400 = 500 and leave 550 units down to 1050. The cards take 3 * 180 and
// two gaps of 20, which is 580, so they can't just go down but have to get lower themselves, while
// their words keep the height of 50.
it("closes cards up around their words where a longer headline leaves too little room, and opens them again", async () => {
  const headline = block(HEADLINE, [700, 100, 1000, 50], { type: "text", body: html("<p>30</p>") });
  const rows = [300, 500, 700].flatMap((top, row) => [
    block(40 + row, [700, top, 500, 180]),
    block(50 + row, [750, top + 65, 400, 50], { type: "text", body: html("<p>words</p>") }),
  ]);
  const [mara] = open(headline, ...rows);
  const before = mara.shown;
  await mara.write(HEADLINE, "<p>line</p>".repeat(8));
  const edges = [0, 1, 2].flatMap((row) => {
    const [, top, , height] = mara.boxOf(40 + row);
    const [, words, , line] = mara.boxOf(50 + row);
    expect([height < 180, line]).toEqual([true, 50]);
    return [top, words, words + line, top + height];
  });
  // The headline, the cards and their words follow on each other, down to the slide's foot.
  expect([500, ...edges, 1050]).toEqual([500, ...edges, 1050].toSorted((a, b) => a - b));
  await mara.write(HEADLINE, "<p>30</p>");
  expect(mara.shown).toEqual(before);
});

const [RULES, FIGURES, NOTES] = [110, 120, 130] as const;
/**
 * Two columns and two rows, each cell with a line, a figure and a note. Cell 3 is at the right in
 * the lower row, at 1200 and 400, with its figure at 430 and its note at 520.
 */
const figures = [0, 1, 2, 3].flatMap((cell) => {
  const [left, top] = [700 + 500 * (cell % 2), cell < 2 ? 100 : 400];
  const words = (number: number, y: number) =>
    block(number, [left, y, 440, 50], { type: "text", body: html("<p>words</p>") });
  return [block(RULES + cell, [left, top, 440, 2]), words(FIGURES + cell, top + 30), words(NOTES + cell, top + 120)];
});
/**
 * The lower row begins with cell 2, so column 1 gives 113, 123 and 133.
 */
const lowerRow = (column: number) => [RULES, FIGURES, NOTES].map((first) => first + 2 + column);
const fiveLines = "<p>line</p>".repeat(5);

// Five lines make an upper note, which begins at 220, end at 470, beyond the lower row's top at
// 400. Only one column is in the way, but the other has to go down just as far, whichever of the
// two it is.
it("lets a row of figures go down as one, whichever text above it gets longer, and back", async () => {
  const [mara] = open(...figures);
  const before = mara.shown;
  const topsIn = (column: number) => lowerRow(column).map((number) => mara.boxOf(number)[1]);
  for (const longer of [NOTES, NOTES + 1]) {
    await mara.write(longer, fiveLines);
    expect(topsIn(0)[0]).toBeGreaterThan(470);
    expect(topsIn(1)).toEqual(topsIn(0));
    await mara.write(longer, "<p>words</p>");
    expect(mara.shown).toEqual(before);
  }
});

it("keeps the next row's line off words that a longer name lowers, though these were as long when the slide was copied", async () => {
  const [name, words, line] = [140, 141, 142] as const;
  const twoLines = html("<p>two</p><p>lines</p>");
  const [mara] = open(
    block(name, [700, 100, 500, 50], { type: "text", body: html("<p>name</p>") }),
    block(words, [700, 170, 500, 100], { type: "text", body: twoLines }),
    block(line, [700, 330, 500, 2]),
  );
  await mara.write(name, "<p>two</p><p>lines</p>");
  expect([mara.boxOf(words)[1], mara.boxOf(line)[1]]).toEqual([220, 341.6]);
  await mara.write(name, "<p>name</p>");
  expect([mara.boxOf(words)[1], mara.boxOf(line)[1]]).toEqual([170, 330]);
});

// Both notes lower the same row, each on its own page. The first news brings the colleague's text
// and names her own frames as overtaken; the second moves the whole row by the same way once more,
// as if both had to be added. It stands too low until the editor has settled, and then as low as
// for one.
it("lets it go down once for two, also when the page learns late that the backend has added both up", async () => {
  const [mara, jonas] = open(...figures);
  await mara.write(NOTES, fiveLines);
  await jonas.write(NOTES + 1, fiveLines);
  const row = [...lowerRow(0), ...lowerRow(1)];
  const tops = () => row.map((number) => mara.boxOf(number)[1]);
  const lowered = tops();
  const theirs = jonas.entities[id(NOTES + 1)] as TextBlock;
  const own = row.map((number) => mara.setting(number, "frame", (mara.entities[id(number)] as TextBlock).frame));
  await mara.hears([mara.setting(NOTES + 1, "body", theirs.body), mara.setting(NOTES + 1, "frame", theirs.frame)], own);
  // How far her own note has lowered the row, from its top at 400, as a share of the slide's
  // height.
  const way = ((lowered[0] ?? 0) - 400) / 1080;
  await mara.hears(
    row.map((number) => mara.setting(number, "frame", move((mara.entities[id(number)] as TextBlock).frame, [0, way]))),
  );
  expect(tops()[0]).toBeGreaterThan((lowered[0] ?? 0) + 50);
  await mara.does(["editor/settled"]);
  expect(tops()).toEqual(lowered);
});

// One unit up is less than anybody would move a text on purpose, so it must still count as lowered
// by the headline. It comes back by the whole way and keeps the difference: 520 - 1 = 519.
it("brings up what a colleague's letters have moved by a hair while it made way", async () => {
  const [mara] = open(block(HEADLINE, [200, 100, 1000, 50], { type: "text", body: html("<p>30</p>") }), ...onSurface);
  await mara.write(HEADLINE, "<p>three</p><p>long</p><p>lines</p>");
  expect(mara.boxOf(BELOW)[1]).toBeGreaterThan(570);
  const { frame } = mara.entities[id(BELOW)] as TextBlock;
  await mara.hears([mara.setting(BELOW, "frame", move(frame, [0, -1 / 1080]))]);
  await mara.write(HEADLINE, "<p>30</p>");
  expect(mara.boxOf(BELOW)[1]).toBeCloseTo(519, 1);
});

// Four lines end at 300, below the row's top at 290. The two texts have different styles, yet must
// get the very same top, which is compared without rounding.
it("keeps a label and its smaller value in a row when a longer headline moves them, and brings both back", async () => {
  const [label, value] = [60, 61];
  const inRow = (number: number, left: number, textStyle: TextStyleName) =>
    block(number, [left, 290, 300, 50], { type: "text", textStyle, body: html("<p>words</p>") });
  const [mara] = open(
    block(HEADLINE, [700, 100, 1000, 50], { type: "text", textStyle: "headline-big", body: html("<p>30</p>") }),
    inRow(label, 700, "headline-small"),
    inRow(value, 1400, "small-text"),
  );
  const tops = () => [label, value].map((number) => mara.boxOf(number)[1]);
  await mara.write(HEADLINE, "<p>line</p>".repeat(4));
  expect(tops()[0]).toBeGreaterThan(300);
  expect(tops()[1]).toBe(tops()[0]);
  await mara.write(HEADLINE, "<p>30</p>");
  expect(tops()).toEqual([290, 290]);
});

// A badge and its icon have no words, so they must follow the heading beside them. The large
// picture also has words beside it but stays: the title's six lines end at 400, and the caption
// goes to 410, keeping its distance of 10.
it("lets badges go down and come up with the words beside them, and leaves a large picture where it is", async () => {
  const [badges, icons, headings, notes, title, caption, picture] = [60, 70, 80, 90, 100, 101, 102] as const;
  const words = (number: number, left: number, top: number) =>
    block(number, [left, top, 300, 50], { type: "text", body: html(`<p>${number}</p>`) });
  const rows = [100, 300, 500].flatMap((top, row) => [
    block(badges + row, [700, top, 100, 120]),
    block(icons + row, [720, top + 40, 60, 60]),
    words(headings + row, 840, top),
    words(notes + row, 840, top + 60),
  ]);
  const beside = [block(picture, [1200, 160, 300, 400]), words(title, 1540, 100), words(caption, 1540, 160)];
  const headline = block(HEADLINE, [700, 20, 440, 50], { type: "text", body: html(`<p>${HEADLINE}</p>`) });
  const [mara] = open(headline, ...beside, ...rows);
  const tops = (first: number) => [0, 1, 2].map((row) => mara.boxOf(first + row)[1]);
  const before = mara.shown;
  const longer = [headings, notes + 1, title];
  for (const lines of [2, 3, 6]) {
    for (const number of longer) await mara.write(number, "<p>line</p>".repeat(lines));
    expect([tops(badges), tops(icons)]).toEqual([tops(headings), tops(headings).map((top) => top + 40)]);
  }
  expect(tops(badges)[2]).toBeGreaterThan(800);
  expect([mara.boxOf(caption)[1], mara.boxOf(picture)[1]]).toEqual([410, 160]);
  for (const number of longer) await mara.write(number, `<p>${number}</p>`);
  expect(mara.shown).toEqual(before);

  // The headline above and a heading in the first row now push together. They are shortened in the
  // opposite order, which must lead back to the same slide.
  for (const number of [HEADLINE, headings]) await mara.write(number, "<p>line</p>".repeat(4));
  expect(tops(badges)).toEqual(tops(headings));
  for (const number of [headings, HEADLINE]) await mara.write(number, `<p>${number}</p>`);
  expect(mara.shown).toEqual(before);
});

it("lets full rows go up together into the free room above them, closes them up only then, and brings them back", async () => {
  const [badges, headings, notes, picture] = [60, 70, 80, 90] as const;
  const words = (number: number, top: number) =>
    block(number, [840, top, 300, 50], { type: "text", body: html(`<p>${number}</p>`) });
  const rows = [380, 540, 700, 860].flatMap((top, row) => [
    block(badges + row, [700, top, 100, 120]),
    words(headings + row, top),
    words(notes + row, top + 60),
  ]);
  const headline = block(HEADLINE, [100, 100, 1700, 50], { type: "text", body: html(`<p>${HEADLINE}</p>`) });
  const [mara] = open(headline, block(picture, [100, 400, 400, 500]), ...rows);
  const edges = (first: number) =>
    [0, 1, 2, 3].map((row) => mara.boxOf(first + row)).map(([, top, , height]) => [top, top + height] as const);
  const before = mara.shown;
  // Writes that many lines into the first notes and checks what holds at any length: badges level
  // with their headings, headline and picture unmoved, the last badge ending at 0.97 of the slide,
  // which is 1047.6, and equal gaps between the rows. Gaps count from the notes, as one of two
  // lines ends 160 below its row's top and the badge 120. The result is the gap.
  const write = async (...lines: readonly number[]) => {
    for (const [row, count] of lines.entries()) await mara.write(notes + row, "<p>line</p>".repeat(count));
    const [tops, ends] = [edges(badges).map(([top]) => top), edges(notes).map(([, end]) => end)];
    expect(tops).toEqual(edges(headings).map(([top]) => top));
    expect([mara.boxOf(HEADLINE)[1], mara.boxOf(picture)[1]]).toEqual([100, 400]);
    expect(edges(badges)[3]?.[1]).toBeCloseTo(0.97 * 1080, 1);
    const gaps = tops.slice(1).map((top, row) => top - (ends[row] ?? 0));
    for (const gap of gaps) expect(gap).toBeCloseTo(gaps[0] ?? 0, 1);
    return gaps[0] ?? 0;
  };
  const gap = await write(2, 2, 2);
  expect(await write(3, 3, 2)).toBeCloseTo(gap, 1);
  const sizes = [0, 1, 2, 3].map((row) => (mara.entities[id(notes + row)] as TextBlock).fontSize);
  expect(sizes).toEqual([undefined, undefined, undefined, undefined]);
  // With their distances inside unchanged, the rows now need 260 + 210 + 210 + 120 = 800 of the
  // 867.6 units between 180 and 1047.6. The room above is used up, so the gaps have to shrink,
  // which they didn't before.
  expect(await write(4, 3, 3)).toBeLessThan(gap / 1.5);
  expect(edges(badges)[0]?.[0]).toBeGreaterThan(180);
  for (const row of [2, 1, 0]) await mara.write(notes + row, `<p>${notes + row}</p>`);
  expect(mara.shown).toEqual(before);
});

it.each([
  ["the footer, once the first caption is short again", 0, 8],
  ["a title, once the last caption is short again", 2, 6],
])("brings figures back from beside %s", async (_, row, lines) => {
  const [figures, captions, title, footer] = [60, 70, 80, 81] as const;
  const words = (number: number, left: number, top: number) =>
    block(number, [left, top, 300, 50], { type: "text", body: html(`<p>${number}</p>`) });
  const rows = [360, 570, 780].flatMap((top, index) => [
    words(figures + index, 900, top),
    words(captions + index, 900, top + 60),
  ]);
  // The title and the footer end at 900, where the figures begin, so they stand beside the rows
  // and not above or below them. In six lines the last caption would go from 840 to 1140, beyond
  // the slide, and the figures have to go up.
  const [mara] = open(words(title, 600, 250), words(footer, 600, 1000), ...rows);
  const tops = () => [0, 1, 2].flatMap((index) => [mara.boxOf(figures + index)[1], mara.boxOf(captions + index)[1]]);
  const before = tops();
  await mara.write(captions + row, "<p>line</p>".repeat(lines));
  expect(mara.boxOf(figures)[1]).toBeLessThan(350);
  // Other words than at first, with which the slide would only be put back as it was.
  await mara.write(captions + row, "<p>short</p>");
  expect(tops()).toEqual(before);
});

// The type changes while the chart is lowered. Its box is taken for both types before that, as
// each may have its own. When the headline is short again, the chart must be where its present
// type belongs, and after changing back where the first one does.
it.each(["bar", "pie"] as const)("brings a chart up that was a %s when a longer headline lowered it", async (first) => {
  const chart = 150;
  const [mara] = open(
    block(HEADLINE, [700, 100, 1000, 50], { type: "text", textStyle: "headline-big", body: html("<p>30</p>") }),
    block(chart, [700, 200, 1000, 640], { type: "chart", chartType: "bar", data: [["May", "3"]] }),
  );
  const become = (chartType: "bar" | "pie") => mara.does(["editor/set-attributes", [id(chart)], { chartType }]);
  const columns = mara.boxOf(chart);
  await become("pie");
  const pie = mara.boxOf(chart);
  await become(first);
  await mara.write(HEADLINE, "<p>line</p>".repeat(6));
  await become(first === "bar" ? "pie" : "bar");
  const lowered = mara.boxOf(chart);
  expect(lowered[1]).toBeGreaterThan(400);
  await mara.write(HEADLINE, "<p>30</p>");
  expect(mara.boxOf(chart)).toEqual(first === "bar" ? pie : columns);
  await become(first);
  expect(mara.boxOf(chart)).toEqual(first === "bar" ? columns : pie);
});

/*
 * Checks what becomes of a deck when two people change it without knowing of each other, and what
 * undo and redo may still touch afterwards. A gesture is a function from the entities somebody
 * sees to the ops they send, so a race is made by reckoning two gestures from the same older
 * state. The first tests push such ops to a real backend through two writers and read the snapshot
 * back. The undo tests need no backend: they apply ops in memory and pass the inverted ones
 * through `uncontestedOps`. Most results are compared as places on the slide, together with an
 * empty list of faults.
 */
import { applyTransactions } from "model/entities/apply";
import { deck, documentId, entityMap, html, id, textBlock, transactionOf } from "model/entities/fixtures";
import { invertOps } from "model/entities/inverse";
import { resolveFirstSlide, slideIdsOf } from "model/entities/read";
import { uncontestedOps } from "model/entities/replay";
import { deleteLines, insertLines } from "model/table/core";
import { defaultTheme } from "model/theme/core";
import type { CellKey, Entity, EntityMap, Op, SlideEntity, TableBlock, TextBlock } from "model/types";
import { startBackend, type TestBackend } from "tests/support/backend";
import { Writer, workspace } from "tests/support/documents";
import { shareInTests } from "tests/support/tries";
import {
  add,
  changeTable,
  deleteMember,
  drawn,
  faultsOf,
  type Gesture,
  group,
  nudge,
  nudgeMember,
  putting,
  relist,
  restyle,
  takeOut,
  toFront,
  ungroup,
} from "tests/sync/gestures";
import { expect, test } from "vitest";

/**
 * The slide and the blocks a, b and c are in the deck from the start. The block d is not, and
 * tests add it; g and h are ids for groups, two of them so that rival groups can be told apart.
 */
const [slide, a, b, c, d, g, h] = [id(1000), id(1001), id(1002), id(1003), id(1004), id(11), id(12)];
const at = (blockId: string, x: number) =>
  textBlock(blockId, { frame: { xStart: x, xEnd: x + 0.1, yStart: 0.5, yEnd: 0.6 } });
/**
 * Replaces the deck's three blocks by ones at known places. It takes the deck's id because
 * `createDeck` hands one over, while tests in memory use the fixture's.
 */
const start = (deckId = documentId) => ({ ...deck(1, 3, deckId), ...entityMap(at(a, 0.3), at(b, 0.5), at(c, 0.7)) });
const apply = (entities: EntityMap, ops: readonly Op[]) => applyTransactions(entities, [transactionOf(ops)]);
/**
 * Each gesture sees what the ones before it have left, as in a single window that is up to date.
 */
const after = (entities: EntityMap, gestures: readonly Gesture[]) =>
  gestures.reduce((now, one) => apply(now, one(now)), entities);
/**
 * Left edges in hundredths of the slide's width, as the tests compare them: 0.3 is 30.
 */
const inPlace = { [a]: 30, [b]: 50, [c]: 70 };

let backend: TestBackend;
let mara: Writer;
/** Another window, which hears of nothing that this one does. */
let elsewhere: Writer;
shareInTests(
  async () => {
    backend = await startBackend();
    mara = await Writer.signIn(backend, "mara");
    elsewhere = await Writer.signIn(backend, "mara");
  },
  () => backend.stop(),
);

/** As high as its words are in the style. */
const sized = (entities: EntityMap, height: number, fontSize?: number) => {
  // The old font size is taken out first, so that leaving the argument away yields a text without
  // one instead of keeping what was there.
  const { fontSize: _, ...text } = entities[a] as TextBlock;
  const frame = { ...text.frame, yEnd: text.frame.yStart + height };
  return { ...text, frame, ...(fontSize && { fontSize }) };
};
/**
 * A style changes the slide's theme and the text's measures in one gesture, so that a race can
 * tear them apart if merging goes wrong.
 */
const styled = (theme: string, height = 0.1, fontSize?: number) =>
  putting((entities) => [{ ...(entities[slide] as SlideEntity), theme }, sized(entities, height, fontSize)]);
/**
 * Longer words add to whatever height the text has by then: after a style that made it 0.4,
 * `written(0.1)` gives 0.5.
 */
const written = (more: number) =>
  putting((entities) => {
    const { frame } = entities[a] as TextBlock;
    return [{ ...sized(entities, frame.yEnd - frame.yStart + more), body: html("<p>Longer words</p>") }];
  });

const ab = group(slide, g, a, b);
const abc = group(slide, g, a, b, c);

// The columns are the shared past, the gesture that arrives first, those sent without knowing of
// it, and the left edges expected. Two moves of the same block don't add up: b at 50 is nudged to
// 51 by one and, from 50 again, to 52 by the other, and 52 stays. Moves of a member and of its
// group do: a goes from 30 by -10 and +1 to 21.
test.each<[string, Gesture[], Gesture, Gesture[], object]>([
  ["group against group", [], ab, [group(slide, h, b, c)], inPlace],
  ["the same group twice", [], ab, [group(slide, h, a, b)], inPlace],
  ["group against bring to front", [], ab, [toFront(slide, a)], inPlace],
  ["ungroup against reorder", [ab], ungroup(slide, g), [toFront(slide, c), toFront(slide, g)], inPlace],
  ["group against two nudges", [], ab, [nudge(b), nudge(b)], { ...inPlace, [b]: 52 }],
  ["ungroup against a member's nudge", [ab], ungroup(slide, g), [nudge(b)], inPlace],
  ["two deletions of members", [abc], takeOut(g, a), [takeOut(g, b)], { [c]: 70 }],
  ["two moves of members", [abc], nudgeMember(g, a, -0.1), [nudgeMember(g, c, 0.1)], { [a]: 20, [b]: 50, [c]: 80 }],
  [
    "a member's move against moves of the same and others",
    [abc],
    nudgeMember(g, a, -0.1),
    [nudgeMember(g, b, 0.05), nudgeMember(g, a, 0.05), nudgeMember(g, c, 0.1)],
    { [a]: 35, [b]: 55, [c]: 80 },
  ],
  ["a member's move against the group's", [abc], nudgeMember(g, a, -0.1), [nudge(g)], { [a]: 21, [b]: 51, [c]: 71 }],
  ["a group's move against a member's", [abc], nudge(g), [nudgeMember(g, a, -0.1)], { [a]: 20, [b]: 51, [c]: 71 }],
  ["nudge against nudge", [], nudge(b), [nudge(b), nudge(b)], { ...inPlace, [b]: 52 }],
])("%s leaves each block once, in its place", async (_, earlier, first, unaware, expected) => {
  const { documentId: deckId } = await mara.createDeck(workspace, { entities: start });
  // What Mara's window knows. The gesture in `first` is never added, so her later ops are reckoned
  // as if it hadn't happened.
  let seen: EntityMap = start(deckId);
  async function push(gesture: Gesture) {
    await mara.push(deckId, gesture(seen));
    seen = after(seen, [gesture]);
  }
  for (const gesture of earlier) await push(gesture);
  // Reckoned from the shared past and pushed before Mara's, so hers are the ones the backend has
  // to fit in.
  await elsewhere.push(deckId, first(seen));
  for (const gesture of unaware) await push(gesture);
  const { entities } = (await mara.snapshot(deckId)).data;
  // Both are compared at once, so that a failure shows the places along with the faults.
  expect([faultsOf(entities, deckId), drawn(entities, slide)]).toEqual([[], expected]);
});

test("a new block gets the size that it is given, though the last digits of its place were reckoned anew", async () => {
  const { documentId: deckId } = await mara.createDeck(workspace, { entities: start });
  const block = at(d, 0.1);
  // Near 0.2 a difference of 1e-16 is enough for another floating-point number. The old value thus
  // doesn't equal the stored one exactly, though nobody else has moved the block.
  const reckoned = { ...block.frame, xEnd: block.frame.xEnd - 1e-16 };
  const wider = { ...block.frame, xEnd: 0.4 };
  await mara.push(deckId, add(slide, block)(start(deckId)));
  await mara.push(deckId, [{ op: "set", entity: d, attribute: "frame", oldValue: reckoned, value: wider }]);
  expect((await mara.snapshot(deckId)).data.entities[d]).toMatchObject({ frame: wider });
});

test.each(["styleApplied", "styleEdited", "stylesRemoved"])(
  "a change marked %s leaves a text where a colleague's longer words have pushed it",
  async (change) => {
    const { documentId: deckId } = await mara.createDeck(workspace, { entities: start });
    const { frame } = at(a, 0.3);
    // Both pushes name the starting frame as the old value, so the second one says nothing of the
    // first.
    const framed = (value: typeof frame): Op => ({ op: "set", entity: a, attribute: "frame", oldValue: frame, value });
    await elsewhere.push(deckId, [framed({ ...frame, yStart: 0.7, yEnd: 0.8 })], { meta: { attributeSet: true } });
    await mara.push(deckId, [framed({ ...frame, yEnd: 0.65 })], { meta: { [change]: true } });
    const { entities } = (await mara.snapshot(deckId)).data;
    // The place comes from the colleague and the height from the marked change: 0.65 - 0.5 = 0.15,
    // and 0.7 + 0.15 = 0.85. The sum isn't exact in floating point, hence `closeTo`.
    expect(entities[a]).toMatchObject({ frame: { yStart: 0.7, yEnd: expect.closeTo(0.85) } });
  },
);

test.each<[string, Gesture[], Gesture[], Gesture, object]>([
  ["behind one that has changed more", [], [styled("ocean", 0.5, 0.9)], styled("forest"), { height: 0.1 }],
  ["behind two", [], [styled("ocean", 0.5), styled("sunset", 0.3, 0.7)], styled("forest"), { height: 0.1 }],
  ["behind one and longer words", [], [styled("ocean", 0.4), written(0.1)], styled("forest", 0.2), { height: 0.3 }],
  [
    "after another own one",
    [styled("sunset", 0.2, 0.8)],
    [styled("ocean", 0.5)],
    styled("forest", 0.2, 0.8),
    { height: 0.2, fontSize: 0.8 },
  ],
])("a style %s keeps nothing of those that its sender hadn't seen", async (_, own, unseen, last, expected) => {
  const { documentId: deckId } = await mara.createDeck(workspace, { entities: start });
  async function push(writer: Writer, gestures: readonly Gesture[]) {
    // Every call begins at the untouched deck, so the colleague's gestures are reckoned without
    // Mara's earlier ones too.
    let seen: EntityMap = start(deckId);
    for (const gesture of gestures) {
      await writer.push(deckId, gesture(seen), { meta: { styleApplied: true } });
      seen = after(seen, [gesture]);
    }
    return seen;
  }
  const seen = await push(mara, own);
  await push(elsewhere, unseen);
  // Reckoned from what Mara saw after her own gestures, although the colleague's are stored by
  // now.
  await mara.push(deckId, last(seen), { meta: { styleApplied: true } });
  const { entities } = (await mara.snapshot(deckId)).data;
  const { frame, fontSize } = entities[a] as TextBlock;
  // Rounding to hundredths removes the floating-point remainder of the subtraction.
  const height = Math.round((frame.yEnd - frame.yStart) * 100) / 100;
  expect([entities[slide], { height, fontSize }]).toEqual([
    expect.objectContaining({ theme: "forest" }),
    { fontSize: undefined, ...expected },
  ]);
});

/** Rows with commas between them, and cells with blanks. "." is an empty one. */
const rowsOf = (text: string) => text.split(",").map((row) => row.split(" ").map((one) => one.replace(".", "")));

// Both sides start from "a b,c d" and list the versions they save one after another. In the first
// case the colleague deletes the row "c d" and fills a new one with "e f"; Mara's "d9" belonged to
// the deleted row and must not land in the new one. Where the same row comes back, as in "a b,c
// d,e f", her "d9" does go into it.
test.each<[string, string[], string[], string]>([
  ["words in a row that was replaced", ["a b", "a b,. .", "a b,e .", "a b,e f"], ["a b,c d9"], "a b,e f"],
  ["words there and elsewhere, one after the other", ["a b", "a b,e f"], ["a1 b,c d", "a1 b,c d9"], "a1 b,e f"],
  ["words in a column that was replaced", ["a,c", "a .,c .", "a e,c f"], ["a b,c d9"], "a e,c f"],
  ["deleting a row that was replaced", ["a b", "a b,. .", "a b,e f"], ["a b"], "a b,e f"],
  ["words in a row that was deleted and is back", ["a b", "a b,c d", "a b,c d,e f"], ["a b,c d9"], "a b,c d9,e f"],
  ["words between a deleted row and a new one", ["a b", "x y,a b", "x y,a8 b"], ["a b9,c d"], "x y,a8 b9"],
  ["words in a row that was written anew", ["a b,e d", "a b,e f"], ["a9 b,c d"], "a9 b,e f"],
  [
    "words, then a row, beside a new row",
    ["a b,c d,. .", "a b,c d,e f"],
    ["a b,c d9", "g h,a b,c d9"],
    "g h,a b,c d9,e f",
  ],
])("somebody offline changes a table: %s", async (_, theirs, mine, expected) => {
  // The same merging has to hold for both attributes, so each case runs once for either, on a deck
  // of its own.
  for (const attribute of ["cells", "data"] as const) {
    const table = { ...at(a, 0.3), [attribute]: rowsOf("a b,c d") } as Entity;
    const entities = (deckId: typeof documentId) => ({ ...start(deckId), ...entityMap(table) });
    const { documentId: deckId } = await mara.createDeck(workspace, { entities });
    // The colleague's versions are all stored before Mara's first one arrives, as when she comes
    // back online.
    for (const [writer, versions] of [
      [elsewhere, theirs],
      [mara, mine],
    ] as const) {
      // The old value is the writer's own previous version, or the common start for the first, and
      // never what the backend holds.
      for (const [index, version] of versions.entries())
        await writer.push(deckId, [
          {
            op: "set",
            entity: a,
            attribute,
            oldValue: rowsOf(versions[index - 1] ?? "a b,c d"),
            value: rowsOf(version),
          },
        ]);
    }
    expect((await mara.snapshot(deckId)).data.entities[a]).toMatchObject({ [attribute]: rowsOf(expected) });
  }
});

/**
 * A key is row and column, counted from 0: "1,0" is the first cell of the second row.
 */
const align = (key: CellKey) =>
  changeTable(a, (table) => ({ ...table, cellStyles: { ...table.cellStyles, [key]: { textAlign: "center" } } }));
/**
 * The frame grows by as much as the row does, since a table is as high as its rows together. Row 0
 * goes from 1 to 9, so the bottom edge goes from 6 to 14; `with` leaves the old list of heights as
 * it was.
 */
const heighten = (row: number) =>
  changeTable(a, ({ sizes, frame, ...table }) => ({
    ...table,
    sizes: sizes && { ...sizes, rows: sizes.rows.with(row, 9) },
    frame: { ...frame, yEnd: frame.yEnd + 9 - (sizes?.rows[row] ?? 0) },
  }));
const insert = (axis: "row" | "column", index: number) => changeTable(a, (table) => insertLines(table, axis, index));
const remove = (axis: "row" | "column", index: number) => changeTable(a, (table) => deleteLines(table, axis, [index]));

// Each line is as high or wide as its number, and the last row's figure is aligned.
test.each<[string, Gesture[], Gesture[], unknown[]]>([
  ["a new row each", [insert("row", 1)], [insert("row", 2)], ["a b,. .,c d,. .,e f", "11223", "12", ["4,1"], 9]],
  [
    "a cell's style below a new row",
    [insert("row", 0)],
    [align("1,0")],
    [". .,a b,c d,e f", "1123", "12", ["2,0", "3,1"], 7],
  ],
  [
    "a new row above a cell's style",
    [align("1,0")],
    [insert("row", 0)],
    [". .,a b,c d,e f", "1123", "12", ["2,0", "3,1"], 7],
  ],
  [
    "a cell's style behind a deleted column",
    [remove("column", 0)],
    [align("0,1")],
    ["b,d,f", "123", "2", ["0,0", "2,0"], 6],
  ],
  ["two rows' heights", [heighten(0)], [heighten(1)], ["a b,c d,e f", "993", "12", ["2,1"], 21]],
  [
    "heights and styles, one after the other, beside deleted and new rows",
    [remove("row", 0), insert("row", 1), align("2,0")],
    [heighten(1), insert("row", 2), align("3,0")],
    ["c d,. .,. .,e f", "9293", "12", ["3,0", "3,1"], 23],
  ],
])("somebody offline changes how a table looks: %s", async (_, theirs, mine, expected) => {
  // Heights 1 + 2 + 3 make the frame's 6 and widths 1 + 2 its 3, with no border to add. In the
  // last case the heights 9, 2, 9 and 3 make 23: the first 9 is Mara's for the row "c d", the 2 is
  // the colleague's new row, and the second 9 is Mara's new row, which took the height of the one
  // above it.
  const table = {
    ...at(a, 0),
    type: "table",
    cells: rowsOf("a b,c d,e f"),
    sizes: { rows: [1, 2, 3], columns: [1, 2] },
    cellStyles: { "2,1": { textAlign: "right" } },
    frame: { xStart: 0, xEnd: 3, yStart: 0, yEnd: 6 },
    borderWidth: 0,
  } as unknown as Entity;
  const entities = (deckId: typeof documentId) => ({ ...start(deckId), ...entityMap(table) });
  const { documentId: deckId } = await mara.createDeck(workspace, { entities });
  for (const [writer, gestures] of [
    [elsewhere, theirs],
    [mara, mine],
  ] as const) {
    // Each writer starts again from the table as created, so neither has the other's lines in mind
    // when naming rows by number.
    let seen: EntityMap = entities(deckId);
    for (const gesture of gestures) {
      await writer.push(deckId, gesture(seen));
      seen = after(seen, [gesture]);
    }
  }
  const { cells, sizes, cellStyles, frame } = (await mara.snapshot(deckId)).data.entities[a] as TableBlock;
  // Turns the cells back into the notation of `rowsOf`, with "." for an empty one.
  const rows = cells.map((row) => row.map((text) => text || ".").join(" ")).join(",");
  // Sorted, because the order in which styles were added doesn't matter.
  const styled = Object.keys(cellStyles ?? {}).sort();
  expect([rows, sizes?.rows.join(""), sizes?.columns.join(""), styled, frame.yEnd]).toEqual(expected);
});

test("a race on a slide that somebody has deleted is mended too, as undo may bring the slide back", async () => {
  const { documentId: deckId } = await mara.createDeck(workspace, { entities: start });
  const deletion: Op = { op: "delete-after", entity: deckId, attribute: "slides", value: slide, anchors: [] };
  // Both groupings are reckoned from the start and want b, and both arrive while the slide is
  // gone. The inverted deletion then brings the slide back, which is when a block left in two
  // groups would show.
  for (const ops of [[deletion], ab(start(deckId)), group(slide, h, b, c)(start(deckId)), invertOps([deletion])])
    await mara.push(deckId, ops);
  const { entities } = (await mara.snapshot(deckId)).data;
  expect([slideIdsOf(entities, deckId), faultsOf(entities, deckId)]).toEqual([[slide], []]);
});

test.each<[string, Gesture, Gesture[]]>([
  ["a group that got a further member", ab, [takeOut(slide, c), relist(g, (ids) => [...ids, c])]],
  ["a group that gave way to another", ab, [ungroup(slide, g), group(slide, h, a, c)]],
  ["a new block that was grouped", add(slide, at(d, 0.1)), [group(slide, h, d, a)]],
  ["a new block that was worked on", add(slide, at(d, 0.1)), [restyle(d)]],
  ["a deleted block that was grouped meanwhile", takeOut(slide, a), [group(slide, h, a, b)]],
])("undo passes over %s", (_, mine, theirs) => {
  const undo = invertOps(mine(start()));
  // First the undo has to pass unchanged when nothing came after the gesture; otherwise the empty
  // list below would prove nothing.
  expect(uncontestedOps(after(start(), [mine]), undo)).toEqual(undo);
  expect(uncontestedOps(after(start(), [mine, ...theirs]), undo)).toEqual([]);
});

// The last column holds the left edges after the undo. A member moved from 30 to 20 whose group
// was then nudged stands at 21, and undo takes back just the 10, giving 31. If a colleague moved
// the same member from 20 to 25, undo leaves it at 25.
test.each<[string, Gesture[], Gesture, Gesture[], object]>([
  [
    "a member's move beside another's",
    [abc],
    nudgeMember(g, a, -0.1),
    [nudgeMember(g, c, 0.1)],
    { ...inPlace, [c]: 80 },
  ],
  [
    "no member's move when it was moved too",
    [abc],
    nudgeMember(g, a, -0.1),
    [nudgeMember(g, a, 0.05)],
    { ...inPlace, [a]: 25 },
  ],
  ["a member's move beside its group's", [abc], nudgeMember(g, a, -0.1), [nudge(g)], { [a]: 31, [b]: 51, [c]: 71 }],
  ["a group's move beside a member's", [abc], nudge(g), [nudgeMember(g, a, -0.1)], { ...inPlace, [a]: 20 }],
  ["no group's move when it was moved too", [abc], nudge(g), [nudge(g)], { [a]: 32, [b]: 52, [c]: 72 }],
  ["the move of a block that was grouped", [], nudge(a), [abc], inPlace],
  [
    "no member's move when the group gave way to another",
    [abc],
    nudgeMember(g, a, -0.1),
    [ungroup(slide, g), group(slide, h, a, b, c)],
    { ...inPlace, [a]: 20 },
  ],
  ["a member's deletion beside the group's move", [abc], deleteMember(g, a), [nudge(g)], { [a]: 31, [b]: 51, [c]: 71 }],
])("undo takes back %s, and redo does it again", (_, earlier, mine, theirs, undone) => {
  const before = after(start(), earlier);
  const ops = mine(before);
  const now = after(apply(before, ops), theirs);
  // The inverse is reckoned from the gesture alone; comparing it with `now` drops or adapts what
  // the colleague's changes have overtaken.
  const back = uncontestedOps(now, invertOps(ops));
  const rest = apply(now, back);
  expect([faultsOf(rest, documentId), drawn(rest, slide)]).toEqual([[], undone]);
  // Redo is the inverse of what undo really did, passed through the same check, and must lead back
  // to the places before the undo.
  expect(drawn(apply(rest, uncontestedOps(rest, invertOps(back))), slide)).toEqual(drawn(now, slide));
});

test.each<[string, Gesture[], Gesture, Gesture, string[]]>([
  ["a grouping beside a member's move", [], abc, nudgeMember(g, a, -0.1), [a, b, c]],
  ["a grouping beside the group's move", [], abc, nudge(g), [a, b, c]],
  ["an ungrouping beside a move", [abc], ungroup(slide, g), nudge(a), [g]],
])("undo and redo leave the blocks where they are: %s", (_, earlier, mine, theirs, children) => {
  const before = after(start(), earlier);
  const ops = mine(before);
  const now = after(apply(before, ops), [theirs]);
  const back = uncontestedOps(now, invertOps(ops));
  const rest = apply(now, back);
  const again = apply(rest, uncontestedOps(rest, invertOps(back)));
  // The slide's own list shows whether a group stands there or its members do, which the places
  // drawn can't tell.
  const listed = (entities: EntityMap) => (entities[slide] as SlideEntity).children;
  // The list goes back to what it was before the gesture, while the colleague's move stays.
  expect([listed(rest), drawn(rest, slide)]).toEqual([children, drawn(now, slide)]);
  expect([listed(again), drawn(again, slide)]).toEqual([listed(now), drawn(now, slide)]);
});

test("redo takes a group apart where a colleague has moved it to", () => {
  const grouped = after(start(), [abc]);
  const now = after(grouped, [nudge(g)]);
  const again = uncontestedOps(now, ungroup(slide, g)(grouped));
  // An empty list of ops would leave the places right as well, so the test also asks that
  // something is done.
  expect([again.length > 0, drawn(apply(now, again), slide)]).toEqual([true, drawn(now, slide)]);
});

test("undo takes a group apart whose member was only restyled", () => {
  const now = after(start(), [ab, restyle(b)]);
  expect(apply(now, uncontestedOps(now, invertOps(ab(start()))))).toEqual(after(start(), [restyle(b)]));
});

// The colleague's forest has the same height and font size as the undone ocean. Taking these back
// would spoil the forest, so nothing at all is undone. Once ocean is chosen again with the same
// measures, the slide is as the first gesture left it, and undo leads back to the start.
test("undo of a style leaves all as the one needs it that a colleague has chosen since", () => {
  const mine = styled("ocean", 0.5, 0.9);
  const now = after(start(), [mine, styled("forest", 0.5, 0.9)]);
  expect(uncontestedOps(now, invertOps(mine(start())))).toEqual([]);
  const back = after(start(), [mine, styled("forest", 0.2), styled("ocean", 0.5, 0.9)]);
  expect(apply(back, uncontestedOps(back, invertOps(mine(start()))))).toEqual(start());
});

test.each([
  ["its slide has got another one", slide, "ocean", ["ocean", undefined]],
  ["another slide has got it too", id(2000), h, [undefined, h]],
])("undo of a style that came with its first use leaves it in the deck when %s", (_, restyled, theme, expected) => {
  // Entities brought along are put in the same gesture as the slide's theme, so undoing it would
  // by itself remove the style as well.
  const styling = (slideId: string, value: string, ...brought: Entity[]) =>
    putting((entities) => [...brought, { ...(entities[slideId] as SlideEntity), theme: value }]);
  const first = deck(2, 1);
  const mine = styling(slide, h, { ...defaultTheme, id: h, kind: "style" });
  const now = after(first, [mine, styling(restyled, theme)]);
  const undone = apply(now, uncontestedOps(now, invertOps(mine(first))));
  // The style stays in both cases: in the first no slide uses it any longer, in the second the
  // other slide still does.
  expect(undone[h]).toEqual(now[h]);
  expect([slide, id(2000)].map((one) => (undone[one] as SlideEntity).theme)).toEqual(expected);
});

test("readers see only slides that exist, and a block that many groups list once", () => {
  // All 300 groups claim a and b, and the slide also lists a directly. The first group gets both,
  // so the other groups and the second a vanish from the result.
  const groups = Array.from(
    { length: 300 },
    (_, n): Entity => ({ id: id(5000 + n), kind: "group", frame: at(a, 0).frame, children: [a, b] }),
  );
  const entities = {
    ...start(),
    ...entityMap(
      ...groups,
      { id: documentId, kind: "document", slides: [id(77), slide, slide] },
      { id: slide, kind: "slide", children: [...groups.map((one) => one.id), a, c] },
    ),
  };
  // The id 77 belongs to no entity and is passed over; the slide listed twice counts once.
  expect(slideIdsOf(entities, documentId)).toEqual([slide]);
  expect(resolveFirstSlide(entities, documentId)).toMatchObject({
    index: 0,
    children: [{ children: [{ id: a }, { id: b }] }, { id: c }],
  });
});

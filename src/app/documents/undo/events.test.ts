/*
 * Drives the undo history with dispatched events and checks how it copes with changes that others
 * make to the same document meanwhile. The document exists twice, in the editor state and in
 * managed. Own changes travel from an event through a transaction to manager.transact, which
 * applies them to managed and logs them in sent. Others' changes are applied to managed directly
 * and then announced by events. Since run ends by comparing the two copies, a test fails as soon
 * as they drift apart. Alerts are collected in said, and beforeEach renews managed, sent and said.
 */
import "app/documents/undo/events";
import "app/documents/undo/subs";
import { makeTransaction, withTransaction } from "app/documents/entities/core";
import { stateWith } from "app/documents/entities/fixtures";
import { amendHistory, withdrawFromHistory } from "app/documents/undo/history";
import { undoHistory } from "app/documents/undo/interceptor";
import { rememberOrders } from "app/documents/undo/list-orders";
import type { EditorState } from "app/editor/db";
import { rememberSize } from "app/editor/operations/letter-sizes";
import { joinOpenStep, newestStep } from "app/text/writing/steps";
import { BLACK, WHITE } from "lib/color";
import type { RouteState } from "lib/router/types";
import { makeBlock } from "model/block/make";
import { applyTransaction, makeSlide, slideIdsOf } from "model/entities/core";
import { deck, documentId, html, id, textBlock } from "model/entities/fixtures";
import type { Color, DocumentValue, RichTextHtml, TextBlock, Transaction, TransactionInput } from "model/types";
import { regFx } from "store/effects";
import { dispatch, regEventDb, regInterceptor } from "store/events";
import type { AppEvent } from "store/registry";
import { getState, setState } from "store/state";
import { readSub } from "store/subs";
import { beforeEach, expect, it, vi } from "vitest";

/**
 * These have to match the ids that deck(2, 1) gives its two slides and the block on the first one,
 * because the tests address its entities by them.
 */
const [first, second, block] = [id(1000), id(2000), id(1001)];
let managed: DocumentValue;
/**
 * Holds own transactions, including those that undo and redo send. What theyChange does never gets
 * in here, so the length tells whether an undo really did something.
 */
let sent: Transaction[];
/**
 * The types of the alerts shown, in order. An empty list means that an undo went through without a
 * notice.
 */
let said: string[];
/**
 * The event editor/tidy carries no payload, so iChange leaves the input here for its handler.
 */
let pendingInput: TransactionInput;

/**
 * Applies a transaction at once, so managed is up to date as soon as transact returns.
 */
const manager = {
  transact(transaction: Transaction) {
    sent.push(transaction);
    managed = applyTransaction(managed, transaction);
  },
  document: () => managed,
  seqId: () => 0,
};
// Vitest hoists this call above the imports, when manager has no value yet. The arrow function
// reads it only once getResource is called, so the order does no harm.
vi.mock("lib/resource-proxy", () => ({ getResource: () => manager }));
// Without a page no text can be measured.
vi.mock("app/editor/operations/refit", () => ({
  hasRewrittenMisfit: () => false,
  misfits: () => [],
  refitted: () => [],
}));

/**
 * Builds a new state and doesn't store it: callers hand it to setState or return it from an event
 * handler. The cast allows an editor that has just the few fields that a test needs.
 */
function changeEditor(changes: Partial<EditorState>) {
  const db = getState();
  return { ...db, editors: { [documentId]: { ...db.editors[documentId], ...changes } as EditorState } };
}

// Stand-ins for the editor.
regInterceptor(undoHistory);
// The effect has to exist for events that ask for it, but nothing is to be tracked here.
regFx("analytics/track", () => undefined);
regEventDb("alerts/show", (db, { type }) => {
  said.push(type);
  return db;
});
// Goes through withTransaction like a real edit, so that the change reaches the manager and the
// history in the ordinary way.
regEventDb("editor/tidy", (db) => withTransaction(db, pendingInput));
regEventDb("editor/go-to-slide", (_, currentSlideId) => changeEditor({ currentSlideId }));
// Takes over the blocks of the remembered context and empties the groups. The slide isn't touched
// here; that is left to editor/go-to-slide.
regEventDb("editor/restore-context", (_, context) =>
  changeEditor({ selection: { blocks: context.blockSelection, groups: [] } }),
);

/**
 * Dispatches the events back to back and waits once, for a turn of the event loop, so that what
 * they set off can finish. Two undos in one call therefore follow each other without a pause,
 * unlike two calls of undo.
 */
async function run(...events: AppEvent[]) {
  for (const event of events) dispatch(event);
  await new Promise((resolve) => setImmediate(resolve));
  expect(getState().document?.entities).toEqual(managed.entities);
}
const undo = () => run(["history/undo"]);
const redo = () => run(["history/redo"]);

function iChange(input: TransactionInput) {
  pendingInput = input;
  return run(["editor/tidy"]);
}

/**
 * Makes the transaction against the current state, which yields nothing if the input changes
 * nothing. The history hears of the new entities first, while the state still holds the old ones;
 * entities/document-changed then brings the state level with managed. As manager.transact is
 * bypassed, sent stays as it is.
 */
function theyChange(input: TransactionInput) {
  const transaction = makeTransaction(getState(), input);
  if (transaction) managed = applyTransaction(managed, transaction);
  return run(["history/others-changed", managed.entities], ["entities/document-changed", documentId, managed.entities]);
}

/**
 * Puts the whole block, so an attribute that is left out is taken away. After { opacity: 0.2,
 * rotation: 10 }, a change to { opacity: 0.7 } also removes the rotation.
 */
const blockWith = (attributes: object) => ({ putEntities: [textBlock(block, attributes)] });
/**
 * Sets the order of the slides and makes those that managed doesn't hold yet. Slides that it does
 * hold aren't put again and keep their content. As managed is read during the call, this must be
 * called only when the document stands as the change is to find it.
 */
const slidesBecome = (...slides: string[]): TransactionInput => ({
  putEntities: [
    ...slides.filter((slideId) => !(slideId in managed.entities)).map((slideId) => makeSlide({ id: slideId })),
    { id: documentId, kind: "document", slides },
  ],
});
const slides = () => slideIdsOf(managed.entities, documentId);
const editor = () => getState().editors[documentId];

// The state is built from managed, so that both copies start equal, and it has to be set before
// changeEditor, which reads it.
beforeEach(() => {
  managed = { entities: deck(2, 1) };
  sent = [];
  said = [];
  setState(stateWith(managed.entities));
  setState(changeEditor({ currentSlideId: first, selection: { blocks: [], groups: [] } }));
});

it("undoes and redoes changes, also twice in one go", async () => {
  await iChange(blockWith({ opacity: 0.2 }));
  await iChange(blockWith({ opacity: 0.4 }));
  expect(readSub("undo/count", documentId)).toBe(2);
  // The third undo finds nothing left and must send nothing.
  await run(["history/undo"], ["history/undo"], ["history/undo"]);
  expect(managed.entities).toEqual(deck(2, 1));
  await redo();
  expect(managed.entities[block]).toMatchObject({ opacity: 0.2 });
  await iChange(blockWith({ opacity: 0.9 }));
  await redo();
  expect(managed.entities[block]).toMatchObject({ opacity: 0.9 });
  // Two changes, two undos, one redo and the change to 0.9 make six. That last change ends what
  // could be redone, so the second redo adds none.
  expect(sent).toHaveLength(6);
});

// The selection is empty when the change is made, and selectionBefore names the block. Undo has to
// bring back the latter, and the slide too, as the test moves to the second one in between.
it("goes to the slide of the change and selects what was selected before the gesture", async () => {
  setState(changeEditor({ selectionBefore: { blocks: [block], groups: [] } }));
  await iChange({ ...blockWith({ opacity: 0.2 }), meta: { blocksAdded: true } });
  await run(["editor/go-to-slide", second], ["history/undo"]);
  // toEqual also demands that selectionBefore is gone from the editor by now.
  expect(editor()).toEqual({ currentSlideId: first, selection: { blocks: [block], groups: [] } });
  await redo();
  expect(editor()?.selection.blocks).toEqual([block]);
  // An undone addition is sent as a removal and marked as an undo. The redo is an addition again,
  // without the mark.
  expect(sent.map(({ meta }) => [Object.keys(meta)[0], meta.undo])).toEqual([
    ["blocksAdded", undefined],
    ["blocksRemoved", true],
    ["blocksAdded", undefined],
  ]);
});

// In the player route the keyboard's undo neither sends anything nor changes the slide. The same
// step is still there for the click in the alert, which sends the second transaction and goes to
// the first slide.
it("takes nothing back by a key while presenting, but by a notice's button", async () => {
  await iChange(blockWith({ opacity: 0.2 }));
  setState({ ...changeEditor({ currentSlideId: second }), route: { name: "player", params: {} } as RouteState });
  await run(["history/undo", { via: "keyboard" }]);
  expect([editor()?.currentSlideId, sent.length]).toEqual([second, 1]);
  await run(["history/undo", { via: "click", source: "alert" }]);
  expect([editor()?.currentSlideId, sent.length]).toEqual([first, 2]);
});

// The redo can't stay on the first slide, since it takes it away again, and so it has to end on
// the second.
it("brings a deleted slide back to its place and shows it; redo leaves it again", async () => {
  await iChange({ ...slidesBecome(second), meta: { deletedSlideIds: first } });
  await run(["editor/go-to-slide", second], ["history/undo"]);
  expect([slides(), editor()?.currentSlideId]).toEqual([[first, second], first]);
  await redo();
  expect([slides(), editor()?.currentSlideId]).toEqual([[second], second]);
});

// Of my two values only the opacity is still mine, so undo removes 0.2 and leaves the rotation at
// 99. Others then set the opacity to 0.7 and drop the rest, and the redo finds nothing of its own
// to put back: neither 0.2 nor the rotation of 10 returns.
it("leaves what others have changed since, on the way back and forth", async () => {
  await iChange(blockWith({ opacity: 0.2, rotation: 10 }));
  await theyChange(blockWith({ opacity: 0.2, rotation: 99, fontSize: 3 }));
  await undo();
  expect(managed.entities[block]).toEqual(textBlock(block, { rotation: 99, fontSize: 3 }));
  await theyChange(blockWith({ opacity: 0.7 }));
  await redo();
  expect(managed.entities[block]).toEqual(textBlock(block, { opacity: 0.7 }));
});

// My change swaps the two: the title goes from 0–0.1 to 0.8–0.9, the picture from 0.5–1 to 0–0.8.
// A colleague's words then make the title 0.2 high. Undo takes it back to the top at 0 but keeps
// that height, so it ends at 0.2, while the picture gets its old frame and keeps the colleague's
// font size of 3. closeTo absorbs the rounding of the sums.
it("brings an old layout back around the words that somebody has changed in it", async () => {
  const [title, picture] = [id(21), id(22)];
  const frame = (top: number, bottom: number) => ({ xStart: 0, xEnd: 1, yStart: top, yEnd: bottom });
  const layout = (ofTitle: object, ofPicture: object, children: readonly string[]): TransactionInput => ({
    putEntities: [textBlock(title, ofTitle), textBlock(picture, ofPicture), makeSlide({ id: first, children })],
  });
  await theyChange(layout({ frame: frame(0, 0.1) }, { frame: frame(0.5, 1), fontSize: 1 }, [title, picture]));
  const before = managed.entities;
  const moved = { frame: frame(0.8, 0.9) };
  await iChange(layout(moved, { frame: frame(0, 0.8), fontSize: 2 }, [picture, title]));
  await theyChange({
    putEntities: [
      textBlock(title, { frame: frame(0.8, 1) }),
      textBlock(picture, { frame: frame(0, 0.8), fontSize: 3 }),
    ],
  });
  await undo();
  expect(managed.entities).toEqual({
    ...before,
    // Their words need two lines.
    [title]: { ...before[title], frame: frame(0, expect.closeTo(0.2)) },
    [picture]: { ...before[picture], fontSize: 3 },
  });
  await redo();
  expect(managed.entities[title]).toMatchObject({ frame: frame(0.8, expect.closeTo(1)) });
});

// My step moves the slide to another theme and deletes the old style, and a colleague saves that
// style again under a new name. Undo gives the slide its theme back and must not overwrite the
// name with "Night". Redo changes the theme again but must not delete the style, since it now
// holds the colleague's work.
it("gives slides their deleted style back, as somebody has saved it since", async () => {
  const [own, heir] = [id(31), id(32)];
  const style = (styleId: string, name: string) => ({ id: styleId, kind: "style", name }) as const;
  const slideIn = (theme: string) => makeSlide({ id: first, children: [block], theme });
  await theyChange({ putEntities: [style(own, "Night"), style(heir, "Day"), slideIn(own)] });
  await iChange({ putEntities: [slideIn(heir)], delete: [own] });
  await theyChange({ putEntities: [style(own, "Late night")] });
  await undo();
  expect([managed.entities[first], managed.entities[own]]).toEqual([slideIn(own), style(own, "Late night")]);
  await redo();
  expect([managed.entities[first], managed.entities[own]]).toEqual([slideIn(heir), style(own, "Late night")]);
});

// As long as nobody else has written, undo brings "Normal text" back. Once a colleague has added "
// Jonas", it takes "Thanks to" away without putting the old words in front of the name.
it("leaves only a colleague's words where the first ones of a new text were replaced", async () => {
  const write = (words: string) => blockWith({ body: html(words) });
  await iChange(write("<p>Normal text</p>"));
  await iChange(write("<p>Thanks to</p>"));
  await undo();
  expect(managed.entities[block]).toMatchObject({ body: "<p>Normal text</p>" });
  await redo();
  await theyChange(write("<p>Thanks to Jonas</p>"));
  await undo();
  expect(managed.entities[block]).toMatchObject({ body: "<p> Jonas</p>" });
  await redo();
  expect(managed.entities[block]).toMatchObject({ body: "<p>Thanks to Jonas</p>" });
});

it("brings a colleague's correction back with the words that it was made in", async () => {
  const write = (words: string) => blockWith({ body: html(`<p>${words}</p>`) });
  await theyChange(write("What gets in the way"));
  await iChange(write("Four things worry us"));
  await theyChange(write("Five things worry us"));
  await undo();
  expect(managed.entities[block]).toMatchObject({ body: "<p>What gets in the way</p>" });
  await redo();
  expect(managed.entities[block]).toMatchObject({ body: "<p>Five things worry us</p>" });
});

// My step ends the block at 0.4 and others extend it to 0.6 with the same font size. Undo must
// leave the end at 0.6, or their words would lose their room.
it("leaves a text as high as it is when others have written on", async () => {
  const grown = (yEnd: number, fontSize?: number) =>
    blockWith({ frame: { xStart: 0.1, xEnd: 0.5, yStart: 0.1, yEnd }, fontSize });
  await iChange(grown(0.4, 2));
  await theyChange(grown(0.6, 2));
  await undo();
  expect(managed.entities[block]).toMatchObject({ frame: { yEnd: 0.6 } });
});

/** "de 1.200 980": the notation, and a chart's figures. "de.1": with one decimal; "%": as shares. */
function figures(text: string): TransactionInput {
  // The first word is the notation, the others are figures: "de.1 1.510,25" gives the locale "de",
  // the decimals "1" and one value.
  const [written = "", ...values] = text.split(" ");
  const [locale, decimals] = written.split(".");
  const format = {
    ...(locale === "%" ? { kind: "percentage" as const } : { locale, sourceLocale: locale }),
    ...(decimals && { decimals: Number(decimals) }),
  };
  const data = values.map((value, index) => [`Row ${index}`, value]);
  // Only a bare "en" leaves formats out altogether. The final comparison takes in the whole block,
  // so an undo back to "en" must leave no format behind.
  const chart = makeBlock(block, {
    type: "chart",
    chartType: "bar",
    data,
    ...(written !== "en" && { formats: [{}, format] }),
  });
  return { putEntities: [chart] };
}

it.each<[string, start: string, steps: readonly string[], left: string, refusals?: number]>([
  [
    "notation, with a figure that a colleague has typed in it",
    "en 1,204.50 980 1,100.25",
    ["I: de 1.204,50 980 1.100,25", "they: de 1.204,50 1.300 1.100,25", "undo"],
    "en 1,204.50 1,300 1,100.25",
  ],
  [
    "notation in which only a colleague has set a point",
    "en 1500 1340",
    ["I: de 1500 1340", "they: de 1500 1.450", "undo"],
    "en 1500 1,450",
  ],
  [
    "notation, and does it again",
    "en 1500 1340",
    ["I: de 1500 1340", "they: de 1500 1.450", "undo", "they: en 1,600 1,450", "redo"],
    "de 1.600 1.450",
  ],
  [
    "figure, after a colleague has chosen another notation",
    "en 1,750 980",
    ["I: en 1,900 980", "they: de 1.900 980", "undo"],
    "de 1.750 980",
  ],
  [
    "figure, and does it again in another notation",
    "en 1750 980",
    ["I: en 1,900 980", "undo", "they: de 1750 980", "redo"],
    "de 1.900 980",
  ],
  [
    "figure, and does it again in the notation in which it was undone",
    "en 1,750 980",
    ["I: en 1,900 980", "they: de 1.900 980", "undo", "redo"],
    "de 1.900 980",
  ],
  [
    "notation, but not while a colleague has changed the decimals",
    "en 1,510.25",
    ["I: de 1.510,25", "they: de.1 1.510,25", "undo"],
    "de.1 1.510,25",
    1,
  ],
  [
    "notation, but not apart from figures that a colleague has changed too",
    "en 1,5 980",
    ["I: de 2,5 980", "they: de 3,5 980", "undo"],
    "de 3,5 980",
    1,
  ],
  [
    "figures, but not into shares that they aren't",
    "en 18 26 31",
    ["I: en 96% 93% 31", "they: % 96% 93% 84%", "undo"],
    "% 96% 93% 84%",
    1,
  ],
])("undoes a chart's %s", async (_, start, steps, left, refusals = 0) => {
  // The start comes in as others' change, so that it is no step of mine and undo can't go back
  // beyond it.
  await theyChange(figures(start));
  for (const step of steps) {
    const [who, text = ""] = step.split(": ");
    // "undo" and "redo" have no colon, so who is the whole step and text stays empty. The cast
    // only satisfies the type checker; the keys are the four words that the steps use.
    await { I: () => iChange(figures(text)), they: () => theyChange(figures(text)), undo, redo }[who as "I"]();
  }
  expect([managed.entities[block], said.length]).toEqual([figures(left).putEntities?.[0], refusals]);
});

it("keeps others' slides, and doesn't revive one that they deleted", async () => {
  await iChange(slidesBecome(first, id(6), id(7), second));
  await theyChange(slidesBecome(first, id(6), id(8), id(7), second));
  await undo();
  expect(slides()).toEqual([first, id(8), second]);
  await redo();
  expect(slides()).toEqual([first, id(6), id(8), id(7), second]);
  await undo();
  await iChange(slidesBecome(second, first, id(8)));
  await theyChange(slidesBecome(first, id(8)));
  await undo();
  await redo();
  expect(slides()).toEqual([first, id(8)]);
});

// With its slide or block gone, the step has nothing to act on. It still changes sides, from the
// undo count to the redo count and back, while sent stays at my one change. The notice comes with
// the undo, not with the redo.
it.each([
  ["slide", () => slidesBecome(second)],
  ["block", () => ({ putEntities: [makeSlide({ id: first })] })],
])("only moves the entry when its %s has been deleted by somebody else", async (_, deletion) => {
  await iChange(blockWith({ opacity: 0.2 }));
  await theyChange(deletion());
  await undo();
  expect(readSub("undo/count", documentId)).toBe(0);
  await redo();
  expect([readSub("undo/count", documentId), sent.length]).toEqual([1, 1]);
  expect(said).toEqual(["history/not-undone"]);
});

const other = id(7);
/**
 * A square of 0.25 at the top of the slide, so that a place is told by one number.
 */
const at = (entity: string, place: number) =>
  textBlock(entity, { frame: { xStart: place, xEnd: place + 0.25, yStart: 0, yEnd: 0.25 } });
const firstWith = (...children: string[]) => makeSlide({ id: first, children });

// The columns are my step, what others do to it and how they take that back. The last two are
// functions because slidesBecome reads managed, which has no value yet while this table is built
// and which changes during the test.
it.each<[string, mine: TransactionInput, theirs: () => TransactionInput, back: () => TransactionInput]>([
  ["deletion of its slide", blockWith({ opacity: 0.2 }), () => slidesBecome(second), () => slidesBecome(first, second)],
  [
    "deletion of its block",
    blockWith({ opacity: 0.2 }),
    () => ({ putEntities: [firstWith(other)] }),
    () => ({ putEntities: [firstWith(block, other)] }),
  ],
  [
    "deletion of the text whose words another had made way for",
    { putEntities: [{ ...at(block, 0), body: html("<p>Longer</p>") }, at(other, 0.75)], meta: { attributeSet: true } },
    () => ({ putEntities: [at(other, 0.5), firstWith(other)] }),
    () => ({ putEntities: [at(other, 0.75), firstWith(block, other)] }),
  ],
  [
    "move of one of the two that have changed places",
    { putEntities: [at(block, 0.5), at(other, 0), firstWith(other, block)], meta: { blocksSwapped: true } },
    () => ({ putEntities: [at(other, 0.25)] }),
    () => ({ putEntities: [at(other, 0)] }),
  ],
])("undoes a step next once somebody has taken back their %s", async (_, mine, theirs, back) => {
  await theyChange({ putEntities: [at(block, 0), at(other, 0.5), firstWith(block, other)] });
  // An older step on another block. The last undo must take back the refused step and not pass on
  // to this one, and the comparison with before, taken after it, would show that.
  await iChange({ putEntities: [textBlock(id(2001), { opacity: 0.5 })] });
  const before = managed.entities;
  await iChange(mine);
  await theyChange(theirs());
  await undo();
  await theyChange(back());
  await undo();
  expect([said, managed.entities]).toEqual([["history/not-undone"], before]);
});

it.each<[string, first: string, own: string, theirs: string, undone: string, redone: string]>([
  ["deletion, after its neighbour has gone to the start", "abcdef", "abcef", "eabcf", "eabcdf", "eabcf"],
  ["deletion, after its neighbour has gone to the end", "abcdef", "abcef", "abefc", "abdefc", "abefc"],
  ["deletion, after its deleted neighbour has come back", "abcef", "abcf", "abcdf", "abcdef", "abcdf"],
  ["deletion, after its moved neighbour has gone back", "adbcef", "adcef", "acdef", "abcdef", "acdef"],
  ["move, after its moved neighbour has gone back", "abdecf", "abecfd", "abcefd", "abcdef", "abcefd"],
  ["move, after others have gone elsewhere", "abcdef", "dabcef", "dbcefa", "bcdefa", "dbcefa"],
])("undoes the %s of a slide among those between which it was", async (_, first, own, theirs, undone, redone) => {
  // The character code serves as the slide's id, and order translates back. In this test first is
  // the row's starting order and hides the slide id of the same name.
  const become = (order: string) => slidesBecome(...[...order].map((letter) => id(letter.charCodeAt(0))));
  const order = () => slides().map((slideId) => [..."abcdef"].find((letter) => id(letter.charCodeAt(0)) === slideId));
  await theyChange(become("abcdef"));
  rememberOrders(getState(), undefined);
  await theyChange(become(first));
  await iChange(become(own));
  await theyChange(become(theirs));
  await undo();
  expect(order().join("")).toBe(undone);
  await redo();
  expect([order().join(""), said]).toEqual([redone, []]);
});

// The first slide was merely the one on show when 6 was added. That it has been deleted must not
// hinder the step, unlike the deletion of a slide whose block was changed.
it("undoes and redoes a slide that was added while one was shown that is gone now", async () => {
  await iChange(slidesBecome(first, id(6), second));
  await theyChange(slidesBecome(id(6), second));
  await undo();
  expect(slides()).toEqual([second]);
  await redo();
  expect([slides(), said]).toEqual([[id(6), second], []]);
});

// First the opacity is theirs, but the rotation is still mine, so undo has something to do and
// stays silent. Then the opacity of 0.3 is all there is in my step, and it has become 0.9, so undo
// leaves it and says so.
it("says when somebody's later change leaves nothing to undo, and only then", async () => {
  await iChange(blockWith({ opacity: 0.2, rotation: 10 }));
  await theyChange(blockWith({ opacity: 0.7, rotation: 10 }));
  await undo();
  expect(said).toEqual([]);
  await iChange(blockWith({ opacity: 0.3 }));
  await theyChange(blockWith({ opacity: 0.9 }));
  await undo();
  expect([said, managed.entities[block]]).toEqual([["history/not-undone"], textBlock(block, { opacity: 0.9 })]);
});

// The last column is the number of notices. Others then write the bold word again, and the next
// undo must take the format off without a further notice, also in the row where the first undo had
// nothing to report.
it.each([
  ["gone with a colleague's choice for the whole text", "The boat", 1],
  ["taken over by another word", "The <b>ship</b>", 1],
  ["gone with its word", "The bridge", 0],
])("says that a word's format wasn't undone, unless nobody misses it: %s", async (_, theirs, refusals) => {
  const write = (words: string) => blockWith({ body: html(`<p>${words}</p>`) });
  const now = () => [said.length, managed.entities[block]];
  await theyChange(write("The boat"));
  await iChange(write("The <b>boat</b>"));
  await theyChange(write(theirs));
  await undo();
  expect(now()).toMatchObject([refusals, { body: `<p>${theirs}</p>` }]);
  await theyChange(write("The <b>boat</b>"));
  await undo();
  expect(now()).toMatchObject([refusals, { body: "<p>The boat</p>" }]);
});

// The same recolouring to red counts differently by step. It doesn't keep an added icon from being
// removed, but it replaces the blue that my later step set, so that undoing this one is refused.
it("takes an added icon away again that has another colour since, but gives no icon its old colour", async () => {
  const icon = (fillColor: Color) =>
    makeBlock(id(7), { type: "image", url: "https://icons.example/rocket.svg", fillColor });
  const [white, red, blue] = [WHITE, { r: 255, g: 0, b: 0, a: 1 }, { r: 0, g: 0, b: 255, a: 1 }];
  await iChange({ putEntities: [icon(white), makeSlide({ id: first, children: [block, id(7)] })] });
  await theyChange({ putEntities: [icon(red)] });
  await undo();
  expect([said, managed.entities[id(7)]]).toEqual([[], undefined]);
  await redo();
  await iChange({ putEntities: [icon(blue)] });
  await theyChange({ putEntities: [icon(red)] });
  await undo();
  expect([said, managed.entities[id(7)]]).toEqual([["history/not-undone"], icon(red)]);
});

// Both colours changed in one step, from black on white to white on black. With the ground now
// red, black words alone would not suit it, so undo refuses the whole step and leaves the words
// white.
it("gives words their colour back along with the ground that it was for, and not while somebody has changed that", async () => {
  const painted = (backgroundColor: Color, textColor: Color): TransactionInput => ({
    putEntities: [textBlock(block, { textColor }), makeSlide({ id: first, children: [block], backgroundColor })],
  });
  const red = { r: 120, g: 0, b: 0, a: 1 };
  await theyChange(painted(WHITE, BLACK));
  await iChange(painted(BLACK, WHITE));
  await theyChange(painted(red, WHITE));
  await undo();
  expect([said, managed.entities[block]]).toEqual([["history/not-undone"], textBlock(block, { textColor: WHITE })]);
  const back = { ...managed.entities, [first]: makeSlide({ id: first, children: [block], backgroundColor: BLACK }) };
  // The history hears of the restored ground before the state does, and hears of it again in
  // theyChange. The step must be ready to undo after both, and this event by itself must not alter
  // the state's entities.
  await run(["history/others-changed", back]);
  await theyChange(painted(BLACK, WHITE));
  await undo();
  expect(managed.entities).toMatchObject({ [first]: { backgroundColor: WHITE }, [block]: { textColor: BLACK } });
});

it("takes a copy away again that somebody's undo has given the colour of the text style", async () => {
  const copy = (attributes: object): TransactionInput => ({
    putEntities: [textBlock(id(7), attributes), makeSlide({ id: first, children: [block, id(7)] })],
  });
  await iChange(copy({ textColor: WHITE }));
  await theyChange(copy({}));
  await undo();
  expect([said, managed.entities[id(7)]]).toEqual([[], undefined]);
});

it("takes a copy away again, and brings it back, whatever has been kept of its own room meanwhile", async () => {
  const [few, many] = [1, 2].map((fontSize) => ({ letters: { own: { fontSize }, given: { fontSize: 0.5 } } }));
  const put = (attributes: object): TransactionInput => ({
    putEntities: [textBlock(id(7), attributes), makeSlide({ id: first, children: [block, id(7)] })],
  });
  // The pairs cover an ownRoom that is added, replaced and dropped after the copy was made.
  for (const [copied, kept] of [
    [{}, { ownRoom: few }],
    [{ ownRoom: few }, { ownRoom: many }],
    [{ ownRoom: few }, {}],
  ] as const) {
    await iChange(put(copied));
    await theyChange(put(kept));
    await undo();
    expect([said, managed.entities]).toEqual([[], deck(2, 1)]);
    await redo();
    expect(managed.entities[id(7)]).toMatchObject(textBlock(id(7)));
    // Takes the copy away again, so that the next pair starts from the untouched deck.
    await undo();
  }
});

it("takes a text away again that has made way for a colleague's twice, but none that somebody has put aside", async () => {
  const put = (xStart: number, yStart: number): TransactionInput => ({
    putEntities: [textBlock(id(7), { frame: { xStart, xEnd: xStart + 0.4, yStart, yEnd: yStart + 0.1 } })],
  });
  const slide = makeSlide({ id: first, children: [block, id(7)] });
  const addAndMakeWay = async () => {
    await iChange({ putEntities: [...(put(0.1, 0.2).putEntities ?? []), slide] });
    // Must be made before theyChange: afterwards the state already has the new place, and there
    // would be no difference to put in a transaction. amendHistory then adds the move to what the
    // history knows of my step.
    const parted = makeTransaction(getState(), put(0.1, 0.3));
    await theyChange(put(0.1, 0.3));
    if (parted) setState(amendHistory(getState(), parted));
  };
  await addAndMakeWay();
  // This second move down isn't passed to amendHistory, and undo must still take the text away.
  // The redo brings it back at 0.4, where it was last.
  await theyChange(put(0.1, 0.4));
  await undo();
  expect([said, managed.entities]).toEqual([[], deck(2, 1)]);
  await redo();
  expect(managed.entities[id(7)]).toMatchObject(put(0.1, 0.4).putEntities?.[0] ?? {});
  await undo();
  await addAndMakeWay();
  // Here the text has also moved sideways, from 0.1 to 0.5. That counts as somebody's own choice,
  // so the text stays.
  await theyChange(put(0.5, 0.3));
  await undo();
  expect([said, id(7) in managed.entities]).toEqual([["history/not-undone"], true]);
});

it("takes a copy away again that others' words have set smaller, but none whose size somebody has chosen", async () => {
  const copy = textBlock(id(7), { body: html("<p>Copy</p>") }) as TextBlock;
  const added = { putEntities: [copy, makeSlide({ id: first, children: [block, id(7)] })] };
  await iChange(added);
  const smaller = { ...copy, fontSize: 0.9 };
  // Records the pair of sizes, which tells 0.9 apart as a size that came from fitting. The 0.5
  // further down isn't recorded, and so it counts as chosen and blocks the undo.
  rememberSize(copy, smaller);
  await theyChange({ putEntities: [smaller] });
  await undo();
  expect([said, managed.entities[id(7)]]).toEqual([[], undefined]);
  await iChange(added);
  await theyChange({ putEntities: [{ ...copy, fontSize: 0.5 }] });
  await undo();
  expect([said, managed.entities[id(7)]]).toMatchObject([["history/not-undone"], { fontSize: 0.5 }]);
});

// The sizes go from none to 0.7, 0.6, 0.7 and 0.75. The return to 0.7 is added to my step, and the
// last size is a new one that lies within none of the recorded transactions' ends. Since each was
// remembered as a smaller form of the same unsized text, undo may still remove the size.
it("gives letters their own size back though a colleague's words have set them smaller between two sizes of the step", async () => {
  const sizedFor = (fontSize: number) => {
    const [own, smaller] = [{}, { fontSize }].map((letters) => textBlock(block, letters) as TextBlock);
    if (own && smaller) rememberSize(own, smaller);
    return blockWith({ fontSize });
  };
  await iChange(sizedFor(0.7));
  await theyChange(sizedFor(0.6));
  const settled = makeTransaction(getState(), sizedFor(0.7));
  await theyChange(sizedFor(0.7));
  if (settled) setState(amendHistory(getState(), settled));
  await theyChange(sizedFor(0.75));
  await undo();
  expect([said, managed.entities]).toEqual([[], deck(2, 1)]);
});

// My step changed the words and lowered the end from 0.2 to 0.199. The words have been replaced
// since, so just the height would be left to undo; it isn't touched either, and the notice tells
// that nothing was done.
it("leaves the room to the words that somebody has written since, and says so", async () => {
  const written = (words: string, yEnd: number) =>
    blockWith({ body: html(`<p>${words}</p>`), frame: { xStart: 0.1, xEnd: 0.5, yStart: 0.1, yEnd } });
  await theyChange(written("Findings", 0.2));
  await iChange(written("First findings", 0.199));
  await theyChange(written("What we found", 0.199));
  const now = managed.entities;
  await undo();
  expect([said, managed.entities]).toEqual([["history/not-undone"], now]);
});

// The rotation is undone first, then the opacity is refused because it is now 0.9. The refused
// step must not join the redo side, where it would block the rotation: the count stays 1 and redo
// brings the 10 back.
it("redoes what was undone before a step that couldn't be", async () => {
  await iChange(blockWith({ opacity: 0.2 }));
  await iChange(blockWith({ opacity: 0.2, rotation: 10 }));
  await undo();
  await theyChange(blockWith({ opacity: 0.9 }));
  await undo();
  expect(readSub("redo/count", documentId)).toBe(1);
  await redo();
  expect([said, managed.entities[block]]).toEqual([
    ["history/not-undone"],
    textBlock(block, { opacity: 0.9, rotation: 10 }),
  ]);
});

// The first undo is refused, since the rotation is 20 by now. The redo in between must not make
// the history forget that, so the second undo removes the opacity of the older step and gives no
// second notice.
it("says once that a step can't be undone, and then goes on to the one before it", async () => {
  await iChange(blockWith({ opacity: 0.2 }));
  await iChange(blockWith({ opacity: 0.2, rotation: 10 }));
  await theyChange(blockWith({ opacity: 0.2, rotation: 20 }));
  await undo();
  await redo();
  await undo();
  expect([said, managed.entities[block]]).toEqual([["history/not-undone"], textBlock(block, { rotation: 20 })]);
});

// Undo usually goes to the slide of the change. A refused one has changed nothing, so it must not
// move the user away either.
it("stays on the slide when the slide that was added isn't taken away, since somebody has written there", async () => {
  await iChange(slidesBecome(first, id(6), second));
  await run(["editor/go-to-slide", id(6)]);
  await theyChange({ putEntities: [textBlock(id(7)), makeSlide({ id: id(6), children: [id(7)] })] });
  await undo();
  expect([said, editor()?.currentSlideId]).toEqual([["history/not-undone"], id(6)]);
});

/**
 * Saves like continued writing, whose steps are joined into one. The newest step has to be read
 * before the change, since afterwards it would be the change's own.
 */
async function save(input: TransactionInput) {
  const before = newestStep(getState());
  await iChange(input);
  setState(joinOpenStep(getState(), before));
}
const write = (body: string) => save(blockWith({ body }));

// In the first row the text grows as "Old f", "Old fis", "Old fish", in the second as "f", "fis",
// "fish", and a colleague puts "New " in front after the first letter. One undo must give "New
// Old" in both, so the colleague's word may neither split my step nor vanish with it.
it.each([
  ["behind it", (typed: string) => `Old ${typed}`],
  ["over it", (typed: string) => typed],
])("undoes in one step what was written %s while a colleague wrote too", async (_, written) => {
  const saying = (words: string) => ({ body: `<p>${words}</p>` as RichTextHtml });
  await theyChange(blockWith(saying("Old")));
  await write(saying(written("f")).body);
  await theyChange(blockWith(saying(`New ${written("f")}`)));
  for (const typed of ["fis", "fish"]) await write(saying(`New ${written(typed)}`).body);
  await undo();
  expect(readSub("undo/count", documentId)).toBe(0);
  expect(managed.entities[block]).toEqual(textBlock(block, saying("New Old")));
  await redo();
  expect(managed.entities[block]).toEqual(textBlock(block, saying(`New ${written("fish")}`)));
});

// A colleague takes "for all" out and my undo takes "on Monday" out, which leaves "Rain ". When
// their words are back, my redo has to place mine behind them and not directly behind "Rain".
it("redoes words behind those of a colleague who has undone and redone theirs, too", async () => {
  const saying = (words: string) => blockWith({ body: `<p>${words}</p>` as RichTextHtml });
  const body = () => managed.entities[block];
  await theyChange(saying("Rain for all"));
  await iChange(saying("Rain for all on Monday"));
  await theyChange(saying("Rain on Monday"));
  await undo();
  expect(body()).toMatchObject({ body: "<p>Rain </p>" });
  await theyChange(saying("Rain for all "));
  await redo();
  expect(body()).toMatchObject({ body: "<p>Rain for all on Monday</p>" });
});

it("undoes in one step what was written in a cell that has grown with a colleague's words, too", async () => {
  const saying = (words: string): TransactionInput => {
    // The height follows the length of the text, 0.03 for "Old" and 0.12 for "New Old fish". So
    // both people's words also change the frame and the row, and these changes mustn't keep the
    // two saves from being joined.
    const height = words.length / 100;
    const frame = { xStart: 0, xEnd: 0.5, yStart: 0, yEnd: height };
    const cells = [[html(`<p>${words}</p>`)]];
    return {
      putEntities: [
        { id: block, kind: "block", type: "table", frame, cells, sizes: { columns: [0.5], rows: [height] } },
      ],
    };
  };
  await theyChange(saying("Old"));
  await save(saying("Old fish"));
  await theyChange(saying("New Old fish"));
  await save(saying("New Old fish and chips"));
  expect(readSub("undo/count", documentId)).toBe(1);
  await undo();
  expect(managed.entities[block]).toMatchObject({ cells: [["<p>New Old</p>"]] });
  await redo();
  expect(managed.entities[block]).toMatchObject({ cells: [["<p>New Old fish and chips</p>"]] });
});

it("undoes in one step what was written in a text that has been measured anew meanwhile", async () => {
  const saying = (body: string, yEnd: number) =>
    blockWith({ body: html(body), frame: { xStart: 0, xEnd: 1, yStart: 0, yEnd } });
  await theyChange(saying("Old", 0.1));
  await save(saying("Old f", 0.2));
  // The new measurement moves the end from 0.2 to 0.3 without any new words. Added to the open
  // step, it must not separate the two saves, and so the count stays 1.
  const measured = makeTransaction(getState(), saying("Old f", 0.3));
  await theyChange(saying("Old f", 0.3));
  if (measured) setState(amendHistory(getState(), measured));
  await save(saying("Old fish", 0.3));
  expect(readSub("undo/count", documentId)).toBe(1);
});

// Two rows of 0.2 become three of 0.15 and then, by the amendment, three of 0.1. Undo must return
// to 0.2 for each row and 0.4 for the table, not to a size from halfway.
it("undoes a new row with all the room that the others have given for it", async () => {
  const table = (rows: number, height: number): TransactionInput => {
    const frame = { xStart: 0, xEnd: 0.5, yStart: 0, yEnd: rows * height };
    const cells = ["<p>One</p>", "<p>Two</p>", ""].slice(0, rows).map((text) => [html(text)]);
    const sizes = { columns: [0.5], rows: cells.map(() => height) };
    return { putEntities: [{ id: block, kind: "block", type: "table", frame, cells, sizes }] };
  };
  await theyChange(table(2, 0.2));
  const before = managed.entities[block];
  await iChange(table(3, 0.15));
  const settled = makeTransaction(getState(), table(3, 0.1));
  await theyChange(table(3, 0.1));
  if (settled) setState(amendHistory(getState(), settled));
  await undo();
  expect(managed.entities[block]).toEqual(before);
});

it("undoes in one step what was written while letters got smaller and larger again for it", async () => {
  // The last entry has no size, so that save removes the attribute: the letters go from 0.9 to 0.8
  // and back to their own size. Undo must then leave no size behind.
  for (const [body, fontSize] of [["One", 0.9], ["One two", 0.8], ["One two three"]] as const)
    await save(blockWith({ body, ...(fontSize && { fontSize }) }));
  expect(readSub("undo/count", documentId)).toBe(1);
  await undo();
  expect(managed.entities).toEqual(deck(2, 1));
});

it("undoes what was accepted of a writing whose end never will be", async () => {
  await write("One");
  // Keeps the document as it stood after the first save, the only one that is accepted.
  const accepted = managed;
  await write("One two");
  await write("One two three");
  await iChange(blockWith({ body: "One two three", opacity: 0.2 }));
  // Withdraws the three later transactions from the newest to the oldest, since each was built on
  // the one before it. The joined step of writing has to shrink to its first save.
  setState(sent.slice(1).reduceRight(withdrawFromHistory, getState()));
  managed = accepted;
  // The state must get the accepted document before the undo runs, which then takes back "One" and
  // nothing else.
  await run(["entities/document-changed", documentId, managed.entities], ["history/undo"]);
  expect([managed.entities, said]).toEqual([deck(2, 1), []]);
});

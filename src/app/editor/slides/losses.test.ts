// @vitest-environment happy-dom
import "app/data/chart/fx";
import "app/data/chart/subs";
import "app/editor/slides/losses";
import "app/text/writing/fx";
import {
  block,
  colleagueDoes,
  heard,
  openEditor,
  otherSlideId,
  run,
  select,
  slide,
  slideId,
} from "app/editor/operations/fixtures";
import type { AppState } from "app/state";
import { applyTransactions } from "model/entities/apply";
import { documentId, html, id, transactionOf } from "model/entities/fixtures";
import type { EntityId, Op } from "model/types";
import { getState, setState } from "store/state";
import { expect, test } from "vitest";

/**
 * The two ids of the blocks on the slide. Cases name a block by them, in the working state as well
 * as in the op that deletes it.
 */
const TEXT = 10;
const CHART = 11;
const chart = block(CHART, [0, 0, 900, 500], { type: "chart" });
/**
 * The op names a list and the value to take out of it, so withoutSlide shortens the document's
 * slides and withoutChart the slide's children.
 */
const without = (entity: EntityId, attribute: "slides" | "children", value: EntityId): Op => ({
  op: "delete-after",
  entity,
  attribute,
  value,
});
const withoutSlide = without(documentId, "slides", slideId);
const withoutChart = without(slideId, "children", id(CHART));
/**
 * For editor/tell-losses only the entity of a change counts; the body is there to make a complete
 * op.
 */
const bodyOf = (entity: EntityId): Op => ({
  op: "set",
  entity,
  attribute: "body",
  value: html("<p>Written offline</p>"),
});
const writesIn = (activeId: EntityId): Partial<AppState> => ({ textEditors: { reports: {}, activeId, focused: true } });
/**
 * Both dialog cases get a quickMenu, but its slides are read only when the open modal is
 * "commands". The chart case is found by the chartId in its props. The cast is needed because the
 * modal's id and props are loosely typed here.
 */
const choosing = (modal: string, props: object) =>
  ({ modals: [{ id: modal, props }], quickMenu: { path: [], query: "", slides: [slideId] } }) as unknown as AppState;

// Each row lays a working state over a resting editor, lists the person's own changes, and names
// the alert that the colleague's op must raise, undefined meaning none. In the second row only the
// text's id is in hand, yet the slide is reported, since a slide's blocks are looked through as
// well. In the last row the person has changed something, but on the slide that stays.
test.each<[what: string, Partial<AppState>, changes: readonly Op[], op: Op, said: string | undefined]>([
  ["the slide whose notes are written", writesIn(slideId), [], withoutSlide, "slides/taken-away"],
  ["the slide of a text that is written in", writesIn(id(TEXT)), [], withoutSlide, "slides/taken-away"],
  ["the slide that is commented on", { comments: { isWriting: true } }, [], withoutSlide, "slides/taken-away"],
  ["the chart whose data are edited", { workbenchChart: id(CHART) }, [], withoutChart, "blocks/taken-away"],
  [
    "the chart for which data are chosen",
    choosing("chart-popover", { chartId: id(CHART) }),
    [],
    withoutChart,
    "blocks/taken-away",
  ],
  ["the slide for which a style is chosen", choosing("commands", {}), [], withoutSlide, "slides/taken-away"],
  ["another block", writesIn(id(TEXT)), [], withoutChart, undefined],
  ["another slide", writesIn(slideId), [], without(documentId, "slides", otherSlideId), undefined],
  ["a slide that was changed offline", {}, [bodyOf(id(TEXT))], withoutSlide, "slides/taken-away"],
  ["a slide that was only looked at", {}, [bodyOf(otherSlideId)], withoutSlide, undefined],
])("when somebody else deletes %s", async (_, working, changes, op, said) => {
  openEditor([block(TEXT, [0, 600, 900, 60], { type: "text" }), chart]);
  await run(select());
  // Laid over the store after the selection has run, so that the event finds exactly the working
  // state of the row.
  setState({ ...getState(), ...working });
  // The result is handed to the event and not stored. Were it in the store already, the deleted
  // slide would be missing on both sides of the comparison and no loss would be found.
  const next = applyTransactions(getState().document?.entities ?? {}, [transactionOf([op])]);
  await run(["editor/tell-losses", next, changes]);
  // Events other than alerts are dropped, and the comparison is exact: a second alert for the same
  // loss fails the test too.
  expect(heard.flatMap((event) => (event[0] === "alerts/show" ? event[1].type : []))).toEqual(said ? [said] : []);
});

// The text goes once with its whole slide and once by itself. Either way no list leads to it any
// more, but its entity must still take the new body, or the words would be missing if the deletion
// were undone.
test.each([withoutSlide, without(slideId, "children", id(TEXT))])(
  "keeps the last words for when they come back",
  async (op) => {
    openEditor([block(TEXT, [0, 600, 900, 60], { type: "text" })]);
    colleagueDoes(op);
    await run(["text-editor/save-text", id(TEXT), html("<p>The last</p>"), true]);
    expect(getState().document?.entities[id(TEXT)]).toMatchObject({ kind: "block", body: "<p>The last</p>" });
  },
);

// The id given is that of the deleted chart. The slide must end up with exactly one child, since
// matching an array also compares its length.
test("makes a new chart of the data that were chosen for a deleted one", async () => {
  openEditor([chart]);
  colleagueDoes(withoutChart);
  await run(["charts/replace-data", id(CHART), { data: [["Jan", "3"]] }]);
  expect(slide().children).toMatchObject([{ type: "chart", data: [["Jan", "3"]] }]);
});

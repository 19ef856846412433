// An editor without a page or a backend, for tests: the real handlers and the real undo over a deck of two slides.
import "app/documents/undo/events";
import "app/editor/canvas/fx";
import "app/editor/canvas/subs";
import "app/editor/clipboard/fx";
import "app/editor/operations/fx";
import "app/slides/fonts/subs";
import { initialState } from "app/db";
import { showTransaction } from "app/documents/entities/core";
import { undoHistory } from "app/documents/undo/interceptor";
import { editorState, restingEditor } from "app/editor/db";
import { entitiesOf, findPlaced, idsOf, type SlideChild, storedSlide } from "app/editor/operations/edit";
import { minX, minY, rectHeight, rectToUnits, rectWidth, roundTo } from "lib/geometry";
import { type BlockDraft, makeBlock } from "model/block/make";
import { documentId, entityMap, id, idsFrom, transactionOf } from "model/entities/fixtures";
import { pixelFrame } from "model/slide-size";
import type { Block, Entity, Op, Placed, ResolvedGroup, ResolvedSlide, SlideEntity } from "model/types";
import { regFx } from "store/effects";
import { dispatch, type EventId, regEventFx, regInterceptor } from "store/events";
import type { AppEvent } from "store/registry";
import { getState, setState } from "store/state";

/**
 * In px, as `pixelFrame` takes them. `boxOf` answers in the same order, so what was put in can be
 * compared with what came out.
 */
export type Box = readonly [left: number, top: number, width: number, height: number];

export const [slideId, otherSlideId] = [id(1000), id(2000)];

/** What was sent to features that aren't here. */
export const heard: AppEvent[] = [];
export const clipboard = { text: "" };

const ELSEWHERE: readonly EventId[] = [
  ...(["alerts/show", "alerts/close", "dialog/show", "modal/open", "popover/close", "context-menu/close"] as const),
  ...(["slides/delete", "slides/duplicate", "slides/scroll-to", "editor/go-to-slide", "editor/step-slide"] as const),
  ...(["editor/restore-context", "media/upload-files", "video/upload-file", "document/rename"] as const),
];

// The cast to one name is for the type checker only. Each name in the list gets this handler,
// which notes the event in `heard` and has no effects.
for (const name of ELSEWHERE) regEventFx(name as "popover/close", ({ event }) => void heard.push(event));
regInterceptor(undoHistory);
regFx("presence/update", () => undefined);
regFx("entities/hand-over", () => undefined);
regFx("entities/replay", () => undefined);
regFx("analytics/track", () => undefined);
regFx("editor/take-keys", () => undefined);
// Keeps the text where a test can read it, then sends the event that was to follow the copying, if
// there is one.
regFx("clipboard/write", ({ text, event }) => {
  clipboard.text = text;
  if (event) dispatch(event);
});

/** A rectangle unless said otherwise; the box in px. */
export function block(number: number, box: Box, draft: Partial<BlockDraft> = {}): Block {
  // The draft may replace the type but not the frame: `frame` comes last, so the box wins. In
  // `group` it is the other way round, as `rest` is spread last there.
  return makeBlock(id(number), { type: "shape", ...draft, frame: pixelFrame(...box) } as BlockDraft);
}

/** The members' boxes count from the group's corner. */
export function group(number: number, box: Box, children: readonly Block[], rest: Partial<Placed> = {}): ResolvedGroup {
  return { id: id(number), kind: "group", frame: pixelFrame(...box), children, ...rest };
}

export function openEditor(
  children: readonly SlideChild[],
  slide: Partial<SlideEntity> = {},
  ...more: readonly Entity[]
): void {
  const entities = entityMap(
    { id: documentId, kind: "document", slides: [slideId, otherSlideId] },
    { id: slideId, kind: "slide", children: idsOf(children), ...slide },
    { id: otherSlideId, kind: "slide", children: [] },
    ...children.flatMap(entitiesOf),
    ...more,
  );
  const state = initialState();
  // Emptied in place, since tests hold on to this very array; a new one would leave them with the
  // old events.
  heard.length = 0;
  setState({
    ...state,
    sources: { ...state.sources, newId: idsFrom(900) },
    document: { id: documentId, entities },
    editors: { [documentId]: { ...restingEditor, currentSlideId: slideId } },
  });
}

/**
 * Dispatches all events without a pause between them, then lets one timer turn pass, so that
 * promises already settled can run their callbacks. Anything that takes longer isn't waited for.
 */
export async function run(...events: readonly AppEvent[]): Promise<void> {
  for (const event of events) dispatch(event);
  await new Promise((resolve) => setTimeout(resolve));
}

export const slide = () => storedSlide(getState()) as ResolvedSlide;
export const placed = (number: number) => findPlaced(slide(), [id(number)])[0] as Block;
export const undoSteps = () => getState().histories[documentId]?.undoStack.length ?? 0;
/**
 * Reads the last twelve characters as a decimal number, so leading zeros fall away: "000000000900"
 * gives 900.
 */
export const numberOf = (entityId: string) => Number(entityId.slice(-12));
export const order = () => idsOf(slide().children).map(numberOf);
/**
 * Lists one kind after the other, not in the order in which things were selected. Without an
 * editor it is empty.
 */
export const selected = () =>
  Object.values(editorState(getState())?.selection ?? {})
    .flat()
    .map(numberOf);

export function select(...numbers: readonly number[]): AppEvent {
  // Looks the numbers up when `select` is called, not when its event is handled. The editor must
  // be open by then, and a block that an earlier event of the same `run` creates isn't found yet.
  // What the document doesn't have is left out silently.
  const ofKind = (kind: string) => numbers.map(id).filter((one) => getState().document?.entities[one]?.kind === kind);
  return ["editor/select", { blocks: ofKind("block"), groups: ofKind("group") }];
}

/** As it lies on the slide, to a hundredth of a pixel. */
export function boxOf(number: number): Box {
  const rect = rectToUnits(placed(number).frame);
  // Adding 0 turns -0, which rounding a tiny negative number can give, into 0. Strict comparisons
  // in tests tell the two apart.
  const round = (value: number) => roundTo(value, 2) + 0;
  return [round(minX(rect)), round(minY(rect)), round(rectWidth(rect)), round(rectHeight(rect))];
}

/**
 * Goes straight into the state without an event, so neither handlers nor interceptors such as
 * `undoHistory` run for it.
 */
export function colleagueDoes(...ops: readonly Op[]): void {
  setState(showTransaction(getState(), transactionOf(ops)));
}

// A gesture previews while the pointer is down, and is stored as one edit when it is released.
import { transientOf } from "app/collaboration/presence/transient";
import { storedSwaps } from "app/editor/canvas/fx/swaps";
import type { Gesture, Pointer } from "app/editor/canvas/interaction";
import { copiesOf, isOutOfReach } from "app/editor/canvas/moving";
import { lowestSide } from "app/editor/canvas/rotation";
import type { Scene, StepResult } from "app/editor/canvas/scene";
import { holderOf, placedOn } from "app/editor/canvas/shown";
import { sceneOf, step } from "app/editor/canvas/steps";
import { editorState, type RunningGesture, restingEditor, setSelection, updateEditor } from "app/editor/db";
import { LEAST_WIDTH } from "app/editor/operations/beside-words";
import { insertEntities } from "app/editor/operations/blocks";
import { type SlideChild, storedSlide, toStored } from "app/editor/operations/edit";
import { centeredAt } from "app/editor/operations/placing";
import { storePlaces, withArrangement } from "app/editor/operations/text";
import { type Arranged, copiedTexts, endBeside, rememberEnds } from "app/editor/operations/text-ends";
import { headlinePlace } from "app/editor/operations/text-places";
import type { AppState } from "app/state";
import { indexBy } from "lib/collections";
import { isEqual } from "lib/equal";
import { rectHeight, rectWidth, roundTo } from "lib/geometry";
import { makeBlock } from "model/block/make";
import type { Block, EdgeRect, EntityMap } from "model/types";
import type { EffectMap } from "store/effects";
import { regEventDb, regEventFx, regInterceptor } from "store/events";

/**
 * Modes without an entry store no edit under a name of their own: store() hands swapping to
 * storedSwaps before it looks here, and for other missing modes it returns the state as it is. The
 * name is passed on as a flag of the edit, such as { blocksMoved: true }.
 */
const ACTIONS: Partial<Record<Gesture["mode"], string>> = {
  moving: "blocksMoved",
  resizing: "blocksResized",
  "line-end": "blocksResized",
  "table-border": "blocksResized",
  rotating: "blocksRotated",
  cropping: "imageCropped",
  panning: "imageCropped",
};

/** Long enough for the edit to reach the others, who would else see the block jump back first. */
const HAND_OVER_MS = 700;

/**
 * Falls back to the resting editor, so callers can destructure even when there is no editor state.
 */
const editor = (db: AppState) => editorState(db) ?? restingEditor;
/**
 * Alt is read from the latest pointer, so pressing or letting go of it during the drag switches
 * between copy and move, and the state at release decides.
 */
const isCopying = ({ gesture, pointer }: RunningGesture) => gesture.mode === "moving" && pointer.alt;

/** What else is previewed, such as an embed that still loads. */
function previewBeside(db: AppState, { previewedIds = [] }: RunningGesture): EntityMap {
  // previewedIds is what the last update of this gesture put into the preview. Taking it out first
  // keeps an entity that the newest step no longer returns from lingering. With a, b and c
  // previewed and a and b being the gesture's own, only c is left.
  const own = new Set(previewedIds);
  return Object.fromEntries(Object.entries(editor(db).preview).filter(([id]) => !own.has(id)));
}

/**
 * An empty shown takes back what the others were told before. Without a document or slide the
 * result is an empty map, so callers can spread it unchecked.
 */
function tellOthers(db: AppState, slideId: string | undefined, shown: EntityMap): EffectMap {
  const documentId = db.document?.id;
  return documentId && slideId ? { "presence/update": { documentId, slideId, transient: transientOf(shown) } } : {};
}

const hasCompany = (db: AppState, slideId: string) =>
  Object.keys(db.presence.slides[slideId]?.members ?? {}).length > 0;

/**
 * The debounce restarts with each hand-over under this key, so quick edits in a row keep the last
 * preview alive until 700 ms after the last one. The key is also the event that then clears it.
 */
function handOver(slideId: string): EffectMap {
  const key = "interaction/handed-over";
  return { "dispatch-debounce": { key, ms: HAND_OVER_MS, dispatch: [key, slideId] } };
}

/**
 * Leaves the selection alone and stores nothing. The caller decides which part of the preview
 * outlives the gesture.
 */
function atRest(db: AppState, preview: EntityMap): AppState {
  const rest = { gesture: undefined, selectionBefore: undefined, insertType: undefined, guides: [] };
  return updateEditor(db, { ...rest, mode: "idle", preview });
}

/**
 * Returns undefined when the editor is idle already. A mode without a gesture, such as inserting,
 * only goes back to rest. A running gesture also gets its earlier selection back and has its
 * preview withdrawn here and for the others.
 */
function cancel(db: AppState): EffectMap | undefined {
  const { gesture, mode, preview, selectionBefore } = editor(db);
  if (!gesture) return mode === "idle" ? undefined : { db: atRest(db, preview) };
  // Looked up on the stored slide, so that what was deleted since the press isn't selected again.
  const slide = storedSlide(db);
  const isThere = (id: string) => holderOf(slide, id) !== undefined;
  const restored = selectionBefore
    ? setSelection(db, {
        blocks: selectionBefore.blocks.filter(isThere),
        groups: selectionBefore.groups.filter(isThere),
      })
    : db;
  // The others are told for the slide on which the gesture began, since the current one may have
  // changed by now.
  return {
    db: atRest(restored, mode === "crop-zooming" ? {} : previewBeside(db, gesture)),
    ...tellOthers(db, gesture.slideId, {}),
  };
}

type Outcome = (running: RunningGesture, scene: Scene, result: StepResult) => EffectMap;

/** Runs the step for where the pointer is now. */
function stepTo(db: AppState, change: Partial<Pointer> | undefined, outcome: Outcome): EffectMap | undefined {
  // Without a gesture nothing happens, so pointer events that arrive after a cancel have no
  // effect.
  const { gesture } = editor(db);
  if (!gesture) return undefined;
  // The change is laid over the last pointer. A release without a pointer thus counts at the last
  // place, and a change of keys alone runs the step again where the pointer was.
  const running = { ...gesture, pointer: { ...gesture.pointer, ...change } };
  const scene = sceneOf(db, running);
  const result = scene && step(scene, running);
  // Without a scene or a result the gesture can't go on, for instance when its block was deleted
  // meanwhile, so it is given up instead of staying half open.
  if (!result) return cancel(db);
  // The log is loaded on demand and not waited for, so the step's outcome doesn't depend on it.
  if (db.devFlags["log-block-resize"] && running.gesture.mode === "resizing") {
    const { handle } = running.gesture;
    void import("app/editor/canvas/resize-log").then(({ logResize }) => logResize(scene, handle, result));
  }
  return outcome(running, scene, result);
}

function update(db: AppState, change: Partial<Pointer>): EffectMap | undefined {
  return stepTo(db, change, (running, { slide }, { entities, guides = [], selectionBox, selection, swap }) => {
    // Keyed by id for the preview. The same keys are remembered as previewedIds, with which the
    // next update or the end removes these entries again.
    const shown = indexBy(toStored(slide, entities), ({ id }) => id);
    const next = updateEditor(selection ? setSelection(db, selection) : db, {
      gesture: { ...running, box: selectionBox, swap, previewedIds: Object.keys(shown) },
      preview: { ...previewBeside(db, running), ...shown },
      guides,
    });
    // A step without entities, such as selecting by a rectangle, has nothing to tell. While
    // copying the others get an empty preview, because the original stays and the copies get their
    // ids at release.
    const isToldOn = entities.length > 0 && hasCompany(db, slide.id);
    return { db: next, ...(isToldOn && tellOthers(db, slide.id, isCopying(running) ? {} : shown)) };
  });
}

/** What was taken away and brought back differs from what is stored only in its last digits. */
function isChanged(scene: Scene, child: SlideChild): boolean {
  // A child that isn't on the slide counts as changed. Frames are compared to nine digits, so 0.1
  // + 0.2 equals 0.3 here; everything else must match exactly.
  const before = placedOn(scene.slide, child.id);
  const rounded = (one: SlideChild) => ({ ...one, frame: roundTo(one.frame, 9) });
  return !before || !isEqual(rounded(before), rounded(child));
}

/**
 * Expects a state that is already at rest. The result holds a transaction only if there is
 * something to store, and the end of the gesture relies on that to tell an edit from a gesture
 * that came to nothing.
 */
function store(db: AppState, running: RunningGesture, scene: Scene, result: StepResult & Partial<Arranged>): EffectMap {
  const { gesture } = running;
  const { slide, delta } = scene;
  if (result.selection) return { db: setSelection(db, result.selection) };
  if (gesture.mode === "swapping")
    return storedSwaps(db, slide, gesture.id, result.swap?.partners ?? [], "drag-and-drop");
  const action = ACTIONS[gesture.mode];
  const changed = result.entities.filter((child) => isChanged(scene, child));
  // A delta of zero both ways means the pointer is back where it began, so no undo step arises
  // even if the step's result differs from what is stored.
  if (!action || changed.length === 0 || delta.every((way) => way === 0)) return { db };
  if (!isCopying(running)) {
    const stored = storePlaces(db, slide, changed, { [action]: true });
    // These build on the state that storePlaces returned, so arrangement and text ends join the
    // same edit. Starting again from db would lose the places.
    return { db: rememberEnds(withArrangement(stored, slide.id, result.resting), slide, result.ended ?? []) };
  }
  const copies = copiesOf(changed, () => db.sources.newId());
  return copies.length > 0 ? insertEntities(db, copies, slide, { via: "drag-and-drop", source: "canvas" }) : { db };
}

/**
 * Runs at release and not during the drag, so a text takes its new width when it is dropped. A
 * resting arrangement that comes from ending the texts wins over that of the step.
 */
function withTextsEnded(db: AppState, running: RunningGesture, { slide }: Scene, last: StepResult) {
  if (isCopying(running)) return { ...last, entities: copiedTexts(slide, last.entities) };
  const { placed, ...ends } = endBeside(db, slide, last.entities, running.gesture.mode === "moving");
  return { ...last, ...ends, resting: ends.resting ?? last.resting, entities: placed };
}

regEventFx("interaction/start", ({ db: before }, gesture, press) => {
  // A gesture still running is given up first, else its temporary selection would be kept as the
  // one to go back to.
  const db = cancel(before)?.db ?? before;
  const { selection, currentSlideId: slideId, heldRotater } = editor(db);
  const [id = ""] = selection.blocks;
  const turned = gesture.mode === "rotating" ? placedOn(storedSlide(db), id) : undefined;
  // A block turned again keeps the side its rotater is held on; another one gets its lowest side
  // at the press. Settled once here, the side doesn't change while the block turns.
  const side = turned && (heldRotater?.id === id ? heldRotater.side : lowestSide(turned));
  return {
    db: updateEditor(db, {
      mode: gesture.mode,
      gesture: { gesture, slideId, start: press, pointer: press },
      selectionBefore: selection,
      press: "idle",
      animatedIds: undefined,
      heldRotater: side ? { id, side } : heldRotater,
    }),
  };
});

regEventFx("interaction/update", ({ db }, pointer) => update(db, pointer));
// Only the keys are picked out, so x and y of the last pointer stay and the step runs again on the
// spot.
regEventFx("interaction/set-modifiers", ({ db }, { shift, alt, mod }) => update(db, { shift, alt, mod }));
regEventFx("interaction/cancel", ({ db }) => cancel(db));

regEventFx("interaction/end", ({ db }, pointer) =>
  stepTo(db, pointer, (running, scene, last) => {
    const isMoving = running.gesture.mode === "moving";
    // Dropped out of reach, the move ends just as on Escape: nothing is stored and the selection
    // from before returns.
    if (isMoving && isOutOfReach(db, scene.pointer, last)) return cancel(db) ?? {};
    const result = isMoving || running.gesture.mode === "resizing" ? withTextsEnded(db, running, scene, last) : last;
    // The gesture's preview goes and the edit comes in one state, so the block isn't drawn at its
    // old place in between.
    const effects = store(atRest(db, previewBeside(db, running)), running, scene, result);
    const { slide } = scene;
    // After a stored move, resize or the like, the others keep the final preview until the
    // hand-over. Copies, swaps and gestures that stored nothing clear it at once.
    const stays = effects.db?.transaction && !isCopying(running) && !result.swap;
    if (!stays) return { ...effects, ...tellOthers(db, slide.id, {}) };
    return {
      ...effects,
      ...tellOthers(
        db,
        slide.id,
        indexBy(toStored(slide, result.entities), ({ id }) => id),
      ),
      ...handOver(slide.id),
    };
  }),
);

// A gesture begun within the wait tells the others itself, and clearing now would wipe out its
// preview.
regEventFx("interaction/handed-over", ({ db }, slideId) =>
  editor(db).gesture ? undefined : tellOthers(db, slideId, {}),
);

const CONTROL_PREVIEWS: readonly string[] = [
  "editor/preview-attributes",
  "editor/preview-layout",
  "slides/preview-background",
];

// The others see a slider or a colour move as they see a drag.
regInterceptor({
  id: "share-control-previews",
  after(step) {
    const { db: before, event, effects } = step;
    const { db } = effects;
    // Compared by identity, so an event that leaves the preview alone ends here. An event that
    // tells the others itself is left to do so.
    if (!db || effects["presence/update"] || editor(db).preview === editor(before).preview) return step;
    const { preview, currentSlideId: slideId } = editor(db);
    // The event's own effects are spread last and win over the added ones.
    const also = (more: EffectMap) => ({ ...step, effects: { ...more, ...effects } });
    if (CONTROL_PREVIEWS.includes(event[0])) return also(tellOthers(db, slideId, preview));
    const hasEnded = Object.keys(preview).length === 0 && Object.keys(editor(before).preview).length > 0;
    if (!hasEnded || !slideId) return step;
    // A saved preview is handed over, a dropped one cleared at once. If the event brings its own
    // debounce, that would win over the hand-over, so the others are told directly.
    return also(db.transaction && !effects["dispatch-debounce"] ? handOver(slideId) : tellOthers(db, slideId, {}));
  },
});

// Cancelling comes first, because going to rest also clears insertType.
regEventDb("interaction/insert-on-click", (db, insertType) =>
  updateEditor(setSelection(cancel(db)?.db ?? db, {}), { mode: "inserting", insertType }),
);

/** A text begins where the caret is wanted, and ends at the slide's margin. */
function textAt({ frame }: Block, { x, y }: { readonly x: number; readonly y: number }): EdgeRect {
  const { xEnd } = headlinePlace;
  // A click too far right moves the start left until LEAST_WIDTH fits before the margin. The width
  // is that of a fresh block, cut off at the margin.
  const xStart = Math.min(x, xEnd - LEAST_WIDTH);
  return { xStart, xEnd: Math.min(xStart + rectWidth(frame), xEnd), yStart: y, yEnd: y + rectHeight(frame) };
}

regEventFx("canvas/click", ({ db }, point, keys) => {
  const { insertType: type, preview } = editor(db);
  if (!type)
    return keys.shift || keys.mod ? undefined : { db: setSelection(db, {}), dispatch: ["slides/select", new Set()] };
  // Made for its default size only; what is inserted below gets just the type and the frame. The
  // point is the upper left corner of a text, but the middle of anything else.
  const block = makeBlock("", { type } as never);
  const frame = type === "text" ? textAt(block, point) : centeredAt(block, [point.x, point.y]).frame;
  // Going to rest forgets insertType, so the next click selects again instead of inserting a
  // second block.
  return {
    db: atRest(db, preview),
    "dispatch-after": [["editor/insert-block", { type, frame }, { via: "click", source: "canvas" }]],
  };
});

// Arrow keys show their moves at once. A run of them is one edit, stored when the keys rest or anything else begins.
import { panImage } from "app/editor/canvas/cropping";
import { editingBlockId, editorState, updateEditor } from "app/editor/db";
import {
  findPlaced,
  idsOf,
  isBlock,
  isMovable,
  previewChanges,
  type SlideChild,
  storedSlide,
} from "app/editor/operations/edit";
import { regSelectionEvent } from "app/editor/operations/fx/selected";
import { moved } from "app/editor/operations/placing";
import type { Nudge } from "app/editor/operations/registry";
import { storePlaces } from "app/editor/operations/text";
import type { AppState } from "app/state";
import { type Point, REFERENCE_HEIGHT, REFERENCE_WIDTH } from "lib/geometry";
import { arrowSteps } from "model/presets";
import type { ResolvedSlide } from "model/types";
import { regFx } from "store/effects";
import { dispatchSync, regEventFx } from "store/events";
import type { AppEvent } from "store/registry";

type Direction = "up" | "down" | "left" | "right";

/**
 * The vertical axis points down, so up is negative.
 */
const UNIT: Readonly<Record<Direction, Point>> = { up: [0, -1], down: [0, 1], left: [-1, 0], right: [1, 0] };
const REST_MS = 500;

/** From the document, so that what others change meanwhile isn't written back. A picture that is cropped moves in its frame. */
function nudged(db: AppState, slide: ResolvedSlide, { ids, way }: Nudge): readonly SlideChild[] {
  const edited = editingBlockId(db);
  return findPlaced(slide, ids)
    .filter((child) => isMovable(slide, child))
    .map((child) =>
      isBlock(child) && child.type === "image" && child.id === edited
        ? panImage(child, { delta: way, canvasWidth: REFERENCE_WIDTH })
        : moved(child, [way[0] / REFERENCE_WIDTH, way[1] / REFERENCE_HEIGHT]),
    );
}

/**
 * Slides have one order only, so left counts as up and right as down.
 */
function slideStep(direction: Direction, extend: boolean): AppEvent {
  const isBack = direction === "up" || direction === "left";
  return extend
    ? ["slides/extend-selection", isBack ? "up" : "down"]
    : ["editor/step-slide", isBack ? "previous" : "next"];
}

regSelectionEvent("editor/nudge", ({ db, slide, selected }, direction, large) => {
  // With nothing selected the arrows move between slides, and the large step extends the slide
  // selection instead.
  if (selected.length === 0) return { "dispatch-after": [slideStep(direction, large)] };
  // A run that has begun keeps its slide and its blocks; only the first press reads them from the
  // selection.
  const run: Nudge = editorState(db)?.nudge ?? { slideId: slide.id, ids: idsOf(selected), way: [0, 0] };
  const [x, y] = run.way;
  const step = large ? arrowSteps.large : arrowSteps.default;
  // The steps add up: with a step of s, right, right, up gives [2s, -s]. Opposite presses cancel
  // out.
  const way: Point = [x + UNIT[direction][0] * step, y + UNIT[direction][1] * step];
  const nudge = { ...run, way };
  // Only the preview changes here. The effect starts the wait anew at each press, and its end
  // stores the run.
  return {
    db: updateEditor(previewChanges(db, slide, nudged(db, slide, nudge)), { nudge }),
    "editor/await-rest": true,
  };
});

regEventFx("editor/store-nudge", ({ db }) => {
  const nudge = editorState(db)?.nudge;
  // Without a run there is nothing to store, so a second call does no harm.
  if (!nudge) return undefined;
  // Run and preview are cleared before the places are stored, so that the stored blocks show and
  // not the previewed ones.
  const rested = updateEditor(db, { nudge: undefined, preview: {} });
  // The run's own slide is used, since another may be open by now. If it has gone, the run is
  // dropped without an edit.
  const slide = storedSlide(db, nudge.slideId);
  return { db: slide ? storePlaces(rested, slide, nudged(db, slide, nudge), { blocksNudged: true }) : rested };
});

/**
 * One signal covers the timer and all listeners of a wait, so a single abort ends them together.
 */
let waiting: AbortController | undefined;

/**
 * Shift belongs to the run, as it may be pressed between arrows. An arrow with Alt, Ctrl or Meta
 * is another command and ends it.
 */
const isNudging = (press: KeyboardEvent) =>
  press.key === "Shift" || (press.key?.startsWith("Arrow") && !press.altKey && !press.ctrlKey && !press.metaKey);

// Heard before anybody else hears of the next key or press, so that undo, a drag or another slide find the edit made.
regFx("editor/await-rest", () => {
  // The former wait is ended without storing, because the run goes on. Otherwise its timer would
  // cut the run in two.
  waiting?.abort();
  waiting = new AbortController();
  const options = { capture: true, signal: waiting.signal };
  function store(): void {
    // Ending the wait first keeps the other triggers from storing again. The dispatch is
    // synchronous because the edit must be in place before the event reaches its other listeners.
    waiting?.abort();
    dispatchSync(["editor/store-nudge"]);
  }
  const timer = setTimeout(store, REST_MS);
  options.signal.addEventListener("abort", () => clearTimeout(timer));
  window.addEventListener("keydown", (press) => isNudging(press) || store(), options);
  for (const type of ["pointerdown", "popstate", "beforeunload", "pagehide"])
    window.addEventListener(type, store, options);
});

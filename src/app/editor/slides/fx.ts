/*
 * Registers the events that select, add, move, duplicate, delete and link to slides and that
 * change their attributes. Larger operations are handed to helpers, which return effects or a new
 * state. Attribute changes share one path: changed builds whole new slides and withAttributes
 * stores them in a transaction. A background being tried out takes the first step but lands in the
 * editor's preview instead, until slides/set-background stores it and clears the preview.
 */
import { presentationUrl } from "api/rules/routes";
import { withTransaction } from "app/documents/entities/core";
import { historyOf } from "app/documents/undo/history";
import { editorState, targetSlideIds, updateEditor } from "app/editor/db";
import {
  duplicateSlides,
  extendSelection,
  insertSlide,
  listedSlides,
  moveSlides,
  selectSlide,
  slideOrder,
} from "app/editor/operations/slides";
import { deleteSlides, emptySlide, removeSlides } from "app/editor/slides/deletion";
import type { AppState } from "app/state";
import { routeParam } from "lib/router";
import type { SlideBackground } from "model/theme/core";
import type { SlideEntity, SlideId } from "model/types";
import { regEventDb, regEventFx } from "store/events";
import type { AppEvent } from "store/registry";

const NOTICE_MS = 6000;

regEventFx("slides/click", ({ db }, slideId, modifiers) => {
  // Without a current slide, the clicked one takes its part in working out the selection.
  const current = editorState(db)?.currentSlideId ?? slideId;
  return selectSlide(current, new Set(targetSlideIds(db)), slideOrder(db), modifiers, slideId);
});

// The keys act on blocks as long as any are selected.
regEventFx("slides/select", ({ db }, selectedSlideIds) => ({
  db: updateEditor(db, { selectedSlideIds }),
  "dispatch-after": selectedSlideIds.size > 0 ? [["editor/stop-editing"], ["editor/clear-selection"]] : [],
}));

regEventFx("slides/extend-selection", ({ db }, direction) => {
  const { currentSlideId, selectedSlideIds } = editorState(db) ?? {};
  if (!currentSlideId || !selectedSlideIds) return undefined;
  const selection = extendSelection(currentSlideId, selectedSlideIds, slideOrder(db), direction);
  // The slide that the selection has grown by, to be scrolled into view. When the selection
  // shrinks there is none, and the list isn't asked to scroll.
  const added = [...selection].find((id) => id !== currentSlideId && !selectedSlideIds.has(id));
  return { "dispatch-after": [["slides/select", selection], added ? ["slides/scroll-to", added] : undefined] };
});

regEventDb("slides/scroll-to", (db, scrollTarget) => updateEditor(db, { scrollTarget }));
// Clears the target just when it is the slide that was reached, so a newer target set in the
// meantime isn't lost.
regEventDb("slides/scrolled-to", (db, slideId) =>
  editorState(db)?.scrollTarget === slideId ? updateEditor(db, { scrollTarget: undefined }) : db,
);

// emptySlide takes over the theme alone, so showing the slide number is copied here. The index is
// meant for analytics: a slide before it at index 2 gives 3, and with none before it, indexOf
// gives -1 and the index is 0.
regEventFx("editor/add-slide", ({ db }, tracking) => {
  const before = listedSlides(db).at(-1);
  const slide = { ...emptySlide(db, before), ...(before?.showSlideNumber && { showSlideNumber: true }) };
  const index = slideOrder(db).indexOf(before?.id ?? "") + 1;
  return {
    ...insertSlide(db, slide),
    "analytics/track": ["slide/inserted", { ...tracking, slideId: slide.id, index }],
  };
});

regEventFx("slides/add", (_, tracking) => ({ "dispatch-after": [["slide-picker/open", tracking]] }));

/**
 * The last in the order of the ids as given, which need not be the order of the slides.
 */
const toLastOf = (ids: readonly SlideId[]): AppEvent => ["editor/go-to-slide", ids.at(-1) ?? ""];

// Adding takes no position, so the place is chosen by making the last of the given slides current.
regEventFx("slides/add-after", (_, ids, tracking) => ({
  "dispatch-after": [toLastOf(ids)],
  dispatch: ["slides/add", tracking],
}));

regEventFx("slides/paste-after", (_, ids) => ({ "dispatch-after": [toLastOf(ids)], dispatch: ["editor/paste"] }));

regEventDb("slides/move", moveSlides);
regEventFx("slides/duplicate", ({ db }, ids, tracking) => duplicateSlides(db, ids, tracking));
// May ask first; slides/delete-confirmed skips the question and is the event that the dialog
// sends.
regEventFx("slides/delete", ({ db }, ids, options) => deleteSlides(db, ids, options));
regEventFx("slides/delete-confirmed", ({ db }, ids, options) => removeSlides(db, ids, options));

// Looks at the newest undo step and offers a notice if it deleted slides. A step with an action of
// its own doesn't count, nor does one without deletedSlideIds.
regEventFx("slides/offer-undo", ({ db }) => {
  const { undoStack } = historyOf(db, db.document?.id ?? "");
  const newest = undoStack.at(-1);
  // "a b c" gives 3. An empty history or another kind of step gives undefined, and no notice is
  // shown.
  const count = newest?.action ? undefined : newest?.meta.deletedSlideIds?.split(" ").length;
  if (!count) return undefined;
  // The height of the undo stack goes along, which ties the notice to the history as it was at
  // this moment.
  return { dispatch: ["alerts/show", { type: "slides/deleted", count, steps: undoStack.length, timeout: NOTICE_MS }] };
});

regEventFx("slides/copy-link", ({ db }, slideId) => {
  // The address needs the workspace from the route as well as the document; without either,
  // nothing is copied and no notice claims so.
  const workspaceId = routeParam(db.route, "workspaceId");
  if (!workspaceId || !db.document) return undefined;
  return {
    "dispatch-after": [
      ["clipboard/copy-text", presentationUrl(db.config.base_web_url, workspaceId, db.document.id, slideId)],
      ["alerts/show", { type: "share/link-copied", timeout: NOTICE_MS }],
    ],
  };
});

/** Undefined takes an attribute away. */
function changed(db: AppState, ids: readonly SlideId[] | undefined, changes: Partial<SlideEntity>): SlideEntity[] {
  // Spreading lets an undefined change cover the old value, and the filter then drops the key: a
  // slide with status "done" and the change { status: undefined } ends up with no status key. The
  // results are whole slides, not patches, and the cast is needed because Object.fromEntries loses
  // their type.
  return listedSlides(db, ids).map(
    (slide) =>
      Object.fromEntries(Object.entries({ ...slide, ...changes }).filter(([, value]) => value !== undefined)) as never,
  );
}

function withAttributes(db: AppState, ids: readonly SlideId[] | undefined, changes: Partial<SlideEntity>): AppState {
  return withTransaction(db, { putEntities: changed(db, ids, changes), meta: { attributeSet: true } });
}

/**
 * The targets stand in when ids is undefined, not when it is an empty list. The count is at least
 * 1, so an empty list is reported as 1.
 */
const countOf = (db: AppState, ids = targetSlideIds(db)) => Math.max(ids.length, 1);

// "none" is kept as a missing attribute, while analytics still gets the word itself.
regEventFx("slides/set-status", ({ db }, status, ids) => ({
  db: withAttributes(db, ids, { status: status === "none" ? undefined : status }),
  "analytics/track": ["slide/status-changed", { status, count: countOf(db, ids) }],
}));

regEventFx("slides/set-assignee", ({ db }, assignee, ids) => ({
  db: withAttributes(db, ids, { assignee }),
  "analytics/track": [assignee ? "slides/assigned" : "slides/unassigned", { count: countOf(db, ids) }],
}));

// A slide that is shown again loses the attribute rather than getting a second value for it.
regEventFx("slides/set-skipped", ({ db }, skipped, ids, tracking) => ({
  db: withAttributes(db, ids, { visibility: skipped ? "hidden" : undefined }),
  "analytics/track": [skipped ? "slides/skipped" : "slides/unskipped", { ...tracking, count: countOf(db, ids) }],
}));

// False becomes undefined, so that changed removes the attribute instead of storing false.
regEventDb("slides/set-number-shown", (db, shown, ids) =>
  withAttributes(db, ids, { showSlideNumber: shown || undefined }),
);

function backgroundAttributes(background?: SlideBackground): Partial<SlideEntity> {
  // Both keys are present even when undefined, so setting a colour removes an old gradient and the
  // other way round. No background at all removes both.
  return { backgroundColor: background?.color, backgroundGradient: background?.gradient };
}

// Leaves the document's slides as they are and makes no transaction. Whole changed slides are kept
// by id over earlier previews, so trying another background replaces the entry of the same slide.
regEventDb("slides/preview-background", (db, ids, background) => {
  const slides = changed(db, ids, backgroundAttributes(background)).map((slide) => [slide.id, slide]);
  return updateEditor(db, { preview: { ...editorState(db)?.preview, ...Object.fromEntries(slides) } });
});

regEventDb("slides/set-background", (db, ids, background) => {
  // With previews for a and b, storing a background for a leaves the one for b. A preview left
  // behind for a would go on holding the slide as it was when tried out.
  const others = Object.entries(editorState(db)?.preview ?? {}).filter(([id]) => !ids.includes(id));
  // The stored background and the cleared preview come in one new state, so there is no moment
  // between them with the old background.
  return updateEditor(withAttributes(db, ids, backgroundAttributes(background)), {
    preview: Object.fromEntries(others),
  });
});

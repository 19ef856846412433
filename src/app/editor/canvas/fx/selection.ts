// Choosing things on the slide, going into them and coming out again.
import { withViewport } from "app/collaboration/presence/core";
import { selectableChildren } from "app/editor/canvas/area-selection";
import { canEdit, opensOnRelease, pressBlock, pressGroup, release, selectionIn } from "app/editor/canvas/presses";
import { holderOf, placedOn, shownSlide } from "app/editor/canvas/shown";
import {
  activityOf,
  earlyWords,
  editingBlockId,
  editorState,
  restingEditor,
  selectedIds,
  setActivity,
  setEarlyWords,
  setSelection,
  updateEditor,
} from "app/editor/db";
import { selectionOf } from "app/editor/operations/blocks";
import { storedSlide } from "app/editor/operations/edit";
import type { AppState } from "app/state";
import type { EntityId, ResolvedSlide } from "model/types";
import { afterEvent, dispatchSync, regEventDb, regEventFx } from "store/events";
import type { AppEvent } from "store/registry";
import { getState } from "store/state";

const placed = (db: AppState, id: EntityId) => placedOn(shownSlide(db), id);

regEventDb("editor/select", setSelection);
regEventDb("editor/clear-selection", (db) => setSelection(db, {}));
regEventDb("editor/select-all", (db) => {
  const slide = shownSlide(db);
  return slide ? setSelection(db, selectionOf(selectableChildren(slide))) : db;
});

regEventDb("editor/block-pointer-down", pressBlock);
regEventDb("editor/group-pointer-down", (db, id, keys, { locked }) => pressGroup(db, id, keys, locked));
regEventDb("editor/group-pointer-up", (db, id, keys) => release(db, "groups", id, keys));

// The block released and the one opened can differ: covered names the one to edit and is the
// released block unless given.
regEventFx("editor/block-pointer-up", ({ db }, id, keys, covered = id) => {
  const block = placed(db, id);
  // Judged on the state before release() changes the selection. The edit event is sent afterwards,
  // so it finds the release done.
  const opens = block && !keys.contextClick && opensOnRelease(db, block);
  return {
    db: release(db, "blocks", id, keys),
    "dispatch-after": opens ? [["editor/edit-block", covered, { via: "click", source: "block" }]] : [],
  };
});

regEventFx("editor/edit-block", ({ db }, id, { text = "", ...tracking } = {}) => {
  const block = placed(db, id);
  // Nothing opens during a gesture, and the slide's background image can't be edited this way.
  if (!block || !canEdit(block) || editorState(db)?.gesture || id === shownSlide(db)?.backgroundImage) return undefined;
  const selected = setSelection(db, { blocks: [id] });
  // There is nothing to crop before a picture has been chosen.
  if (block.kind === "block" && block.type === "image" && !block.url)
    return { db: selected, dispatch: ["media-picker/open", "replace-media", tracking] };
  // Of an earlier stay.
  const waiting = earlyWords(db, id);
  // Words typed earlier come first and keep their place: "ab" waiting at 3 and a new "c" give
  // "abc" at 3. With nothing waiting, the place is left undefined.
  const words = { text: waiting.text + text, at: waiting.text ? waiting.at : undefined };
  return { db: setEarlyWords(setActivity(selected, id, "editing"), id, words) };
});

// A table goes back to its cells, from where a further Escape leads to the table as a whole. Other
// blocks become active right away.
regEventDb("editor/stop-editing", (db) => {
  const id = editingBlockId(db);
  if (!id) return db;
  const block = placed(db, id);
  return setActivity(db, id, block?.kind === "block" && block.type === "table" ? "cells" : "active");
});

/** The first that applies. What is typed shows as a preview until it is saved, and is not given up. */
function takenBack(db: AppState): AppEvent {
  const { mode, preview } = editorState(db) ?? restingEditor;
  // Asks for the mode and not the gesture, so Escape also ends inserting, which has no gesture.
  if (mode !== "idle") return ["interaction/cancel"];
  const editing = editingBlockId(db);
  if (editing) return ["editor/stop-editing", { via: "keyboard" }];
  if (Object.keys(preview).length > 0) return ["editor/end-preview"];
  return db.workbenchChart ? ["data-workbench/set-open", false] : ["editor/clear-selection"];
}

// One press takes back one thing. With no preview or chart workbench open, a table being edited
// needs three: to its cells, to the table, and then to no selection.
regEventFx("editor/escape", ({ db }) => {
  const table = selectionIn(db).blocks.find((id) => activityOf(db, id) === "cells");
  const event = takenBack(db);
  const isClearing = event[0] === "editor/clear-selection";
  if (table && isClearing) return { db: setActivity(db, table, "active") };
  // The choice in the slide list is given up together with the selection on the canvas, not at an
  // earlier stage.
  const forgetSlides: AppEvent = ["slides/select", new Set()];
  return { "dispatch-after": isClearing ? [event, forgetSlides] : [event] };
});

// Drops from the selection what the slide no longer holds, then runs a gesture again from its last
// pointer, so that it goes on with the changed slide or is cancelled.
regEventFx("editor/slide-changed", ({ db }) => {
  const slide = shownSlide(db);
  const isThere = (id: EntityId) => holderOf(slide, id) !== undefined;
  const { selection, gesture } = editorState(db) ?? restingEditor;
  const kept = { blocks: selection.blocks.filter(isThere), groups: selection.groups.filter(isThere) };
  // Filtering can only remove ids, so comparing the counts is enough. An unchanged selection keeps
  // its state object.
  const isFewer = selectedIds(kept).length < selectedIds(selection).length;
  // The time is noted only when nothing is left selected; a partial loss resets it.
  const selectionLost = selectedIds(kept).length === 0 ? db.sources.now() : undefined;
  const next = isFewer ? updateEditor(setSelection(db, kept), { selectionLost }) : db;
  return { db: next, "dispatch-after": [gesture && ["interaction/update", gesture.pointer]] };
});

/**
 * The stored slide as of the last event, kept outside the state and compared by identity.
 */
let seen: ResolvedSlide | undefined;

// Whoever changes the document or goes to another slide needn't think of the canvas.
afterEvent(() => {
  const state = getState();
  const { selection, gesture } = editorState(state) ?? restingEditor;
  const slide = storedSlide(state);
  if (slide === seen) return;
  // Set before the dispatch, so that if this hook runs again for that event it finds nothing new
  // and stops.
  seen = slide;
  // Without a selection or gesture there is nothing to adjust, and the event is spared.
  if (gesture || selectedIds(selection).length > 0) dispatchSync(["editor/slide-changed"]);
});

regEventDb("editor/hover-image", (db, hoveredImageId) => updateEditor(db, { hoveredImageId }));
regEventDb("layers/highlight", (db, highlightedId) => updateEditor(db, { highlightedId }));
// During a gesture the side stays held, since a new turn may have taken it up again.
regEventDb("editor/rotater-settled", (db) =>
  editorState(db)?.gesture ? db : updateEditor(db, { heldRotater: undefined }),
);

regEventDb("editor/canvas-resized", (db, width, height) => ({ ...db, canvas: { width, height } }));
regEventFx("canvas/scrolled", ({ db }, visibleRect) => withViewport({ db: updateEditor(db, { visibleRect }) }));
regEventDb("editor/area-resized", (db, editorArea) => ({ ...db, editorArea }));

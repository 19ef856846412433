// What editors tell of themselves, and the way from an event to an editor.
import "app/text/editor/format-fx";
import "app/text/writing/fx";
import { currentPlace } from "app/collaboration/presence/core";
import { putUpdates } from "app/collaboration/presence/manager";
import { entityById } from "app/documents/entities/core";
import { bodyOf } from "app/editor/operations/marks";
import { editorView } from "app/text/editor/core";
import { type EditorReport, textEditors, updateTextEditors } from "app/text/editor/db";
import { withoutDetour } from "app/text/writing/steps";
import { without } from "lib/collections";
import { isEqual } from "lib/equal";
import { regFx } from "store/effects";
import { regEventDb, regEventFx } from "store/events";

/** As after most keys, and looking through all subscriptions would cost more than such a key. */
function onlyMovesCaret(before: EditorReport | undefined, after: EditorReport): boolean {
  // Lays the new index over the old report and compares the rest. A caret that goes from 4 to 5
  // gives true; a selection that grows, or other formats, give false. So does a first report,
  // which has nothing before it.
  const { index } = after.selection;
  return isEqual(before && { ...before, selection: { ...before.selection, index } }, after);
}

regEventFx("text-editor/state-changed", ({ db }, id, report) => {
  const { reports } = textEditors(db);
  const next = updateTextEditors(db, { reports: { ...reports, [id]: report } });
  return onlyMovesCaret(reports[id], report) ? { "db-untold": next } : { db: next };
});

regEventDb("text-editor/set-focused", (db, id, focused) => {
  const { activeId, reports, focused: wasFocused } = textEditors(db);
  // A slide's notes stay open when somebody leaves them: what is written there later is another step.
  const isBack = !wasFocused && entityById(db, id)?.kind === "slide";
  // The same editor has the focus again, as after a click in a toolbar: the open step of undo goes
  // on.
  if (focused && id === activeId && !isBack) return updateTextEditors(db, { focused });
  if (focused) return updateTextEditors(withoutDetour(db), { activeId: id, focused, openStep: undefined });
  // Losing the focus counts only for the active editor while it has a report. One that comes late,
  // after another has become active, must not mark that one as left.
  return id === activeId && reports[id] ? updateTextEditors(db, { focused }) : db;
});

regEventDb("text-editor/closed", (db, id) => {
  const { reports, activeId } = textEditors(db);
  const rest = { reports: without(reports, id) };
  // Closing an editor in the background leaves the active one and its open step alone.
  if (id !== activeId) return updateTextEditors(db, rest);
  return updateTextEditors(withoutDetour(db), { ...rest, activeId: undefined, focused: false, openStep: undefined });
});

regEventDb("text-editor/others-wrote", (db, next, overtaken) => {
  const { activeId = "" } = textEditors(db);
  const [before, after] = [bodyOf(entityById(db, activeId)), bodyOf(next[activeId])];
  // Colleagues have changed something else, not the text being written in, so `foreign` stays as
  // it was.
  if (before === after) return db;
  // An own save of this very text that reaches the backend after theirs makes one's own words the
  // last begun.
  const isOvertaken = overtaken.some(({ entity, attribute }) => entity === activeId && attribute === "body");
  return updateTextEditors(db, { foreign: { id: activeId, before, after, lastBegun: isOvertaken ? "own" : "other" } });
});

regEventFx("text-editor/set-typing", ({ db }, _id, typing) => {
  const place = currentPlace(db);
  return place && { "text-editor/tell-typing": { place, typing } };
});

regFx("text-editor/tell-typing", ({ place, typing }) => putUpdates({ scope: "slide", id: place, updates: { typing } }));

// The view is looked up only when the effect runs; if the editor has been unmounted by then, the
// command is dropped.
regFx("text-editor/run", ({ id, command }) => {
  const view = editorView(id);
  if (view) command(view.state, view.dispatch, view);
});

// Later, since a popover that closes gives the focus to its trigger first.
regFx("text-editor/focus", (id) => {
  setTimeout(() => {
    const view = editorView(id);
    const holder = view?.dom.ownerDocument.activeElement;
    // Whoever has gone on to a field, a popover or a dialog keeps the focus there. The editor
    // itself is matched too if it has the focus already, and then needs nothing.
    if (!holder?.closest("input, textarea, [contenteditable=true], .popover, [aria-modal]")) view?.focus();
  });
});

import { entityById, withTransaction } from "app/documents/entities/core";
import { joinOpenStep, newestStep } from "app/text/writing/steps";
import { keepUndone, withRedoStack } from "app/text/writing/undone";
import { regEventDb, regEventFx } from "store/events";

regEventFx("text-editor/save-text", ({ db }, id, body, keepsRoom) => ({
  "dispatch-after": [
    keepsRoom ? ["editor/set-words", id, body] : ["editor/set-attributes", [id], { body }],
    ["text-editor/saved", newestStep(db)],
  ],
}));

regEventFx("speaker-notes/save", ({ db }, slideId, notes) => {
  const slide = entityById(db, slideId);
  if (slide?.kind !== "slide") return undefined;
  const putEntities = [{ ...slide, notes: notes === "<p></p>" ? undefined : notes }];
  return {
    db: withTransaction(db, { putEntities, meta: { notesChanged: true } }),
    "dispatch-after": [["text-editor/saved", newestStep(db)]],
  };
});

regEventDb("text-editor/saved", joinOpenStep);
regEventDb("text-editor/undone", keepUndone);
regEventDb("text-editor/redone", (db, before) => withRedoStack(db, before.slice(0, -1)));

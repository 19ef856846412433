/*
 * Stores what is written in texts and speaker notes, and keeps the undo history in line with it. A
 * save runs first and "text-editor/saved" after it, with the step that was newest before, so that
 * the new step can be joined to that one. Undo and redo within a text pass through here too, to
 * mend the steps and the redo stack.
 */
import { entityById, withTransaction } from "app/documents/entities/core";
import { endsBeside } from "app/editor/operations/above-pictures";
import { slideHolding } from "app/editor/operations/edit";
import { isSetSmaller } from "app/editor/operations/letter-sizes";
import { joinOpenStep, newestStep } from "app/text/writing/steps";
import { undoneInText, withRedoStack } from "app/text/writing/undone";
import type { TextBlock } from "model/types";
import { regEventDb, regEventFx } from "store/events";
import type { AppEvent } from "store/registry";

regEventFx("text-editor/save-text", ({ db }, id, body, keepsRoom) => {
  // Must be read before the save: afterwards the newest step would be the added one, and there
  // would be nothing to join.
  const saved: AppEvent = ["text-editor/saved", newestStep(db)];
  const block = entityById(db, id);
  // With its slide it can be brought back, and then has the last words too.
  const slide = slideHolding(db, [id]);
  if (block?.kind === "block" && !slide) {
    const putEntities = [{ ...block, body } as TextBlock];
    return { db: withTransaction(db, { putEntities, meta: { attributeSet: true } }), "dispatch-after": [saved] };
  }
  // Text that was set smaller, or ends beside a picture, may need another size for its new words,
  // so it takes the general way even when its room is to be kept.
  const isText = slide && block?.kind === "block" && block.type === "text";
  const mayTakeOtherSize = isText && (isSetSmaller(block) || endsBeside(block, slide));
  return {
    "dispatch-after": [
      keepsRoom && !mayTakeOtherSize ? ["editor/set-words", id, body] : ["editor/set-attributes", [id], { body }],
      saved,
    ],
  };
});

regEventFx("speaker-notes/save", ({ db }, slideId, notes) => {
  const slide = entityById(db, slideId);
  if (slide?.kind !== "slide") return undefined;
  // An editor without words gives "<p></p>", which is stored as no notes.
  const putEntities = [{ ...slide, notes: notes === "<p></p>" ? undefined : notes }];
  return {
    db: withTransaction(db, { putEntities, meta: { notesChanged: true } }),
    "dispatch-after": [["text-editor/saved", newestStep(db)]],
  };
});

regEventDb("text-editor/saved", joinOpenStep);
regEventFx("text-editor/undone", ({ db }, before) => {
  const { state, transaction } = undoneInText(db, before);
  return { db: state, "entities/replay": transaction && [transaction] };
});
// Drops the last entry of the stack as it was before, which is the step now redone, and keeps the
// others.
regEventDb("text-editor/redone", (db, before) => withRedoStack(db, before.slice(0, -1)));

/*
 * Publishes, per document, how many steps can be undone and redone; refused transactions don't add
 * to the redo count.
 */
import { historyOf } from "app/documents/undo/history";
import { regSub } from "store/subs";

regSub("undo/count", ({ select }, documentId) => select((db) => historyOf(db, documentId).undoStack.length));
regSub("redo/count", ({ select }, documentId) =>
  select((db) => historyOf(db, documentId).redoStack.filter((entry) => entry.action || !entry.refused).length),
);

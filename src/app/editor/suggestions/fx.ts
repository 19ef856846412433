/*
 * Handles what happens to layout suggestions once they exist: results and failures are stored by
 * slide and template, an idea can be applied to the current slide, and feedback can be sent with a
 * copy of that slide. The events only compute a new state or describe effects; the two effects at
 * the end do the sending and turn a failure into an alert. Applying marks the slide as "applied",
 * which holds until a later result or failure replaces it.
 */
import { typeCodes } from "api/objects";
import { makeComment } from "app/collaboration/comments/core";
import { withTransaction } from "app/documents/entities/core";
import { keyspaceObjects, objectsOfKind } from "app/documents/objects/core";
import { createFeedbackDocument, openForFeedback } from "app/documents/sync/feedback";
import { editorState, setSelection } from "app/editor/db";
import { blocksIn, changedSlide, entitiesOf, idsOf, storedSlide } from "app/editor/operations/edit";
import { feedbackTitle, ideasIn, recordRun, setSuggestionState, suggestionState } from "app/editor/suggestions/core";
import { feedbackWorkspace } from "app/editor/suggestions/subs";
import { t } from "app/editor/suggestions/texts";
import type { AppState } from "app/state";
import { documentOf } from "app/templates/core";
import { typedUuid } from "lib/id";
import { logger } from "lib/logging";
import { slideIdsOf } from "model/entities/read";
import { buildTransaction, inputToOps } from "model/entities/transactions";
import type { DocumentId } from "model/types";
import { regFx } from "store/effects";
import { dispatch, regEventDb, regEventFx } from "store/events";

const log = logger("app/editor/suggestions");

// Filed under the slide the run started from, which need not be the current one by now. The trace
// is recorded in the same step.
regEventDb("suggestions/received", (db, delivery, trace) =>
  recordRun(setSuggestionState(db, delivery.sourceSlide.id, delivery.templateId, delivery), trace),
);

// Without older ideas to show, the strip goes until a run succeeds.
regEventDb("suggestions/failed", (db, slideId, templateId) => {
  const sourceSlide = storedSlide(db, slideId);
  // Only a delivery is an object, so older ideas survive a failure, while "applied" gives way to
  // an empty delivery. A slide that is gone needs no entry.
  if (!sourceSlide || typeof suggestionState(db, slideId, templateId) === "object") return db;
  return setSuggestionState(db, slideId, templateId, { sourceSlide, templateId, suggestions: [] });
});

/**
 * The count is 0 when there is no delivery, and also in the state "applied".
 */
function tracked(db: AppState, templateId: DocumentId) {
  const slideId = editorState(db)?.currentSlideId ?? "";
  return {
    templateId,
    currentSlideId: slideId,
    suggestionCount: ideasIn(suggestionState(db, slideId, templateId)).length,
  };
}

for (const [event, name] of [
  ["suggestions/opened", "Layout Suggestions Opened"],
  ["suggestions/closed", "Layout Suggestions Closed"],
  ["suggestions/previewed", "Layout Suggestion Previewed"],
] as const) {
  regEventFx(event, ({ db }, templateId) => ({ "analytics/track": [name, tracked(db, templateId)] }));
}

regEventFx("suggestions/apply-layout", ({ db, read }, { slide, info, templateId }) => {
  const stored = storedSlide(db);
  // An idea belongs to the slide it was made from. If the person has moved on to another slide,
  // nothing is changed.
  if (stored?.id !== slide.id) return {};
  const known = new Set(idsOf(blocksIn(stored.children)));
  // Blocks that are on the slide already keep their ids, so they are changed and not replaced;
  // what the layout adds gets an id of its own.
  const children = slide.children.map((child) => (known.has(child.id) ? child : { ...child, id: db.sources.newId() }));
  // The background image may be among the children that just got new ids. Both lists have the same
  // order, so its position in the idea gives the new id; without one, the index -1 yields
  // undefined.
  const changed = changedSlide(db, slide.id, {
    children: idsOf(children),
    backgroundImage: children[slide.children.findIndex(({ id }) => id === slide.backgroundImage)]?.id,
    backgroundGradient: slide.backgroundGradient,
  });
  // The selection is cleared first, as the new layout may lack blocks that were selected.
  const applied = withTransaction(setSelection(db, {}), { putEntities: [...children.flatMap(entitiesOf), changed] });
  const counts = { templateSlideCount: read("templates/current-template")?.slides.length };
  // Tracking counts from the state before the change. In the new state the entry is "applied", and
  // the number of suggestions would come out as 0.
  return {
    db: setSuggestionState(applied, slide.id, templateId, "applied"),
    "analytics/track": ["Layout Suggestion Applied", { ...tracked(db, templateId), ...counts, ...info }],
  };
});

regEventFx("suggestions/send-feedback", ({ db, read }, { folderId, template, comment: message }) => {
  const [slide, workspace] = [storedSlide(db), feedbackWorkspace(read("workspaces/list"))];
  if (!message || !slide || !workspace) return {};
  const { editorId } = workspace;
  const { newId, now } = db.sources;
  const keyspace = ["workspace", workspace.workspaceId] as const;
  const name = feedbackTitle(template.name);
  // Feedback on a template is gathered in one document, known by its name and folder. One in the
  // trash doesn't count, so a new one is made then.
  const existing = objectsOfKind(keyspaceObjects(db, keyspace), "dirent")
    .filter((entry) => entry.entryType === "document")
    .find((entry) => entry.name === name && entry.parent === folderId && !entry.trashedAt);
  const documentId = existing?.documentId ?? newId();
  // Built in both cases. A new document is sent with all of these entities, while an existing one
  // takes over only the copied slide and what belongs to it.
  const entities = documentOf({ id: documentId, templateId: template.id }, [slide], newId);
  const [slideId = ""] = slideIdsOf(entities, documentId);
  // The comment is passed on without the id it was made with.
  const { id: _, ...comment } = makeComment(
    { id: typedUuid(typeCodes.comment), message, documentId, slideId, editorId },
    now(),
  );
  if (!existing) {
    const document = { documentId, entities, editorId, keyspace, folderId, name };
    return { "suggestions/create-feedback-document": { document, comment } };
  }
  // The document's own entity is left out, because the existing document has one with its list of
  // slides. That list is extended by an op instead of being overwritten.
  const ops = inputToOps(
    {},
    {
      putEntities: Object.values(entities).filter(({ id }) => id !== documentId),
      ops: [{ op: "insert-after", entity: documentId, attribute: "slides", value: slideId }],
    },
  );
  const transaction = buildTransaction(db.sources, { documentId, ops, meta: { slidesAdded: true }, entities: {} });
  return { "suggestions/append-feedback": { documentId, editorId, transaction, comment } };
});

/**
 * The person hears of the failure only through this alert, since neither effect hands its promise
 * back with an error.
 */
function sayFailure(error: unknown): void {
  log.warn("Feedback wasn't sent", error);
  dispatch(["alerts/show", { type: "error", message: t("ideas/feedback-failed"), timeout: 8000 }]);
}

regFx("suggestions/append-feedback", (feedback) => openForFeedback(feedback).catch(sayFailure));
regFx("suggestions/create-feedback-document", ({ document, comment }) =>
  createFeedbackDocument(document, comment).catch(sayFailure),
);

// Cards show a document's excerpt, which the backend makes seconds after a change, or much later when the change was
// made offline. Until then they show the first slide as this window knows it.
import type { SeqId } from "api/ids";
import type { AppState } from "app/state";
import { resolveFirstSlide } from "model/entities/read";
import type { DocumentId, EntityMap } from "model/types";
import { dispatchSync, regEventDb } from "store/events";
import { regSub } from "store/subs";

/** `seqId`: the backend's version on which the change was made. */
export function rememberEntities(documentId: DocumentId, entities: EntityMap, seqId: SeqId = 0): void {
  dispatchSync(["entities/remember", documentId, { entities, seqId }]);
}

/** For changes that will never be sent: no excerpt would follow, and the card would go on showing them. */
export function forgetEntities(db: AppState, documentId: DocumentId): AppState {
  const { [documentId]: _, ...localDocuments } = db.localDocuments ?? {};
  return { ...db, localDocuments };
}

function excerptVersion(db: AppState, documentId: DocumentId): SeqId {
  const keyspaces = Object.values(db.liveQueries).flatMap((byId) => Object.values(byId));
  return Math.max(0, ...keyspaces.map((queries) => queries.excerpts?.[documentId]?.seqId ?? 0));
}

regEventDb("entities/remember", (db, documentId, document) => ({
  ...db,
  localDocuments: { ...db.localDocuments, [documentId]: document },
}));

regSub("document/local-first-slide", ({ select }, documentId) => {
  const local = select((db) => db.localDocuments?.[documentId]);
  if (!local || select((db) => excerptVersion(db, documentId)) > local.seqId) return undefined;
  return resolveFirstSlide(local.entities, documentId);
});

/*
 * Carries out what the app asks for a document as a whole: creating, backing up, resyncing and
 * forgetting it, and finding its title. Event handlers only compute new state or name effects,
 * often under the event's own name; the effects do the asynchronous work and dispatch what
 * follows. Creating and resyncing catch their own failures and turn them into a report and an
 * alert.
 */
import { WELCOME_HINT } from "app/dashboard/workspace/list";
import { writeBackup } from "app/documents/backups/write";
import { documentDatabase } from "app/documents/idb/databases";
import { createDocument } from "app/documents/opening";
import { reportError } from "app/services/error-reporting";
import { type TextKey, t } from "app/services/l10n";
import { AppError } from "lib/error";
import { findResource } from "lib/resource-proxy";
import { deleteDb } from "lib/storage/idb";
import { regFx, runEffects } from "store/effects";
import { dispatch, regEventDb, regEventFx } from "store/events";
import { regSub } from "store/subs";

function sayFailure(text: TextKey, details: object, error: unknown): void {
  reportError(t(text), details, error);
  dispatch(["alerts/show", { type: "error", message: t(text), timeout: 10_000 }]);
}

// The events in `eventsAfter` run only once `createDocument` has resolved; after a failure they
// are dropped and the alert is all that follows.
regFx("document/create", async ([document, eventsAfter = []]) => {
  try {
    await createDocument(document);
    runEffects({ "dispatch-n": eventsAfter });
  } catch (error) {
    sayFailure("sync/create-failed", { documentId: document.documentId }, error);
  }
});

regEventFx("document/created", (_, { keyspace, ...ids }) => ({
  "analytics/track": ["document/created", { ...ids, scope: keyspace[0] }],
  // Whoever has made one has begun, and isn't welcomed again at the next start.
  dispatch: ["preferences/dismiss-hint", WELCOME_HINT],
}));

// A number for a document that is no longer the open one leaves the state object as it is.
regEventDb("document/set-seq-id", (db, documentId, seqId) =>
  db.document?.id === documentId ? { ...db, document: { ...db.document, seqId } } : db,
);

regEventFx("document/autosave", (_, backup) => ({ "document/autosave": backup }));

regFx("document/autosave", ({ documentId, document, title }) => writeBackup(documentId, document, title));

regEventFx("document/resync", (_, documentId) => ({ "document/resync": documentId }));

regFx("document/resync", async (documentId) => {
  const id = ["document-manager", documentId] as const;
  try {
    const manager = findResource(id);
    if (!manager) throw new AppError("Document manager not open for resyncing", { documentId });
    await manager.resync();
    // The document may have been closed during the resync; then nothing is announced.
    if (findResource(id)) dispatch(["document/resynced", documentId]);
  } catch (error) {
    sayFailure("sync/resync-failed", { documentId }, error);
  }
});

regEventFx("document/resynced", (_, documentId) => ({ "analytics/track": ["document/resynced", { documentId }] }));

// The tab closes only if the document has one: otherwise `dispatch` is undefined.
regEventFx("documents/forget-local", ({ db }, documentId) => ({
  "documents/forget-local": documentId,
  dispatch: db.tabs.documents[documentId] && [
    "tabs/close-document",
    { documentId, active: db.document?.id === documentId },
  ],
}));

regFx("documents/forget-local", async (documentId) => {
  const managers = [
    findResource(["document-manager", documentId]),
    findResource(["object-manager", "document", documentId]),
  ];
  // Each manager that is open stops before it clears, and the database goes last, so that no
  // running manager still uses it. `clear` is handed over detached from its manager, so it must
  // work without `this`. If either manager fails, the database stays.
  await Promise.all(managers.map((manager) => manager?.stop().then(manager.clear)));
  await deleteDb(documentDatabase(documentId));
});

// The entry in a listing knows of a rename at once, the meta only after the next pull.
regSub("document/title", ({ select }, documentId) =>
  select((db) => {
    // Without an id the open document counts. A listed name wins over the meta title, which serves
    // only for the open document: listed as "B" with meta title "A", it gives "B".
    const id = documentId ?? db.document?.id;
    if (id === undefined) return undefined;
    const keyspaces = Object.values(db.liveQueries).flatMap((byId) => Object.values(byId));
    const listed = keyspaces.find((queries) => queries.documents?.[id])?.documents?.[id];
    return listed?.name ?? (db.document?.id === id ? db.document.meta?.title : undefined);
  }),
);

/*
 * Keeps a document for reading by fetching it whole and storing the latest answer under one key of
 * a crate. A sync of the strategy goes through `requestPull`, which adds the retries, to
 * `pullSnapshot` and `takeSnapshot`, which stores the answer and triggers events for what differs.
 * Document, meta and version are all read back from that one record, so they always belong
 * together. `start` opens the crate before anything is read from it or pulled.
 */
import type { DocumentSnapshot } from "api/endpoints";
import type { DocumentManager, DocumentManagerEvents, ManagerOptions } from "app/documents/manager";
import {
  catchUpBriefly,
  readSnapshot,
  reporting,
  succeeded,
  untilInterrupted,
  watchStorage,
} from "app/documents/manager/impl/common";
import { isTransient } from "app/services/api-client/errors";
import { createEmitter } from "lib/async/emitter";
import { mapValues } from "lib/collections";
import { isEqual } from "lib/equal";
import { AppError } from "lib/error";
import { createCrate } from "lib/storage/crate";
import type { DocumentId, DocumentValue } from "model/types";
import { coalesce, createRetries, inBackground } from "sync/runs";

type StoredSnapshot = DocumentSnapshot & { readonly documentId: DocumentId };

/**
 * One shared object, so that `document()` gives the same identity for as long as nothing is
 * stored.
 */
const EMPTY: DocumentValue = { entities: {} };

/** Entities that are as they were keep their identity, so that only the slides that changed are drawn again. */
function sharingUnchanged(next: DocumentValue, before: DocumentValue): DocumentValue {
  const entities = mapValues(next.entities, (entity) => {
    const known = before.entities[entity.id];
    return known && isEqual(known, entity) ? known : entity;
  });
  return { ...next, entities };
}

/** Whole documents, for reading. */
export function createSnapshotManager({
  documentId,
  editorId,
  persister,
  connector,
  strategy,
}: ManagerOptions): DocumentManager {
  const crate = createCrate<{ "document-snapshot": ReadonlyMap<"latest", StoredSnapshot> }>({
    path: ["document-snapshot", documentId],
    kinds: { "document-snapshot": "map" },
    persister,
  });
  const emitter = createEmitter<DocumentManagerEvents>();
  const retries = createRetries(isTransient);
  let isRunning = false;
  /** Aborted by `stop`: a pull that was under way then leaves no trace. */
  let run = new AbortController();

  const stored = () => crate.data.get()["document-snapshot"].get("latest");
  const document = () => stored()?.data ?? EMPTY;

  // The signal is taken when the pull begins. `stop` puts a new controller in `run`, but a pull
  // from before still holds the old signal and sees that it was aborted.
  async function takeSnapshot({ signal } = run): Promise<void> {
    const answer = await connector.pullSnapshot({ documentId, editorId });
    // Below this there is no further await, so a `stop` can't come between storing the answer and
    // telling of it.
    if (signal.aborted) return;
    const before = stored();
    const { meta, version } = answer;
    const isMetaNew = !isEqual(meta, before?.meta);
    const isDataNew = !isEqual(answer.data.entities, document().entities);
    // With equal entities the old object stays, and with it the identity of the whole document.
    const data = isDataNew ? sharingUnchanged(readSnapshot(documentId, answer), document()) : document();
    // A version that moves on while meta and entities stay equal is stored too, but triggers
    // neither "meta-changed" nor "update".
    if (isMetaNew || isDataNew || version !== before?.version) {
      // This comes before the events, so that a listener which asks for the document or the meta
      // gets the new ones.
      void crate.transact([
        { id: "document-snapshot", opType: "assoc", k: "latest", v: { meta, version, documentId, data } },
      ]);
    }
    if (isMetaNew) emitter.trigger("meta-changed", meta);
    succeeded(emitter, "pull");
    if (isDataNew) emitter.trigger("update", data);
  }

  /** One at a time, also while the start's is still under way: an older answer must not come last. */
  const pullSnapshot = coalesce(takeSnapshot);
  // `isRunning` is looked at when the pull's turn comes, so one requested before a `stop` may end
  // without asking the backend.
  const requestPull = coalesce(async () => {
    if (isRunning) await retries.run(() => reporting(emitter, "pull", pullSnapshot));
  });

  function startSync(): void {
    isRunning = true;
    strategy.start();
  }

  async function stop(): Promise<void> {
    isRunning = false;
    run.abort();
    // An aborted signal stays aborted: without a new controller, the pulls after a later start
    // would all be dropped.
    run = new AbortController();
    strategy.stop();
    retries.cancel();
  }

  strategy.onSync(() => inBackground(requestPull()));
  watchStorage(crate, emitter);

  return {
    crate,
    listen: emitter.listen,
    document,
    meta: () => stored()?.meta,
    seqId: () => stored()?.version ?? 0,
    isSynced: () => true,
    transact() {
      throw new AppError("This document can only be read", { reason: "read-only", documentId });
    },
    async start({ localFirst = false, autoStart = true } = {}) {
      await reporting(emitter, "pull", async () => {
        await crate.open();
        emitter.trigger("storage-initialized", { persistent: crate.accessMode === "read-write" });
        // Without a copy the start needs the backend's answer, and fails with it. With a copy,
        // `localFirst` asks for nothing here, and otherwise the pull gets only a short while to
        // catch up.
        if (!stored()) await pullSnapshot();
        else if (!localFirst) await catchUpBriefly(pullSnapshot());
      });
      if (autoStart) startSync();
    },
    startSync,
    stop,
    async clear() {
      // A manager that was never started can be cleared too, so the crate is opened here. A write
      // that fails doesn't make `clear` fail.
      await crate.open();
      await Promise.allSettled([crate.transact([{ id: "document-snapshot", opType: "empty" }])]);
    },
    flush: async () => {},
    resync: () => untilInterrupted(emitter, "pull", requestPull()),
    async close() {
      // Stopped first, so that a late answer isn't written to a closed crate. "closed" has to be
      // triggered before the listeners are dropped.
      await stop();
      await crate.close();
      emitter.trigger("closed");
      emitter.clear();
    },
  };
}

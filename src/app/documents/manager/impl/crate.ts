/*
 * Keeps one document in step with the backend by exchanging transactions. A local change goes into
 * the store, shows at once and is pushed in the background while syncing runs; a pull brings the
 * transactions of others, on which the store rebases what stands here. Starting fills the store
 * first, from the disk, a snapshot or a first transaction, and only then lets syncing begin. The
 * functions share the store, the emitter and the current run: each step that waits for the backend
 * holds on to the signal it began with, so that it can tell when a stop has come in between.
 */
import type { DocumentMeta, PushedTransaction, StoredTransaction } from "api/endpoints";
import type { SeqId } from "api/ids";
import type {
  DocumentManager,
  DocumentManagerEvents,
  ManagerOptions,
  SetAside,
  StartOptions,
} from "app/documents/manager";
import {
  catchUpBriefly,
  readSnapshot,
  reporting,
  seesHistory,
  succeeded,
  untilInterrupted,
  watchStorage,
} from "app/documents/manager/impl/common";
import { DocumentStore } from "app/documents/manager/impl/document-store";
import { isRefusal } from "app/documents/sync/failures";
import { isTransient } from "app/services/api-client/errors";
import { createEmitter } from "lib/async/emitter";
import { isEqual } from "lib/equal";
import { AppError } from "lib/error";
import { logger } from "lib/logging";
import type { EntityId, Transaction } from "model/types";
import { requireEditor } from "sync/connector/remote";
import { coalesce, createRetries, inBackground } from "sync/runs";

export type { ManagerOptions };

const log = logger("app/documents/manager", "sync");

/**
 * A change to one of these attributes counts as writing in a text. Changes to others count only in
 * a mended transaction.
 */
const TEXTS: ReadonlySet<string> = new Set(["body", "cells"]);

/** Until the first pull: whoever makes a document may work on it. */
const NEW_DOCUMENT_META: DocumentMeta = {
  permissions: new Set(["document:read", "document:transaction-read", "document:write", "document:comment"]),
  title: "",
  public: false,
};

/** Where two people's lines were added up, a text may have more room than its words need. */
const textsIn = (transactions: readonly Transaction[]): ReadonlySet<EntityId> =>
  new Set(
    transactions.flatMap(({ ops, meta }) =>
      ops.flatMap((op) => (meta.mended || TEXTS.has(op.attribute) ? op.entity : [])),
    ),
  );

type Sent = Pick<StoredTransaction, "sessionId" | "sequence">;

/**
 * Session and sequence name a transaction even before the backend has given it a version.
 */
const isIn = (some: readonly Sent[], one: Sent) =>
  some.some(({ sessionId, sequence }) => sessionId === one.sessionId && sequence === one.sequence);

const opsOf = (locals: DocumentStore["locals"]) => locals.flatMap(({ transaction }) => transaction.ops);

/** What this device wrote in an earlier session, a new document's first transaction above all, is nobody else's. */
function writtenByBoth(locals: DocumentStore["locals"], pulled: readonly StoredTransaction[]): readonly EntityId[] {
  const written = textsIn(locals.map(({ transaction }) => transaction));
  // Say "a" and "b" were written here, and the page brings both back along with another person's
  // "b": without the own ones only "b" is left, and it was written here too.
  return [...textsIn(pulled.filter((one) => !isIn(locals, one)))].filter((id) => written.has(id));
}

/** By transactions. */
export function createDocumentManager(options: ManagerOptions): DocumentManager {
  const { documentId, connector, strategy, snapshotLoad = true } = options;
  const store = new DocumentStore(documentId, options.persister);
  const emitter = createEmitter<DocumentManagerEvents>();
  const retries = createRetries(isTransient);
  /** Pulls and pushes happen by themselves. */
  let isRunning = false;
  /** Until the next start. The page may show the document for a moment longer, but there is nothing left to change. */
  let isCleared = false;
  /** Aborted by `stop`: what was under way then leaves no trace. */
  let run = new AbortController();
  // Shared by those who ask while a flush runs.
  let flushing: Promise<void> | undefined;

  function takeMeta(meta: DocumentMeta | undefined): void {
    if (!meta || isEqual(meta, store.meta)) return;
    store.setMeta(meta);
    emitter.trigger("meta-changed", meta);
  }

  // The event shows the document as it is now, so this has to come before the transactions leave
  // the store.
  function setAside(cause: SetAside["cause"], locals = store.unsent): void {
    const transactions = locals.map(({ transaction }) => transaction);
    emitter.trigger("set-aside", { cause, document: store.document, title: store.meta?.title }, transactions);
  }

  /** Gives whether there is more. */
  async function pullOnce({ signal } = run): Promise<boolean> {
    const answer = await connector.pull({
      documentId,
      editorId: requireEditor(options.editorId),
      since: store.version,
    });
    // The signal is the one from when the call began; stop has put a new controller in place of
    // the run since, which would not tell.
    if (signal.aborted) return false;
    if (seesHistory(answer.meta) && store.meta && !seesHistory(store.meta)) {
      // What a reader was given lacks what had been deleted, which a transaction may bring back.
      await loadSnapshot();
      emitter.trigger("update", store.document);
    }
    // Read before the rebase, because the events below need what stood and showed until then.
    const { standing: locals, document: shown } = store;
    const pulled = answer.documentDetails;
    const foreign = store.rebase(pulled);
    takeMeta(answer.meta);
    succeeded(emitter, "pull");
    const [first] = foreign;
    if (first) {
      // If the page is own 1, foreign, own 2, then only own 1 lies ahead. Own 2, and whatever has
      // not come back yet, was overtaken by the foreign one.
      const ahead = pulled.slice(0, pulled.indexOf(first));
      const overtaken = opsOf(locals.filter((local) => !isIn(ahead, local)));
      emitter.trigger("update", store.document, writtenByBoth(locals, foreign), opsOf(locals), overtaken, foreign);
    } else if (store.document !== shown) {
      emitter.trigger("update", store.document);
    }
    // Only a page that brought something can settle the document; an empty answer stays silent.
    if (pulled.length > 0 && store.locals.length === 0) emitter.trigger("settled");
    return answer.more && !signal.aborted;
  }

  async function pullAll(): Promise<void> {
    // One page after the other, since each asks from the version that the one before has reached.
    while (await pullOnce());
  }

  async function loadSnapshot(signal?: AbortSignal): Promise<void> {
    const snapshot = await connector.pullSnapshot({ documentId, editorId: options.editorId });
    // Throws rather than returns, so that the opening ends here instead of going on to pull for a
    // stopped manager.
    signal?.throwIfAborted();
    store.setBase(readSnapshot(documentId, snapshot), snapshot.version);
    takeMeta(snapshot.meta);
  }

  const requestPull = coalesce(async () => {
    // Looked at when the shared run begins, not when it is asked for. On a stopped manager or a
    // new document it ends without a request.
    if (isRunning && !store.isNew) await retries.run(() => reporting(emitter, "pull", pullAll));
  });

  function pull(): Promise<void> {
    if (!isRunning) log.error("Attempted to pull from a stopped dm.", documentId);
    return requestPull();
  }

  /** Any of them may have them all refused, so the first has a second try alone. */
  async function send(local: PushedTransaction, following: readonly PushedTransaction[]): Promise<readonly SeqId[]> {
    try {
      const answer = await connector.push({ ...local, following, editorId: requireEditor(options.editorId) });
      // In the order in which they were sent: the version of the first, then those of the
      // following.
      return [answer.version, ...(answer.following ?? [])];
    } catch (error) {
      // A refusal of one alone is thrown, which ends the recursion. When A and B are refused
      // together, A is tried alone and B is left for a later push.
      if (following.length === 0 || !isRefusal(error)) throw error;
      return send(local, []);
    }
  }

  async function pushNext({ signal } = run): Promise<void> {
    const local = store.nextUnsent;
    if (!local) return;
    const isFirst = local.transaction.meta.initial === true;
    if (isFirst) await options.beforeFirstPush?.();
    // Kept from before the request, because the versions in the answer are matched by place with
    // exactly these.
    const following = store.sentWithNext;
    const versions = await send(local, following).catch((error) => {
      // The first transaction makes the document, so its refusal fails the push instead of being
      // set aside. Failures other than refusals are thrown as well, for the retries to judge.
      if (isFirst || !isRefusal(error)) throw error;
      log.warn("The backend refused a transaction", documentId, error);
    });
    if (signal.aborted) return;
    const shown = store.document;
    if (versions) {
      for (const [index, sent] of [local, ...following].entries()) {
        const version = versions[index];
        // With versions 7 and 8 the first gets 7 and the one following it 8. One without a version
        // is left unacknowledged.
        if (version) store.acknowledge(sent, version);
      }
    } else {
      setAside("refused", [local]);
      store.remove(local);
    }
    if (store.document !== shown) emitter.trigger("update", store.document);
    succeeded(emitter, "push");
    listenOnceKnown();
  }

  /** A flush that runs already takes the newer transactions along. */
  function requestFlush(): Promise<void> {
    if (flushing) log.debug("Ignoring, another flush is currently active...");
    // Ask only while something is unsent, as both callers do. With nothing to send, pushPending
    // would end before this assignment, and its finished promise would stay here.
    flushing ??= pushPending();
    return flushing;
  }

  async function pushPending({ signal } = run): Promise<void> {
    try {
      // Each with its own tries, so that the waits of one bad moment don't slow all that follow.
      while (store.nextUnsent && !signal.aborted) await retries.run(() => reporting(emitter, "push", pushNext));
    } finally {
      // After a stop this may already hold the flush of the next run, which an old one must not
      // clear.
      if (!signal.aborted) flushing = undefined;
    }
  }

  /** The backend knows neither the channel nor the transactions of a new document before its first push. */
  function listenOnceKnown(): void {
    if (isRunning && !store.isNew) strategy.start();
  }

  function pushInBackground(): void {
    if (isRunning && store.nextUnsent) inBackground(requestFlush());
  }

  strategy.onSync(() => {
    inBackground(pull());
    pushInBackground();
  });

  function startSync(): void {
    if (isRunning) return;
    isRunning = true;
    // For a new document this push has to come first: the line below does nothing for it yet, and
    // pushNext calls it again afterwards.
    pushInBackground();
    listenOnceKnown();
  }

  async function stop(): Promise<void> {
    if (isRunning) log.debug("Stopping", documentId);
    isRunning = false;
    run.abort();
    // Those under way keep the aborted signal, while the next start gets one that is not.
    run = new AbortController();
    flushing = undefined;
    strategy.stop();
    retries.cancel();
  }

  function empty(): Promise<void> {
    // Unsent changes are handed over before the store forgets them. If everything was sent, no
    // event is triggered.
    if (store.nextUnsent) setAside(store.isNew ? "refused" : "cleared");
    return store.clear();
  }

  // A first transaction makes a new document, without asking the backend. With no local copy, the
  // pull may be cut short only after a snapshot; without one it is all there is to show, so its
  // failure fails the opening. A local copy waits briefly for what is newer, unless localFirst is
  // set or the backend doesn't know the document yet.
  async function load({ transaction, localFirst }: StartOptions): Promise<void> {
    await store.open();
    emitter.trigger("storage-initialized", { persistent: store.crate.accessMode !== "unavailable" });
    log.debug("Opened", documentId, store.crate.accessMode, store.version);
    if (transaction) {
      // A backup comes back under its old id, of which a copy may still lie here.
      if (store.holdsDocument) await empty();
      store.setMeta(NEW_DOCUMENT_META);
      store.add(transaction);
    } else if (!store.holdsDocument) {
      if (snapshotLoad) await loadSnapshot(run.signal);
      await (snapshotLoad ? catchUpBriefly(pullAll()) : pullAll());
    } else if (!localFirst && !store.isNew) {
      await catchUpBriefly(pullAll());
    }
  }

  watchStorage(store.crate, emitter);

  return {
    crate: store.crate,
    listen: emitter.listen,
    document: () => store.document,
    meta: () => store.meta ?? (store.holdsDocument ? NEW_DOCUMENT_META : undefined),
    seqId: () => store.version,
    isSynced: () => !store.nextUnsent,
    transact(transaction) {
      if (isCleared) return store.document;
      store.add(transaction);
      emitter.trigger("local-change");
      pushInBackground();
      return store.document;
    },
    async start(startOptions = {}) {
      isCleared = false;
      await reporting(emitter, "pull", () => load(startOptions));
      // Only after loading, since pulls and pushes go by the version and the transactions that
      // loading puts into the store.
      if (startOptions.autoStart ?? true) startSync();
    },
    startSync,
    stop,
    clear() {
      // Set before the store is emptied, so that a change made meanwhile is not added to it.
      isCleared = true;
      return empty();
    },
    async flush() {
      const { signal } = run;
      // Goes round again for transactions that were added while the last flush was ending.
      while (store.nextUnsent) {
        await untilInterrupted(emitter, "push", requestFlush());
        // A stopped flush ends without an error and may leave transactions unsent. Without this
        // check the loop would begin another one under the new run.
        if (signal.aborted)
          throw new AppError("The document stopped syncing before all was sent", { reason: "stopped" });
      }
    },
    resync: () => untilInterrupted(emitter, "pull", pull()),
    async close() {
      await stop();
      // The stop has just made a new run. Aborting that one too keeps a later pull or push from
      // touching the closed store.
      run.abort();
      await store.crate.close();
      log.debug("Closed", documentId);
      emitter.trigger("closed");
      // Last, so that the listeners still hear of the closing.
      emitter.clear();
    },
  };
}

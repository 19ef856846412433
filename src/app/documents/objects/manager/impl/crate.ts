/*
 * Keeps the objects of one keyspace at hand on this device and syncs them with the backend through
 * a connector. The crate holds the state: the store's functions compute changes from its current
 * data, `transact` applies them, and `announce` then derives the new view and tells the listeners.
 * A local write shows at once, goes out with the next push, and is settled by a pull that follows.
 * Call `init` before `start`; while the manager isn't running, a sync makes no call to the
 * connector. `close` ends it and frees the keyspace for another manager.
 */
import type { ObjectId } from "api/ids";
import type { Keyspace, KeyspaceQuery, ObjectMap } from "api/objects";
import type { JoinWrites, ObjectManager, ObjectManagerEvents, OverruledWrite } from "app/documents/objects/manager";
import {
  clearOps,
  createKeyspaceCrate,
  currentObjects,
  type KeyspaceCrate,
  keyspaceMeta,
  nextPushOps,
  onlookerOps,
  openingOps,
  overruledWrites,
  pullOutcome,
  pushedOps,
  unsentObjects,
  writeOps,
} from "app/documents/objects/manager/impl/keyspace-store";
import type { SyncAction } from "app/documents/sync/core";
import { isTransient } from "app/services/api-client/errors";
import { createEmitter } from "lib/async/emitter";
import { timeout } from "lib/async/promise";
import { AppError } from "lib/error";
import { logger } from "lib/logging";
import type { Persister } from "lib/storage/crate";
import { memoryConnector } from "sync/connector/memory";
import { type KeyspaceConnector, NOTHING_PULLED, type SyncStrategy } from "sync/protocols";
import { coalesce, createRetries, firstOutcome, inBackground } from "sync/runs";

export { createKeyspaceCrate };

const log = logger("app/documents/objects/manager", "sync");
const STORE_PATIENCE = 2000;

/** `source`: where it happened. The failure itself is the cause. */
export type ObjectFailure = AppError<{
  readonly step: SyncAction;
  readonly source: "connector" | "crate";
  readonly reason?: string;
}>;

export interface ObjectManagerOptions {
  readonly keyspace: Keyspace;
  readonly strategy: SyncStrategy;
  /** A backend in memory. */
  readonly connector?: KeyspaceConnector;
  /** Absent: in memory only. */
  readonly persister?: Persister;
  /** In place of one of its own with the persister; it may be opening already. */
  readonly crate?: KeyspaceCrate;
  readonly query?: KeyspaceQuery;
  /** For writes that others have overtaken. */
  readonly loadJoin?: (writes: readonly OverruledWrite[]) => Promise<JoinWrites> | undefined;
  /** Gets all current objects, before the listeners hear of the change. */
  readonly onChange?: (objects: ObjectMap) => void;
  /**
   * Hears of each failed attempt, also of one that is tried again, and of trouble with the crate.
   */
  readonly onError?: (failure: ObjectFailure) => void;
  /** The keyspaces that have a manager; the window's. */
  readonly reserved?: Set<string>;
}

/**
 * Shared by the managers that are given no set of their own, so that two of them can't keep the
 * same keyspace.
 */
const reservedInWindow = new Set<string>();

export function createObjectManager(options: ObjectManagerOptions): ObjectManager {
  const { keyspace, strategy, query, connector = memoryConnector({ keyspace }), reserved = reservedInWindow } = options;
  const { crate = createKeyspaceCrate(options) } = options;
  const emitter = createEmitter<ObjectManagerEvents>();
  // `call` wraps what the connector threw, so whether another try may help is judged by the cause,
  // not by the wrapper.
  const retries = createRetries((failure) => isTransient((failure as Error).cause));
  // The view as last derived from the crate. It is replaced, not altered, so `objects()` gives the
  // same reference until the next change.
  let objects: ObjectMap = {};
  let isRunning = false;
  // Neither `stop` nor `clear` sets it back: after one pull `waitUntilReady` resolves at once for
  // the rest of this manager's life.
  let hasPulled = false;

  /** Without ids: as a reset. */
  function announce(changedIds?: readonly ObjectId[]): void {
    objects = currentObjects(crate.data.get());
    options.onChange?.(objects);
    if (!changedIds) return void emitter.trigger("reset", objects);
    // An id without an object left is dropped here, so listeners can't learn of a removal from
    // `change`. `pull` announces a reset for that.
    emitter.trigger("change", Object.fromEntries(changedIds.flatMap((id) => (objects[id] ? [[id, objects[id]]] : []))));
  }

  function tellOverruled(writes: readonly OverruledWrite[]): void {
    if (writes.length > 0) emitter.trigger("overruled", writes);
  }

  /** Tries until the backend answers; gives nothing once the manager has stopped. */
  async function call<Answer>(step: SyncAction, send: () => Promise<Answer>): Promise<Answer | undefined> {
    // Sits inside the retried function, so it runs for each attempt and not just for the last.
    // After a stop it swallows the error, which ends the retries without a report.
    function fail(cause: unknown): undefined {
      if (!isRunning) return undefined;
      const failure = new AppError(`The ${step} of a keyspace failed`, { step, source: "connector" } as const, cause);
      options.onError?.(failure);
      emitter.trigger(`${step}-failed`, failure);
      throw failure;
    }
    const answer = isRunning ? await retries.run(() => send().catch(fail)) : undefined;
    // An answer that comes after a stop is dropped. For a push that does no harm: `sending` is
    // still stored and goes out again unchanged.
    return isRunning ? answer : undefined;
  }

  async function push(): Promise<void> {
    // Must come before the metadata is read, since it is what sets `sending` and a new writer id.
    // If a push is still open it changes nothing, and that one is repeated.
    if (isRunning) void crate.transact(nextPushOps(crate.data.get()));
    const { version, writerId, sending } = keyspaceMeta(crate.data.get());
    if (!sending) return;
    // What goes out must be known after a crash; but a disk that hangs holds nothing up for long.
    await Promise.allSettled([timeout(crate.settled(), STORE_PATIENCE)]);
    const answer = await call("push", () => connector.push({ objects: sending.objects, version, writerId }));
    if (!answer) return;
    // Compares with the data as it is now, not as it was when sent. If A was sent and B written
    // over it meanwhile, B differs from A, gets no `pushed` mark and stays unsent.
    void crate.transact(pushedOps(crate.data.get(), sending.objects, answer.version));
    emitter.trigger("push-succeeded");
  }

  async function pull(): Promise<void> {
    const { version, checkpoint } = keyspaceMeta(crate.data.get());
    // Without a checkpoint the stored version must not be used: after a change of query it is
    // still there, but the copy may lack objects from before it.
    const answer = await call("pull", () =>
      connector.pull(checkpoint === undefined ? NOTHING_PULLED : version, { checkpoint, query }),
    );
    if (!answer) return;
    let outcome = pullOutcome(crate.data.get(), answer);
    // The first outcome is computed just to learn which writes were overruled; nothing is stored
    // until the join, if one is needed, has loaded.
    const joining = options.loadJoin?.(outcome.overruled);
    if (joining) {
      const join = await joining;
      // More may have been written meanwhile.
      outcome = pullOutcome(crate.data.get(), answer, join);
    }
    const { ops, isReset, changedIds, overruled, hasJoined } = outcome;
    // Has to precede `announce`, which reads the objects back from the crate.
    void crate.transact(ops);
    if (isReset) announce();
    else if (changedIds) announce(changedIds);
    hasPulled = true;
    emitter.trigger("pull-succeeded");
    tellOverruled(overruled);
    // Joined objects are pending writes again and need a push. Not awaited: that run begins after
    // this one, so waiting for it here would never end.
    if (hasJoined) inBackground(requestSync());
  }

  const requestSync = coalesce(async () => {
    // A push that was left open may lack later writes.
    const rounds = keyspaceMeta(crate.data.get()).sending ? 2 : 1;
    for (let round = 0; round < rounds; round++) {
      await push();
      await pull();
    }
  });

  const onFailure = (reject: (error: Error) => void) => [
    emitter.listen("pull-failed", reject),
    emitter.listen("push-failed", reject),
  ];

  // Rejects at the first failed attempt of either step, though the retries may go on. On a manager
  // that isn't running the sync raises no event, so this waits for a later pull or for `close`.
  function waitForPull(): Promise<void> {
    inBackground(requestSync());
    return firstOutcome((resolve, reject) => [
      emitter.listen("pull-succeeded", resolve),
      emitter.listen("close", () => reject(new Error("Object Manager closed while waiting in wait-for-pull+"))),
      ...onFailure(reject),
    ]);
  }

  // Goes to `onError` alone. No `push-failed` is raised, so trouble with the local copy rejects
  // nobody who waits for a sync.
  function reportCrate(reason: string, cause?: Error): void {
    options.onError?.(
      new AppError("The local copy of a keyspace failed", { step: "push", source: "crate", reason }, cause),
    );
  }

  async function init(): Promise<ObjectMap> {
    if (reserved.has(keyspace.join())) {
      throw new AppError("Cannot init - Object Manager already exists for keyspace", {
        reason: "already-exists",
        keyspace,
      });
    }
    // Taken before the first `await`, so a second `init` for the keyspace fails even while this
    // one is still opening the crate.
    reserved.add(keyspace.join());
    crate.listen("write-error", (error) => reportCrate("crate-write-error", error));
    crate.listen("write-delay", () => reportCrate("crate-write-delayed"));
    await crate.open();
    void crate.transact(openingOps(crate.data.get(), query));
    if (crate.accessMode === "read-only") void crate.transact(onlookerOps(crate.data.get()));
    objects = currentObjects(crate.data.get());
    log.debug("Opened", keyspace, crate.accessMode, keyspaceMeta(crate.data.get()).version);
    return objects;
  }

  async function stop(): Promise<void> {
    // Set first, so that whatever a call under way brings back is ignored.
    isRunning = false;
    strategy.stop();
    retries.cancel();
  }

  strategy.onSync(() => inBackground(requestSync()));

  return {
    keyspace,
    connector,
    query,
    get accessMode() {
      return crate.accessMode;
    },
    listen: emitter.listen,
    init,
    objects: () => objects,
    version: () => keyspaceMeta(crate.data.get()).version,
    // A write counts as sent once its push was answered, even if no pull has brought it back yet.
    isSynced: () => Object.keys(unsentObjects(crate.data.get())).length === 0,
    write(written) {
      void crate.transact(writeOps(written));
      announce(Object.keys(written));
      return objects;
    },
    start() {
      isRunning = true;
      strategy.start();
    },
    stop,
    async clear() {
      // Read before the crate is emptied. With nothing kept by the backend, each pending write
      // counts as overruled.
      const lost = overruledWrites(crate.data.get(), () => undefined);
      const written = crate.transact(clearOps);
      announce();
      tellOverruled(lost);
      await Promise.allSettled([written]);
    },
    sync: () =>
      firstOutcome((resolve, reject) => {
        requestSync().then(resolve, reject);
        // The run under way may be resting after a failure, and this one begins after it.
        retries.hurry();
        return onFailure(reject);
      }),
    waitForPull,
    waitUntilReady: () => (hasPulled ? Promise.resolve() : waitForPull()),
    // The order matters: `close` is raised before the listeners are dropped, or those in
    // `waitForPull` would hang, and the keyspace is freed after the crate has closed, so that no
    // successor opens it too early.
    async close() {
      await stop();
      await crate.close();
      emitter.trigger("close");
      emitter.clear();
      reserved.delete(keyspace.join());
      log.debug("Closed", keyspace);
    },
  };
}

/*
 * Makes one manager out of two: calls go to the one that `mode` names, and events are passed on
 * from that one. News of either manager leads to `checkMode`, which compares the mode with what
 * the active meta allows and, where they differ, has `switchTo` start the other manager and clear
 * the old one. `underWay` holds the start or switch in progress and keeps `checkMode` from
 * beginning another, and `isSyncing` says whether a new active manager is to sync at once.
 */
import type { DocumentManager, DocumentManagerEvents, ManagerMode, StartOptions } from "app/documents/manager";
import { catchUpBriefly, seesHistory } from "app/documents/manager/impl/common";
import { createEmitter } from "lib/async/emitter";
import { inBackground } from "sync/runs";

const MODES: readonly ManagerMode[] = ["document-manager", "snapshot-manager"];
const FORWARDED = [
  "local-change",
  "update",
  "meta-changed",
  "succeeded",
  "settled",
  "interrupted",
  "write-queue-error",
  "storage-initialized",
  "closed",
] as const;

/** The one that the person's permissions allow. */
export function createSwitchover(managers: { readonly [Mode in ManagerMode]: DocumentManager }): DocumentManager {
  const emitter = createEmitter<DocumentManagerEvents>();
  let mode: ManagerMode = "document-manager";
  let isSyncing = false;
  /** The start and the changes of mode take their turns. */
  let underWay: Promise<void> | undefined;

  // Looked up at each call. A manager kept from before an await may no longer be the active one.
  const active = () => managers[mode];

  function allowedMode(): ManagerMode {
    const meta = active().meta();
    // As long as no meta is known, nothing speaks for a change.
    if (!meta) return mode;
    return seesHistory(meta) ? "document-manager" : "snapshot-manager";
  }

  // Doesn't queue: `checkMode` looks at `underWay` before it calls this. The slot is freed after a
  // failure too, or no later switch could begin.
  function exclusively(step: () => Promise<void>): Promise<void> {
    underWay = step().finally(() => {
      underWay = undefined;
    });
    return underWay;
  }

  /** The old manager goes on showing the document until the new one has it; should that fail, the next pull tries again. */
  async function switchTo(to: ManagerMode, options?: StartOptions): Promise<void> {
    const from = mode;
    // Started before the old one is stopped, so that a failure here leaves the mode and the old
    // manager as they were. Its syncing waits until the old one has stopped.
    await managers[to].start({ ...options, autoStart: false });
    await managers[from].stop();
    mode = to;
    // Only after the mode has changed, so that `forward` no longer passes on what the emptied
    // manager tells.
    inBackground(managers[from].clear());
    if (isSyncing) active().startSync();
    const meta = active().meta();
    // The new manager triggered this during its start, when `forward` still dropped its events, so
    // it is told again here. The events come after the change of mode: a listener that edits at
    // once reaches the new manager.
    emitter.trigger("storage-initialized", { persistent: active().crate.accessMode !== "unavailable" });
    if (meta) emitter.trigger("meta-changed", meta);
    emitter.trigger("update", active().document());
    emitter.trigger("switchover", { from, to });
  }

  function checkMode(): void {
    // Before syncing begins, `load` looks after the mode itself. A call that comes during a switch
    // is dropped, and the next "succeeded" or "meta-changed" brings another.
    if (isSyncing && !underWay && allowedMode() !== mode) inBackground(exclusively(() => switchTo(allowedMode())));
  }

  /** Nobody may begin to edit before there is a manager that takes changes. The switch tells of the new rights. */
  const isTooEarly = () => mode === "snapshot-manager" && allowedMode() === "document-manager";

  function forward<Name extends keyof DocumentManagerEvents>(source: ManagerMode, name: Name): void {
    managers[source].listen(name, (...args) => {
      // "succeeded" counts too, because after a failed switch the meta may stay the same, and then
      // no "meta-changed" would come to try again.
      if (name === "meta-changed" || name === "succeeded") checkMode();
      // When a reader gains the right to transactions, the snapshot manager's "meta-changed" is
      // held back here, and `switchTo` triggers it once the document manager is active.
      if (mode === source && !(name === "meta-changed" && isTooEarly())) emitter.trigger(name, ...args);
    });
  }

  for (const source of MODES) {
    for (const name of FORWARDED) forward(source, name);
    // It is the manager left behind that gives up its unsent changes.
    managers[source].listen("set-aside", (...args) => emitter.trigger("set-aside", ...args));
    managers[source].listen("interrupted", (interruption) => {
      // A manager that isn't active and fails during a start or switch is reported under this
      // name, since the document shown comes from the other.
      if (mode !== source && underWay) emitter.trigger("switchover-interrupted", { ...interruption, manager: source });
    });
  }

  /** A reader's local copy lies with the snapshots. It never takes the place of one that may hold unsent changes. */
  async function hasOnlyReadersCopy(): Promise<boolean> {
    const { "document-manager": byTransactions, "snapshot-manager": bySnapshots } = managers;
    // Opened here because the start may still be hanging, and the meta and the unsent changes are
    // read from the crate.
    await byTransactions.crate.open();
    if (byTransactions.meta() || !byTransactions.isSynced()) return false;
    await bySnapshots.crate.open();
    // Asked a second time: the start goes on during the await above and may have brought a meta by
    // now.
    return !byTransactions.meta() && bySnapshots.meta() !== undefined;
  }

  async function load(options: StartOptions): Promise<void> {
    // Not awaited directly, so that a slow network doesn't keep a reader from the local copy.
    // Without such a copy the same promise is awaited further down, and the backend isn't asked
    // twice.
    const starting = active().start({ ...options, autoStart: false });
    await catchUpBriefly(starting);
    // A start that brings its own transaction stays with the document manager, whatever copy there
    // is.
    if (!options.transaction && (await hasOnlyReadersCopy())) await switchTo("snapshot-manager", { localFirst: true });
    else await starting;
    // The start may have brought a meta that allows only the other mode.
    if (allowedMode() !== mode) await switchTo(allowedMode());
  }

  function startSync(): void {
    isSyncing = true;
    active().startSync();
  }

  async function forBoth(step: (manager: DocumentManager) => Promise<void>): Promise<void> {
    await Promise.all(MODES.map((each) => step(managers[each])));
  }

  function stop(): Promise<void> {
    // Set first, so that no event during the stopping begins a switch.
    isSyncing = false;
    return forBoth((manager) => manager.stop());
  }

  return {
    get crate() {
      return active().crate;
    },
    listen: emitter.listen,
    document: () => active().document(),
    meta: () => active().meta(),
    seqId: () => active().seqId(),
    isSynced: () => active().isSynced(),
    transact: (transaction) => active().transact(transaction),
    async start(options = {}) {
      // If loading fails, the error goes to the caller and syncing doesn't begin.
      await exclusively(() => load(options));
      if (options.autoStart ?? true) startSync();
    },
    startSync,
    stop,
    clear: () => forBoth((manager) => manager.clear()),
    flush: () => active().flush(),
    resync: () => active().resync(),
    async close() {
      isSyncing = false;
      // A switch in progress may still be starting a manager, so it is waited for, whether it
      // succeeds or fails. The listeners go last, so that the active manager's "closed" still
      // reaches them.
      await Promise.allSettled([underWay]);
      await forBoth((manager) => manager.close());
      emitter.clear();
    },
  };
}

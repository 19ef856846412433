// Stand-ins for what the managers run on: a device's disk, a strategy, the realtime service.
import type { ChannelName, PresenceChange } from "api/realtime";
import { createEmitter } from "lib/async/emitter";
import { read, write } from "lib/codec/transit";
import { AppError } from "lib/error";
import type { CrateOp, Persister } from "lib/storage/crate";
import type { SyncStrategy } from "sync/protocols";
import type { RealtimeClient, RealtimeEvents } from "sync/realtime";

export const networkError = () => new TypeError("Failed to fetch");
export const refusal = (status: number) => new AppError(`Refused with ${status}`, { status });

/** A promise that the test settles. */
export function gate<Value = void>() {
  // The `!` holds because a promise runs its executor at once, so both are set before `gate`
  // returns.
  let open!: (value: Value) => void;
  let fail!: (error: unknown) => void;
  const promise = new Promise<Value>((resolve, reject) => {
    [open, fail] = [resolve, reject];
  });
  return { promise, open, fail };
}

/** Until everything that waits only for other promises has run. */
export function settle(): Promise<void> {
  // An immediate runs only after the queue of settled promises is empty, so a chain of any length
  // gets through; timers and network answers are not waited for.
  return new Promise((resolve) => setImmediate(resolve));
}

/** Keeps texts, as the real one does. The first window that opens it is the writer. */
export class Disk {
  private readonly structures = new Map<string, Map<string, string>>();
  private writer?: symbol;

  /**
   * Creates the records on first use, so reading or clearing an unknown name works on an empty
   * map.
   */
  private structure(name: string): Map<string, string> {
    const records = this.structures.get(name) ?? new Map();
    this.structures.set(name, records);
    return records;
  }

  /** `beforeWrite` may delay a write or fail it. After `kill` nothing is written any more. */
  window(beforeWrite?: () => Promise<void>): Persister & { kill(): void } {
    // The symbol tells this window from the others on the disk; `users` counts its own open
    // handles.
    const id = Symbol();
    let users = 0;
    let isAlive = true;
    const letGo = () => {
      // The check keeps a late close from taking the role away from a window that has become the
      // writer since.
      if (this.writer === id) this.writer = undefined;
    };
    // Only prepares the change; the records are touched when `execute` runs it. Keys are stored as
    // encoded text because a Map compares objects by identity, and two equal array keys would
    // otherwise miss each other.
    const translate = (structure: string, op: CrateOp, path: string) => () => {
      const records = this.structure(path + structure);
      if (op.opType === "assoc") records.set(write(op.k), write(op.v));
      else if (op.opType === "dissoc") records.delete(write(op.k));
      else records.clear();
    };
    const load = async (structure: string, path: string) =>
      new Map([...this.structure(path + structure)].map(([k, v]) => [read(k), read(v)]));
    return {
      isAvailable: async () => true,
      open: async () => {
        // The role stays with its holder until that lets go. If window A opens twice and closes
        // once, B still gets "read-only"; after A's second close, the next open by B gets
        // "read-write". A mode already given does not change.
        if (isAlive) this.writer ??= id;
        users += 1;
        return { accessMode: this.writer === id ? "read-write" : "read-only", close: () => --users === 0 && letGo() };
      },
      async execute(ops: readonly (() => void)[]) {
        await beforeWrite?.();
        // Checked after the wait, so a window killed while its write is delayed writes nothing. If
        // `beforeWrite` rejects, no op runs; otherwise the batch runs without a pause.
        if (isAlive) for (const run of ops) run();
      },
      interpreter: () => ({ translate, load }),
      kill() {
        // Must be false for good, or a later `open` could make the dead window the writer again.
        isAlive = false;
        letGo();
      },
    };
  }
}

/** Syncs when the test says so. */
export function manualStrategy(): SyncStrategy & { sync(): void; readonly isRunning: boolean } {
  const emitter = createEmitter<{ sync: [] }>();
  let isRunning = false;
  return {
    get isRunning() {
      return isRunning;
    },
    start() {
      isRunning = true;
    },
    stop() {
      isRunning = false;
    },
    onSync: (sync) => emitter.listen("sync", sync),
    // A call while stopped is dropped, not saved for the next start. Listeners stay registered
    // through a stop.
    sync: () => isRunning && emitter.trigger("sync"),
  };
}

export function fakeRealtime(clientId = "me") {
  const channels = new Map<
    ChannelName,
    ReturnType<typeof createEmitter<Record<string, [data: never, from?: never]>>>
  >();
  const connection = createEmitter<{ lost: [] }>();
  const sent: PresenceChange[] = [];
  let isConnected = true;
  function subscribe(name: ChannelName) {
    // Subscribers to one name share an emitter, so `emit` reaches them all. After `unsubscribe`
    // the next subscriber starts with a new one.
    const emitter = channels.get(name) ?? createEmitter();
    channels.set(name, emitter);
    // What the client triggers is only recorded in `sent`; the channel's listeners do not hear it.
    return { bind: emitter.listen, trigger: (_: string, change: PresenceChange) => void sent.push(change) };
  }
  const client: RealtimeClient = {
    clientId,
    global: subscribe("global"),
    subscribe,
    unsubscribe: (name) => channels.delete(name),
    isConnected: () => isConnected,
    isClosed: () => false,
    onDisconnected: (listener) => connection.listen("lost", listener),
  };
  return {
    client,
    sent,
    // Holds "global" from the start, since building the client subscribes to it.
    subscribed: () => [...channels.keys()],
    /** `data` as it comes from outside: it need not be well formed. */
    emit(channel: ChannelName, event: keyof RealtimeEvents, data?: unknown, from?: string) {
      channels.get(channel)?.trigger(event, data as never, { user_id: from } as never);
    },
    disconnect() {
      // Set before the listeners run, so one that asks `isConnected` gets false.
      isConnected = false;
      connection.trigger("lost");
    },
  };
}

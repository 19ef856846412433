// Values fetched from the backend, by key: shared by all who ask, refreshed while somebody does, kept for the next window.
import { isEqual, isPlainObject } from "lib/equal";
import { logger } from "lib/logging";
import type { Opener, Resource, ResourceId } from "lib/resource-proxy";
import { cacheStore } from "lib/storage/keyval/cache";
import { idbStore } from "lib/storage/keyval/idb";
import { memoryStore } from "lib/storage/keyval/memory";
import type { KeyValueStore } from "lib/storage/keyval/types";

/** Data stay while a later fetch runs or fails. */
export interface RemoteDataEntry<Value> {
  readonly state: "pending" | "ready" | "error";
  readonly data?: Value;
  readonly error?: unknown;
  readonly updatedAt?: number;
}

export interface RemoteDataQuery<Value> {
  readonly key: readonly (string | number)[];
  /** Aborted when nobody asks any more. */
  readonly fetch: (signal: AbortSignal) => Promise<Value>;
}

export interface RemoteDataManager extends Resource {
  /** All who ask for a key share its fetches; gives the way to stop. */
  subscribe<Value>(query: RemoteDataQuery<Value>, onChange: (entry: RemoteDataEntry<Value>) => void): () => void;
  /** Rejects when the fetch fails. */
  refresh(key: RemoteDataQuery<unknown>["key"]): Promise<void>;
}

export interface RemoteDataOptions {
  readonly kv: KeyValueStore;
  /** An older value is fetched again for its first subscriber; 60000 */
  readonly staleMs?: number;
  /** 30000 */
  readonly refreshMs?: number;
  /** Added to the wait for the first refresh; 0 */
  readonly initialDelayMs?: number;
  readonly now?: () => number;
}

interface Slot {
  readonly key: string;
  readonly fetch: RemoteDataQuery<unknown>["fetch"];
  readonly subscribers: Set<(entry: RemoteDataEntry<unknown>) => void>;
  entry: RemoteDataEntry<unknown>;
  running?: Promise<void>;
  /** As if the running fetch had never begun. */
  giveUp?: () => void;
  timer?: ReturnType<typeof setTimeout>;
}

const log = logger("lib/remote-data");

export function createRemoteDataManager(options: RemoteDataOptions): RemoteDataManager {
  const { kv, staleMs = 60_000, refreshMs = 30_000, initialDelayMs = 0, now = Date.now } = options;
  const slots = new Map<string, Slot>();
  const storeFailed = (error: unknown) => log.warn("The store of remote data failed", error);

  function tell(slot: Slot, entry: Slot["entry"]): void {
    slot.entry = entry;
    for (const subscriber of [...slot.subscribers]) subscriber(entry);
  }

  async function fetchNow(slot: Slot): Promise<void> {
    const before = slot.entry;
    const controller = new AbortController();
    const { signal } = controller;
    slot.giveUp = () => {
      controller.abort();
      [slot.entry, slot.running] = [before, undefined];
    };
    tell(slot, { ...before, state: "pending", error: undefined });
    try {
      const data = await slot.fetch(signal);
      if (!signal.aborted) slot.giveUp = undefined;
      const isNew = !isEqual(data, slot.entry.data);
      // What is the same keeps its identity, so that nothing is drawn again for it.
      const fetched = { data: isNew ? data : slot.entry.data, updatedAt: now() };
      if (isNew) kv.set(slot.key, fetched).catch(storeFailed);
      tell(slot, { ...fetched, state: "ready" });
    } catch (error) {
      if (!signal.aborted) {
        slot.giveUp = undefined;
        tell(slot, { ...slot.entry, state: "error", error });
      }
      throw error;
    }
  }

  function fetchOnce(slot: Slot): Promise<void> {
    if (slot.running) return slot.running;
    const running = fetchNow(slot).finally(() => {
      if (slot.running === running) slot.running = undefined;
    });
    slot.running = running;
    return running;
  }

  /** The subscribers hear of a failure. */
  const fetchQuietly = (slot: Slot) => fetchOnce(slot).catch(() => {});

  function refreshLater(slot: Slot, ms: number): void {
    slot.timer = setTimeout(() => {
      refreshLater(slot, refreshMs);
      void fetchQuietly(slot);
    }, ms);
  }

  async function showLastKnown(slot: Slot): Promise<void> {
    const known = await kv.get(slot.key);
    if (slot.entry.updatedAt !== undefined || !isPlainObject(known) || typeof known.updatedAt !== "number") return;
    tell(slot, { ...slot.entry, data: known.data, updatedAt: known.updatedAt });
  }

  function wake(slot: Slot): void {
    const { updatedAt } = slot.entry;
    showLastKnown(slot).catch(storeFailed);
    refreshLater(slot, initialDelayMs + refreshMs);
    if (updatedAt === undefined || now() - updatedAt > staleMs) void fetchQuietly(slot);
  }

  return {
    subscribe<Value>(query: RemoteDataQuery<Value>, onChange: (entry: RemoteDataEntry<Value>) => void) {
      const key = JSON.stringify(query.key);
      const slot: Slot = slots.get(key) ?? {
        key,
        fetch: query.fetch,
        subscribers: new Set(),
        entry: { state: "pending" },
      };
      const subscriber = (entry: Slot["entry"]) => onChange(entry as RemoteDataEntry<Value>);
      slots.set(key, slot);
      if (slot.subscribers.size === 0) wake(slot);
      slot.subscribers.add(subscriber);
      subscriber(slot.entry);
      return () => {
        slot.subscribers.delete(subscriber);
        if (slot.subscribers.size > 0) return;
        clearTimeout(slot.timer);
        slot.giveUp?.();
      };
    },
    async refresh(key) {
      const slot = slots.get(JSON.stringify(key));
      if (slot) await fetchOnce(slot);
    },
    async close() {
      for (const { timer } of slots.values()) clearTimeout(timer);
      slots.clear();
      kv.close();
    },
  };
}

/** Open while somebody is signed in. */
export const defaultManager: ResourceId<"remote-data-manager"> = ["remote-data-manager", "default"];

function openStore(kind: string, name: string): KeyValueStore {
  if (kind === "memory") return memoryStore();
  if (kind === "cache") return cacheStore(name);
  if (kind === "idb") return idbStore(name, "remote-data-manager");
  throw new Error(`No matching clause: ${kind}`);
}

/** The build's setting VITE_REMOTE_DATA_STORE chooses where the values are kept. */
export const openRemoteDataManager: Opener<"remote-data-manager"> = async ([, name]) =>
  createRemoteDataManager({ kv: openStore(import.meta.env.VITE_REMOTE_DATA_STORE ?? "idb", `ostrel-${name}-kv`) });

/*
 * Keeps values as transit text in the bodies of cached responses. Stores of the same name share
 * one opened cache, and each call opens it when needed. Without a cache, reading gives undefined
 * and the other calls do nothing.
 */
import { read, write } from "lib/codec/transit";
import { logger } from "lib/logging";
import type { KeyValueStore } from "lib/storage/keyval/types";

const log = logger("lib/storage/keyval/cache");
const opened = new Map<string, Cache>();

/** Nothing after a failure. */
async function openCache(name: string): Promise<Cache | undefined> {
  try {
    // A failed opening leaves no entry, so the next call tries again.
    opened.set(name, opened.get(name) ?? (await caches.open(name)));
  } catch (error) {
    log.error("Error during IDB initialisation.", error);
  }
  return opened.get(name);
}

/** In the browser's Cache Storage, whose keys must look like addresses. */
export function cacheStore(name: string): KeyValueStore {
  const address = (key: string) => `/${name}/${encodeURIComponent(key)}`;
  return {
    async get(key) {
      const response = await (await openCache(name))?.match(address(key));
      return response && read(await response.text());
    },
    set: async (key, value) => (await openCache(name))?.put(address(key), new Response(write(value))),
    delete: async (key) => void (await (await openCache(name))?.delete(address(key))),
    // Forgets only the handle; the stored values stay.
    close: () => opened.delete(name),
  };
}

/*
 * Keeps the values themselves, not text, so reading gives back the very object that was set.
 */
import type { KeyValueStore } from "lib/storage/keyval/types";

export function memoryStore(): KeyValueStore {
  const values = new Map<string, unknown>();
  return {
    get: async (key) => values.get(key),
    set: async (key, value) => void values.set(key, value),
    delete: async (key) => void values.delete(key),
    close: () => values.clear(),
  };
}

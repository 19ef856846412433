/*
 * Keeps values as transit text in one object store of an indexed database. Opening starts as soon
 * as the store is created, and each call waits for it before it checks whether it may go ahead.
 */
import { type IDBPDatabase, wrap } from "idb";
import { read, write } from "lib/codec/transit";
import { init, isClosed } from "lib/storage/idb";
import type { KeyValueStore } from "lib/storage/keyval/types";

/** Only the window that holds the database's lock writes. */
export function idbStore(name: string, store: string): KeyValueStore {
  const opening = init({ name, upgrade: (db) => db.createObjectStore(store) });

  async function withStore<Result>(mode: "read-only" | "read-write", use: (db: IDBPDatabase) => Promise<Result>) {
    const { db, accessMode } = await opening;
    // Without a database, after its deletion, or when writing without the lock, the call resolves
    // to undefined instead of failing.
    const isAllowed = db && !isClosed(db) && (mode === "read-only" || accessMode === "read-write");
    return isAllowed ? use(wrap(db)) : undefined;
  }

  return {
    async get(key) {
      const text: string | undefined = await withStore("read-only", (db) => db.get(store, key));
      return text === undefined ? undefined : read(text);
    },
    set: async (key, value) => void (await withStore("read-write", (db) => db.put(store, write(value), key))),
    delete: (key) => withStore("read-write", (db) => db.delete(store, key)),
    // Waits for the opening, so that a connection still on its way is given back too.
    close: () => void opening.then(({ close }) => close()),
  };
}

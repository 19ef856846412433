/*
 * Moves the records of a layout 1 database into a new one of layout 2 when that is first opened.
 * The opener notes whether the stores were just created, and only then copies the old stores and
 * deletes the old database.
 */
import { createStores, layout2, type StoredRecord } from "app/documents/idb/layouts";
import { wrap } from "idb";
import { logger } from "lib/logging";
import { closeDb, deleteDb, openDb } from "lib/storage/idb";

const log = logger("app/documents/idb/migration");

interface Migration {
  readonly oldName: string;
  readonly stores: readonly string[];
}

async function copyStores(from: IDBDatabase, to: IDBDatabase, stores: readonly string[]): Promise<void> {
  const reading = wrap(from).transaction(stores, "readonly");
  // Everything is read before the writing transaction begins: IndexedDB commits a transaction that
  // has no requests left, so it wouldn't outlast a wait for the other database.
  const contents = await Promise.all(stores.map((name) => reading.objectStore(name).getAll()));
  const writing = to.transaction(stores, "readwrite");
  stores.forEach((name, index) => {
    const records: readonly (StoredRecord & { path: string })[] = contents[index] ?? [];
    for (const { path, k, v } of records) layout2.put(writing.objectStore(name), path, { k, v });
  });
  await wrap(writing).done;
}

async function takeOver(db: IDBDatabase, { oldName, stores }: Migration): Promise<void> {
  const old = await openDb({ name: oldName });
  try {
    // Asking for a transaction on a store that doesn't exist would throw.
    const present = stores.filter((name) => old.objectStoreNames.contains(name));
    if (present.length > 0) await copyStores(old, db, present);
  } finally {
    closeDb(old);
  }
  // Reached only once the copy has been committed; a failed one leaves the old database in place.
  await deleteDb(oldName);
}

/** A way to open a database of layout 2 which, when that is new, takes over the one of layout 1. */
export function openWithMigration(migration: Migration): (name: string) => Promise<IDBDatabase> {
  return async (name) => {
    let isNew = false;
    const db = await openDb({
      name,
      upgrade(created) {
        isNew = true;
        createStores(layout2, migration.stores)(created);
      },
    });
    if (isNew)
      await takeOver(db, migration).catch((error) => log.error("Migration failed", { name, ...migration }, error));
    return db;
  };
}

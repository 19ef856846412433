/*
 * Keeps the structures of crates in IndexedDB, each in the object store of its name, with keys and
 * values as Transit text. `open` sets the connection that `load` and `execute` share, so it has to
 * come first. Changes go through `translate`, which turns each into a deferred request, and
 * `execute` then runs a batch of these in one transaction. Loading reads page by page and decodes
 * between the reads.
 */
import { createStores, layout1, layout2, type StoredRecord } from "app/documents/idb/layouts";
import { measureIdbGetAll } from "app/services/performance";
import { wrap } from "idb";
import { read, write } from "lib/codec/transit";
import { AppError } from "lib/error";
import type { CrateOp, Interpreter, Persister } from "lib/storage/crate";
import { init, isClosed, isUsable, type OpenOptions } from "lib/storage/idb";
import { openJournal } from "lib/storage/idb/journal";

export interface PersisterOptions extends Pick<OpenOptions, "name" | "open" | "onDeleted" | "onTerminated"> {
  readonly stores: readonly string[];
  /** Of the records, 2. */
  readonly layout?: 1 | 2;
}

interface StoreOp {
  readonly store: string;
  /**
   * Called only when the transaction is open, since a store can be had from nowhere else.
   */
  readonly run: (store: IDBObjectStore) => IDBRequest;
}

/** Handing thousands of records over in one go would hold the page up for many frames. */
const SLICE_MS = 4;
const PAGE = 500;

/** Invalid: a store is missing or a record can't be read. Everything else, a full disk too, may pass. */
function storageError(database: string, cause: unknown, isUnreadable = false): AppError {
  // IndexedDB throws a NotFoundError when a transaction asks for a store that isn't there.
  const isInvalid = isUnreadable || (cause instanceof Error && cause.name === "NotFoundError");
  const reason = isInvalid ? "storage-invalid" : "storage-failed";
  return new AppError(`The local database "${database}" failed`, { reason, source: "persister", database }, cause);
}

export function createIdbPersister(options: PersisterOptions): Persister {
  const { name, stores } = options;
  const layout = options.layout === 1 ? layout1 : layout2;
  // Undefined until `open` has got a connection; without one, loading gives an empty map and
  // writing does nothing.
  let db: IDBDatabase | undefined;

  function translate(structure: string, op: CrateOp, path: string): StoreOp {
    // Encoding waits until the request is made, so its time counts towards the slice, and a value
    // that can't be encoded aborts the whole batch.
    function run(store: IDBObjectStore): IDBRequest {
      if (op.opType === "assoc") return layout.put(store, path, { k: write(op.k), v: write(op.v) });
      if (op.opType === "dissoc") return store.delete(layout.key(path, write(op.k)));
      if (op.opType === "empty") return store.delete(layout.range(path));
      throw new Error("Unknown op-type");
    }
    return { store: structure, run };
  }

  /** The next page is on its way while the last one is being decoded. */
  async function* readPages(
    opened: IDBDatabase,
    structure: string,
    path: string,
  ): AsyncGenerator<readonly StoredRecord[]> {
    const store = wrap(opened).transaction(structure).store;
    const getPage = (range: IDBKeyRange) =>
      measureIdbGetAll(structure, range, store.getAll(range, PAGE) as Promise<readonly StoredRecord[]>);
    const { upper, upperOpen } = layout.range(path);
    for (let page: ReturnType<typeof getPage> | undefined = getPage(layout.range(path)); page; ) {
      const records: readonly StoredRecord[] = await page;
      // A page with fewer than 500 records has nothing at index 499, and so is the last one.
      const last: StoredRecord | undefined = records[PAGE - 1];
      // Starts just behind the last key, which is itself excluded. The request has to go out
      // before the `yield`: while the caller decodes, it keeps the transaction from ending.
      page = last && getPage(IDBKeyRange.bound(layout.key(path, last.k), upper, true, upperOpen));
      yield records;
    }
  }

  async function load(structure: string, path: string): Promise<ReadonlyMap<unknown, unknown>> {
    const entries = new Map<unknown, unknown>();
    let isUnreadable = false;
    try {
      for await (const records of db ? readPages(db, structure, path) : []) {
        // Set only while decoding, so that an error there counts as invalid data, while one from
        // reading the page may pass.
        isUnreadable = true;
        for (const { k, v } of records) entries.set(read(k), read(v));
        isUnreadable = false;
      }
      return entries;
    } catch (error) {
      throw storageError(name, error, isUnreadable);
    }
  }

  function runTogether(database: IDBDatabase, ops: readonly StoreOp[]): Promise<void> {
    // One transaction for all stores of the batch, each named once, so that the ops are kept
    // together or not at all.
    const transaction = database.transaction([...new Set(ops.map(({ store }) => store))], "readwrite");
    return new Promise((resolve, reject) => {
      // A request that succeeded can still be rolled back; only the completed transaction settles
      // the batch.
      transaction.oncomplete = () => resolve();
      transaction.onabort = () => reject(transaction.error);
      // One iterator for all turns: leaving the loop doesn't close an array's iterator, so the
      // next turn goes on with the op after the last one run.
      const left = ops.values();
      /** The transaction stays open for as long as it is asked for something more. */
      function runSome(): void {
        const end = performance.now() + SLICE_MS;
        try {
          for (const { store, run } of left) {
            const request = run(transaction.objectStore(store));
            // Looked at after the request, so every turn gets at least one op done, however slow
            // it is.
            if (performance.now() < end) continue;
            // Only the last request of a turn wakes the next; if no ops are left then, nothing
            // more is asked and the transaction completes.
            request.onsuccess = runSome;
            return;
          }
        } catch (error) {
          // Rejecting comes before the abort, whose handler would otherwise settle the promise
          // first, without the real cause.
          reject(error);
          transaction.abort();
        }
      }
      runSome();
    });
  }

  return {
    isAvailable: async () => isUsable(),
    async open(path) {
      const opened = await init({ ...options, upgrade: createStores(layout, stores) });
      db = opened.db;
      // The journal gets a check instead of the connection, because that can close at any time.
      return { ...opened, journal: db && openJournal(name, path, () => db !== undefined && !isClosed(db)) };
    },
    async execute(ops: readonly StoreOp[]) {
      // While the local data are being deleted, what still syncs has nothing to keep.
      if (!db || isClosed(db)) return;
      try {
        await runTogether(db, ops);
      } catch (error) {
        throw storageError(name, error);
      }
    },
    interpreter(kind): Interpreter<StoreOp> {
      // Both kinds are stored alike, and loading gives a plain map for either.
      if (kind === "map" || kind === "sorted-map") return { translate, load };
      throw new Error(`Interpreter type ${kind} isn't supported by IndexedDB Persister`);
    },
  };
}

// How the structures of crates lie in object stores: one store for each structure, shared by all crates.

/** Key and value as Transit JSON text. */
export interface StoredRecord {
  readonly k: string;
  readonly v: string;
}

export interface Layout {
  createStore(db: IDBDatabase, name: string): void;
  /** Where the records of one crate lie. */
  range(path: string): IDBKeyRange;
  key(path: string, k: string): IDBValidKey;
  put(store: IDBObjectStore, path: string, record: StoredRecord): IDBRequest;
}

/** The older one: each record names its crate. */
export const layout1: Layout = {
  createStore(db, name) {
    db.createObjectStore(name, { keyPath: ["path", "k"] }).createIndex(`${name}-path`, "path");
  },
  // As keys, arrays sort after all texts.
  range: (path) => IDBKeyRange.bound([path], [path, []]),
  key: (path, k) => [path, k],
  put: (store, path, record) => store.put({ path, ...record }),
};

export const layout2: Layout = {
  createStore: (db, name) => db.createObjectStore(name),
  // "\v" is the character after the line feed.
  range: (path) => IDBKeyRange.bound(`${path}\n`, `${path}\v`, false, true),
  key: (path, k) => `${path}\n${k}`,
  put: (store, path, record) => store.put(record, layout2.key(path, record.k)),
};

export function createStores(layout: Layout, stores: readonly string[]): (db: IDBDatabase) => void {
  return (db) => {
    for (const name of stores) layout.createStore(db, name);
  };
}

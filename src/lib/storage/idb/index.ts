// The window's indexed databases: one connection and one lock for each, shared by all that use it.
import { deleteDB, openDB, unwrap } from "idb";
import { logger } from "lib/logging";
import type { AccessMode } from "lib/storage/crate";
import { deleteJournals } from "lib/storage/idb/journal";
import { type Release, tryLock } from "lib/storage/locking";

const log = logger("lib/storage/idb");

export interface OpenOptions {
  readonly name: string;
  /** 1 */
  readonly version?: number;
  readonly upgrade?: (db: IDBDatabase) => void;
  /** In place of the ordinary way to open it. */
  readonly open?: (name: string) => Promise<IDBDatabase>;
  /** Another window deletes the database; this one's connection is closed already. */
  readonly onDeleted?: () => void;
  /** The browser has closed the connection by force. */
  readonly onTerminated?: () => void;
}

export interface OpenDatabase {
  readonly db?: IDBDatabase;
  readonly accessMode: AccessMode;
  readonly close: () => void;
}

interface Connection {
  readonly db: Promise<IDBDatabase>;
  lock: Promise<Release | undefined>;
  users: number;
}

const connections = new Map<string, Connection>();
/** Connections that the lock is still being given back for: a new request would be refused by this very window. */
const releasing = new Map<string, Promise<unknown>>();
const closed = new WeakSet<IDBDatabase>();

/** Some browsers refuse even a look at it when the person has switched site data off. */
export function isUsable(): boolean {
  try {
    return typeof indexedDB?.open === "function";
  } catch {
    return false;
  }
}

export async function openDb({ name, version = 1, upgrade }: OpenOptions): Promise<IDBDatabase> {
  return unwrap(await openDB(name, version, { upgrade: (db) => upgrade?.(unwrap(db)) }));
}

function connect(options: OpenOptions): Connection {
  const { name } = options;
  const db = (options.open?.(name) ?? openDb(options)).then((opened) => {
    opened.onclose = () => options.onTerminated?.();
    opened.onversionchange = () => {
      closeDb(opened);
      void disconnect(name);
      options.onDeleted?.();
    };
    return opened;
  });
  const connection = { db, lock: Promise.resolve(undefined), users: 0 };
  connections.set(name, connection);
  return connection;
}

async function disconnect(name: string): Promise<void> {
  const connection = connections.get(name);
  if (!connection) return;
  connections.delete(name);
  const done = Promise.allSettled([connection.db.then(closeDb), connection.lock.then((release) => release?.())]);
  releasing.set(name, done);
  await done;
  if (releasing.get(name) === done) releasing.delete(name);
}

/** The first window that opens a database writes it, the others only read. */
export async function init(options: OpenOptions): Promise<OpenDatabase> {
  const { name } = options;
  if (!isUsable()) return { accessMode: "unavailable", close: () => {} };
  const connection = connections.get(name) ?? connect(options);
  // A window that was refused asks again for each new user: the writer may have gone since.
  connection.lock = Promise.all([connection.lock, releasing.get(name)]).then(
    ([held]) => held ?? tryLock(`idb-lock-${name}`),
  );
  connection.users += 1;
  function close(): void {
    connection.users -= 1;
    if (connection.users === 0 && connections.get(name) === connection) void disconnect(name);
  }
  try {
    const [db, lock] = await Promise.all([connection.db, connection.lock]);
    return { db, accessMode: lock ? "read-write" : "read-only", close };
  } catch (error) {
    log.error("Error during IDB initialisation.", error);
    close();
    return { accessMode: "unavailable", close: () => {} };
  }
}

export function closeDb(db: IDBDatabase): void {
  closed.add(db);
  db.close();
}

/** On purpose, because its data are being deleted or nobody needs it. */
export function isClosed(db: IDBDatabase): boolean {
  return closed.has(db);
}

export async function closeAll(): Promise<void> {
  await Promise.all([...connections.keys()].map(disconnect));
}

/** Never fails: a failure is logged. */
export async function deleteDb(name: string): Promise<void> {
  if (!isUsable()) return;
  log.info("Deleting IndexedDB:", name);
  try {
    await disconnect(name);
    deleteJournals(name);
    await deleteDB(name);
  } catch (error) {
    log.error("Error during delete-dbs+", error);
  }
}

export async function databaseNames(): Promise<readonly string[]> {
  return isUsable() ? (await indexedDB.databases()).flatMap(({ name }) => name ?? []) : [];
}

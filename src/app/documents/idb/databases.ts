// Which database keeps what. The first window that opens one writes it, so each presentation has its own:
// windows on different presentations never stand in each other's way.
import type { Keyspace } from "api/objects";
import { checkAvailability, reportIdbError } from "app/documents/idb/handlers";
import { openWithMigration } from "app/documents/idb/migration";
import { createIdbPersister, type PersisterOptions } from "app/documents/idb/persister";
import type { ManagerId } from "app/documents/sync/core";
import type { Persister } from "lib/storage/crate";
import type { DocumentId } from "model/types";

const OBJECTS_DATABASE = "ostrel-objects-2";
const SNAPSHOTS_DATABASE = "ostrel-snapshots-1";
const KEYSPACE_STORES = ["objects", "pending", "pushed", "keyspace-meta"];
const DOCUMENT_STORES = ["doc", "transactions", "acks", "sync-state"];

function persister(options: PersisterOptions): Persister {
  return createIdbPersister({
    onDeleted: () => void checkAvailability(options.name),
    onTerminated: () => reportIdbError(options.name),
    ...options,
  });
}

export function documentDatabase(documentId: DocumentId): string {
  return `ostrel-document-${documentId}`;
}

export function databasesOf(id: ManagerId): readonly string[] {
  if (id[0] === "document-manager") return [documentDatabase(id[1]), SNAPSHOTS_DATABASE];
  return [id[1] === "document" ? documentDatabase(id[2]) : OBJECTS_DATABASE];
}

/** For the document and for its keyspace. */
export function documentPersister(documentId: DocumentId): Persister {
  const stores = [...DOCUMENT_STORES, ...KEYSPACE_STORES];
  // It goes when the presentation is deleted, and of that every window hears from the backend.
  return persister({ name: documentDatabase(documentId), stores, onDeleted: undefined });
}

export function keyspacePersister([scope, id]: Keyspace): Persister {
  if (scope === "document") return documentPersister(id);
  const open = openWithMigration({ oldName: "ostrel-objects-1", stores: KEYSPACE_STORES });
  return persister({ name: OBJECTS_DATABASE, stores: KEYSPACE_STORES, open });
}

export function snapshotPersister(): Persister {
  return persister({ name: SNAPSHOTS_DATABASE, stores: ["document-snapshot"] });
}

export function supervisorPersister(): Persister {
  return persister({ name: "ostrel-sync-supervisor-1", stores: ["unsent"] });
}

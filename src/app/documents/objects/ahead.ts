// A workspace can have thousands of objects, and whether a page may show it stands among those of the person. Reading
// the first while the others are still on their way shows the page sooner.
import type { Keyspace } from "api/objects";
import { keyspacePersister } from "app/documents/idb/databases";
import { createKeyspaceCrate, type KeyspaceCrate } from "app/documents/objects/manager/impl/keyspace-store";
import { inBackground } from "sync/runs";

/** A page that hasn't come by then has led elsewhere. */
const PATIENCE_MS = 10_000;
const ahead = new Map<string, KeyspaceCrate>();

const crateOf = (keyspace: Keyspace) => createKeyspaceCrate({ keyspace, persister: keyspacePersister(keyspace) });

export function readAhead(keyspace: Keyspace): void {
  const crate = crateOf(keyspace);
  const key = keyspace.join();
  function drop(): void {
    if (ahead.get(key) !== crate) return;
    ahead.delete(key);
    inBackground(crate.close());
  }
  ahead.set(key, crate);
  // Whoever opens it then meets the fault, and tells of it.
  crate.listen("write-error", drop);
  inBackground(crate.open());
  setTimeout(drop, PATIENCE_MS);
}

/** The one that is being read ahead, or a new one. */
export function takeCrate(keyspace: Keyspace): KeyspaceCrate {
  const key = keyspace.join();
  const crate = ahead.get(key) ?? crateOf(keyspace);
  ahead.delete(key);
  return crate;
}

// For the console: compares the open keyspaces with the backend's. It changes nothing.
import type { ObjectMap } from "api/objects";
import type { ObjectManager } from "app/documents/objects/manager";
import { isEqual, isPlainObject } from "lib/equal";
import { md5 } from "lib/md5";
import { openResources } from "lib/resource-proxy";
import { NEVER_STORED } from "sync/protocols";

/** By the resource's id, as text. */
export type KeyspaceStates = ReadonlyMap<string, readonly [version: number, objects: ObjectMap]>;

/**
 * Joins the remote and the local states: both maps must take their keys from here, or
 * compareKeyspaces finds no local state and prints everything as missing.
 */
const labelOf = ({ keyspace }: ObjectManager) => `[object-manager ${keyspace.join(" ")}]`;

export async function fetchRemoteKeyspaces(managers: readonly ObjectManager[]): Promise<KeyspaceStates> {
  async function fetchOne(manager: ObjectManager) {
    // An absent id counts as missing in the comparison, so it needs the full state and not the
    // changes since the manager's own version.
    const { version, objects } = await manager.connector.pull(NEVER_STORED, { query: manager.query });
    return [labelOf(manager), [version, objects]] as const;
  }
  // One failed pull rejects the whole, so there is no comparison of a part of the keyspaces.
  return new Map(await Promise.all(managers.map(fetchOne)));
}

export function localKeyspaces(managers: readonly ObjectManager[]): KeyspaceStates {
  return new Map(managers.map((manager) => [labelOf(manager), [manager.version(), manager.objects()]]));
}

export function printDifferences(label: string, theirs: ObjectMap, ours: ObjectMap): void {
  for (const [id, { meta }] of Object.entries(theirs)) {
    if (!ours[id]) console.log(label, "in theirs but not ours:", id, meta.type);
  }
  for (const [id, { meta }] of Object.entries(ours)) {
    if (!theirs[id]) console.log(label, "in ours but not theirs:", id, meta.type);
  }
  for (const [id, their] of Object.entries(theirs)) {
    const our = ours[id];
    // Ids without a local object were printed by the first loop. The whole object is compared, so
    // the two types may well be alike, as in "changed dirent dirent".
    if (our && !isEqual(their, our)) console.log(label, "divergent value:", id, their.meta.type, our.meta.type);
  }
}

export function compareKeyspaces(includeUserSpace = false): void {
  console.log("Processing...");
  const start = performance.now();
  const managers = openResources("object-manager").filter(
    ({ keyspace }) => includeUserSpace || keyspace[0] !== "user-vspace",
  );
  // Read before the pulls answer, so a change that reaches the backend in between can show up as a
  // difference.
  const local = localKeyspaces(managers);
  // Not awaited: the caller gets control back at once. After a failed pull the console shows the
  // error, and no "Done" line.
  fetchRemoteKeyspaces(managers).then((remote) => {
    for (const [label, [, theirs]] of remote) printDifferences(label, theirs, local.get(label)?.[1] ?? {});
    console.log("Done. Elapsed-ms:", performance.now() - start);
  }, console.error);
}

/** Equal content prints alike, in whatever order it was written. */
function normalised(_key: string, value: unknown): unknown {
  // JSON.stringify writes any Set as {}, which would give different sets the same digest. As a
  // sorted array, a set written as b, a and one written as a, b both give ["a","b"].
  if (value instanceof Set) return [...value].sort();
  // JSON.stringify calls this again for the members of what it returns, so nested objects are
  // sorted without a recursion here.
  return isPlainObject(value) ? Object.fromEntries(Object.entries(value).sort(([a], [b]) => (a < b ? -1 : 1))) : value;
}

/** To compare two states by eye. */
export function keyspaceDigests(
  states: KeyspaceStates,
): ReadonlyMap<string, readonly [version: number, digest: string]> {
  return new Map(
    [...states].map(([label, [version, objects]]) => [label, [version, md5(JSON.stringify(objects, normalised))]]),
  );
}

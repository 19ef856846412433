/*
 * Writes demo objects in the name of a demo person at a chosen time, through the same push as
 * other writes. A `Deed` says who and when, `actor` turns it into the push's actor, and `writeAs`
 * pushes one object and then reads it back to see whether it was accepted.
 */
import type { ObjectId, Time } from "api/ids";
import type { Keyspace, ObjectKind, ObjectKinds, typeCodes } from "api/objects";
import type { Backend } from "backend/context";
import type { Actor } from "backend/documents/documents";
import { pushObjects } from "backend/keyspaces/push";
import { typedIdOf } from "backend/objects/ids";
import { findObject, keyspaceVersion } from "backend/objects/store";
import { getPerson } from "backend/people/people";
import { type DemoPerson, demoPeople, seedId } from "backend/seed/cast";

export interface Deed {
  readonly by: DemoPerson;
  readonly at: Time;
}

export function actor(backend: Backend, { by, at }: Deed): Actor {
  return { person: getPerson(backend, demoPeople[by].userId), at };
}

export function seedObjectId(kind: keyof typeof typeCodes, ...words: readonly string[]): ObjectId {
  return typedIdOf(kind, "seed", ...words);
}

/** By the rules that every push passes, so that all that follows from it is there too. Throws when they refuse it. */
export function writeAs<Kind extends ObjectKind>(
  backend: Backend,
  deed: Deed,
  keyspace: Keyspace,
  [kind, id, data]: readonly [Kind, ObjectId, ObjectKinds[Kind]],
): void {
  const version = keyspaceVersion(backend, keyspace);
  // Derived from time and content, so the same deed has the same id in each run, and the check
  // below can recognise its own write.
  const writerId = seedId("write", String(deed.at), JSON.stringify(data));
  pushObjects(
    backend,
    { keyspace, objects: { [id]: { data, meta: { type: kind } } }, version, writerId },
    actor(backend, deed),
  );
  // The push's result isn't looked at; the stored object is the proof. A missing object or one
  // last written by somebody else counts as refused.
  if (!findObject(backend, keyspace, id)?.written?.writerId.endsWith(writerId)) {
    throw new Error(`${deed.by} may not write this ${kind}: ${JSON.stringify(data)}`);
  }
}

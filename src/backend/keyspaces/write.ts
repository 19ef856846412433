import type { ObjectId } from "api/ids";
import type { Keyspace, KeyspaceObject, ObjectKind, ObjectKinds } from "api/objects";
import type { Backend } from "backend/context";
import type { Actor } from "backend/documents/documents";
import { putObject, type StoredObject } from "backend/objects/store";

/** One entry of a push, checked against its schema, in a keyspace that is open to the writer. */
export interface Write<Kind extends ObjectKind = ObjectKind> {
  readonly keyspace: Keyspace;
  readonly id: ObjectId;
  readonly meta: KeyspaceObject<Kind>["meta"];
  /** Absent: the object is to be deleted. */
  readonly data?: ObjectKinds[Kind];
  /** What is stored under the id, unless that is deleted. */
  readonly stored?: KeyspaceObject<Kind>;
  readonly by: Actor;
  readonly writerId: string;
  /** The version that the writer had pulled. */
  readonly base: number;
  /** Who has written the object since then. */
  readonly overtakenBy?: Overtaker;
}

type Overtaker = "own-window" | "other-person";

/** Who has written an object without the writer's knowing. */
export function overtaker(
  stored: StoredObject | undefined,
  { base, writerId, by }: Pick<Write, "base" | "writerId" | "by">,
): Overtaker | undefined {
  const written = stored?.written;
  if (!written || written.version <= base || written.writerId === writerId) return undefined;
  return written.writerId.startsWith(by.person.userId) ? "own-window" : "other-person";
}

/** Stores as much of a write as its writer may write, perhaps nothing, and does what follows from it. */
export type Rule<Kind extends ObjectKind> = (backend: Backend, write: Write<Kind>) => void;

/** `meta` is the pushed one, unless the writer has only a part in the object. */
export function store<Kind extends ObjectKind>(
  backend: Backend,
  write: Write<Kind>,
  data: ObjectKinds[Kind],
  meta = write.meta,
): void {
  putObject(backend, write.keyspace, write.id, { data, meta }, write.writerId);
}

/** The tombstone keeps the stored data. */
export function storeDeletion<Kind extends ObjectKind>(backend: Backend, write: Write<Kind>): void {
  if (write.stored) store(backend, write, write.stored.data, { ...write.stored.meta, deletedAt: write.meta.deletedAt });
}

/** For objects that everybody to whom the keyspace is open may write whole. */
export function writeFreely<Kind extends ObjectKind>(backend: Backend, write: Write<Kind>): void {
  if (write.data) store(backend, write, write.data);
  else storeDeletion(backend, write);
}

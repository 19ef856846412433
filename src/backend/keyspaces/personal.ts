// What a person writes in the keyspaces that are theirs alone.
import { userInfoSchema } from "api/rules/objects";
import type { Backend } from "backend/context";
import { direntOf, findDocument, spaceOf } from "backend/documents/documents";
import { isInsider, may } from "backend/documents/rights";
import { tell } from "backend/happenings";
import { store, storeDeletion, type Write } from "backend/keyspaces/write";
import { subscribe, unsubscribe } from "backend/notifications/subscriptions";
import { findObject } from "backend/objects/store";
import { updatePerson } from "backend/people/people";

/**
 * Counted after trimming: 255 characters pass, 256 don't.
 */
const maxNameLength = 255;

/**
 * Changes an existing object and neither creates nor deletes one. A write that is refused here
 * returns silently, and pushObjects then raises the version so that the window drops what it
 * shows.
 */
export function writeUserInfo(backend: Backend, write: Write<"user-info">): void {
  const { data, stored, by } = write;
  if (!stored || !userInfoSchema.matches(data)) return;
  const changes = { name: data.name.trim(), picture: data.picture, role: data.role };
  if (changes.name === "" || changes.name.length > maxNameLength) return;
  // Name, picture and role come from the push; the other fields and the meta stay as stored, so a
  // window can't slip in changes to them.
  store(backend, write, { ...stored.data, ...changes }, stored.meta);
  // The same values go to the account, so that it and the object don't drift apart.
  updatePerson(backend, by.person.userId, changes);
}

/**
 * Of a pushed notification just the two times count. One that isn't stored can't be made this way,
 * since its content would then be the client's own.
 */
export function writeNotification(backend: Backend, write: Write<"notification">): void {
  const { data, stored } = write;
  if (!data) storeDeletion(backend, write);
  else if (stored) store(backend, write, { ...stored.data, seenAt: data.seenAt, readAt: data.readAt }, stored.meta);
}

export function writeSubscription(backend: Backend, write: Write<"subscription">): void {
  const { id: objectId, data } = write;
  const { userId } = write.by.person;
  if (!data) {
    storeDeletion(backend, write);
    // Runs even if nothing was stored under the id, where storeDeletion does nothing. No right is
    // asked for either, so somebody who is no longer an insider can still unsubscribe.
    unsubscribe(backend, userId, objectId);
    return;
  }
  const document = findDocument(backend, data.documentId);
  if (!document || !isInsider(backend, document, userId)) return;
  store(backend, write, data);
  subscribe(backend, { userId, objectId, documentId: data.documentId, justification: data.justification });
}

/** Renaming the copy of a shared presentation renames the original, and the copies follow that. */
export function renameCopy(backend: Backend, write: Write<"dirent">): void {
  const { data, stored, by } = write;
  const document = stored?.data.entryType === "document" ? findDocument(backend, stored.data.documentId) : undefined;
  if (!data || !document || !may(backend, document, by.person.userId, "document:write")) return;
  // The write is turned towards the original: same writer and base, but the keyspace and id under
  // which the document itself is listed. The pushed copy isn't stored here.
  const original = { ...write, keyspace: spaceOf(document), id: document.direntId };
  const meta = findObject(backend, original.keyspace, original.id)?.object.meta;
  // The entry is built from the document and takes nothing but the name from the push. The type
  // comes last in the meta, so it is there even if no original was found.
  store(backend, original, { ...direntOf(backend, document), name: data.name }, { ...meta, type: "dirent" });
  tell(backend, "document-changed", { document });
}

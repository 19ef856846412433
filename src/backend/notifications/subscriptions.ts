// The table remembers what the objects can't: that somebody has unfollowed, long after the tombstone is gone, and
// that they follow a document which they can't open at present.
import type { ObjectId, Time } from "api/ids";
import type { Keyspace, SubscriptionReason } from "api/objects";
import type { Backend } from "backend/context";
import { type DocumentRow, direntOf, getDocument } from "backend/documents/documents";
import { isInsider } from "backend/documents/rights";
import { isOn } from "backend/notifications/preferences";
import { derivedId } from "backend/objects/ids";
import { deleteObject, liveData, setObject } from "backend/objects/store";
import type { DocumentId, UserId } from "model/types";

export interface Subscription {
  readonly userId: UserId;
  readonly documentId: DocumentId;
  readonly objectId: ObjectId;
  readonly justification: SubscriptionReason;
  readonly endedAt?: Time;
}

function findSubscription({ db }: Backend, userId: UserId, documentId: DocumentId): Subscription | undefined {
  return db.get<Subscription>("SELECT * FROM subscriptions WHERE userId = ? AND documentId = ?", userId, documentId);
}

/** Of a document, or of a person; without the ended ones. */
export function subscriptionsOf({ db }: Backend, by: "documentId" | "userId", id: string): readonly Subscription[] {
  return db.all<Subscription>(`SELECT * FROM subscriptions WHERE ${by} = ? AND endedAt IS NULL`, id);
}

/** The object is there while the person can open the document. */
export function showSubscription(
  backend: Backend,
  { userId, documentId, objectId, justification }: Subscription,
): void {
  const vspace: Keyspace = ["user-vspace", userId];
  const document = getDocument(backend, documentId);
  if (!isInsider(backend, document, userId)) {
    deleteObject(backend, vspace, objectId);
    return;
  }
  setObject(backend, vspace, "subscription", objectId, {
    ...liveData(backend, vspace, "subscription", objectId),
    documentId,
    workspaceId: document.workspaceId,
    name: direntOf(backend, document).name,
    justification,
  });
}

/** Takes the place of an earlier one for the same document. */
export function subscribe(backend: Backend, subscription: Subscription): void {
  const { userId, documentId, objectId, justification } = subscription;
  const earlier = findSubscription(backend, userId, documentId);
  if (earlier && earlier.objectId !== objectId) deleteObject(backend, ["user-vspace", userId], earlier.objectId);
  const sql = "INSERT OR REPLACE INTO subscriptions (userId, documentId, objectId, justification) VALUES (?, ?, ?, ?)";
  backend.db.run(sql, userId, documentId, objectId, justification);
  showSubscription(backend, subscription);
}

export function unsubscribe({ db }: Backend, userId: UserId, objectId: ObjectId): void {
  db.run("UPDATE subscriptions SET endedAt = ? WHERE userId = ? AND objectId = ?", Date.now(), userId, objectId);
}

/** Unless the person follows already, has unfollowed before, or doesn't want this. */
export function autoSubscribe(
  backend: Backend,
  { documentId }: DocumentRow,
  userId: UserId,
  justification: SubscriptionReason,
): void {
  if (findSubscription(backend, userId, documentId) || !isOn(backend, userId, "autoSubscriptions")) return;
  subscribe(backend, { userId, documentId, justification, objectId: derivedId("subscription", documentId) });
}

/*
 * Connects notifications and subscriptions to the rest of the backend: it creates the table,
 * registers the endpoint and the expiry job, and maps events to handlers. Events about documents
 * and invitations create or withdraw notifications. Those that may change a document's name or who
 * can open it lead to showSubscriptions, which brings the personal objects in line with the table.
 */
import type { Backend } from "backend/context";
import type { Feature } from "backend/feature";
import { noteDeletion, noteTransaction } from "backend/notifications/activity";
import { filterMentionable } from "backend/notifications/mentions";
import { expireNotification, refreshActor } from "backend/notifications/notify";
import { notifyOfInvitation, withdrawInvitation } from "backend/notifications/shares";
import { showSubscription, subscriptionsOf } from "backend/notifications/subscriptions";

/**
 * Ended subscriptions aren't among these, so a person who has unfollowed doesn't get the object
 * back.
 */
function showSubscriptions(backend: Backend, by: "documentId" | "userId", id: string): void {
  for (const subscription of subscriptionsOf(backend, by, id)) showSubscription(backend, subscription);
}

/**
 * The primary key allows one row per person and document, which lets subscribe replace a row and
 * autoSubscribe recognise one that has ended.
 */
export const notifications: Feature = {
  migrations: [
    {
      name: "subscriptions",
      sql: `
        CREATE TABLE subscriptions (
          userId TEXT NOT NULL REFERENCES people, documentId TEXT NOT NULL REFERENCES documents,
          objectId TEXT NOT NULL, justification TEXT NOT NULL, endedAt INTEGER,
          PRIMARY KEY (userId, documentId), UNIQUE (userId, objectId)
        );
        CREATE INDEX subscriptionsByDocument ON subscriptions (documentId);`,
    },
  ],
  endpoints: [filterMentionable],
  jobs: [expireNotification],
  on: {
    "transaction-accepted": noteTransaction,
    "invitation-sent": notifyOfInvitation,
    "invitation-closed": withdrawInvitation,
    "document-deleting": (backend, { document, by }) => noteDeletion(backend, document, by),
    "document-changed": (backend, { document }) => showSubscriptions(backend, "documentId", document.documentId),
    "folder-access-changed": (backend, { userId }) => showSubscriptions(backend, "userId", userId),
    "member-joined": (backend, { member }) => showSubscriptions(backend, "userId", member.userId),
    "member-left": (backend, { member }) => showSubscriptions(backend, "userId", member.userId),
    "person-changed": (backend, { userId }) => refreshActor(backend, userId),
    "person-leaving": ({ db }, { userId }) => void db.run("DELETE FROM subscriptions WHERE userId = ?", userId),
  },
};

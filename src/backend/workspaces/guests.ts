/*
 * Stores what is shared with a person in a workspace as one JSON list per row, and derives from it
 * the guest record in that workspace's keyspace. A change of shares replaces the list and then
 * rewrites the record. Membership is looked up at each read instead of being stored, so the row
 * outlives joining and counts again after leaving. That is why the record has to be rewritten
 * whenever a membership or the person changes.
 */
import type { WorkspaceGuest } from "api/objects";
import type { Backend } from "backend/context";
import { derivedId } from "backend/objects/ids";
import { findObject, putObject } from "backend/objects/store";
import { getPerson, givenName } from "backend/people/people";
import { findMember } from "backend/workspaces/members";
import type { DocumentId, EditorId, UserId, WorkspaceId } from "model/types";

/** One presentation of the workspace that is shared with a person, and the editor who shared it. */
export interface GuestShare {
  readonly documentId: DocumentId;
  readonly sharedBy: EditorId;
}

/**
 * Call it with all of a person's shares in the workspace whenever they change. Whoever has one and is no member is a
 * guest; joining and leaving are followed here.
 */
export function setGuestShares(
  backend: Backend,
  workspaceId: WorkspaceId,
  userId: UserId,
  shares: readonly GuestShare[],
) {
  // The list is replaced, not merged. An empty one stays as a row, which keeps its rowid and so
  // the person's place in guestsOf.
  backend.db.run(
    "INSERT INTO guests (workspaceId, userId, shares) VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET shares = excluded.shares",
    workspaceId,
    userId,
    JSON.stringify(shares),
  );
  writeGuestRecord(backend, workspaceId, userId);
}

/** None for a member. */
export function guestShares(backend: Backend, workspaceId: WorkspaceId, userId: UserId): readonly GuestShare[] {
  const row = guestRow(backend, workspaceId, userId);
  return row && !findMember(backend, workspaceId, userId) ? JSON.parse(row.shares) : [];
}

/**
 * Rows of members and rows with an emptied list come out without documentIds and are dropped here.
 */
export function guestsOf(backend: Backend, workspaceId: WorkspaceId): readonly WorkspaceGuest[] {
  return backend.db
    .all<{ userId: UserId }>("SELECT userId FROM guests WHERE workspaceId = ? ORDER BY rowid", workspaceId)
    .map(({ userId }) => guestRecord(backend, workspaceId, userId))
    .filter(({ documentIds }) => documentIds.length > 0);
}

export function writeGuestRecordsOf(backend: Backend, userId: UserId): void {
  const rows = backend.db.all<{ workspaceId: WorkspaceId }>("SELECT workspaceId FROM guests WHERE userId = ?", userId);
  for (const { workspaceId } of rows) writeGuestRecord(backend, workspaceId, userId);
}

function writeGuestRecord(backend: Backend, workspaceId: WorkspaceId, userId: UserId): void {
  const keyspace = ["workspace", workspaceId] as const;
  const id = derivedId("guest-record", workspaceId, userId);
  const data = guestRecord(backend, workspaceId, userId);
  const stored = findObject(backend, keyspace, id)?.object;
  // A deleted person's record goes even while shares are still stored.
  const isGuest = data.documentIds.length > 0 && getPerson(backend, userId).deletedAt === undefined;
  if (!isGuest && !stored) return;
  // A record that was deleted before keeps its first deletion time. Becoming a guest again clears
  // it, under the same id.
  const deletedAt = isGuest ? undefined : (stored?.meta.deletedAt ?? Date.now());
  putObject(backend, keyspace, id, { data, meta: { type: "guest-record", deletedAt } });
}

function guestRecord(backend: Backend, workspaceId: WorkspaceId, userId: UserId): WorkspaceGuest {
  const person = getPerson(backend, userId);
  const { editorId, email, picture, color } = person;
  // Two editors may share the same presentation: shares of A, B and A give the ids A and B.
  const documentIds = [...new Set(guestShares(backend, workspaceId, userId).map(({ documentId }) => documentId))];
  return { editorId, name: givenName(person), email, picture, color, documentIds };
}

function guestRow({ db }: Backend, workspaceId: WorkspaceId, userId: UserId) {
  return db.get<{ shares: string }>(
    "SELECT shares FROM guests WHERE workspaceId = ? AND userId = ?",
    workspaceId,
    userId,
  );
}

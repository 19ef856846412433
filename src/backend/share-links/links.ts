import type { ShareLinkId, Time } from "api/ids";
import type { DocumentShare, SharePrivilege } from "api/objects";
import type { Backend } from "backend/context";
import type { DocumentId, EditorId, UserId } from "model/types";

/** One for each document and address. It belongs to whoever has verified the address. */
export interface LinkRow {
  readonly shareLinkId: ShareLinkId;
  readonly documentId: DocumentId;
  readonly email: string;
  readonly privilege: SharePrivilege;
  readonly createdBy: EditorId;
  /** When its mail went out; the token in it is good for 14 days. */
  readonly sentAt: Time;
  readonly revokedAt?: Time;
  /** When its holder joined the workspace by it. */
  readonly joinedAt?: Time;
  /** Absent: nobody has verified the address yet. */
  readonly userId?: UserId;
}

const withHolder = "SELECT shareLinks.*, userId FROM shareLinks LEFT JOIN addresses USING (email)";
const weakestFirst: readonly SharePrivilege[] = ["view", "comment", "edit", "member"];

/** Revoked ones too, as in all that follow. */
export function findLink({ db }: Backend, by: "shareLinkId" | "tokenHash", value: string): LinkRow | undefined {
  return db.get<LinkRow>(`${withHolder} WHERE ${by} = ?`, value);
}

/** Oldest first. */
export function linksOfDocument({ db }: Backend, documentId: DocumentId): readonly LinkRow[] {
  return db.all<LinkRow>(`${withHolder} WHERE documentId = ? ORDER BY shareLinks.rowid`, documentId);
}

export function linksOfPerson({ db }: Backend, userId: UserId): readonly LinkRow[] {
  return db.all<LinkRow>(`${withHolder} WHERE userId = ?`, userId);
}

export const isOpen = (link: LinkRow) => link.revokedAt === undefined;

/** A person with several addresses may hold several links. */
export function bestLink({ db }: Backend, documentId: DocumentId, userId: UserId): LinkRow | undefined {
  const links = db.all<LinkRow>(`${withHolder} WHERE documentId = ? AND userId = ?`, documentId, userId).filter(isOpen);
  return links.sort((a, b) => weakestFirst.indexOf(b.privilege) - weakestFirst.indexOf(a.privilege))[0];
}

/** Somebody invited as a member edits the document, whether they have joined yet or not. */
export function documentPrivilege({ privilege }: LinkRow): DocumentShare["privilege"] {
  return privilege === "member" ? "edit" : privilege;
}

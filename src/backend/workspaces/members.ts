import type { EditorRole, WorkspaceEditor } from "api/objects";
import { hasRight } from "api/rules/workspace";
import type { Backend } from "backend/context";
import { forbidden } from "backend/refusal";
import type { EditorId, UserId, WorkspaceId } from "model/types";

/** As whom a person acts outside their workspaces: in their own keyspaces, and as a guest. */
export interface PersonalEditor {
  readonly editorId: EditorId;
  readonly userId: UserId;
  readonly workspaceId?: undefined;
}

/** A person in a workspace. Who returns gets the same editor, and with it their private space. */
export interface Member {
  readonly editorId: EditorId;
  readonly userId: UserId;
  readonly workspaceId: WorkspaceId;
  readonly role: EditorRole;
  readonly source: WorkspaceEditor["source"];
  readonly inviter?: EditorId;
  readonly createdAt: number;
  readonly leftAt?: number;
}

export type Editor = PersonalEditor | Member;

/** Memberships that have ended too. */
export function findEditor({ db }: Backend, editorId: EditorId): Editor | undefined {
  return db.get<Editor>("SELECT * FROM editors WHERE editorId = ?", editorId);
}

/** The personal editor and all memberships, ended ones too. */
export function editorsOf({ db }: Backend, userId: UserId): readonly Editor[] {
  return db.all<Editor>("SELECT * FROM editors WHERE userId = ?", userId);
}

/** A membership that lasts. */
export function asMember(editor: Editor | undefined): Member | undefined {
  return editor?.workspaceId !== undefined && editor.leftAt === undefined ? editor : undefined;
}

export function findMember({ db }: Backend, workspaceId: WorkspaceId, userId: UserId): Member | undefined {
  return asMember(db.get<Member>("SELECT * FROM editors WHERE workspaceId = ? AND userId = ?", workspaceId, userId));
}

/** Longest-standing first. */
export function membersOf({ db }: Backend, workspaceId: WorkspaceId): readonly Member[] {
  const sql = "SELECT * FROM editors WHERE workspaceId = ? AND leftAt IS NULL ORDER BY createdAt, rowid";
  return db.all<Member>(sql, workspaceId);
}

/** Oldest first. */
export function membershipsOf({ db }: Backend, userId: UserId): readonly Member[] {
  const sql =
    "SELECT * FROM editors WHERE userId = ? AND workspaceId IS NOT NULL AND leftAt IS NULL ORDER BY createdAt, rowid";
  return db.all<Member>(sql, userId);
}

export function requireMember(editor: Editor): Member {
  const member = asMember(editor);
  if (!member) throw forbidden("You are not a member of this workspace.");
  return member;
}

export function requireManager(editor: Editor): Member {
  const member = requireMember(editor);
  if (!hasRight(member.role, "manage-workspace")) throw forbidden("Only the workspace's owner and admins can do this.");
  return member;
}

/*
 * Creates workspaces and changes who belongs to them, keeping the database rows, the stored object
 * records and the announced happenings in step. A membership change writes the editors row first,
 * then the editor record, then the workspace records of the members, because those are computed
 * from what the database says by then. Creating a workspace ends in addMember and deleting one
 * runs through removeMember, so joining and leaving have one path each. No function here checks a
 * right, so a caller has to do that first.
 */
import { randomUUID } from "node:crypto";
import type { EditorRole } from "api/objects";
import { workspaceColor } from "api/rules/workspace";
import type { Backend } from "backend/context";
import { tell } from "backend/happenings";
import { editorsOf, findMember, type Member, membershipsOf, membersOf } from "backend/workspaces/members";
import { deleteWorkspaceRecord, writeEditorRecord, writeWorkspaceRecords } from "backend/workspaces/records";
import type { WorkspaceRow } from "backend/workspaces/workspaces";
import type { UserId, WorkspaceId } from "model/types";

type NewWorkspace = Pick<WorkspaceRow, "name"> & Partial<WorkspaceRow>;

/** Gives the owner's membership. Nothing is sold here, so a workspace has every feature. */
export function createWorkspace(
  backend: Backend,
  fields: NewWorkspace,
  owner: Pick<Member, "userId"> & Partial<Pick<Member, "editorId">>,
): Member {
  // The given fields come last and win over the defaults: a colour passed in replaces the one
  // worked out from the name.
  const workspace: WorkspaceRow = {
    workspaceId: randomUUID(),
    color: workspaceColor(fields.name),
    plan: "pro",
    consentCollection: 0,
    createdAt: Date.now(),
    ...fields,
  };
  // The row has to exist before addMember runs, since that writes the workspace records, and
  // getWorkspace throws for an id without a row.
  backend.db.insert("workspaces", { ...workspace });
  const { workspaceId, createdAt } = workspace;
  return addMember(backend, { ...owner, workspaceId, createdAt, role: "owner", source: "workspace-creation" });
}

type NewMember = Pick<Member, "workspaceId" | "userId" | "source"> & Partial<Omit<Member, "leftAt">>;

/** Somebody who is a member already stays what they are. Checks no right. */
export function addMember(backend: Backend, fields: NewMember): Member {
  const { workspaceId, userId } = fields;
  // For a present member nothing is written or told, and a different role in the fields is
  // ignored.
  const present = findMember(backend, workspaceId, userId);
  if (present) return present;
  // Somebody who was here before gets the old editorId back, so the insert below conflicts with
  // the old row and revives it, clearing leftAt, instead of adding a second editor for the same
  // person.
  const former = editorsOf(backend, userId).find((editor) => editor.workspaceId === workspaceId);
  const member: Member = {
    editorId: former?.editorId ?? randomUUID(),
    role: "member",
    createdAt: Date.now(),
    ...fields,
  };
  backend.db.run(
    `INSERT INTO editors (editorId, userId, workspaceId, role, source, inviter, createdAt) VALUES (?, ?, ?, ?, ?, ?, ?)
     ON CONFLICT (editorId) DO UPDATE SET
       role = excluded.role, source = excluded.source, inviter = excluded.inviter, createdAt = excluded.createdAt, leftAt = NULL`,
    member.editorId,
    userId,
    workspaceId,
    member.role,
    member.source,
    member.inviter,
    member.createdAt,
  );
  backend.db.run("DELETE FROM removedMembers WHERE workspaceId = ? AND userId = ?", workspaceId, userId);
  writeEditorRecord(backend, member);
  writeWorkspaceRecords(backend, workspaceId);
  tell(backend, "member-joined", { member });
  return member;
}

/** A new owner makes the old one an admin: there is always exactly one. */
export function setRole(backend: Backend, member: Member, role: EditorRole): void {
  // Former owners are written first and the new one last. If the member is the owner already, the
  // row is set to admin and then back to owner, so the order decides the outcome.
  const formerOwners = role === "owner" ? membersOf(backend, member.workspaceId).filter(isOwner) : [];
  const changed: Member[] = [
    ...formerOwners.map((owner) => ({ ...owner, role: "admin" as const })),
    { ...member, role },
  ];
  for (const editor of changed) {
    backend.db.run("UPDATE editors SET role = ? WHERE editorId = ?", editor.role, editor.editorId);
    writeEditorRecord(backend, editor);
  }
  writeWorkspaceRecords(backend, member.workspaceId);
}

export function removeMember(backend: Backend, member: Member, { revokeShares }: { revokeShares: boolean }): void {
  const former = { ...member, leftAt: Date.now() };
  backend.db.run("UPDATE editors SET leftAt = ? WHERE editorId = ?", former.leftAt, member.editorId);
  writeEditorRecord(backend, former);
  // writeWorkspaceRecords writes records but deletes none, so the leaver's own has to be deleted
  // separately.
  deleteWorkspaceRecord(backend, member);
  writeWorkspaceRecords(backend, member.workspaceId);
  tell(backend, "member-left", { member: former, revokeShares });
}

export function deleteWorkspace(backend: Backend, workspaceId: WorkspaceId): void {
  // Told first, while the members and the domains are still in place for whoever listens.
  tell(backend, "workspace-deleting", { workspaceId });
  for (const member of membersOf(backend, workspaceId)) removeMember(backend, member, { revokeShares: true });
  backend.db.run("DELETE FROM discoverableDomains WHERE workspaceId = ?", workspaceId);
  // The row is only marked, so getWorkspace still finds it for records that refer to it.
  backend.db.run("UPDATE workspaces SET deletedAt = ? WHERE workspaceId = ?", Date.now(), workspaceId);
}

/** A workspace that the person owns passes to the longest-standing admin, else member; without either it is deleted. */
export function leaveAllWorkspaces(backend: Backend, userId: UserId): void {
  for (const member of membershipsOf(backend, userId)) {
    const others = membersOf(backend, member.workspaceId).filter((other) => other.userId !== userId);
    // Takes the first admin in the order of membersOf, else the first of the others. With a
    // member, then two admins, the earlier admin inherits.
    const heir = others.find(({ role }) => role === "admin") ?? others[0];
    if (!heir) {
      deleteWorkspace(backend, member.workspaceId);
      continue;
    }
    // The heir is made owner before the leaver goes, so the workspace isn't without an owner in
    // between.
    if (isOwner(member)) setRole(backend, heir, "owner");
    // The member object was read before setRole and still says owner. The copy says member, and
    // that is the role the retired editor record and the happening carry.
    removeMember(backend, { ...member, role: "member" }, { revokeShares: true });
  }
}

export function isOwner({ role }: Member): boolean {
  return role === "owner";
}

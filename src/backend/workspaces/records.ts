/*
 * Builds the objects that describe workspaces and their editors, and stores them in keyspaces. A
 * workspace record is written once for each member, into that person's own keyspace, because role
 * and editorId differ from member to member; an editor record is written once, into the keyspace
 * of the workspace. Ids are derived from the workspace or editor id, so a later write or delete
 * reaches the same object without a lookup. The database has to be changed before these functions
 * are called, as they read it afresh.
 */
import type { Keyspace, Workspace, WorkspaceEditor } from "api/objects";
import { configOf } from "backend/config";
import type { Backend } from "backend/context";
import { derivedId } from "backend/objects/ids";
import { deleteObject, putObject, setObject } from "backend/objects/store";
import { getPerson, givenName } from "backend/people/people";
import { type Member, membersOf } from "backend/workspaces/members";
import { discoverableDomains, getWorkspace } from "backend/workspaces/workspaces";
import type { WorkspaceId } from "model/types";

/** The workspace as this member sees it. */
export function workspaceRecord(backend: Backend, { workspaceId, editorId, role }: Member): Workspace {
  // Finds deleted workspaces too, and throws for an id that has no row.
  const { name, picture, color, plan, primaryUse, consentCollection, createdAt } = getWorkspace(backend, workspaceId);
  return {
    workspaceId,
    editorId,
    name,
    picture,
    color,
    role,
    owner: role === "owner",
    members: membersOf(backend, workspaceId).length,
    features: plan === "pro" ? ["workspace-roles", "managed-links", "presentation-analytics"] : [],
    plan,
    primaryUse,
    discoverableDomains: discoverableDomains(backend, workspaceId),
    publicLinksAvailable: true,
    // Our own pages only say that there is no public site.
    publishingAvailable: configOf(backend).base_platform_app_url !== backend.addresses.app,
    analyticsConsentCollection: consentCollection === 1,
    createdAt,
  };
}

export function editorRecord(backend: Backend, member: Member): WorkspaceEditor {
  const { editorId, userId, role, source, createdAt, inviter } = member;
  // Name, address, picture and colour are copied from the person at the time of writing, so the
  // record has to be written again to show a change.
  const person = getPerson(backend, userId);
  const { email, picture, color } = person;
  return { editorId, userId, name: givenName(person), email, picture, color, role, source, createdAt, inviter };
}

/**
 * Rewrites the record of each member, since the member count stands in all of them: when a fourth
 * person joins, four records are written, each with members 4.
 */
export function writeWorkspaceRecords(backend: Backend, workspaceId: WorkspaceId): void {
  for (const member of membersOf(backend, workspaceId)) {
    // The id depends on the workspace alone and is the same for all members; the keyspace of the
    // user keeps their records apart.
    const id = derivedId("workspace-record", workspaceId);
    setObject(backend, ["user-vspace", member.userId], "workspace-record", id, workspaceRecord(backend, member));
  }
}

export function deleteWorkspaceRecord(backend: Backend, { userId, workspaceId }: Member): void {
  deleteObject(backend, ["user-vspace", userId], derivedId("workspace-record", workspaceId));
}

/** The record of somebody who left keeps its data, so that views can show them as retired. */
export function writeEditorRecord(backend: Backend, member: Member): void {
  // A present member has no leftAt, so writing the record after a return leaves deletedAt
  // undefined.
  const keyspace: Keyspace = ["workspace", member.workspaceId];
  putObject(backend, keyspace, derivedId("editor-record", member.editorId), {
    data: editorRecord(backend, member),
    meta: { type: "editor-record", deletedAt: member.leftAt },
  });
}

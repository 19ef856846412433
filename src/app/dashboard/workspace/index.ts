import type { DocumentShare, EditorRole, ObjectMap, Workspace } from "api/objects";
import { isPublicEmailDomain } from "api/rules/workspace";
import { ownObjects } from "app/account/auth";
import { objectsOfKind } from "app/documents/objects/core";
import { t } from "app/services/l10n";
import type { AppState } from "app/state";
import { groupBy } from "lib/collections";
import { appThemes } from "lib/color/app-themes";
import { domain } from "lib/text/email";
import { capitalize } from "lib/text/string";
import type { EditorId, WorkspaceId } from "model/types";

/** A workspace that the person is a member or a guest of. */
export interface ListedWorkspace
  extends Pick<Workspace, "workspaceId" | "editorId" | "name" | "picture" | "color" | "members"> {
  readonly guest: boolean;
  /** Absent for guests. */
  readonly role?: EditorRole;
  /** For guests: new presentations. */
  readonly badgeCount?: number;
}

/** Presentations that others have shared with the person; `own` are the objects of their user space. */
export function documentShares(own: ObjectMap): readonly DocumentShare[] {
  return objectsOfKind(own, "share-info").filter((share) => "documentId" in share);
}

/** Those whose invitation the person hasn't seen yet. */
function newShares(own: ObjectMap): readonly DocumentShare[] {
  const invitations = objectsOfKind(own, "notification").filter(
    ({ seenAt, customAttributes }) => !seenAt && customAttributes.type === "document-share",
  );
  const isNew = new Set(invitations.map(({ customAttributes }) => customAttributes.document?.documentId));
  return documentShares(own).filter(({ documentId }) => isNew.has(documentId));
}

/** Workspaces in which the person has no membership, but presentations shared with them. */
export function guestWorkspaces(
  memberships: AppState["workspaces"]["byId"],
  own: ObjectMap,
  personalEditorId: EditorId | undefined,
): readonly ListedWorkspace[] {
  if (!personalEditorId) return [];
  const workspaces = new Map(documentShares(own).map(({ workspace }) => [workspace.workspaceId, workspace]));
  const news = groupBy(newShares(own), ({ workspace }) => workspace.workspaceId);
  const asGuest = { editorId: personalEditorId, color: appThemes.light.colors.grey6, members: 0, guest: true };
  return [...workspaces.values()]
    .filter(({ workspaceId }) => !memberships[workspaceId])
    .map((workspace) => ({ ...workspace, ...asGuest, badgeCount: news.get(workspace.workspaceId)?.length }));
}

export function isGuestWorkspace(state: AppState, workspaceId: WorkspaceId): boolean {
  const isSharedFrom = ({ workspace }: DocumentShare) => workspace.workspaceId === workspaceId;
  return !state.workspaces.byId[workspaceId] && documentShares(ownObjects(state)).some(isSharedFrom);
}

/** Brand, else the domain when it is no public one, else a fallback. */
export function suggestedWorkspaceName({
  brandName,
  email,
}: {
  readonly brandName?: string;
  readonly email: string;
}): string {
  const company = isPublicEmailDomain(domain(email)) ? "" : (domain(email).split(".")[0] ?? "");
  return brandName || company.split("-").map(capitalize).join(" ") || t("workspace/fallback-name");
}

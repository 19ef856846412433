/*
 * Finds out how a person reaches a document and with which right. `accessRecord` judges purely
 * from the state; the steps around it fill the state and ask again, from the cheapest to the
 * dearest: held resources, the loaded workspaces, pulls, and at last a request to join. The first
 * answer ends the search. Resources are held under the caller's `owner`, and the pulls of the
 * workspace and private space work on those.
 */
import type { Keyspace } from "api/objects";
import { ownObjects } from "app/account/auth";
import { pullNow } from "app/account/auth/pull";
import { documentShares } from "app/dashboard/workspace";
import { isViewOnlyFolder, sharedFolderKeyspaces } from "app/documents/keyspaces/core";
import { keyspaceObjects, objectsOfKind } from "app/documents/objects/core";
import { ensureWorkspacesLoaded, loadWorkspacesMeanwhile, pullUserSpace } from "app/frame/page/lifecycle/guards";
import { pullSharedFolders, workspaceResources } from "app/frame/page/lifecycle/spaces";
import { dispatchInOrder } from "app/frame/page/lifecycle/visit";
import { workspaceJoinedEvent } from "app/services/analytics/core";
import { isTransient, request } from "app/services/api-client";
import type { AppState } from "app/state";
import { holdResources } from "lib/resource-proxy";
import type { DocumentId, EditorId, SlideId, WorkspaceId } from "model/types";
import { dispatch } from "store/events";
import { getState } from "store/state";

/** How the person reaches a document. */
export type DocumentAccess =
  "workspace" | "private-space" | "via-shared-folder" | "via-shared-space" | "via-guest-workspace" | "public";

/** Then the page holds only what the right that was given allows. */
export const comesByLink = (access: DocumentAccess) =>
  access === "via-shared-space" || access === "via-guest-workspace";

/** What a document page was opened with. */
export interface DocumentPage {
  readonly documentId: DocumentId;
  /**
   * Missing on the public page, as is `editorId`.
   */
  readonly workspaceId?: WorkspaceId;
  readonly editorId?: EditorId;
  readonly slideId?: SlideId;
  readonly privilege: "view" | "comment" | "edit";
  readonly access: DocumentAccess;
}

/**
 * `addressOf` fills it from the route: a missing workspace or document id becomes an empty string,
 * and a slide id that is no UUID is left out.
 */
export interface DocumentAddress {
  readonly workspaceId: WorkspaceId;
  readonly documentId: DocumentId;
  readonly slideId?: SlideId;
}

export type AccessRecord = Required<Pick<DocumentPage, "editorId" | "privilege" | "access">>;

/** The best way to the document that the objects in the state show. */
function accessRecord(state: AppState, { workspaceId, documentId }: DocumentAddress): AccessRecord | undefined {
  const direntIn = (keyspace: Keyspace) =>
    objectsOfKind(keyspaceObjects(state, keyspace), "dirent").find(
      (dirent) => dirent.entryType === "document" && dirent.documentId === documentId,
    );
  const share = documentShares(ownObjects(state)).find((shared) => shared.documentId === documentId);
  // Without an editor id the person isn't a known member of the workspace, and just a share can
  // give access.
  const editorId = state.workspaces.byId[workspaceId]?.editorId;
  if (editorId) {
    // The order decides: a document in the workspace gives "edit" even if a share of it says
    // "view".
    if (direntIn(["workspace", workspaceId])) return { editorId, access: "workspace", privilege: "edit" };
    if (direntIn(["private-space", editorId])) return { editorId, access: "private-space", privilege: "edit" };
    const folderId = sharedFolderKeyspaces(state, workspaceId).map(direntIn).find(Boolean)?.parent;
    if (folderId) {
      // In a view-only folder the document's own share can raise the right: with a share for
      // "comment" it is "comment", without one "view". In other folders it is "edit" whatever the
      // share says.
      const privilege = isViewOnlyFolder(state, folderId) ? (share?.privilege ?? "view") : "edit";
      return { editorId, access: "via-shared-folder", privilege };
    }
  }
  return share && sharedAccess(state, workspaceId, share.privilege);
}

function sharedAccess(
  { workspaces, session }: AppState,
  workspaceId: WorkspaceId,
  privilege: AccessRecord["privilege"],
): AccessRecord | undefined {
  const membership = workspaces.byId[workspaceId];
  // A member goes by the workspace's editor id, anyone else by the personal one; without that
  // there is no access.
  if (membership) return { editorId: membership.editorId, access: "via-shared-space", privilege };
  const editorId = session.personalEditorId;
  return editorId ? { editorId, access: "via-guest-workspace", privilege } : undefined;
}

/**
 * From what this device has, else from fresh pulls, else by asking the backend, which may take the person into the
 * document's workspace. `owner` holds the keyspaces that were looked into.
 */
export async function resolveDocumentAccess(
  address: DocumentAddress,
  owner: string,
): Promise<AccessRecord | undefined> {
  // Has to be awaited before the state is read, as `accessRecord` itself loads nothing.
  await holdWorkspace(address, owner);
  const stored = accessRecord(getState(), address);
  if (stored) {
    loadWorkspacesMeanwhile();
    return stored;
  }
  await ensureWorkspacesLoaded();
  // The workspace may have become known just now, so `lookForAccess` holds its resources again,
  // this time with an editor id.
  return (await lookForAccess(address, owner)) ?? joinByDocument(address, owner);
}

async function holdWorkspace({ workspaceId }: DocumentAddress, owner: string) {
  const editorId = getState().workspaces.byId[workspaceId]?.editorId;
  return { editorId, resources: await holdResources(owner, editorId ? workspaceResources(workspaceId, editorId) : []) };
}

async function lookForAccess(address: DocumentAddress, owner: string): Promise<AccessRecord | undefined> {
  const { workspaceId } = address;
  const { editorId, resources } = await holdWorkspace(address, owner);
  const stored = accessRecord(getState(), address);
  if (stored) return stored;
  const pullSpaces = async (editorId: EditorId) => {
    await Promise.all([
      pullNow(resources.get(["object-manager", "workspace", workspaceId])),
      pullNow(resources.get(["object-manager", "private-space", editorId])),
    ]);
    // Shared folders are pulled only if the document hasn't turned up by now.
    if (!accessRecord(getState(), address)) await pullSharedFolders(workspaceId, editorId);
  };
  // A share can give access without membership, so the user space is pulled even when there is no
  // editor id and `pullSpaces` is skipped.
  await Promise.all([pullUserSpace(), editorId && pullSpaces(editorId)]);
  return accessRecord(getState(), address);
}

async function joinByDocument(address: DocumentAddress, owner: string): Promise<AccessRecord | undefined> {
  const { workspace, viewer } = await request({
    path: "/join-workspace-by-document",
    params: { documentId: address.documentId },
  }).catch((error) => {
    // A passing failure must not be taken for a refusal. Another one gives neither workspace nor
    // viewer, and the result is undefined.
    if (isTransient(error)) throw error;
    return { workspace: undefined, viewer: undefined };
  });
  if (workspace) {
    const { workspaceId, name: workspaceName } = workspace;
    // Marks the list as not loaded, so that `ensureWorkspacesLoaded` below fetches it again after
    // the join.
    dispatchInOrder(["workspace/add", workspace], ["workspaces/set-loaded", false]);
    const joined = workspaceJoinedEvent({ workspaceId, workspaceName, joinMethod: "auto-join-via-document" });
    dispatch(["analytics/track-event", ...joined]);
    await ensureWorkspacesLoaded();
    // `lookForAccess` and not `resolveDocumentAccess`, which could ask to join once more.
    return lookForAccess(address, owner);
  }
  // "member" counts as "edit"; another value, such as "comment", is itself the privilege.
  return viewer && sharedAccess(getState(), address.workspaceId, viewer === "member" ? "edit" : viewer);
}

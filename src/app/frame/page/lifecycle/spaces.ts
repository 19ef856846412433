import { pullNow } from "app/account/auth/pull";
import { sharedFolderKeyspaces } from "app/documents/keyspaces/core";
import { holdResources, type ResourceSpec } from "lib/resource-proxy";
import type { EditorId, WorkspaceId } from "model/types";
import { getState } from "store/state";

let lookUps = 0;

/** Where a member's presentations and folders lie. */
export function workspaceResources(workspaceId: WorkspaceId, editorId: EditorId): readonly ResourceSpec[] {
  const opts = { editorId };
  return [
    { id: ["object-manager", "private-space", editorId], opts },
    { id: ["shared-keyspaces", workspaceId], opts },
    { id: ["object-manager", "workspace", workspaceId], opts },
  ];
}

/** Lends `work` an owner for the resources that it needs only while it runs. Each has its own, since pages may overlap. */
export async function withProbeOwner<Result>(work: (owner: string) => Promise<Result>): Promise<Result> {
  lookUps += 1;
  const owner = `probe-${lookUps}`;
  try {
    return await work(owner);
  } finally {
    await holdResources(owner, []);
  }
}

/** The folders that the workspace's keyspace names as shared with the person. */
export function pullSharedFolders(workspaceId: WorkspaceId, editorId: EditorId): Promise<unknown> {
  const ids = sharedFolderKeyspaces(getState(), workspaceId).map(
    (keyspace) => ["object-manager", ...keyspace] as const,
  );
  return withProbeOwner(async (owner) => {
    const resources = await holdResources(
      owner,
      ids.map((id) => ({ id, opts: { editorId } })),
    );
    return Promise.all(ids.map((id) => pullNow(resources.get(id))));
  });
}

import type { Keyspace } from "api/objects";
import { sharedFolderKeyspaces } from "app/documents/keyspaces/core";
import { isEqual } from "lib/equal";
import { findResource, holdResources, type Opener } from "lib/resource-proxy";
import { readSub, regSub, watchSub } from "store/subs";
import { inBackground } from "sync/runs";

regSub("keyspaces/shared", ({ select }, workspaceId) => {
  const state = { objects: select((db) => db.objects), workspaces: select((db) => db.workspaces) };
  return sharedFolderKeyspaces(state, workspaceId);
});

/** Its manager closes before it hears that it is no longer welcome, so it would keep its copy. */
function dropLocalCopy(keyspace: Keyspace): void {
  const manager = findResource(["object-manager", ...keyspace]);
  void manager?.stop();
  void manager?.clear();
}

/** Holds the keyspaces of all folders that others share with the person in the workspace, as they come and go. */
export const openSharedKeyspaces: Opener<"shared-keyspaces"> = async ([, workspaceId], { editorId }) => {
  const owner = `shared-keyspaces/${workspaceId}`;
  let held: readonly Keyspace[] = [];

  function hold(keyspaces: readonly Keyspace[]): Promise<unknown> {
    const ended = held.filter((keyspace) => !keyspaces.some((other) => isEqual(keyspace, other)));
    held = keyspaces;
    ended.forEach(dropLocalCopy);
    return holdResources(
      owner,
      keyspaces.map((keyspace) => ({ id: ["object-manager", ...keyspace], opts: { editorId } })),
    );
  }

  const stopWatching = watchSub("keyspaces/shared", [workspaceId], (keyspaces) => inBackground(hold(keyspaces)));
  async function close(): Promise<void> {
    stopWatching();
    await holdResources(owner, []);
  }

  try {
    await hold(readSub("keyspaces/shared", workspaceId));
  } catch (error) {
    // Nobody closes what failed to open, and a failure that is still held would meet every later try.
    await close();
    throw error;
  }
  return { close };
};

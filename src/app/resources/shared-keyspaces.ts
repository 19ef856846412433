/*
 * Keeps an object manager open for each keyspace shared with the person in a workspace, following
 * the subscription that lists them.
 */
import { sharedFolderKeyspaces } from "app/keyspaces/core";
import { holdResources, type Opener } from "lib/resource-proxy";
import { readSub, regSub, watchSub } from "store/subs";
import { inBackground } from "sync/runs";

regSub("keyspaces/shared", ({ select }, workspaceId) => {
  const state = { objects: select((db) => db.objects), workspaces: select((db) => db.workspaces) };
  return sharedFolderKeyspaces(state, workspaceId);
});

/** Holds the keyspaces of all folders that others share with the person in the workspace, as they come and go. */
export const openSharedKeyspaces: Opener<"shared-keyspaces"> = async ([, workspaceId], { editorId }) => {
  const owner = `shared-keyspaces/${workspaceId}`;
  const hold = () =>
    holdResources(
      owner,
      readSub("keyspaces/shared", workspaceId).map((keyspace) => ({
        id: ["object-manager", ...keyspace],
        opts: { editorId },
      })),
    );
  // Watching begins before the first hold is awaited, so a change during that wait is not missed.
  const stopWatching = watchSub("keyspaces/shared", [workspaceId], () => inBackground(hold()));
  await hold();
  return {
    async close() {
      // Watching must end first, or a late change could take hold again after the empty list has
      // let everything go.
      stopWatching();
      await holdResources(owner, []);
    },
  };
};

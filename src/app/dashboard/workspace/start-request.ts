import type { Workspace } from "api/objects";
import { type RequestKey, withRequest } from "app/dashboard/workspace/requests";
import type { AppState } from "app/state";
import type { EffectMap } from "store/effects";

/** A call for the current workspace, unless the same one is still on its way. */
export function startRequest(
  db: AppState,
  key: RequestKey,
  call: (ids: Pick<Workspace, "editorId" | "workspaceId">) => EffectMap,
): EffectMap | undefined {
  const { byId, currentId, requests } = db.workspaces;
  const workspace = byId[currentId ?? ""];
  if (!workspace || requests?.[key] === "loading") return undefined;
  const { editorId, workspaceId } = workspace;
  return { db: { ...db, workspaces: withRequest(db.workspaces, key, "loading") }, ...call({ editorId, workspaceId }) };
}

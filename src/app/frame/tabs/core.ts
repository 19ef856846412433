import type { ListedWorkspace } from "app/dashboard/workspace";
import type { DocumentTab } from "app/frame/page/core";
import type { AppState } from "app/state";
import type { Route } from "lib/router";
import type { WorkspaceId } from "model/types";

/** As the tab bar draws it. playMark: it is being presented. */
export type Tab =
  | { readonly type: "dashboard" }
  | (DocumentTab & { readonly type: "document"; readonly title: string; readonly playMark: boolean });

export function workspaceRoute({ workspaceId, guest }: Pick<ListedWorkspace, "workspaceId" | "guest">): Route {
  return { name: guest ? "guest-workspace" : "dashboard", params: { workspaceId } };
}

/** The workspace's dashboard for its members; for everybody else "/app" finds the way. */
export function dashboardRoute(db: AppState, workspaceId: WorkspaceId | undefined = db.workspaces.currentId): Route {
  return workspaceId && workspaceId in db.workspaces.byId
    ? { name: "dashboard", params: { workspaceId } }
    : { name: "app" };
}

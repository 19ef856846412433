/*
 * Decides whether a dashboard route may be shown and prepares its data, or leads to another page.
 * `openWorkspace` goes through editor, guest or member, welcome page, resources, folder and role
 * in that order, and later checks read what earlier ones have put in the state. Its failures land
 * in one catch, where `leadElsewhere` picks a way by the error's code: joining the workspace, a
 * dialog on the dashboard, or passing the error on. Guest workspaces have a page of their own, and
 * the two pages redirect to each other.
 */
import type { Keyspace } from "api/objects";
import { pullNow } from "app/account/auth/pull";
import { isGuestWorkspace } from "app/dashboard/workspace";
import { direntsById, sharedFolderKeyspace } from "app/documents/keyspaces/core";
import { type PageDefinition, redirect } from "app/frame/page/core";
import { leaveDashboard, openModalRoute } from "app/frame/page/lifecycle/dashboard-state";
import { ensureWorkspaceRole, ensureWorkspacesLoaded, resolveEditorId } from "app/frame/page/lifecycle/guards";
import { pullSharedFolders, workspaceResources } from "app/frame/page/lifecycle/spaces";
import { detourAlert, dispatchInOrder, holdForPage, stopIfLate, type Visit } from "app/frame/page/lifecycle/visit";
import { personalRoutes } from "app/frame/routes";
import { workspaceJoinedEvent } from "app/services/analytics/core";
import { classifyError, isTransient, request } from "app/services/api-client";
import { t } from "app/services/l10n";
import { AppError, errorData } from "lib/error";
import { logger } from "lib/logging";
import { findResource } from "lib/resource-proxy";
import { type RouteState, routeParam } from "lib/router";
import type { EditorId, FolderId, WorkspaceId } from "model/types";
import { dispatch } from "store/events";
import { getState } from "store/state";
import { readSub } from "store/subs";

const log = logger("app/frame/page/lifecycle/dashboard");

const workspaceOf = (route: RouteState) => routeParam(route, "workspaceId") ?? "";

/** Also for the routes that show a modal over it. */
export const dashboardPage: PageDefinition<RouteState> = {
  async activate(route, isCurrent) {
    const visit = { route, isCurrent };
    try {
      await openWorkspace(visit);
      return route;
    } catch (error) {
      // Comes before the dispatch and the way elsewhere, which would otherwise act for a page that
      // the person may have left meanwhile.
      stopIfLate(visit);
      if (getState().workspaces.currentId !== workspaceOf(route)) dispatchInOrder(["workspace/set-current"]);
      return leadElsewhere(route, error);
    }
  },
  onActivated: openModalRoute,
  deactivate: leaveDashboard,
};

export const guestWorkspacePage: PageDefinition<RouteState> = {
  async activate(route, isCurrent) {
    const workspaceId = workspaceOf(route);
    await ensureWorkspacesLoaded();
    // The counterpart of the check in `openWorkspace`: both ask `isGuestWorkspace`, so for one
    // state of the workspaces the redirects can't go in circles.
    if (!isGuestWorkspace(getState(), workspaceId)) {
      return redirect({
        name: route.name === "guest-workspace-sidebar" ? "sidebar" : "dashboard",
        params: { workspaceId },
      });
    }
    await holdForPage({ route, isCurrent }, []);
    return route;
  },
  onActivated: openModalRoute,
  deactivate: leaveDashboard,
};

async function openWorkspace(visit: Visit): Promise<void> {
  const { route } = visit;
  const workspaceId = workspaceOf(route);
  const editorId = await resolveEditorId(workspaceId);
  const params = { workspaceId, tab: routeParam(route, "tab") };
  if (isGuestWorkspace(getState(), workspaceId)) {
    // Personal routes are shown in a guest workspace as well, but with no workspace resources and
    // without the folder and role checks.
    if (personalRoutes.has(route.name)) return void (await holdForPage(visit, []));
    return redirect({ name: route.name === "sidebar" ? "guest-workspace-sidebar" : "guest-workspace", params });
  }
  if (route.name === "welcome" && !readSub("dashboard/show-welcome", workspaceId)) {
    return redirect({ name: "dashboard", params });
  }
  // Must precede `verifyFolder`, which reads the folders from the state and looks for a manager
  // that is held by then.
  await holdForPage(visit, workspaceResources(workspaceId, editorId));
  const folderId = routeParam(route, "folderId");
  if (folderId) await verifyFolder(route, folderId, editorId);
  await ensureWorkspaceRole(route);
}

/**
 * Looks in the state first, then pulls the folder's own keyspace, then the shared folders, and
 * gives up after both. The helpers read the state anew at each call, so a step sees what the pull
 * before it brought.
 */
async function verifyFolder(route: RouteState, folderId: FolderId, editorId: EditorId): Promise<void> {
  const workspaceId = workspaceOf(route);
  const own: Keyspace = route.name === "private-folder" ? ["private-space", editorId] : ["workspace", workspaceId];
  const isShared = () => sharedFolderKeyspace(getState(), workspaceId, folderId) !== undefined;
  const isThere = () =>
    route.name === "shared-folder" ? isShared() : folderId in direntsById(getState(), own, "folder");
  // A folder found just among the shared ones isn't missing but in another place: on the route
  // "folder" `isThere` is false and `isShared` true, so no pull is made and the last line leads to
  // "shared-folder".
  const isMissing = () => !isThere() && !isShared();

  const manager = findResource(["object-manager", ...own]);
  if (isMissing() && manager) await pullNow(manager);
  if (isMissing()) await pullSharedFolders(workspaceId, editorId);
  if (isMissing()) throw new AppError("Folder not found", { code: "folder-not-found" });
  if (!isThere()) await redirect({ name: "shared-folder", params: { workspaceId, folderId } });
}

function leadElsewhere(route: RouteState, error: unknown): Promise<never> {
  const workspaceId = workspaceOf(route);
  const { code } = errorData(error);
  if (code === "no-access") return tryToAutoJoin(workspaceId);
  if (code !== "folder-not-found" && code !== "role-required") return Promise.reject(error);
  dispatchInOrder(["dialog/show", "error", code]);
  return redirect({ name: "dashboard", params: { workspaceId } });
}

async function tryToAutoJoin(workspaceId: WorkspaceId): Promise<never> {
  const note = (text: string) => log.debug(`router.config/try-to-auto-join-workspace+ ${text} `, workspaceId);
  note("trying to auto-join workspace");
  // An error that may pass, or an invalid session, goes on to the caller. After another one the
  // person gets an alert and is led to "app"; the lines below the request are for a successful
  // join.
  const workspace = await request({ path: "/join-workspace", params: { workspaceId } }).catch((error) => {
    note("failed to auto-join workspace");
    if (isTransient(error) || classifyError(error) === "invalid-session") throw error;
    dispatch(detourAlert(t("page/workspace-unavailable")));
    return redirect({ name: "app" });
  });
  note("auto-join workspace successful");
  dispatch(["analytics/track-event", ...workspaceJoinedEvent({ workspaceId, workspaceName: workspace.name })]);
  // Goes before the redirect, so that the dashboard finds the joined workspace in the state.
  dispatchInOrder(["workspace/add", workspace]);
  return redirect({ name: "dashboard", params: { workspaceId: workspace.workspaceId } });
}

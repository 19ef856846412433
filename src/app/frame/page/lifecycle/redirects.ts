import { editorRoute } from "api/rules/routes";
import { isKeptThroughOnboarding, preAuthRoute } from "app/account/auth/dom";
import { lastUsedWorkspace } from "app/dashboard/workspace/list";
import { type PageDefinition, redirect } from "app/frame/page/core";
import { ensureWorkspacesLoaded } from "app/frame/page/lifecycle/guards";
import { signedInUser } from "app/frame/page/lifecycle/visit";
import { request } from "app/services/api-client";
import { type Route, type RouteState, routeParam } from "lib/router";
import type { WorkspaceId } from "model/types";
import { dispatch } from "store/events";
import { getState } from "store/state";
import { readSub } from "store/subs";

/** "/app/last-workspace" and its like. */
export const workspaceRedirectPage: PageDefinition<never> = {
  async activate(route) {
    await ensureWorkspacesLoaded();
    const workspaces = readSub("workspaces/list");
    const wanted = route.name === "first-workspace-redirect" ? undefined : lastUsedWorkspace.current;
    const workspace =
      workspaces.find(({ workspaceId }) => workspaceId === wanted) ??
      workspaces.find(({ guest }) => !guest) ??
      workspaces[0];
    // Who left before the first step of the welcome gets it again; it begins at the log-in route.
    const { name, email } = signedInUser();
    if (!workspace && name === email) return redirect({ name: "login" });
    if (!workspace) return redirect({ name: "join-required-workspace" }, { returnTo: route });
    return redirect(pageIn(workspace.workspaceId, route));
  },
};

function pageIn(workspaceId: WorkspaceId, route: RouteState): Route {
  if (route.name === "new") return { name: "new-in-workspace", params: { workspaceId } };
  if (route.name === "new-presentation-from-template") {
    return { name: "template-details", params: { workspaceId, templateId: route.params.templateId } };
  }
  const name = readSub("dashboard/show-welcome", workspaceId) ? "welcome" : "dashboard";
  return { name, params: { workspaceId, tab: tabOf(route) } };
}

function tabOf(route: RouteState): string | undefined {
  if (route.name === "notifications" || route.name === "email-preferences") return route.name;
  if (route.name !== "notifications-preferences") return undefined;
  const { outcome } = route.params;
  return outcome === "success" || outcome === "failed" ? `${route.name}-${outcome}` : route.name;
}

/** Back to the presentation or workspace that the person was in. */
export const currentPageRedirectPage = {
  activate(): Promise<never> {
    const { document, workspaces } = getState();
    const workspaceId = workspaces.currentId;
    if (!workspaceId) return redirect({ name: "last-workspace" });
    if (!document) return redirect({ name: "dashboard", params: { workspaceId } });
    return redirect(editorRoute(workspaceId, document.id, readSub("editor/current-slide-id")));
  },
} satisfies PageDefinition<never>;

/** The connection is made on Slack's own page; this window goes back to where it was. */
export const slackInstallPage: PageDefinition<never> = {
  activate() {
    dispatch(["slack/install"]);
    return currentPageRedirectPage.activate();
  },
};

/** The addresses that mails and notifications use; the editor's own decides who sees what. */
export const documentLinkPage: PageDefinition<never> = {
  public: true,
  activate(route) {
    if (route.name === "comment-link") return redirect({ name: "comment", params: route.params });
    const param = (name: "workspaceId" | "documentId") => routeParam(route, name) ?? "";
    return redirect(editorRoute(param("workspaceId"), param("documentId"), routeParam(route, "slideId")));
  },
};

/** The backend knows the workspace. When it doesn't say, the editor's page in the last one tells the person why. */
export const documentByIdPage: PageDefinition<never> = {
  async activate(route) {
    await ensureWorkspacesLoaded();
    const documentId = routeParam(route, "documentId") ?? "";
    const editorId = getState().session.personalEditorId ?? "";
    const params = { editorId, documentId, limit: 1, withMeta: true } as const;
    const details = await request({ path: "/fetch-document-details", params }).catch(() => undefined);
    const workspaceId = details?.meta?.workspaceId ?? lastUsedWorkspace.current;
    return redirect(workspaceId ? editorRoute(workspaceId, documentId) : { name: "last-workspace" });
  },
};

/** To the page wanted before signing in, else to the workspace. */
export async function redirectAfterOnboarding(workspaceId?: WorkspaceId): Promise<void> {
  const wanted = preAuthRoute.current;
  if (wanted && isKeptThroughOnboarding(wanted)) {
    preAuthRoute.current = undefined;
    dispatch(["router/navigate-to-path", wanted]);
  } else {
    dispatch([
      "router/navigate",
      workspaceId ? { name: "dashboard", params: { workspaceId } } : { name: "last-workspace" },
    ]);
  }
}

import { pullNow } from "app/account/auth/pull";
import { isGuestWorkspace } from "app/dashboard/workspace";
import { fetchWorkspaces } from "app/dashboard/workspace/list";
import { redirect } from "app/frame/page/core";
import { dispatchInOrder, signedInUser } from "app/frame/page/lifecycle/visit";
import { classifyError } from "app/services/api-client";
import { delay } from "lib/async/promise";
import { entry } from "lib/config";
import { AppError } from "lib/error";
import { findResource } from "lib/resource-proxy";
import { type RouteState, routeParam } from "lib/router";
import type { EditorId, UserId, WorkspaceId } from "model/types";
import { dispatch } from "store/events";
import { getState } from "store/state";

/** No page waits longer for a list that this device has. */
const SLOW_NETWORK_MS = 1000;
let loadingWorkspaces: Promise<void> | undefined;

/** From the network, else from the stored workspace-record objects. */
export async function ensureWorkspacesLoaded(): Promise<void> {
  if (Object.keys(getState().workspaces.byId).length === 0) return loadWorkspacesOnce();
  if (getState().workspaces.loaded) return;
  await Promise.race([loadWorkspacesOnce(), delay(SLOW_NETWORK_MS)]);
  loadWorkspacesMeanwhile();
}

/** For a page that opens with the stored list. The call may be the first to find that the session has ended. */
export function loadWorkspacesMeanwhile(): void {
  loadWorkspacesOnce().catch((error) => {
    if (classifyError(error) === "invalid-session") dispatch(["router/navigate-replace", { name: "invalid-session" }]);
  });
}

/** Asks while the stored list, over which the answer goes, is still being read. Whoever needs it hears of a failure. */
export function loadWorkspacesAhead(userId: UserId, stored: Promise<void>): void {
  loadWorkspacesOnce(userId, stored).catch(() => {});
}

function loadWorkspacesOnce(userId = signedInUser().userId, stored?: Promise<void>): Promise<void> {
  if (getState().workspaces.loaded) return Promise.resolve();
  loadingWorkspaces ??= loadWorkspaces(userId, stored).finally(() => {
    loadingWorkspaces = undefined;
  });
  return loadingWorkspaces;
}

async function loadWorkspaces(userId: UserId, stored?: Promise<void>): Promise<void> {
  const [workspaces] = await Promise.all([fetchWorkspaces(userId), stored]);
  dispatchInOrder(["workspaces/set", workspaces], ["workspaces/set-loaded", true]);
}

/** Brings the person's shares, memberships and account up to date. */
export async function pullUserSpace(): Promise<void> {
  const manager = findResource(["object-manager", "user-vspace", signedInUser().userId]);
  if (manager) await pullNow(manager);
}

/** A guest acts with their personal editor. Code "no-access" for anybody else without a membership. */
export async function resolveEditorId(workspaceId: WorkspaceId): Promise<EditorId> {
  await ensureWorkspacesLoaded();
  const personalEditorId = signedInUser().editorId;
  // Nobody has a personal workspace.
  if (workspaceId === personalEditorId) return redirect({ name: "last-workspace" });
  const find = (state = getState()) =>
    isGuestWorkspace(state, workspaceId) ? personalEditorId : state.workspaces.byId[workspaceId]?.editorId;
  // A link may be faster than the membership or share that goes with it.
  if (!find()) await pullUserSpace();
  const editorId = find();
  if (!editorId) throw new AppError("Could not find editor-id", { code: "no-access" });
  return editorId;
}

/** Code "role-required" for plain members on the settings page. */
export async function ensureWorkspaceRole(route: RouteState): Promise<void> {
  const workspace = getState().workspaces.byId[routeParam(route, "workspaceId") ?? ""];
  const isGuarded = route.name === "workspace-settings" && workspace?.features.includes("workspace-roles");
  if (isGuarded && workspace?.role === "member") {
    throw new AppError("Only workspace owner and workspace admins have access to this page", { code: "role-required" });
  }
}

export function hasLegalConsent(): boolean {
  return (getState().session.account?.legalConsentVersion ?? 0) >= entry("legal-consent-version");
}

/** Leads to the consent page and back. */
export async function ensureLegalConsent(route: RouteState): Promise<void> {
  if (hasLegalConsent()) return;
  await pullUserSpace();
  if (!hasLegalConsent()) await redirect({ name: "re-consent" }, { returnTo: route });
}

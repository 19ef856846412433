/*
 * Keeps the workspaces that the person is a member of, by id, and derives from them the list that
 * the dashboard shows. Fetched lists replace the map as a whole, while single workspaces come and
 * go by `workspace/add` and `workspace/removed`, which also look after alerts, tabs and the route.
 * Guest workspaces are never stored in the map: the list subscription works them out from the
 * person's own objects and merges them in. The current workspace is held as an id and looked up
 * when read.
 */
import type { ObjectMap, Preferences, Workspace } from "api/objects";
import { currentEditorId, ownObjects } from "app/account/auth";
import { guestWorkspaces } from "app/dashboard/workspace";
import { objectsOfKind } from "app/documents/objects/core";
import { regEventDbIn, slice } from "app/events";
import { isTransient, request } from "app/services/api-client";
import { withAbortSignalTimeout } from "lib/async/promise";
import { indexBy, without } from "lib/collections";
import { logger } from "lib/logging";
import { type RouteName, routeParam } from "lib/router";
import { isText, stored } from "lib/storage/local";
import type { UserId, WorkspaceId } from "model/types";
import { regFx } from "store/effects";
import { dispatch, regEventFx } from "store/events";
import { getState } from "store/state";
import { regSub } from "store/subs";

/** The hint that a person dismisses to be rid of the welcome screen. */
export const WELCOME_HINT = "welcome-screen";
const FETCH_LIMIT_MS = 8000;
/** How long a notice of what the person has done shows. */
const OWN_DEED_MS = 8000;
const log = logger("app/dashboard/workspace/fx");

export const lastUsedWorkspace = stored("ostrel/last-workspace", isText);

/** The last known list when the call fails; rejects without one. */
export async function fetchWorkspaces(userId: UserId): Promise<readonly Workspace[]> {
  try {
    const call = (signal: AbortSignal) => request({ path: "/fetch-workspaces", params: { userId }, signal });
    // The `await` matters: without it a rejected call would leave the function past the `catch`,
    // and the known list would never be used.
    return await withAbortSignalTimeout(call, FETCH_LIMIT_MS);
  } catch (error) {
    log.warn("Failed to fetch workspaces", error);
    const known = Object.values(getState().workspaces.byId);
    // An empty map may just mean that nothing has been loaded yet, so it is no answer; the error
    // goes on to the caller, as does one that isn't transient.
    if (known.length === 0 || !isTransient(error)) throw error;
    return known;
  }
}

const regWorkspacesDb = regEventDbIn(slice("workspaces"));

// Replaces the whole map: a workspace that the new list lacks is gone without the alert and the
// closing of tabs that `workspace/removed` brings.
regWorkspacesDb("workspaces/set", (db, list) => ({ ...db, byId: indexBy(list, ({ workspaceId }) => workspaceId) }));
regWorkspacesDb("workspaces/set-loaded", (db, loaded) => ({ ...db, loaded }));
regWorkspacesDb("workspace/set-brand-details", (db, brandDetails) => ({ ...db, brandDetails }));

// Choosing the current workspace again changes no state and writes nothing to storage.
regEventFx("workspace/set-current", ({ db }, currentId) =>
  currentId === db.workspaces.currentId
    ? undefined
    : { db: { ...db, workspaces: { ...db.workspaces, currentId } }, "workspace/remember": currentId },
);
regFx("workspace/remember", (workspaceId) => {
  lastUsedWorkspace.current = workspaceId;
});

// Event and effect share a name: the event takes the user's id from the state, the effect fetches
// with it and stores the answer.
regEventFx("workspaces/reload", ({ db }) => ({ "workspaces/reload": db.session.user?.userId }));
regFx("workspaces/reload", async (userId) => dispatch(["workspaces/set", await fetchWorkspaces(userId)]));

/**
 * The id is built from the workspace so that `workspace/add` can close the very alert that
 * `workspace/removed` opened, as when a failed attempt to leave brings the workspace back.
 */
const removalAlert = (workspaceId: WorkspaceId) => `workspace/removed/${workspaceId}`;

const guestPages: readonly (RouteName | undefined)[] = ["guest-workspace", "guest-workspace-sidebar"];

regEventFx("workspace/add", ({ db }, added) => {
  const { route, workspaces } = db;
  const isOnGuestPage = guestPages.includes(route?.name) && routeParam(route, "workspaceId") === added.workspaceId;
  return {
    db: { ...db, workspaces: { ...workspaces, byId: { ...workspaces.byId, [added.workspaceId]: added } } },
    dispatch: ["alerts/close", removalAlert(added.workspaceId)],
    // It has nothing of what a member sees, and leads members on when it is entered.
    "router/navigate-replace-force": isOnGuestPage ? route : undefined,
  };
});

regEventFx("workspace/removed", ({ db }, { workspaceId, self, left }) => {
  const { byId, invitations, currentId } = db.workspaces;
  const removed = byId[workspaceId];
  // A second removal of the same workspace ends here, so someone who leaves isn't alerted twice
  // when the news also arrives by another way.
  if (!removed) return undefined;
  const workspaces = {
    ...db.workspaces,
    byId: without(byId, workspaceId),
    invitations: without(invitations, workspaceId),
    currentId: currentId === workspaceId ? undefined : currentId,
  };
  // `deleted` is true for a removal by the person's own hand that wasn't leaving. Only the
  // person's own deeds get a timeout here.
  const alert = {
    type: "workspace/removed",
    id: removalAlert(workspaceId),
    name: removed.name,
    deleted: self && !left,
    timeout: self ? OWN_DEED_MS : undefined,
  } as const;
  // The error page for lost access is already up, so an alert would say it twice.
  const isTold = db.errorPage?.page.code === "keyspace-access-lost";
  const tabs = Object.values(db.tabs.documents).filter((tab) => tab.workspaceId === workspaceId);
  return {
    db: { ...db, workspaces },
    "dispatch-after": tabs.map(({ documentId }) => ["tabs/close-document", { documentId }]),
    dispatch: isTold ? undefined : ["alerts/show", alert],
    "router/navigate-replace": routeParam(db.route, "workspaceId") === workspaceId ? { name: "app" } : undefined,
  };
});

export function preference<Key extends "workspaceOrder" | "dismissedHints">(
  own: ObjectMap,
  key: Key,
): Preferences[Key] {
  const value = objectsOfKind(own, "preference").find(({ id }) => id === key)?.value;
  // A preference that is missing or holds something other than a list counts as empty.
  return Array.isArray(value) ? value : [];
}

regSub("workspaces/list", ({ select }) => {
  const byId = select((db) => db.workspaces.byId);
  const own = select(ownObjects);
  const personalEditorId = select((db) => db.session.personalEditorId);
  // `Object.values` gives a fresh array, so sorting in place leaves the state alone.
  const memberships = Object.values(byId)
    .sort((a, b) => a.createdAt - b.createdAt)
    .map(({ workspaceId, editorId, name, picture, color, members, role }) => {
      return { workspaceId, editorId, name, picture, color, members, role, guest: false };
    });
  const order = preference(own, "workspaceOrder");
  // Workspaces missing from the order share the place after its end, and the stable sort keeps
  // them as they came: memberships by age, then guest workspaces. With the order [B], memberships
  // A and B and a guest workspace G, the places are 1, 0 and 1, which gives B, A, G.
  const placeOf = (id: WorkspaceId) => (order.includes(id) ? order.indexOf(id) : order.length);
  return [...memberships, ...guestWorkspaces(byId, own, personalEditorId)].sort(
    (a, b) => placeOf(a.workspaceId) - placeOf(b.workspaceId),
  );
});

regSub("workspace/current-id", ({ select }) => select((db) => db.workspaces.currentId));
regSub("workspace/current-editor-id", ({ select }) => select(currentEditorId));
// Reads the stored membership, so it is undefined in a guest workspace, where `workspace/current`
// still finds an entry.
regSub("workspace/settings", ({ select }) => select(({ workspaces }) => workspaces.byId[workspaces.currentId ?? ""]));
regSub("workspace/current", ({ read }) => {
  const currentId = read("workspace/current-id");
  return read("workspaces/list").find(({ workspaceId }) => workspaceId === currentId);
});

regSub("dashboard/show-welcome", ({ select }, workspaceId) => {
  // Guests are never offered the welcome screen, since their workspaces aren't in `byId`.
  const isOffered = select((db) => db.config["show-welcome-screen"] && workspaceId in db.workspaces.byId);
  const own = select(ownObjects);
  // While somebody signs out, what they have dismissed goes before the page does.
  const isKnown = Object.keys(own).length > 0;
  return isOffered && isKnown && !preference(own, "dismissedHints").includes(WELCOME_HINT);
});

// What follows from the way that a call for a workspace ended: the state is brought up to date, a failure is said.
import type { WorkspaceInvitation } from "api/endpoints";
import type { Workspace, WorkspaceEditor } from "api/objects";
import { tellFailure } from "app/dashboard/failures";
import { t } from "app/dashboard/texts";
import { type RequestKey, withRequest } from "app/dashboard/workspace/requests";
import { keyspaceObjects, objectsOfKind, tombstones } from "app/documents/objects/core";
import { regEventDbIn, regEventFxIn, slice } from "app/events";
import { classifyError } from "app/services/api-client";
import type { Workspaces } from "app/state";
import { mapValues } from "lib/collections";
import type { WorkspaceId } from "model/types";
import type { EffectMap } from "store/effects";
import { regEventFx } from "store/events";
import { regSub } from "store/subs";

const SUCCESS_MS = 3000;
const regWorkspacesDb = regEventDbIn(slice("workspaces"));
/**
 * Handlers registered through these two get the workspaces slice as `db`, not the whole state.
 * Those that need the route or the objects of a keyspace use `regEventFx` and spread the slice
 * back themselves.
 */
const regWorkspacesFx = regEventFxIn(slice("workspaces"));

// The event's name doubles as the key of its text, so an event added here needs a text of the same
// name.
for (const event of ["workspace/create-failed", "workspace/join-failed"] as const) {
  regEventFx(event, () => tellFailure(t(event)));
}

/** The page that asked marks the control too. */
const failed = (db: Workspaces, key: RequestKey, text: string) => ({
  db: withRequest(db, key, "error"),
  ...tellFailure(text),
});

for (const key of ["delete", "analytics-consent"] as const) {
  regWorkspacesFx(`workspace/${key}-failed`, ({ db }, _error) => failed(db, key, t(`workspace/${key}-failed`)));
}

// The settings say these below the control; an alert is for whoever is elsewhere by now.
for (const key of ["picture", "name", "domain"] as const) {
  // Either the mark or the alert, never both: on the settings page the control shows the error,
  // and anywhere else no mark is left behind.
  regEventFx(`workspace/${key}-failed`, ({ db }, _error) =>
    db.route?.name === "workspace-settings"
      ? { db: { ...db, workspaces: withRequest(db.workspaces, key, "error") } }
      : tellFailure(t(`workspace/${key}-failed`)),
  );
}

// With a key, just that request is cleared. Without one, all requests go, and the state of the
// invitation form with them.
regWorkspacesDb("workspace/clear-requests", (db, key) =>
  key ? withRequest(db, key) : { ...db, requests: undefined, invite: undefined },
);
regSub("workspace/request", ({ select }, key) => select((db) => db.workspaces.requests?.[key]));

// The workspace itself

function changed(db: Workspaces, workspaceId: WorkspaceId | undefined, changes: Partial<Workspace>): Workspaces {
  // An answer may come after the workspace has gone from the map. Then the state is returned
  // unchanged, so that a late rename, for one, doesn't bring back a workspace made of nothing but
  // a name.
  const workspace = db.byId[workspaceId ?? ""];
  return workspace ? { ...db, byId: { ...db.byId, [workspace.workspaceId]: { ...workspace, ...changes } } } : db;
}

// The order counts: the workspace is added first, so that it is in the map by the time
// `workspace/joined` navigates to its dashboard.
regEventFx("workspace/created", (_, workspace) => ({
  "dispatch-after": [
    ["workspace/add", workspace],
    ["workspace/joined", workspace],
  ],
}));
regEventFx("workspace/joined", (_, { workspaceId }) => ({
  "router/navigate": { name: "dashboard", params: { workspaceId } },
}));

// Clears the request's mark first and then applies the change to that result, so both land in one
// state. The mark goes even if the workspace is no longer known.
regWorkspacesDb("workspace/picture-set", (db, workspaceId, picture) =>
  changed(withRequest(db, "picture"), workspaceId, { picture }),
);
regWorkspacesDb("workspace/name-set", (db, workspaceId, name) =>
  changed(withRequest(db, "name"), workspaceId, { name }),
);
regWorkspacesDb("workspace/domain-set", (db, discoverableDomains) =>
  changed(withRequest(db, "domain"), db.currentId, { discoverableDomains }),
);
// The event doesn't name its workspace, and the person may be in another by now.
regWorkspacesFx("workspace/analytics-consent-set", ({ db }) => ({
  db: withRequest(db, "analytics-consent"),
  dispatch: ["workspaces/reload"],
}));

// Members

function withEditors(
  db: Workspaces,
  change: (editors: readonly WorkspaceEditor[]) => readonly WorkspaceEditor[],
): Workspaces {
  // The events name an editor but not a workspace, so the change runs over the people of each
  // workspace loaded so far. It must therefore leave lists without that editor as they are. Before
  // anything is loaded, the result is an empty map.
  return { ...db, people: mapValues(db.people ?? {}, (people) => ({ ...people, editors: change(people.editors) })) };
}

function refetchMembers({ byId, currentId }: Workspaces): Pick<EffectMap, "workspace/fetch-editors"> {
  const current = byId[currentId ?? ""];
  // Without a current membership, as in a guest workspace, the effect's value is undefined instead
  // of a request with missing ids.
  return { "workspace/fetch-editors": current && { editorId: current.editorId, workspaceId: current.workspaceId } };
}

// Replaces the people of one workspace and keeps those of the others, which serve as the last
// known lists when the network is gone.
regWorkspacesDb("workspace/editors-loaded", (db, workspaceId, people) => ({
  ...db,
  people: { ...db.people, [workspaceId]: people },
}));
regWorkspacesDb("workspace/members-offline", (db, membersOffline) => ({ ...db, membersOffline }));

regWorkspacesFx("workspace/fetch-editors", ({ db }) => refetchMembers(db));

// The key holds the editor's id, so several members can be on their way out at once, each with a
// mark of their own. Roles and invitations are keyed in the same way.
regWorkspacesDb("workspace/member-removing", (db, target) => withRequest(db, `remove/${target}`, "loading"));

regWorkspacesDb("workspace/member-removed", (db, removed) =>
  withEditors(withRequest(db, `remove/${removed}`), (editors) =>
    editors.filter(({ editorId }) => editorId !== removed),
  ),
);

regWorkspacesFx("workspace/member-remove-failed", ({ db }, target) => {
  // If the target is the person's own editor in some workspace, it was leaving that failed. The
  // workspace has been put back by then, which is why it can be found and named in the text. No
  // mark is set, since leaving never set one.
  const own = Object.values(db.byId).find(({ editorId }) => editorId === target);
  if (own) return tellFailure(t("workspace/leave-failed", own));
  return failed(db, `remove/${target}`, t("workspace/member-remove-failed"));
});

// A new owner changes two roles, the person's own among them.
regWorkspacesFx("workspace/role-set", ({ db }, target, role) => ({
  db: withEditors(withRequest(db, `role/${target}`), (editors) =>
    editors.map((editor) => (editor.editorId === target ? { ...editor, role } : editor)),
  ),
  ...(role === "owner" && refetchMembers(db)),
  dispatch: role === "owner" || db.byId[db.currentId ?? ""]?.editorId === target ? ["workspaces/reload"] : undefined,
}));

// The role in the state changes when the call succeeds, not before, so there is nothing to roll
// back here.
regWorkspacesFx("workspace/role-failed", ({ db }, target) => failed(db, `role/${target}`, t("workspace/role-failed")));

// Invitations

function withInvitations(
  db: Workspaces,
  change: (list: readonly WorkspaceInvitation[]) => readonly WorkspaceInvitation[],
): Workspaces {
  // As with editors, the change runs over the invitations of each workspace, so it has to pick its
  // entry by id.
  return { ...db, invitations: mapValues(db.invitations, change) };
}

regWorkspacesDb("workspace/invitations-loaded", (db, workspaceId, list) => ({
  ...db,
  invitations: { ...db.invitations, [workspaceId]: list },
}));

regWorkspacesFx("workspace/invitation-created", ({ db }, workspaceId, invitation, source) => {
  // An address is listed once per workspace: a new invitation takes the place of an older one to
  // the same address and moves to the end. The list may not have been loaded yet, and then starts
  // with this one.
  const others = (db.invitations[workspaceId] ?? []).filter(({ email }) => email !== invitation.email);
  // Stays undefined when the form is closed, so a late answer doesn't open it again.
  const invite = db.invite && ({ ...db.invite, status: "success" } as const);
  return {
    db: { ...db, invite, invitations: { ...db.invitations, [workspaceId]: [...others, invitation] } },
    "analytics/track": [source === "empty-state" ? "workspace/invited-from-search" : "workspace/invited", { source }],
    "dispatch-debounce": { key: "invite-success", ms: SUCCESS_MS, dispatch: ["workspace/invite-success-ended"] },
  };
});

// The event comes 3000 ms after the last success. By then the form may hold a new attempt with
// another status, which must survive, so only a success is cleared.
regWorkspacesDb("workspace/invite-success-ended", (db) =>
  db.invite?.status === "success" ? { ...db, invite: undefined } : db,
);

// Without a status the form is gone, and with it the line that would say so.
regWorkspacesFx("workspace/invitation-failed", ({ db }, { duplicate }) =>
  db.invite
    ? { db: { ...db, invite: { ...db.invite, status: duplicate ? "duplicate-email" : "error" } } }
    : tellFailure(t(duplicate ? "workspace/invited-already" : "workspace/invitation-failed")),
);

for (const action of ["resend", "revoke"] as const) {
  // The mark is kept per action and invitation, so a failed resend doesn't show at the revoke
  // control of the same entry.
  regWorkspacesFx(`workspace/invitation-${action}-failed`, ({ db }, id) =>
    failed(db, `${action}/${id}`, t(`workspace/invitation-${action}-failed`)),
  );
}

// Resending makes the entry pending again whatever its status was, without fetching the list anew.
regWorkspacesDb("workspace/invitation-resent", (db, resent) =>
  withInvitations(withRequest(db, `resend/${resent}`), (list) =>
    list.map((entry) => (entry.invitationId === resent ? { ...entry, status: "pending" } : entry)),
  ),
);

// Usually the list has just been reloaded without the entry, and the filter finds nothing; it does
// the work when that reload failed.
regWorkspacesDb("workspace/invitation-revoked", (db, revoked) =>
  withInvitations(withRequest(db, `revoke/${revoked}`), (list) =>
    list.filter(({ invitationId }) => invitationId !== revoked),
  ),
);

// Moving a presentation

regWorkspacesDb("workspace/move-started", (db) => ({ ...db, moveStatus: "loading" }));
// The end of a move clears the status instead of keeping a success, so undefined means both
// finished and never started.
regWorkspacesDb("workspace/document-moved", (db) => ({ ...db, moveStatus: undefined }));
regWorkspacesDb("dashboard/reset-move-status", (db) => ({ ...db, moveStatus: undefined }));
regWorkspacesFx("workspace/move-failed", ({ db }, error) => {
  // Here a 404 counts as forbidden too: what was to be moved, or its destination, can't be reached
  // any more, and the text says so instead of giving the general failure.
  const isRefused = classifyError(error, { forbiddenOn404: true }) === "forbidden";
  return {
    db: { ...db, moveStatus: "error" },
    ...tellFailure(t(isRefused ? "move/no-longer-possible" : "workspace/move-failed")),
  };
});
regSub("dashboard/move-status", ({ select }) => select((db) => db.workspaces.moveStatus));

// Tracked just for moves to another workspace, which go by a copy with a new id. A move inside a
// workspace keeps its id and doesn't send this event.
regEventFx("workspace/document-copied", (_, { documentId, newDocumentId }) => ({
  "analytics/track": ["document/moved-to-workspace", { documentId, newDocumentId }],
}));

regEventFx("workspace/document-removed", ({ db }, { documentId, keyspace, movedTo }) => {
  const objects = keyspaceObjects(db, keyspace);
  // Entries of this kind needn't stand for a document, hence the check for the field before the
  // ids are compared.
  const listed = objectsOfKind(objects, "dirent").find(
    (dirent) => "documentId" in dirent && dirent.documentId === documentId,
  );
  // Nothing is written when the document isn't listed, so a repeated removal is harmless.
  if (!listed) return undefined;
  // The entry isn't dropped but overwritten with a tombstone dated now. `movedTo` goes into its
  // metadata and names the copy after a move; it is undefined when a copy that couldn't be stored
  // is taken off the list again.
  const removed = mapValues(tombstones(objects, [["dirent", listed.id]], db.sources.now()), ({ data, meta }) => ({
    data,
    meta: { ...meta, movedTo },
  }));
  return {
    "objects/write": { keyspace, objects: removed, count: 1 },
  };
});

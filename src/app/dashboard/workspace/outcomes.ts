// What follows from the way that a call for a workspace ended: the state is brought up to date, a failure is said.
import type { WorkspaceInvitation } from "api/endpoints";
import type { Workspace, WorkspaceEditor } from "api/objects";
import { keyspaceObjects, objectsOfKind, tombstones } from "app/documents/objects/core";
import { regEventDbIn, regEventFxIn, slice } from "app/events";
import { type TextKey, t } from "app/services/l10n";
import type { Workspaces } from "app/state";
import { mapValues } from "lib/collections";
import type { WorkspaceId } from "model/types";
import type { EffectMap } from "store/effects";
import { regEventFx } from "store/events";
import { regSub } from "store/subs";

const ALERT_TIMEOUT = 8000;
const regWorkspacesDb = regEventDbIn(slice("workspaces"));
const regWorkspacesFx = regEventFxIn(slice("workspaces"));

/** Under an id of its own, so that it doesn't take the place of another failure. */
export function tellFailure(message: string): Pick<EffectMap, "dispatch"> {
  return { dispatch: ["alerts/show", { type: "error", id: message, message, timeout: ALERT_TIMEOUT }] };
}

for (const event of [
  "workspace/delete-failed",
  "workspace/picture-failed",
  "workspace/name-failed",
  "workspace/analytics-consent-failed",
  "workspace/domain-failed",
  "workspace/invitation-resend-failed",
  "workspace/invitation-revoke-failed",
  "workspace/role-failed",
  "workspace/create-failed",
  "workspace/join-failed",
] as const satisfies readonly TextKey[]) {
  regEventFx(event, () => tellFailure(t(event)));
}

// The workspace itself

function changed(db: Workspaces, workspaceId: WorkspaceId | undefined, changes: Partial<Workspace>): Workspaces {
  const workspace = db.byId[workspaceId ?? ""];
  return workspace ? { ...db, byId: { ...db.byId, [workspace.workspaceId]: { ...workspace, ...changes } } } : db;
}

regEventFx("workspace/created", (_, workspace) => ({
  "dispatch-after": [
    ["workspace/add", workspace],
    ["workspace/joined", workspace],
  ],
}));
regEventFx("workspace/joined", (_, { workspaceId }) => ({
  "router/navigate": { name: "dashboard", params: { workspaceId } },
}));

regWorkspacesDb("workspace/picture-set", (db, workspaceId, picture) => changed(db, workspaceId, { picture }));
regWorkspacesDb("workspace/name-set", (db, workspaceId, name) => changed(db, workspaceId, { name }));
regWorkspacesDb("workspace/domain-set", (db, discoverableDomains) =>
  changed(db, db.currentId, { discoverableDomains }),
);
// The event doesn't name its workspace, and the person may be in another by now.
regEventFx("workspace/analytics-consent-set", () => ({ dispatch: ["workspaces/reload"] }));

// Members

function withEditors(
  db: Workspaces,
  change: (editors: readonly WorkspaceEditor[]) => readonly WorkspaceEditor[],
): Workspaces {
  return { ...db, people: mapValues(db.people ?? {}, (people) => ({ ...people, editors: change(people.editors) })) };
}

function refetchMembers({ byId, currentId }: Workspaces): Pick<EffectMap, "workspace/fetch-editors"> {
  const current = byId[currentId ?? ""];
  return { "workspace/fetch-editors": current && { editorId: current.editorId, workspaceId: current.workspaceId } };
}

regWorkspacesDb("workspace/editors-loaded", (db, workspaceId, people) => ({
  ...db,
  people: { ...db.people, [workspaceId]: people },
}));
regWorkspacesDb("workspace/members-offline", (db, membersOffline) => ({ ...db, membersOffline }));

regWorkspacesDb("workspace/member-removing", (db, removed) =>
  withEditors(db, (editors) => editors.filter(({ editorId }) => editorId !== removed)),
);

regWorkspacesFx("workspace/member-remove-failed", ({ db }, target) => {
  const own = Object.values(db.byId).find(({ editorId }) => editorId === target);
  if (own) return tellFailure(t("workspace/leave-failed", own));
  return { ...refetchMembers(db), ...tellFailure(t("workspace/member-remove-failed")) };
});

// A new owner changes two roles, the person's own among them.
regWorkspacesFx("workspace/role-set", ({ db }, target, role) => ({
  db: withEditors(db, (editors) =>
    editors.map((editor) => (editor.editorId === target ? { ...editor, role } : editor)),
  ),
  ...(role === "owner" && { ...refetchMembers(db), dispatch: ["workspaces/reload"] }),
}));

// Invitations

function withInvitations(
  db: Workspaces,
  change: (list: readonly WorkspaceInvitation[]) => readonly WorkspaceInvitation[],
): Workspaces {
  return { ...db, invitations: mapValues(db.invitations, change) };
}

regWorkspacesDb("workspace/invitations-loaded", (db, workspaceId, list) => ({
  ...db,
  invitations: { ...db.invitations, [workspaceId]: list },
}));

regWorkspacesDb("workspace/invitation-created", (db, workspaceId, invitation) => {
  const others = (db.invitations[workspaceId] ?? []).filter(({ email }) => email !== invitation.email);
  return { ...db, invitations: { ...db.invitations, [workspaceId]: [...others, invitation] } };
});

regEventFx("workspace/invitation-failed", (_, { duplicate }) =>
  tellFailure(t(duplicate ? "workspace/invited-already" : "workspace/invitation-failed")),
);

regWorkspacesDb("workspace/invitation-resent", (db, resent) =>
  withInvitations(db, (list) =>
    list.map((entry) => (entry.invitationId === resent ? { ...entry, status: "pending" } : entry)),
  ),
);

regWorkspacesDb("workspace/invitation-revoked", (db, revoked) =>
  withInvitations(db, (list) => list.filter(({ invitationId }) => invitationId !== revoked)),
);

// Moving a presentation

regWorkspacesDb("workspace/move-started", (db) => ({ ...db, moveStatus: "loading" }));
regWorkspacesDb("workspace/document-moved", (db) => ({ ...db, moveStatus: undefined }));
regWorkspacesDb("dashboard/reset-move-status", (db) => ({ ...db, moveStatus: undefined }));
regWorkspacesFx("workspace/move-failed", ({ db }) => ({
  db: { ...db, moveStatus: "error" },
  ...tellFailure(t("workspace/move-failed")),
}));
regSub("dashboard/move-status", ({ select }) => select((db) => db.workspaces.moveStatus));

regEventFx("workspace/document-copied", (_, { documentId, newDocumentId }) => ({
  "analytics/track": ["document/moved-to-workspace", { documentId, newDocumentId }],
}));

regEventFx("workspace/document-removed", ({ db }, { documentId, keyspace }) => {
  const objects = keyspaceObjects(db, keyspace);
  const listed = objectsOfKind(objects, "dirent").find(
    (dirent) => "documentId" in dirent && dirent.documentId === documentId,
  );
  if (!listed) return undefined;
  return {
    "objects/write": { keyspace, objects: tombstones(objects, [["dirent", listed.id]], db.sources.now()), count: 1 },
  };
});

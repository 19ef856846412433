/*
 * Handles removing a guest from the workspace and converting one into a member. A request event
 * starts a backend effect; the outcome events show an alert and, after a success, fetch the
 * members again. A conversion stays in guestRequests from its start until either outcome, which
 * keeps a second one for the same guest from starting.
 */
import type { Alert } from "app/frame/alerts/core";
import type { AppState } from "app/state";
import type { EditorId } from "model/types";
import type { EffectMap } from "store/effects";
import { regEventFx } from "store/events";

const ALERT_TIMEOUT = 8000;

function tell(alert: Alert): EffectMap {
  // The type doubles as the id, so alerts of one kind share it whichever guest they name.
  return { dispatch: ["alerts/show", { ...alert, id: alert.type, timeout: ALERT_TIMEOUT }] };
}

function refetchMembers({ workspaces: { currentId } }: AppState, editorId: EditorId): EffectMap {
  return currentId ? { "workspace/fetch-editors": { editorId, workspaceId: currentId } } : {};
}

function requestEnded(db: AppState, guestId: EditorId): AppState {
  // Copied first, so the previous state keeps its set. If the guest wasn't in it, delete gives
  // false and the same db is returned.
  const guestRequests = new Set(db.workspaces.guestRequests);
  return guestRequests.delete(guestId) ? { ...db, workspaces: { ...db.workspaces, guestRequests } } : db;
}

regEventFx("workspace/remove-guest", ({ read }, { guestId, guestName }) => {
  const editorId = read("workspace/current-editor-id");
  if (!editorId) return tell({ type: "workspace/guest-remove-failed", guestName });
  return {
    "analytics/track": ["workspace/remove-guest", { guestId }],
    "workspace/remove-guest": { editorId, guestId, guestName },
  };
});

regEventFx("workspace/convert-guest", ({ db, read }, { guestId, guestName }) => {
  const editorId = read("workspace/current-editor-id");
  const { guestRequests = new Set() } = db.workspaces;
  if (!editorId || guestRequests.has(guestId)) return undefined;
  return {
    db: { ...db, workspaces: { ...db.workspaces, guestRequests: new Set([...guestRequests, guestId]) } },
    "workspace/convert-guest": { editorId, guestId, guestName },
  };
});

// The two effect maps have different keys, so spreading them together loses neither.
regEventFx("workspace/guest-removed", ({ db, read }, { editorId, guestName }) => ({
  ...refetchMembers(db, editorId),
  ...tell({ type: "workspace/guest-removed", guestName, workspaceName: read("workspace/current")?.name ?? "" }),
}));

regEventFx("workspace/guest-remove-failed", (_, { guestName }) =>
  tell({ type: "workspace/guest-remove-failed", guestName }),
);

regEventFx("workspace/guest-converted", ({ db }, { editorId, guestId, guestName, memberId, alertAction }) => ({
  db: requestEnded(db, guestId),
  ...refetchMembers(db, editorId),
  ...tell({ type: "workspace/guest-converted", guestName, memberId, alertAction }),
}));

regEventFx("workspace/guest-convert-failed", ({ db }, { guestId, guestName }) => ({
  db: requestEnded(db, guestId),
  ...tell({ type: "workspace/guest-convert-failed", guestName }),
}));

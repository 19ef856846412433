import type { Keyspace } from "api/objects";
import type { ManagerId } from "app/documents/sync/core";
import { tryToPush } from "app/documents/sync/managers";
import { isRefusal } from "app/frame/error-page/core";
import { pageContext } from "app/frame/page/core";
import { endEditing, notifyFeatures } from "app/frame/page/lifecycle/visit";
import { AppError } from "lib/error";
import { findResource } from "lib/resource-proxy";
import { type RouteState, routeParam } from "lib/router";
import { SECOND } from "lib/time";
import { dispatch } from "store/events";
import type { AppEvent } from "store/registry";
import { getState } from "store/state";
import { isRegistered, readSub } from "store/subs";

/** What was changed just now is on its way, and no reason to ask. */
const MOMENT_TO_SEND = 3 * SECOND;

interface Answers {
  readonly onConfirm: () => void;
  readonly onCancel: () => void;
}

/** Of an id in the route left: itself when the route entered has another one, or none. */
function idLeft(left: RouteState, entered: RouteState, name: "documentId" | "workspaceId"): string | undefined {
  const id = routeParam(left, name);
  return id === routeParam(entered, name) ? undefined : id;
}

function ask(question: (answers: Answers) => AppEvent): Promise<void> {
  return new Promise((onConfirm, reject) => {
    const onCancel = () => reject(new AppError("The person stays on the page", { reason: "leave-cancelled" }));
    // It takes seconds until the question is due, and a menu that was opened meanwhile would lie over it.
    dispatch(["popover/close"]);
    dispatch(question({ onConfirm: () => onConfirm(), onCancel }));
  });
}

function isInCall(documentId: string | undefined): boolean {
  return isRegistered("live-collab/in-call") && readSub("live-collab/in-call", documentId);
}

export const losesTake = () => isRegistered("clip/unkept") && readSub("clip/unkept");

export async function leaveDocumentPage(left: RouteState, entered: RouteState): Promise<void> {
  const documentId = idLeft(left, entered, "documentId");
  const leavesDocument = documentId !== undefined;
  const leavesEditor = leavesDocument || pageContext(entered) !== "editor";
  // First, because it stores what is being typed: that may be the very change to ask about.
  if (leavesEditor) endEditing();
  // One question after the other: no dialog stands over another.
  if (leavesEditor && losesTake()) {
    await ask((answers) => ["modal/open", "leave-confirmation", { target: entered.name, losesTake: true, ...answers }]);
  }
  if (leavesEditor && pageContext(left) === "editor" && isInCall(routeParam(left, "documentId"))) {
    await ask((answers) => ["modal/open", "leave-confirmation", { target: entered.name, ...answers }]);
  }
  await confirmUnsyncedChanges(left, entered);
  notifyFeatures(leavesDocument && ["document/leave"]);
  if (documentId && isRefusal(getState().documentOpenError)) dispatch(["tabs/close-document", { documentId }]);
}

/** Asks before leaving a document or workspace with unsent changes. */
export async function confirmUnsyncedChanges(left: RouteState, entered: RouteState): Promise<void> {
  // An error page is where the changes that can't be sent are told of.
  if (entered.name === "app-error" || entered.name === "invalid-session") return;
  const documentId = idLeft(left, entered, "documentId");
  const workspaceId = idLeft(left, entered, "workspaceId");
  const editorId = getState().workspaces.byId[workspaceId ?? ""]?.editorId;
  const keyspaces: Keyspace[] = [];
  if (documentId) keyspaces.push(["document", documentId]);
  if (workspaceId && editorId) keyspaces.push(["workspace", workspaceId], ["private-space", editorId]);
  const ids: ManagerId[] = keyspaces.map((keyspace) => ["object-manager", ...keyspace]);
  if (documentId) ids.push(["document-manager", documentId]);
  const managers = ids.flatMap((id) => findResource(id) ?? []);
  const sent = await Promise.all(managers.map((manager) => tryToPush(manager, MOMENT_TO_SEND)));
  if (sent.includes(false)) {
    const kept = readSub("sync/persistent", { documentId, keyspaces });
    await ask((answers) => [
      "modal/open",
      "unsynced-changes",
      { workspaceChange: Boolean(workspaceId), kept, ...answers },
    ]);
  }
}

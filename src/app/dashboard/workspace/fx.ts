/*
 * Registers the backend calls behind the workspace effects. Each one sends its request and returns
 * the events that report success, or the event that carries the error; changes of state are left
 * to the handlers of those events. Importing this module does the registering, and the two bare
 * imports are there for their side effects alone.
 */
import { log, regCall, unlogged } from "app/dashboard/workspace/calls";
import { workspaceJoinedEvent } from "app/services/analytics/core";
import { request } from "app/services/api-client";
import { dispatchSync } from "store/events";
import "app/dashboard/workspace/members-fx";
import "app/dashboard/workspace/outcomes";

regCall("workspace/create", {
  run: async (params) => [["workspace/created", await request({ path: "/create-workspace", params })]],
  failed: (error) => [["workspace/create-failed", error]],
  logFailure: (error) => log.error("Creating workspace failed", error),
});

regCall("workspace/join", {
  async run({ workspaceId, invitation, workspaceName, joinSource: source }) {
    const workspace = await request({ path: "/join-workspace", params: { workspaceId, invitation } });
    const joinMethod = invitation ? "by invitation" : "discovery";
    // Dispatched in this order, so workspace/add goes out ahead of workspace/joined.
    return [
      ["analytics/track-event", ...workspaceJoinedEvent({ workspaceId, workspaceName, source, joinMethod })],
      ["workspaces/reload"],
      ["workspace/add", workspace],
      ["workspace/joined", workspace],
    ];
  },
  failed: (error) => [["workspace/join-failed", error]],
  logFailure: unlogged,
});

regCall("workspace/delete", {
  async run({ editorId, workspaceId }) {
    await request({ path: "/delete-workspace", params: { editorId } });
    // Runs synchronously, so the deletion is tracked before workspace/removed is dispatched.
    dispatchSync(["analytics/track-event", "workspace/deleted", { workspaceId }]);
    return [
      ["workspace/removed", { workspaceId, self: true }],
      ["router/navigate", { name: "app" }],
    ];
  },
  failed: (error) => [["workspace/delete-failed", error]],
});

regCall("workspace/set-picture", {
  async run({ editorId, workspaceId, url }) {
    // The backend gets only editorId; workspaceId is kept for the success event, which names the
    // workspace even if another one has been opened meanwhile.
    await request({ path: "/set-workspace-picture", params: { editorId, url } });
    return [["workspace/picture-set", workspaceId, url]];
  },
  failed: (error) => [["workspace/picture-failed", error]],
});

regCall("workspace/set-name", {
  async run({ editorId, workspaceId, name }) {
    await request({ path: "/set-workspace-name", params: { editorId, name } });
    return [["workspace/name-set", workspaceId, name]];
  },
  failed: (error) => [["workspace/name-failed", error]],
});

regCall("workspace/set-analytics-consent", {
  async run(params) {
    await request({ path: "/set-workspace-presentation-analytics-consent-collection", params });
    return [["workspace/analytics-consent-set", params.enabled]];
  },
  failed: (error) => [["workspace/analytics-consent-failed", error]],
  logFailure: unlogged,
});

regCall("workspace/set-domain", {
  async run(params) {
    // The domains in the answer, not the requested setting, go into workspace/domain-set.
    const { discoverableDomains } = await request({ path: "/set-workspace-discoverable-domain", params });
    return [["workspaces/reload"], ["workspace/domain-set", discoverableDomains]];
  },
  failed: (error) => [["workspace/domain-failed", error]],
  logFailure: unlogged,
});

regCall("workspace/move-document", {
  async run(move) {
    // Sent before the import, so the start is announced without waiting for the module to load. A
    // failed import rejects like a failed move and ends in workspace/move-failed.
    dispatchSync(["workspace/move-started"]);
    const { moveDocument } = await import("app/dashboard/workspace/move-document");
    await moveDocument(move);
    return move.successEvent ? [move.successEvent] : [];
  },
  failed: (error) => [["workspace/move-failed", error]],
});

/*
 * Takes the person out of a workspace, on two paths that start from one event. For a member it
 * hands the work to the effect that deletes members and closes the dialog at once. For a guest it
 * raises the `leaving` flag, has the backend end the access and then syncs the person's own
 * objects; the flag stays up until the call has ended, well or badly.
 */
import { withDashboard } from "app/dashboard/db";
import { t } from "app/dashboard/texts";
import { regCall, unlogged } from "app/dashboard/workspace/calls";
import { ALERT_TIMEOUT, notice } from "app/dashboard/writes";
import { request } from "app/services/api-client";
import { findResource } from "lib/resource-proxy";
import type { EditorId, UserId, WorkspaceId } from "model/types";
import { regEventFx } from "store/events";
import { regSub } from "store/subs";

declare module "store/registry" {
  interface Effects {
    /** Gives up all that the workspace's people have shared. "workspace/leave-ended" */
    "workspace/leave-as-guest": {
      readonly workspaceId: WorkspaceId;
      readonly name: string;
      readonly editorId: EditorId;
      readonly userId: UserId;
    };
  }
  interface Events {
    "workspace/leave-ended": [];
  }
}

regSub("workspace/leaving", ({ select }) => select((db) => db.dashboard?.leaving ?? false));

regEventFx("workspace/leave", ({ db, read }, workspaceId) => {
  const workspace = read("workspaces/list").find((listed) => listed.workspaceId === workspaceId);
  const userId = db.session.user?.userId;
  // With no such workspace or nobody signed in the dialog still has to close, so the ending event
  // goes out without a call.
  if (!workspace || !userId) return { dispatch: ["workspace/leave-ended"] };
  // On the member path the person's own editor is also the target, which `workspace/delete-member`
  // takes as leaving.
  const { editorId, name, guest } = workspace;
  return {
    "analytics/track": ["workspace/left", { workspaceId, guest }],
    ...(guest
      ? {
          db: withDashboard(db, { leaving: true }),
          "workspace/leave-as-guest": { workspaceId, name, editorId, userId },
        }
      : {
          dispatch: ["workspace/leave-ended"],
          "workspace/delete-member": { workspaceId, editorId, targetEditorId: editorId },
        }),
  };
});

regEventFx("workspace/leave-ended", ({ db }) => ({
  db: withDashboard(db, { leaving: false }),
  dispatch: ["modal/close", "workspace/leave"],
}));

regCall("workspace/leave-as-guest", {
  async run({ workspaceId, name, editorId, userId }) {
    await request({ path: "/leave-workspace", params: { editorId, workspaceId } });
    // By now the person has left, so a sync that rejects must not lead to `failed`; `allSettled`
    // absorbs it.
    await Promise.allSettled([findResource(["object-manager", "user-vspace", userId])?.sync()]);
    return [
      ["workspace/leave-ended"],
      notice({ icon: "leave-workspace", message: t("alerts/workspace-removed", { name }) }),
    ];
  },
  failed: (_, { name }) => [
    ["workspace/leave-ended"],
    ["alerts/show", { type: "error", message: t("leave-workspace/failed", { name }), timeout: ALERT_TIMEOUT }],
  ],
  logFailure: unlogged,
});

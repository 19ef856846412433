/*
 * Connects the account to Slack and keeps the connection's status in the state under `slack`.
 * Fetching and disconnecting put their result there through "slack/status-loaded". Installing only
 * opens the authorization page, so the new status is learned by asking again when the window gets
 * the focus back. A failed install or disconnect shows an alert, while a failed fetch stays
 * silent.
 */
import type { Answer } from "api/endpoints";
import { regCall, unlogged } from "app/dashboard/workspace/calls";
import { request } from "app/services/api-client";
import { translator } from "app/services/l10n";
import { entry } from "lib/config";
import { dispatch, regEventDb, regEventFx } from "store/events";
import type { AppEvent } from "store/registry";
import { getState } from "store/state";
import { regSub } from "store/subs";

declare module "app/state" {
  interface AppState {
    readonly slack?: Answer<"/integration/status">;
  }
}

declare module "store/registry" {
  interface Events {
    "slack/status-loaded": [status: Answer<"/integration/status">];
  }
  interface Effects {
    "slack/fetch-status": true;
    "slack/install": true;
    "slack/disconnect": true;
  }
}

const t = translator({
  "slack/question": "Get your notifications in Slack?",
  "slack/go-on": "Go to Slack",
  "slack/not-reached": "Slack couldn’t be reached. Check your connection and try again.",
  "slack/not-disconnected": "Slack is still connected. Check your connection and try again.",
});

const failure = (message: string): readonly AppEvent[] => [["alerts/show", { type: "error", message, timeout: 8000 }]];

/** The connection is the person's, so any id will do for the workspace that every integration call names. */
function slackParams() {
  const { workspaces, session } = getState();
  return {
    integration: "slack",
    context: { workspaceId: workspaces.currentId ?? session.user?.userId ?? "" },
  } as const;
}

/**
 * A single function, because addEventListener ignores a listener it already holds: starting the
 * install twice still asks once per focus.
 */
const askAgain = () => dispatch(["slack/fetch-status"]);

regSub("slack/status", ({ select }) => select((db) => db.slack));
regEventDb("slack/status-loaded", (db, slack) => ({ ...db, slack }));

regEventFx("slack/fetch-status", () => ({ "slack/fetch-status": true }));
regCall("slack/fetch-status", {
  run: async () => [["slack/status-loaded", await request({ path: "/integration/status", params: slackParams() })]],
  // No events, so the last known status stays in the state.
  failed: () => [],
  logFailure: unlogged,
});

regEventFx("slack/install", () => ({ "slack/install": true, "analytics/track": ["slack/install-started"] }));
regCall("slack/install", {
  async run() {
    const params = { ...slackParams(), options: { redirect: "/app/preferences/notifications" } };
    const { url } = await request({ path: "/integration/get-auth-url", params });
    // The answer goes to another window; this one asks when the person is back.
    addEventListener("focus", askAgain);
    // Kept as an event, so it can be sent at once or by the dialog after a click.
    const open: AppEvent = ["app/open-url", url];
    // Only an explicit false asks first: a browser without userActivation gives undefined and
    // opens at once, as the desktop app does.
    if (entry("desktop-app") || navigator.userActivation?.isActive !== false) return [open];
    // A link led here, and a browser opens no window without a click.
    const props = { message: t("slack/question"), confirmLabel: t("slack/go-on") };
    return [["confirmation-dialog/open", { props, event: open }]];
  },
  failed: () => failure(t("slack/not-reached")),
});

regEventFx("slack/disconnect", () => ({ "slack/disconnect": true }));
regCall("slack/disconnect", {
  async run() {
    await request({ path: "/integration/disconnect", params: slackParams() });
    // Set directly, without another request; on failure the status is left as it was.
    return [["slack/status-loaded", { connected: false }]];
  },
  failed: () => failure(t("slack/not-disconnected")),
});

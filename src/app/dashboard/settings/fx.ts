/*
 * Turns the actions of the workspace settings into backend requests. Most events go through
 * startRequest under a key of their own, such as "name" or "sso", and pass the ids it supplies to
 * an effect. Logo upload and SSO setup have their calls here, while the others use the general
 * workspace effects. Deletion takes two events with a confirmation dialog between them. The SSO
 * link ends up in db.dashboard, where the subscription reads it.
 */
import type { Workspace } from "api/objects";
import { withDashboard } from "app/dashboard/db";
import { regCall } from "app/dashboard/workspace/calls";
import { withRequest } from "app/dashboard/workspace/requests";
import { startRequest } from "app/dashboard/workspace/start-request";
import { uploadPicture } from "app/media/asset/picture";
import { request } from "app/services/api-client";
import { translator } from "app/services/l10n";
import { regEventDb, regEventFx } from "store/events";
import { regSub } from "store/subs";

type Ids = Pick<Workspace, "editorId" | "workspaceId">;

declare module "store/registry" {
  interface Events {
    "workspace-settings/upload-logo": [file: File];
    "workspace-settings/rename": [name: string];
    "workspace-settings/set-discoverable": [discoverable: boolean];
    "workspace-settings/set-analytics-consent": [enabled: boolean];
    "workspace-settings/start-sso-setup": [];
    /** Without a link: it failed. */
    "workspace-settings/sso-setup-answered": [link?: string];
    /** Asks first. */
    "workspace-settings/delete": [];
    "workspace-settings/delete-confirmed": [];
    "workspace-settings/left": [];
  }
  interface Effects {
    "workspace-settings/upload-logo": Ids & { readonly file: File };
    "workspace-settings/fetch-sso-link": Ids;
  }
  interface Subs {
    "workspace-settings/sso-link": [[], string | undefined];
  }
  interface Modals {
    "workspace/domain-confirmation": {};
  }
}

const t = translator({
  "settings/delete-question": "Delete {name} for good?",
  "settings/delete-comment": ({ members }: { members: number }) =>
    `Its presentations, folders, templates and library are deleted${members > 1 ? ` for all ${members} members, private ones too` : ""}, and their links stop working. This can’t be undone.`,
  "settings/delete": "Delete workspace",
});

regSub("workspace-settings/sso-link", ({ select }) => select((db) => db.dashboard?.ssoLink));

regEventFx("workspace-settings/upload-logo", ({ db }, file) =>
  startRequest(db, "picture", (ids) => ({ "workspace-settings/upload-logo": { ...ids, file } })),
);

regCall("workspace-settings/upload-logo", {
  // The upload yields only a URL, and workspace/set-logo carries it on with the ids. A rejected
  // upload goes to failed instead, so that event isn't dispatched.
  run: async ({ file, ...ids }) => [["workspace/set-logo", { ...ids, url: await uploadPicture(file) }]],
  failed: (error) => [["workspace/picture-failed", error]],
});

regEventFx("workspace-settings/rename", ({ db }, name) =>
  startRequest(db, "name", (ids) => ({ "workspace/set-name": { ...ids, name } })),
);

// Takes only editorId from the ids, because workspace/set-domain sends its whole value as request
// parameters and a workspaceId would go along. The same holds for the analytics consent below.
regEventFx("workspace-settings/set-discoverable", ({ db }, discoverableDomain) =>
  startRequest(db, "domain", ({ editorId }) => ({ "workspace/set-domain": { editorId, discoverableDomain } })),
);

regEventFx("workspace-settings/set-analytics-consent", ({ db }, enabled) =>
  startRequest(db, "analytics-consent", ({ editorId }) => ({
    "workspace/set-analytics-consent": { editorId, enabled },
  })),
);

regEventFx("workspace-settings/start-sso-setup", ({ db }) =>
  startRequest(db, "sso", (ids) => ({ "workspace-settings/fetch-sso-link": ids })),
);

regCall("workspace-settings/fetch-sso-link", {
  async run({ editorId }) {
    const { url } = await request({ path: "/create-sso-setup-link", params: { editorId } });
    return [["workspace-settings/sso-setup-answered", url]];
  },
  // The missing link is what marks the failure for sso-setup-answered; regCall has logged the
  // error by then.
  failed: () => [["workspace-settings/sso-setup-answered"]],
});

regEventDb("workspace-settings/sso-setup-answered", (db, ssoLink) => {
  // The page was left meanwhile.
  if (db.workspaces.requests?.sso !== "loading") return db;
  const workspaces = withRequest(db.workspaces, "sso", ssoLink ? undefined : "error");
  // Written in both cases, so a failed attempt doesn't leave the link of an earlier one behind.
  return withDashboard({ ...db, workspaces }, { ssoLink });
});

regEventFx("workspace-settings/delete", ({ read }) => {
  const workspace = read("workspace/settings");
  if (!workspace) return undefined;
  // The settings object serves as the parameters of both texts. With 4 members the comment adds
  // "for all 4 members, private ones too"; with 1 it leaves that out.
  const props = {
    message: t("settings/delete-question", workspace),
    comment: t("settings/delete-comment", workspace),
    confirmLabel: t("settings/delete"),
    confirmClassName: "error",
  };
  return { dispatch: ["confirmation-dialog/open", { props, event: ["workspace-settings/delete-confirmed"] }] };
});

regEventFx("workspace-settings/delete-confirmed", ({ db }) =>
  startRequest(db, "delete", (ids) => ({ "workspace/delete": ids })),
);

// With the requests cleared, a late SSO answer no longer finds "loading" in sso-setup-answered and
// can't put the link back.
regEventFx("workspace-settings/left", ({ db }) => ({
  db: withDashboard(db, { ssoLink: undefined }),
  dispatch: ["workspace/clear-requests"],
}));

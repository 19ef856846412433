/*
 * Carries out what people change in their account settings. Changes to the profile, the password
 * and the account itself go through save, which marks their step "progress" and hands the work to
 * the "account-settings/save" call. That call ends in "account-settings/set-status" with "ok" or
 * "error"; an error also gives an alert once the person has left the step. Notification switches
 * take another path: they have no status, and the writes of each key are counted in `unanswered`
 * until the last answer decides whether to put the switch back.
 */
import type { UserInfo } from "api/objects";
import { resetPassword } from "app/account/auth/password";
import { updateUserInfo } from "app/account/auth/user-info";
import type { AccountSettingsStep, NotificationSwitch, SaveStatus } from "app/account/settings/registry";
import { t } from "app/account/settings/texts";
import { tellFailure } from "app/dashboard/failures";
import { regCall, unlogged } from "app/dashboard/workspace/calls";
import { entriesToObjects } from "app/documents/objects/core";
import { writeObjects } from "app/documents/objects/fx";
import { uploadPicture } from "app/media/asset/picture";
import { request } from "app/services/api-client";
import type { AppState } from "app/state";
import { findResource } from "lib/resource-proxy";
import { normalizeTitle } from "lib/text/format";
import { type EffectMap, regFx, runEffects } from "store/effects";
import { dispatch, regEventFx } from "store/events";
import { getState } from "store/state";
import { readSub, regSub } from "store/subs";

function withStatus(db: AppState, step: AccountSettingsStep, status?: SaveStatus): AppState {
  return { ...db, accountSettings: { ...db.accountSettings, [step]: status } };
}

regSub("account-settings/status", ({ select }, step) => select((db) => db.accountSettings?.[step]));

// Opening a step clears an old "ok" or "error" but keeps "progress", because save relies on it to
// refuse a second run.
regEventFx("account-settings/go-to", ({ db }, step) => ({
  db: step && db.accountSettings?.[step] !== "progress" ? withStatus(db, step) : db,
  dispatch: ["modal/open", "account-settings", { step }],
}));

regEventFx("account-settings/set-status", ({ db, read }, step, status) => {
  // A name that fails while the email step is open gives an alert; with the name step open, the
  // status alone tells.
  const isShown = read("modal/props", "account-settings")?.step === step;
  return {
    db: withStatus(db, step, status),
    ...(status === "error" && !isShown && tellFailure(t("account/not-saved"))),
  };
});

function save(
  db: AppState,
  step: AccountSettingsStep,
  work: (user: UserInfo) => Promise<unknown>,
): EffectMap | undefined {
  const { user } = db.session;
  // Undefined means neither state nor effect, so a second click while the first is under way does
  // nothing. The lock is per step: an email can be saved while a name is.
  if (!user || db.accountSettings?.[step] === "progress") return undefined;
  return { db: withStatus(db, step, "progress"), "account-settings/save": { step, work: () => work(user) } };
}

regCall("account-settings/save", {
  async run({ step, work }) {
    await work();
    return [["account-settings/set-status", step, "ok"]];
  },
  failed: (_, { step }) => [["account-settings/set-status", step, "error"]],
  logFailure: unlogged,
});

/** A write that failed would stay on this device and be sent later, though the person was told that it failed. */
async function changeProfile(before: UserInfo, changes: Partial<Pick<UserInfo, "name" | "picture">>): Promise<void> {
  try {
    await updateUserInfo(changes);
  } catch (error) {
    // Puts both fields back, whichever was changed. It isn't awaited and its own failure goes to
    // `unlogged`, so the first error is the one that reaches the step.
    updateUserInfo({ name: before.name, picture: before.picture }).catch(unlogged);
    throw error;
  }
}

regEventFx("account-settings/save-name", ({ db }, name) =>
  save(db, "name", (user) => changeProfile(user, { name: normalizeTitle(name).trim() })),
);

regEventFx("account-settings/save-avatar", ({ db }, file) =>
  save(db, "avatar", async (user) => changeProfile(user, { picture: await uploadPicture(file) })),
);

const pictureShown = (picture: "current" | "preview", loaded: boolean): EffectMap => ({
  "analytics/track": ["account-settings/picture-shown", { picture, loaded }],
});

regEventFx("account-settings/current-avatar-loaded", () => pictureShown("current", true));
regEventFx("account-settings/current-avatar-failed", () => pictureShown("current", false));
regEventFx("account-settings/avatar-preview-loaded", () => pictureShown("preview", true));

// What can't be shown can't be saved either, and the person needn't try to find that out.
regEventFx("account-settings/avatar-preview-failed", ({ db }) => ({
  ...pictureShown("preview", false),
  db: withStatus(db, "avatar", "error"),
}));

regEventFx("account-settings/save-email", ({ db }, email) =>
  save(db, "email", async ({ editorId }) => {
    await request({ path: "/set-user-email", params: { email } });
    // The address is already changed by now, so a failed sync must not turn the step into an
    // error.
    await findResource(["object-manager", "editor", editorId])?.sync().catch(unlogged);
  }),
);

regEventFx("account-settings/request-password-reset", ({ db }) =>
  save(
    db,
    "password",
    ({ email }) => new Promise<void>((onSent, onError) => resetPassword({ email, onSent, onError })),
  ),
);

regEventFx("account-settings/delete-account", ({ db }) =>
  save(db, "account-deletion", async () => {
    await request({ path: "/delete-user", params: {} });
    // Only after the deletion has succeeded; a failed one leaves the person signed in, with
    // "error" on the step.
    dispatch(["auth/logout"]);
  }),
);

regEventFx("account-settings/set-notification-preference", (_, key, on) => ({
  "account-settings/store-switch": { key, on },
  "analytics/track": ["account-settings/notification-preference-set", { key, on }],
}));

/** For each switch that is on its way: what the backend has, and how many changes wait for their answer. */
const unanswered = new Map<NotificationSwitch, { stored: boolean; count: number }>();

regFx("account-settings/store-switch", async ({ key, on }) => {
  const keyspace = ["user-vspace", getState().session.user?.userId ?? ""] as const;
  const write = (value: boolean) => writeObjects(keyspace, entriesToObjects([["preference", key, { value }]]));
  // Read before the write below, and only when no other write of this key is open, so it is the
  // value from before the first unanswered change.
  const open = unanswered.get(key) ?? { stored: readSub("preferences/all")[key], count: 0 };
  unanswered.set(key, open);
  open.count += 1;
  const isStored = await write(on).then(
    () => true,
    () => false,
  );
  if (isStored) open.stored = on;
  open.count -= 1;
  // Only the last answer decides. Say false is stored and the person turns the switch on, then
  // off: count is 2. The first write succeeds, so stored is true and count 1. The second fails,
  // count is 0, and true is written back with an alert.
  if (open.count > 0) return;
  unanswered.delete(key);
  if (isStored) return;
  write(open.stored).catch(unlogged);
  runEffects(tellFailure(t("account/switch-failed")));
});

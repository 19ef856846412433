// The events of the older onboarding pages and of the welcome screen.

import { isPublicEmailDomain } from "api/rules/workspace";
import { ownObjects } from "app/account/auth";
import { fetchJoinableWorkspaces } from "app/account/onboarding/api";
import { isSettled } from "app/account/onboarding/core";
import type { OnboardingState } from "app/account/onboarding/db";
import { create, finish, join, storeOptIn, storePerson } from "app/account/onboarding/requests";
import { t } from "app/account/onboarding/texts";
import { tellFailure } from "app/dashboard/failures";
import { regCall } from "app/dashboard/workspace/calls";
import { objectsOfKind } from "app/documents/objects/core";
import { tellIfSessionEnded } from "app/frame/page/failure";
import type { AppState } from "app/state";
import type { EffectMap } from "store/effects";
import { regEventDb, regEventFx } from "store/events";
import type { AppEvent } from "store/registry";
import { regSub } from "store/subs";

const SENT_ALERT_TIMEOUT = 4000;
/**
 * One shared object, so "onboarding/state" hands out the same reference each time while nothing is
 * stored.
 */
const NOTHING_YET: OnboardingState = {};

/**
 * A shallow merge: a key passed as undefined overwrites what was there, which is how `joiningId`
 * and `failedEmails` are cleared.
 */
function changed(db: AppState, changes: OnboardingState): AppState {
  return { ...db, onboarding: { ...db.onboarding, ...changes } };
}

/** Nothing is sent while a request runs. */
function submit(db: AppState, effects: EffectMap, changes: OnboardingState = {}): EffectMap | undefined {
  // Returning undefined drops both the state change and the effects. "submitting" lasts until a
  // failure event sets "error" or "onboarding/page-opened" clears it, so a page that follows needs
  // that event before it can submit.
  if (db.onboarding?.status === "submitting") return undefined;
  return { db: changed(db, { status: "submitting", ...changes }), ...effects };
}

function failed(error: unknown): readonly AppEvent[] {
  // The state keeps only that the request failed, so the error itself has to be looked at here.
  tellIfSessionEnded(error);
  return [["onboarding/failed"]];
}

regCall("onboarding/store-person", { run: storePerson, failed });
regCall("onboarding/create-workspace", { run: create, failed });
regCall("onboarding/join", { run: join, failed });
regCall("onboarding/store-opt-in", { run: storeOptIn, failed });
regCall("onboarding/finish", { run: finish, failed });
regCall("onboarding/fetch-joinable", {
  run: async () => [["onboarding/joinable-fetched", await fetchJoinableWorkspaces()]],
  // A failed fetch is stored as a value of `joinable` and leaves `status` alone, since the page's
  // own request did not fail.
  failed: () => [["onboarding/joinable-fetched", "failed"]],
});

regSub("onboarding/state", ({ select }) => select((db) => db.onboarding ?? NOTHING_YET));
regSub("onboarding/invitations-count", ({ select }) => {
  const notifications = objectsOfKind(select(ownObjects), "notification");
  return notifications.filter(({ customAttributes: { type } }) => type === "workspace-invite").length;
});
regSub("workspace/brand-details", ({ select }) => select((db) => db.workspaces.brandDetails));
regSub("user/new", ({ select }) => select((db) => db.session.newUser));

// Rebuilds the state from the answers alone, so status, joiningId, joinable and failedEmails of
// the page before are gone. The answers must survive until "workspace-created" reads them.
regEventDb("onboarding/page-opened", (db) => ({ ...db, onboarding: { answers: db.onboarding?.answers } }));
regEventDb("onboarding/failed", (db) => changed(db, { status: "error", joiningId: undefined }));

regEventFx("onboarding/submit-self-segmentation", ({ db }, given) => {
  const { primaryUse, role, companySize } = given;
  // `given` goes whole to storePerson, which uses only the name and the role; the other two
  // answers wait in the state for "workspace-created".
  const effects: EffectMap = {
    "onboarding/store-person": given,
    "analytics/track": ["self-segmentation-submitted", { primaryUse, role, companySize }],
  };
  return submit(db, effects, { answers: { primaryUse, companySize } });
});

// What is listed stays until the answer is there.
regEventFx("onboarding/fetch-joinable", ({ db }) => ({
  db: db.onboarding?.joinable === "failed" ? changed(db, { joinable: undefined }) : db,
  "onboarding/fetch-joinable": true,
}));
regEventDb("onboarding/joinable-fetched", (db, joinable) => changed(db, { joinable }));
regEventFx("onboarding/join", ({ db }, choice) =>
  submit(db, { "onboarding/join": choice }, { joiningId: choice.workspaceId }),
);

// Later fields win: a stored answer of "work" is replaced when the form itself brings primaryUse
// "personal", while companySize comes from the answers unless the form brings one.
regEventFx("workspace-created", ({ db }, workspace) =>
  submit(db, { "onboarding/create-workspace": { ...db.onboarding?.answers, ...workspace } }),
);
regEventFx("workspace/set-logo", (_, logo) => ({ "workspace/set-picture": logo }));

regEventFx("onboarding/invite", ({ db, read }, { emails, variant, discoverable, domain }) => {
  const workspace = read("workspace/current");
  if (!workspace) return undefined;
  const count = emails.length;
  // Handed along with the request, not dispatched here, so the page doesn't move on while the
  // invitations are still being sent.
  const eventsAfter: readonly AppEvent[] = [
    ["onboarding/invites-done"],
    ["analytics/track-event", "members-invited", { count, variant, discoverable }],
  ];
  // Only turned on here: the box starts empty, and the workspace may be open already.
  const discoverableDomain = (discoverable && !isPublicEmailDomain(domain)) || undefined;
  // `discoverableDomain` is true or undefined, never false: a ticked box with a public domain
  // gives (true && false) || undefined, so undefined. "workspace/invites-sent" tests for
  // undefined, and a false would pass there as a domain let in.
  const invitations = { editorId: workspace.editorId, emails, discoverableDomain, eventsAfter };
  return submit(db, { "workspace/invite-members": invitations });
});

regEventFx("onboarding/skip-invite", () => ({
  "analytics/track": ["invite-members-skipped", {}],
  dispatch: ["onboarding/invites-done"],
}));

regEventFx("onboarding/invites-done", ({ db, read }) => {
  const { account } = db.session;
  // Colleagues invite others from the dashboard, and go back there.
  const isDone =
    account?.marketingOptIn !== undefined ||
    (db.route?.name === "invite-members" && isSettled(account, read("workspaces/list")));
  // Someone who owns no workspace and has no marketingOptIn finishes from "invite-members", but
  // goes to "subscribe" from another route.
  return isDone
    ? { "onboarding/finish": { workspaceId: db.workspaces.currentId } }
    : { "router/navigate": { name: "subscribe" } };
});

regEventFx("workspace/invites-sent", ({ db, read }, { invitations: { length: count }, discoverableDomain }) => {
  const isFirstTime = db.route?.name.startsWith("onboarding");
  const sent = { type: "invitations-sent", id: "invitations-sent", timeout: SENT_ALERT_TIMEOUT } as const;
  const workspaceName = read("workspace/current")?.name;
  // With no addresses and the domain let in there is no alert; two addresses, or none with
  // discoverableDomain undefined, give one outside onboarding. The workspaces are reloaded only
  // when discoverableDomain was passed.
  return {
    db: changed(db, { failedEmails: undefined }),
    "dispatch-n": [
      discoverableDomain === undefined ? undefined : ["workspaces/reload"],
      // Where only the domain was let in, nobody was to be invited.
      !isFirstTime && (count > 0 || discoverableDomain === undefined)
        ? ["alerts/show", { ...sent, count, workspaceName }]
        : undefined,
    ],
  };
});

// Only the invitation page shows the failure in its form; from anywhere else the person has gone on.
regEventFx("workspace/invite-members-failed", ({ db }, { emails }) => {
  const message = emails
    ? t("workspace/addresses-refused", { emails: emails.join(", ") })
    : t("workspace/invitations-failed");
  // The state is written whatever the route, and an absent `emails` clears the refusals of the
  // last attempt.
  return {
    db: changed(db, { status: "error", failedEmails: emails }),
    ...(db.route?.name !== "invite-members" && tellFailure(message)),
  };
});

regEventFx("onboarding/set-marketing-opt-in", ({ db }, optIn) => submit(db, { "onboarding/store-opt-in": optIn }));

regEventFx("welcome-screen/action", (_, action) => ({ "analytics/track": ["welcome-screen/action", { action }] }));

/*
 * Reads and writes the person's preferences, each kept as an object of its own under its key.
 * Reading lays the stored values over the defaults, so a key never stored still has a value. A
 * dismissed hint goes through the general setter, which replaces the whole list.
 */
import type { Preferences } from "api/objects";
import { ownObjects } from "app/account/auth";
import { objectsOfKind } from "app/documents/objects/core";
import { regEventFx } from "store/events";
import { regSub } from "store/subs";

const DEFAULTS: Preferences = {
  allowsShareEmails: true,
  allowsAssignmentEmails: true,
  allowsCommentEmails: true,
  slackNotifications: false,
  autoSubscriptions: true,
  workspaceOrder: [],
  dismissedHints: [],
};

regSub("preferences/all", ({ select }) => {
  // A stored value whose type differs from its default's is passed over: a string under
  // "slackNotifications" leaves it false.
  const stored = objectsOfKind(select(ownObjects), "preference").filter(
    ({ id, value }) => typeof value === typeof DEFAULTS[id as keyof Preferences],
  );
  return { ...DEFAULTS, ...Object.fromEntries(stored.map(({ id, value }) => [id, value])) };
});

regEventFx("preferences/set", ({ db }, ...[key, value]) => {
  const { user } = db.session;
  return user && { dispatch: ["objects/set", ["user-vspace", user.userId], ["preference", key, { value }]] };
});

regEventFx("preferences/dismiss-hint", ({ read }, hint) => {
  const { dismissedHints } = read("preferences/all");
  // A hint dismissed twice is written once, so the list gains no duplicate.
  if (dismissedHints.includes(hint)) return undefined;
  return { dispatch: ["preferences/set", "dismissedHints", [...dismissedHints, hint]] };
});

/*
 * Checks how the status of a pull or a push becomes effects, on app states made by hand and
 * without a running store. The functions return their effects as data, so the tests compare
 * objects and nothing is carried out. A table covers the first response to a failure, and the
 * later tests take up the alert over a series of statuses, the follow-up and the indicator.
 */
import type { Keyspace, Workspace } from "api/objects";
import { initialState } from "app/db";
import { type SyncFailure, type SyncKey, type SyncStatus, syncIndicator } from "app/documents/sync/core";
import { followUpEffects, statusChangeEffects, syncErrorEffects } from "app/documents/sync/status";
import type { AppState } from "app/state";
import { expect, test } from "vitest";

const base = initialState();
/**
 * The person is "me" in the one listed workspace. That makes the private space "me" their own, and
 * "other" somebody else's.
 */
const db: AppState = { ...base, workspaces: { ...base.workspaces, byId: { w: { editorId: "me" } as Workspace } } };
const deck: SyncKey = ["document-manager", "d", "push"];
const objects = (...keyspace: Keyspace): SyncKey => ["object-manager", keyspace, "pull"];
const failure = (key: SyncKey, reason: SyncFailure, background?: boolean): SyncStatus => ({
  key,
  status: "error",
  reason,
  background,
});
/**
 * `stop` and `clear` leave out the key and the flags `rescue` and `invalid`: toMatchObject lets
 * these pass unmentioned.
 */
const stop = (code: string) => ({ "sync/stop-manager": { page: { code, action: "reload" } } });
const clear = (code: string, action: string) => ({ "sync/clear-manager": { page: { code, action } } });
const recorded = { dispatch: ["sync/status-changed", expect.anything()] };

// For "forbidden" the key decides: the same reason clears a manager, is merely recorded or signs
// the person out.
test.each<[SyncKey, SyncFailure, object]>([
  [objects("workspace", "w"), "bad-request", stop("sync-bad-request")],
  [deck, "storage-failed", stop("storage-failed")],
  [deck, "unsupported-schema-version", stop("unsupported-schema-version")],
  [deck, "write-delayed", { dispatch: ["error-page/show", { code: "sync-write-delayed", action: "reload" }] }],
  [deck, "storage-invalid", clear("sync-storage-invalid", "reload")],
  [deck, "forbidden", clear("document-access-lost", "dashboard")],
  [
    objects("private-space", "other"),
    "forbidden",
    { "sync/forbidden-private-space": objects("private-space", "other") },
  ],
  [objects("private-space", "me"), "forbidden", clear("keyspace-access-lost", "home")],
  [objects("workspace", "w"), "forbidden", clear("keyspace-access-lost", "home")],
  [objects("document", "d"), "forbidden", recorded],
  [objects("user-vspace", "u"), "forbidden", { dispatch: ["auth/logout"] }],
  [objects("editor", "me"), "server-error", recorded],
])("%j failing with %s", (key, reason, expected) => {
  const effects = syncErrorEffects(db, failure(key, reason));
  expect(effects).toMatchObject(expected);
  // toMatchObject would also accept a further effect beside the expected one. Comparing the keys
  // rules that out.
  expect(Object.keys(effects ?? {})).toEqual(Object.keys(expected));
});

test("a lost right to something that is only being sent in the background, or that went with one's account, brings no error page", () => {
  const deleting: AppState = { ...db, accountSettings: { "account-deletion": "progress" } };
  for (const key of [deck, objects("document", "d"), objects("workspace", "w")]) {
    // The effect does carry `page`, as undefined, which toEqual treats like an absent property.
    const cleared = { "sync/clear-manager": { key } };
    expect(syncErrorEffects(db, failure(key, "forbidden", true))).toEqual(cleared);
    // No background flag this time: the running deletion of the account alone must keep the page
    // away.
    expect(syncErrorEffects(deleting, failure(key, "forbidden"))).toEqual(cleared);
  }
});

test("the alert comes with the first error and goes with the last", () => {
  const other = objects("workspace", "w");
  const statuses: SyncStatus[] = [
    { key: deck, status: "ok" },
    failure(deck, "network"),
    failure(other, "network"),
    failure(deck, "server-error"),
    { key: deck, status: "ok" },
    { key: other, status: "closed" },
  ];
  // The deck isn't stored persistently, which is why the alert says `persistent: false`.
  let state: AppState = { ...db, unstoredManagers: [["document-manager", "d"]] };
  const events = statuses.map((status) => {
    const effects = statusChangeEffects(state, status);
    // An effect without a `db` leaves the state as it was, so the next status meets the errors
    // gathered so far.
    state = effects?.db ?? state;
    const { dispatch, "dispatch-n": list }: { dispatch?: unknown; "dispatch-n"?: readonly unknown[] } = effects ?? {};
    // Takes the first event only. After the last error that is the closing of the alert, though
    // others follow it.
    return dispatch ?? list?.[0];
  });
  const alert = { type: "sync-interrupted", id: "sync-interrupted", reason: "network", persistent: false };
  // In turn: the first "ok" finds no errors; the deck's failure opens the alert; the next two
  // failures find it open; the deck's "ok" leaves the workspace's error; closing the workspace
  // empties the list and takes the alert away.
  expect(events).toEqual([
    undefined,
    ["alerts/show", alert],
    undefined,
    undefined,
    undefined,
    ["alerts/close", "sync-interrupted"],
  ]);
});

test("the next answer opens a page that alone had missed the server", () => {
  // The list of errors is empty here, so this isn't the recovery that closes an alert, but the
  // plain case at the end of statusChangeEffects.
  const behind: AppState = { ...db, page: { ...db.page, failure: "unreachable" } };
  expect(statusChangeEffects(behind, { key: deck, status: "ok" })?.dispatch).toEqual(["page/back-online"]);
});

test("a reload is asked for only where it helps and loses nothing", () => {
  // The same failure is in the state and in the status, as if it had lasted. `changes` is spread
  // last and can take it away again.
  const prompt = (reason: SyncFailure, changes?: Partial<AppState>) =>
    followUpEffects({ ...db, syncErrors: [failure(deck, reason)], ...changes }, failure(deck, reason))?.dispatch;
  expect(prompt("invalid-session")).toEqual(["modal/open", "sync-failed"]);
  expect(prompt("network")).toBeUndefined();
  // The error has gone before the follow-up came.
  expect(prompt("invalid-session", { syncErrors: [] })).toBeUndefined();
  // A reload would mend this error, but lose what the manager hasn't stored.
  expect(prompt("invalid-session", { unstoredManagers: [["document-manager", "d"]] })).toBeUndefined();
});

// A network error reads "offline" even while the browser counts as online. A refusal beside it
// outweighs that, and the missing connection too.
test.each<[SyncFailure[], boolean, string]>([
  [[], true, "ok"],
  [[], false, "offline"],
  [["network"], true, "offline"],
  [["network", "forbidden"], false, "sync-failed"],
])("with the errors %j and online %s the indicator says %s", (reasons, online, state) => {
  expect(
    syncIndicator(
      reasons.map((reason) => failure(deck, reason)),
      online,
    ).state,
  ).toBe(state);
});

// @vitest-environment happy-dom
import type { UserInfo, Workspace } from "api/objects";
import { initialState } from "app/db";
import { identifyPayload, trackPayload } from "app/services/analytics/payloads";
import { directReceivers, type Service, wantedServices } from "app/services/analytics/routing";
import type { Moment } from "app/services/analytics/services/types";
import type { AppState } from "app/state";
import type { Config } from "lib/config";
import { expect, it } from "vitest";

/**
 * The three chat hashes differ so that a test can tell which platform's was sent.
 */
const user = {
  userId: "u",
  name: "Ann",
  email: "ann@vesper.example",
  chatHashes: { web: "w", ios: "i", android: "a" },
} as UserInfo;
const workspace = (workspaceId: string) =>
  ({ workspaceId, name: `Name of ${workspaceId}`, role: "owner", createdAt: 0 }) as Workspace;
/**
 * The current workspace, b, stands in the middle, so its place at the end of the identified groups
 * cannot come from the order given here.
 */
const byId = { a: workspace("a"), b: workspace("b"), c: workspace("c") };

/**
 * Signed in, on an app page and in workspace b unless told otherwise. Whatever is in `own` comes
 * last and replaces whole top-level parts, so a session passed there also takes the user away.
 */
function stateWith(config: Partial<Config>, own?: Partial<AppState>): AppState {
  const db = initialState();
  return {
    ...db,
    config: { ...db.config, tevik_snowplow_tracker_address: "", ...config },
    route: { name: "app", params: {} },
    session: { ...db.session, user },
    workspaces: { ...db.workspaces, byId, currentId: "b" },
    ...own,
  };
}

/**
 * None of the workspaces is a guest's and all have the role "owner", which is where the count of 3
 * in the identify test comes from.
 */
const momentOf = (db: AppState, running: readonly Service[] = [], ownForwarding = false): Moment => ({
  db,
  running: new Set(running),
  ownForwarding,
  sessionId: 1,
  workspaces: Object.values(byId).map((listed) => ({ ...listed, guest: false })),
});

const SEGMENT = { analytics_tracking: true, segment_api_write_key: "key" };

// The first two rows show that a key and the tracking switch are both needed. The last two have
// both and still expect nothing, each because of one thing: the public route or the missing user.
// The order of the services is compared too.
it.each<[string, AppState, string[]]>([
  ["without keys", stateWith({ analytics_tracking: true }), []],
  ["with a key but tracking off", stateWith({ segment_api_write_key: "key" }), []],
  ["with keys", stateWith({ ...SEGMENT, analytics_braze_api_key: "key" }), ["braze", "segment"]],
  ["on a public page", stateWith(SEGMENT, { route: { name: "public-player", params: { documentId: "d" } } }), []],
  ["before signing in", stateWith(SEGMENT, { session: initialState().session }), []],
])("starts the right services %s", (_, db, services) => {
  expect(wantedServices(db)).toEqual(services);
});

it("adds the current workspace only to events that name none", () => {
  const moment = momentOf(stateWith(SEGMENT));
  expect(trackPayload(moment, ["a/b"])).toMatchObject({
    properties: { workspaceName: "Name of b" },
    options: { context: { groupId: "b" } },
  });
  // Workspace c is known, yet its name is not filled in; what matters is that the name of b does
  // not end up on an event about c.
  const named = trackPayload(moment, ["a/b", { workspaceId: "c" }]);
  expect([named.properties.workspaceName, named.options.context.groupId]).toEqual([undefined, "c"]);
});

const withWidget = stateWith(SEGMENT, { supportChat: { connected: true } });

// True means that the app hands the event over itself. The chat also needs a connected widget for
// that: without one, the flag moves only messaging. The collector and the phone's shell have the
// same effect without the flag.
it.each<[string, Moment, { chat: boolean; messaging: boolean }]>([
  ["by default", momentOf(withWidget, ["braze"]), { chat: false, messaging: false }],
  ["with the flag", momentOf(withWidget, ["braze"], true), { chat: true, messaging: true }],
  ["with the flag but no widget", momentOf(stateWith(SEGMENT), ["braze"], true), { chat: false, messaging: true }],
  ["with the collector", momentOf(withWidget, ["braze", "collector"]), { chat: true, messaging: true }],
  ["in the phone's shell", momentOf(stateWith({ "mobile-shell": true }), ["braze"]), { chat: false, messaging: true }],
])("gets an event to the chat and the messaging service by exactly one way %s", (_, moment, direct) => {
  expect(directReceivers(moment, "workspace/joined")).toEqual(direct);
  // Each integration must be the opposite of the direct way. Were both on, the event would arrive
  // twice; were both off, not at all.
  expect(trackPayload(moment, ["workspace/joined"]).options.integrations).toMatchObject({
    Intercom: !direct.chat,
    Appboy: !direct.messaging,
  });
});

it("identifies with the current workspace last, and gives the chat's hash only when the chat is on", () => {
  const identify = (config: Partial<Config>) => identifyPayload(momentOf(stateWith(config)), user);
  expect(identify({}).groups.map(({ id }) => id)).toEqual(["c", "a", "b"]);
  // Without the setting the key has to be absent, not merely false. With it, the hash is "w", the
  // one for the web.
  expect(identify({}).options.integrations).not.toHaveProperty("Intercom");
  expect(identify({ intercom: true }).options.integrations).toMatchObject({
    Intercom: { user_hash: "w", "Workspace Owner": 3 },
  });
});

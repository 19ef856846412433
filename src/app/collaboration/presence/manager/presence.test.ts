/*
 * Runs a presence manager against a fake realtime client and fake timers, and checks both
 * directions: what this window sends, and the state it builds from what others send. `joined`
 * fills the store, registers the manager with the resource proxy and starts it with Ann already
 * present, so helpers that look a manager up by id reach the same one the test holds. The last
 * tests need no manager and hand plain states to `withViewport` and `presenceEvents`.
 */
import { type PresenceState, type PresentUser, presenceEvents, withViewport } from "app/collaboration/presence/core";
import { clearPresenceLater, cursorReporter, presenceResources } from "app/collaboration/presence/manager";
import { createPresenceManager } from "app/collaboration/presence/manager/create";
import { initialState } from "app/db";
import type { EditorState } from "app/editor/db";
import type { AppState } from "app/state";
import { createProxy, holdResources, type Openers } from "lib/resource-proxy";
import { initState } from "store/state";
import { fakeRealtime } from "tests/support/sync";
import { afterEach, beforeEach, expect, test, vi } from "vitest";

const channel = "presence-slide-d-s";
const person = (clientId: string, more?: Partial<PresentUser>) =>
  ({ clientId, displayName: clientId, color: "#112233", ...more }) as PresentUser;
const editor = { currentSlideId: "s", visibleRect: [480, 270, 960, 540] } as Partial<EditorState> as EditorState;
/**
 * Document "d" with current slide "s" has to match the scope given to the manager below; otherwise
 * `putUpdatesHere` would look up another id and quietly send nothing.
 */
const db: AppState = { ...initialState(), document: { id: "d", entities: {} }, editors: { d: editor } };

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

async function joined() {
  const realtime = fakeRealtime("me");
  const onChange = vi.fn<(state: PresenceState) => void>();
  const manager = createPresenceManager(realtime.client, ["slide", ["d", "s"]], { onChange });
  initState(db);
  // The opener returns the ready manager and ignores `autoStart`, so `start` is called by hand
  // afterwards.
  createProxy({ "presence-manager": async () => manager } as Partial<Openers> as Openers);
  await holdResources("test", presenceResources({ documentId: "d", slideId: "s" }));
  manager.start();
  // Ann has to be among the members, because nothing is sent while this window is alone. "me" is
  // in the list too but does not show up in the state's members.
  realtime.emit(channel, "pusher:subscription_succeeded", { members: { me: person("me"), ann: person("ann") } });
  return {
    ...realtime,
    manager,
    state: () => onChange.mock.lastCall?.[0],
    states: () => onChange.mock.calls.map(([state]) => state),
    told: () => realtime.sent.map(({ data }) => data),
  };
}

test("many updates are one message at once and one with the latest; a newcomer is told again", async () => {
  const { manager, emit, told } = await joined();
  // At x = 9 the expression gives undefined, which withdraws `typing`, so the later message is
  // expected to hold the cursor alone.
  for (let x = 0; x < 10; x++) manager.putUpdates({ cursor: [x, 0], typing: x < 9 || undefined });
  vi.advanceTimersByTime(99);
  expect(told()).toEqual([{ cursor: [0, 0], typing: true }]);
  vi.advanceTimersByTime(1000);
  emit(channel, "pusher:member_added", { id: "bob", info: person("bob") });
  expect(told().slice(1)).toEqual([{ cursor: [9, 0] }, { cursor: [9, 0] }]);
});

test("nobody is told while no one else is there, and whoever comes then is", async () => {
  const { manager, emit, told } = await joined();
  emit(channel, "pusher:member_removed", { id: "ann" });
  manager.putUpdates({ cursor: [1, 0] });
  vi.advanceTimersByTime(1000);
  manager.putUpdates({ cursor: [2, 0] });
  expect(told()).toEqual([]);
  emit(channel, "pusher:member_added", { id: "bob", info: person("bob") });
  vi.advanceTimersByTime(100);
  expect(told()).toEqual([{ cursor: [2, 0] }]);
});

test("others can't pose as somebody else, send malformed values or turn time back", async () => {
  const { emit, state } = await joined();
  // Ann's message is taken key by key: `displayName` is not in the schema and "here" is no pair of
  // numbers, so only `typing` gets through.
  emit(
    channel,
    "client-change",
    { eventId: 2, data: { displayName: "The boss", cursor: "here", typing: true } },
    "ann",
  );
  // Event 1 arrives after event 2 from the same sender and is dropped as outdated, so `typing`
  // stays true.
  emit(channel, "client-change", { eventId: 1, data: { typing: false } }, "ann");
  emit(channel, "client-change", { eventId: 1, data: {} }, "stranger");
  emit(channel, "client-change", "noise", "ann");
  expect(state()?.members).toEqual({ ann: person("ann", { typing: true }) });
});

test("whoever joins a call by its link is told who comes, not who was in it", async () => {
  const { manager, emit, states } = await joined();
  manager.putUpdates({ live: true });
  emit(channel, "pusher:member_added", { id: "bob", info: person("bob") });
  // Order matters: Ann turns live while no other member is, which gives no alert; Bob turns live
  // when Ann already is, which gives one.
  for (const id of ["ann", "bob"]) emit(channel, "client-change", { eventId: 1, data: { live: true } }, id);
  // Each state is compared with the one before it; the first has none and is compared with itself,
  // so it shows no change.
  const events = states().flatMap((now, index, all) => presenceEvents(all[index - 1] ?? now, now, false));
  expect(events.filter(Boolean)).toEqual([
    ["alerts/show", expect.objectContaining({ member: person("bob", { live: true }) })],
  ]);
});

test("people vanish when they go, or when the connection does", async () => {
  const { emit, disconnect, state } = await joined();
  emit(channel, "pusher:member_added", { id: "bob", info: person("bob") });
  emit(channel, "pusher:member_removed", { id: "ann" });
  expect(Object.keys(state()?.members ?? {})).toEqual(["bob"]);
  disconnect();
  expect(state()).toEqual({ localData: {}, members: {}, offline: true });
});

test("the pointer is told over the slide, and once when it leaves", async () => {
  const { told } = await joined();
  const report = cursorReporter(() => ({ left: 100, top: 50, width: 1000 }));
  // With left 100, top 50 and width 1000, x is (600 - 100) / 1000 = 0.5 and y becomes -0.05, 0.5,
  // 0.6 and 0.65. The first is outside and untold, the second inside, the third is told as the
  // exit, and the fourth is outside again and untold.
  for (const clientY of [0, 550, 650, 700]) {
    report({ clientX: 600, clientY });
    vi.advanceTimersByTime(100);
  }
  expect(told()).toEqual([{ cursor: [0.5, 0.5] }, { cursor: [0.5, 0.6] }]);
});

test("a key is cleared 5 s after it was last set", async () => {
  const { manager, state } = await joined();
  manager.putUpdates({ blockSelection: ["b"] });
  // Each call restarts the 5000 ms wait, so three rounds of 4999 ms never reach it; the single
  // millisecond after the loop does.
  for (let i = 0; i < 3; i++) {
    clearPresenceLater({ key: "blockSelection", value: ["b"], documentId: "d", slideId: "s" });
    vi.advanceTimersByTime(4999);
  }
  expect(state()?.localData).toEqual({ blockSelection: ["b"] });
  vi.advanceTimersByTime(1);
  expect(state()?.localData).toEqual({});
});

test("the viewport is told in fractions of the slide", () => {
  // The visible rectangle is divided by 1920 across and 1080 down: 480 / 1920 and 270 / 1080 are
  // 0.25, 960 / 1920 and 540 / 1080 are 0.5. The cursor differs, as both its parts are divided by
  // the width.
  expect(withViewport({ db })["presence/viewport"]).toEqual({
    documentId: "d",
    slideId: "s",
    viewport: [0.25, 0.25, 0.5, 0.5],
  });
});

const [ann, bob] = [person("ann", { slideId: "1" }), person("bob")];
const [annLive, bobLive] = [
  { ...ann, live: true },
  { ...bob, live: true },
];
// Columns are the title, the others before, the others now, this window's own situation and the
// expected events.
test.each([
  ["an arrival outside the call", [], [ann], { live: true }, []],
  ["the first in the call", [ann], [annLive], {}, [["popover/open", "live-session/join-hint"]]],
  ["the first in the call, hints off", [], [annLive], { isHintSuppressed: true }, []],
  ["a second in the call", [annLive], [annLive, bobLive], {}, []],
  [
    "an arrival during a call",
    [annLive, bob],
    [annLive, bobLive],
    { live: true },
    [["alerts/show", { type: "live-session/member-joined", member: bobLive, timeout: 4000 }]],
  ],
])(
  "%s",
  (_, before, now, { live, isHintSuppressed = false }: { live?: boolean; isHintSuppressed?: boolean }, expected) => {
    const stateWith = (users: PresentUser[]) => ({
      localData: { live },
      members: Object.fromEntries(users.map((user) => [user.clientId, user])),
    });
    // The result can hold falsy entries for events that do not apply, so they are filtered out
    // before comparing.
    const events: readonly unknown[] = presenceEvents(stateWith(before), stateWith(now), isHintSuppressed);
    expect(events.filter(Boolean)).toEqual(expected);
  },
);

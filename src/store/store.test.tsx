// @vitest-environment happy-dom
import "store/timers";
import { regEventDbIn } from "app/events";
import { request } from "app/services/api-client";
import { t } from "app/services/l10n";
import type { AppState } from "app/state";
import type { IconName } from "components/kit/icon/types";
import { type LogEntry, setAppender } from "lib/logging";
import { act } from "react";
import { createRoot } from "react-dom/client";
import { type EffectMap, regFx } from "store/effects";
import { afterEvent, dispatch, dispatchSync, regEventDb, regEventFx, regInterceptor } from "store/events";
import { getState, initState } from "store/state";
import { readSub, regSub, watchSub } from "store/subs";
import { useSub } from "store/views";
import { afterEach, beforeEach, expect, it, vi } from "vitest";

// Any names would do here; these have arguments that suit the tests.
const NOTE = "window/set-title";
const RESIZE = "app-bar/set-height";

let notes: string[];
let logged: LogEntry[];
/**
 * What the handler of NOTE gives back, by note: `plans.a` holds the effects of [NOTE, "a"]. A note
 * without a plan has no effects.
 */
let plans: Record<string, EffectMap>;
/**
 * `dispatch` merely schedules the handling; moving the fake clock by 0 ms gives the queue its
 * chance to run.
 */
const settled = () => vi.advanceTimersByTimeAsync(0);

// Event handlers live in a module's map and outlast a test. Registering them again under the same
// ids puts back what a test has replaced.
beforeEach(() => {
  vi.useFakeTimers();
  [notes, logged, plans] = [[], [], {}];
  setAppender((entry) => logged.push(entry));
  initState({ online: true, canvas: { width: 100, height: 0 } } as AppState);
  regEventFx(NOTE, (_, note) => {
    if (note === "throw") throw new Error("broken handler");
    notes.push(note);
    return plans[note];
  });
  regEventDb(RESIZE, (db, height) => ({ ...db, canvas: { ...db.canvas, height } }));
  regEventDb("app/set-online", (db, online) => ({ ...db, online }));
  regSub("app-bar/height", ({ select }) => select((db) => db.canvas.height));
});
afterEach(() => void vi.useRealTimers());

it("handles events in order, follow-ups before those already queued, and goes on after a failure", async () => {
  // The follow-up of "a" is handled before "throw", which was queued already, while "queued by a"
  // goes to the end of the queue, behind "b". The undefined entry is skipped.
  plans.a = { dispatch: [NOTE, "queued by a"], "dispatch-after": [[NOTE, "after a"], undefined] };
  for (const note of ["a", "throw", "b"]) dispatch([NOTE, note]);
  expect(notes).toEqual([]);
  await settled();
  expect(notes).toEqual(["a", "after a", "b", "queued by a"]);
  // The one error is that of "throw", which broke before it could leave a note.
  expect(logged.map(({ level }) => level)).toEqual(["error"]);
});

it("applies the state first, and runs the other effects even when one fails", () => {
  regFx("router/navigate-to-path", (path) => {
    notes.push(`${path} ${getState().online}`);
    throw new Error("broken effect");
  });
  const db = { ...getState(), online: false };
  // `db` stands last on purpose: both runs of the effect still see `online` as false, so the state
  // went in before them. The first run's error stops neither `fx` nor the second run.
  plans.a = { "router/navigate-to-path": "/one", fx: [undefined, ["router/navigate-to-path", "/two"]], db };
  dispatchSync([NOTE, "a"]);
  expect(notes).toEqual(["a", "/one false", "/two false"]);
});

it("tells of an untold state with the next change", () => {
  const heights: number[] = [];
  const stop = watchSub("app-bar/height", [], (height) => heights.push(height));
  plans.a = { "db-untold": { ...getState(), canvas: { width: 100, height: 5 } } };
  dispatchSync([NOTE, "a"]);
  // The watcher has heard nothing, yet whoever asks for the state or the subscription gets the new
  // height, 5.
  expect([heights, getState().canvas.height, readSub("app-bar/height")]).toEqual([[], 5, 5]);
  // Changes something else entirely; the announcement that follows brings the height along.
  dispatchSync(["app/set-online", false]);
  expect(heights).toEqual([5]);
  stop();
});

it("refuses a synchronous dispatch inside a handler, whose state would overwrite the inner one's", () => {
  regEventFx("tabs/go-to-dashboard", () => void dispatchSync([RESIZE, 5]));
  // `dispatchSync` lets errors through to its caller, unlike `dispatch`, whose queue logs them and
  // goes on.
  expect(() => dispatchSync(["tabs/go-to-dashboard"])).toThrow("dispatch-after");
});

it("wraps interceptors around the handler, and calls listeners after the effects", () => {
  for (const id of ["outer", "inner"]) {
    // `push` gives the new length, which is at least 1, so the step is handed on unchanged.
    const noting =
      (when: string) =>
      <Step,>(step: Step) =>
        notes.push(`${when} ${id}`) ? step : step;
    regInterceptor({ id, before: noting("before"), after: noting("after") });
  }
  const stop = afterEvent(([id]) => notes.push(id));
  dispatchSync([NOTE, "handler"]);
  stop();
  // Interceptors can be replaced but not taken out. Without `before` and `after` these two leave
  // no notes in later tests.
  for (const id of ["outer", "inner"]) regInterceptor({ id });
  expect(notes).toEqual(["before outer", "before inner", "handler", "after inner", "after outer", NOTE]);
});

it("keeps one interval and one waiting event for each key", async () => {
  const tick = { key: "k", ms: 100, event: [NOTE, "tick"] } as const;
  plans.start = {
    "interval/start": [tick, tick],
    "dispatch-debounce": { key: "d", ms: 150, dispatch: [NOTE, "first"] },
  };
  plans.again = { "dispatch-debounce": { key: "d", ms: 150, dispatch: [NOTE, "second"] } };
  plans.second = { "interval/stop": ["k", "unknown"] };
  // The second `tick` has a key that runs already and adds nothing. "again" replaces "first"
  // before its 150 ms are over. So the interval ticks at 100, "second" comes at 150 and stops it
  // before 200, and the remaining time stays silent. Stopping an unknown key does no harm.
  dispatchSync([NOTE, "start"]);
  dispatchSync([NOTE, "again"]);
  await vi.advanceTimersByTimeAsync(1000);
  expect(notes).toEqual(["start", "again", "tick", "second"]);
});

it("writes a part back where the state before the event had it", () => {
  // Which side is meant depends on the state, and the event below tips it: the width goes from 100
  // to 10, past the limit of 50. Chosen by the new state, the size would land in the height.
  const side = (db: AppState) => (db.canvas.width > 50 ? "width" : "height");
  const place = {
    get: (db: AppState) => db.canvas[side(db)],
    set: (db: AppState, size: number) => ({ ...db, canvas: { ...db.canvas, [side(db)]: size } }),
  };
  regEventDbIn(place)(RESIZE, (size, change) => size + change);
  dispatchSync([RESIZE, -90]);
  expect(getState().canvas).toEqual({ width: 10, height: 0 });
});

it("recomputes a subscription only for what it read last, and keeps an equal result's identity", () => {
  let computed = 0;
  regSub("app/store-urls", ({ select, read }) => {
    computed += 1;
    return { ios: select((db) => db.online) && read("app-bar/height") > 10 ? "large" : "small" };
  });
  const told: unknown[] = [];
  const stop = watchSub("app/store-urls", [], (value) => told.push(value));
  const first = readSub("app/store-urls");
  // The height was read, so this computes a second time. The result is equal, so the old object
  // stays and the watcher isn't told.
  dispatchSync([RESIZE, 5]);
  expect(readSub("app/store-urls")).toBe(first);
  // The third computation: `online` is false, so `&&` stops before the height is read. The resize
  // to 50 that follows therefore computes nothing.
  dispatchSync(["app/set-online", false]);
  dispatchSync([RESIZE, 50]);
  expect([computed, told]).toEqual([3, []]);
  // The fourth computation reads the height again, finds 50 and gives a different result, the
  // first that the watcher hears of.
  dispatchSync(["app/set-online", true]);
  expect(told).toEqual([{ ios: "large" }]);
  stop();
  // Nobody watches or reads any more, so the count stays at 4.
  dispatchSync([RESIZE, 1]);
  expect(computed).toBe(4);
});

it("renders a view once for an event with follow-ups, and not at all for what it doesn't read", () => {
  // React's `act` warns unless this flag is set.
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  regSub("app/offline", ({ select }) => !select((db) => db.online));
  const rendered: string[] = [];
  function Probe() {
    rendered.push(`${useSub("app-bar/height")} ${useSub("app/offline")}`);
    return null;
  }
  const root = createRoot(document.createElement("div"));
  act(() => root.render(<Probe />));
  plans.all = {
    "dispatch-after": [
      [RESIZE, 1],
      ["app/set-online", false],
      [RESIZE, 2],
    ],
  };
  // The three follow-ups belong to one batch, so the height of 1 is never rendered.
  act(() => dispatchSync([NOTE, "all"]));
  // Makes a new state with the same height of 2: the view's values are unchanged, and there is no
  // third render.
  act(() => dispatchSync([RESIZE, 2]));
  act(() => root.unmount());
  expect(rendered).toEqual(["0 false", "2 true"]);
});

it("warns once of a pending name, and calls any other name without a handler an error", async () => {
  const { pending } = await import("store/pending");
  // Takes whichever name is last in the list, so the test doesn't depend on a particular one.
  const event = [pending.events.at(-1)] as never;
  dispatchSync(event);
  dispatchSync(event);
  dispatchSync(["no/such-event"] as never);
  // The second use of the pending name has logged nothing more.
  expect(logged.map(({ level }) => level)).toEqual(["warn", "error"]);
});

/** Never run: `npm run check:types` fails as soon as one of these compiles. */
export function namesOutsideTheTables(): IconName {
  // @ts-expect-error an unknown event
  dispatch(["no/such-event"]);
  // @ts-expect-error a known one with the wrong arguments
  dispatch([RESIZE, "tall"]);
  // @ts-expect-error an unknown subscription
  readSub("no/such-sub");
  // @ts-expect-error an unknown text
  t("no/such-text");
  // @ts-expect-error an unknown endpoint
  void request({ path: "/no-such-endpoint", params: {} });
  // @ts-expect-error an unknown icon
  return "no-such-icon";
}

// @vitest-environment happy-dom
import "modules/features";
import { initialState } from "app/db";
import { globalInterceptors } from "app/services/interceptors";
import { deriveConfig } from "lib/config";
import { type LogEntry, setAppender } from "lib/logging";
import { dispatchSync, regInterceptor } from "store/events";
import { getState, initState } from "store/state";
import { expect, it } from "vitest";

/**
 * The first two, `undoHistory` and `followOwnObjects`, are there in every run, so they are cut off
 * to leave the optional ones.
 */
const idsFor = async (...args: Parameters<typeof globalInterceptors>) =>
  (await globalInterceptors(...args)).map(({ id }) => id).slice(2);
const debugged = initialState(deriveConfig({ debug_interceptors: true, performance_marks: true }, {}));

it("an ordinary run pays for no timing or debugging, and a quiet one for no trace", async () => {
  expect(await idsFor(initialState())).toEqual([]);
  // Timing stays, as it depends on the configuration and not on the dev flag.
  expect(await idsFor({ ...debugged, devFlags: { "quiet-events": true } })).toEqual(["event-timing", "db-diff"]);
});

it("debugging tells what an event changed and what is wrong, and lets the result stand", async () => {
  const entries: LogEntry[] = [];
  setAppender((entry) => entries.push(entry));
  // `dbDiff` looks at the state for `showDbDiffs`, so it has to be set here, before the event is
  // dispatched.
  initState({ ...debugged, logging: { ...debugged.logging, showDbDiffs: true } });
  for (const interceptor of await globalInterceptors(debugged)) regInterceptor(interceptor);

  dispatchSync(["session/set-new-user", true]);
  // The whole list is compared: the trace comes before the handler, the two diffs after it, and a
  // warning from either validation would fail the test. The diffs go down into `session` and show
  // only the key that changed.
  expect(entries.map(({ message }) => message())).toEqual([
    [["session/set-new-user", true]],
    ["only before :", { session: { newUser: false } }],
    ["only after :", { session: { newUser: true } }],
  ]);
  expect(performance.getEntriesByName("Event handler - :session/set-new-user")).toHaveLength(1);

  // These arguments break the event's schema, yet the handler's result must still reach the state.
  dispatchSync(["entities/document-changed", "no id", {}]);
  expect(getState().document?.id).toBe("no id");
  expect(entries.filter(({ level }) => level === "warn").map(({ message }) => message()[0])).toContain(
    'The event "entities/document-changed" is not valid:',
  );
});

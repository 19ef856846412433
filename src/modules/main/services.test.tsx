// @vitest-environment happy-dom
import { apiOverride, applyApiOverride } from "app/services/api-client/override";
import { useSessionRecording } from "components/frame/root/session-recording";
import type { Config } from "lib/config";
import { startExceptionTracking, startTagManager } from "modules/main/services";
import { getState, setState } from "store/state";
import { recordEffects, send, settle, show, startStore } from "tests/support/frame";
import { afterEach, expect, test, vi } from "vitest";

/**
 * Mock factories are hoisted above the imports, so what they return has to be hoisted too. The
 * recorder's `isInitialized` stays false even after `init`, so a single `init` call can't be owed
 * to that answer.
 */
const { bugsnag, recorder } = vi.hoisted(() => ({
  bugsnag: { start: vi.fn() },
  recorder: { isInitialized: () => false, init: vi.fn((_, ready) => ready()), FullStory: vi.fn() },
}));
vi.mock("@bugsnag/browser", () => ({ default: bugsnag }));
vi.mock("@fullstory/browser", () => recorder);

// The hoisted mocks are shared by all tests: without clearing, the calls of one row would count in
// the next.
afterEach(() => {
  vi.restoreAllMocks();
  vi.clearAllMocks();
  localStorage.clear();
});

/**
 * Switches only, no keys: the first row below shows that these alone start nothing.
 */
const allOn = { analytics_tracking: true, exception_tracking: true, intercom: true };
const Recording = () => void useSessionRecording();

/**
 * Replaces the merged flags as a whole, so this flag is the only one left in them.
 */
function setRecordingFlag(enabled: boolean) {
  const db = getState();
  setState({ ...db, featureFlags: { ...db.featureFlags, merged: { "fullstory-integration": { enabled } } } });
}

// No row has a recorder's organisation id, so "recording" is never expected although its flag is
// on.
test.each<[Partial<Config>, string[]]>([
  [allOn, []],
  [{ tag_manager_id: "GTM-1", bugsnag_api_key: "key" }, []],
  [{ ...allOn, tag_manager_id: "GTM-1", platform: "linux" }, []],
  [{ ...allOn, tag_manager_id: "GTM-1" }, ["tags"]],
  [{ ...allOn, bugsnag_api_key: "key" }, ["crashes"]],
])("with %j the services started are %j", async (config, expected) => {
  startStore({}, config);
  // Keeps the script element out of the document, so nothing is fetched, and still counts the
  // attempt.
  const script = vi.spyOn(document.head, "prepend").mockImplementation(() => undefined);
  setRecordingFlag(true);
  startTagManager();
  startExceptionTracking();
  await show(<Recording />);
  // The crash client starts only after its dynamic imports have loaded; checking earlier would
  // find no call.
  await settle(vi.dynamicImportSettled);
  const calls = { tags: script, crashes: bugsnag.start, recording: recorder.init };
  expect(Object.entries(calls).flatMap(([name, call]) => (call.mock.calls.length > 0 ? name : []))).toEqual(expected);
});

test("the recorder starts once, and follows its flag", async () => {
  vi.spyOn(console, "log").mockImplementation(() => undefined);
  startStore({}, { fullstory_org_id: "org" });
  await show(<Recording />);
  const lastCalls: unknown[] = [];
  // `lastCall` stays what it was until another call comes: the first false finds none, and each
  // later change of the flag adds one.
  for (const on of [false, true, false, true]) {
    await settle(() => setRecordingFlag(on));
    await settle(vi.dynamicImportSettled);
    lastCalls.push(recorder.FullStory.mock.lastCall?.[0]);
  }
  expect(lastCalls).toEqual([undefined, "restart", "shutdown", "restart"]);
  expect(recorder.init).toHaveBeenCalledOnce();
});

test("without its chat, support is a mail; no other kind of address is ever opened", async () => {
  startStore({}, { "support-email": "help@ostrel.example" });
  const effects = recordEffects("window/open", "support-chat/call");
  await send(
    ["support/contact", "a & b"],
    ["app/open-url", "file:///etc/passwd"],
    ["app/open-url", "javascript:alert(1)"],
  );
  // The ampersand arrives as %26, so the text can't begin another mail parameter. The `file:` and
  // `javascript:` addresses leave no entry.
  expect(effects).toEqual([["window/open", "mailto:help@ostrel.example?body=a%20%26%20b"]]);
});

// "evilapi.example" ends in the right letters but lacks the dot of a subdomain, and in the row
// with "@" the real host is what follows that sign.
test.each([
  ["dev", "https://eu.api.example", true],
  ["dev", "http://localhost:8077", true],
  ["dev", "https://eu.api.example/", false],
  ["dev", "http://api.example", false],
  ["dev", "https://evilapi.example", false],
  ["dev", "https://api.example@evil.example", false],
  ["prod", "https://eu.api.example", false],
] as const)("on %s the API override %s holds: %s", (group, url, holds) => {
  vi.spyOn(console, "warn").mockImplementation(() => undefined);
  startStore({}, { release_stage_group: group, document_sync_api_endpoint: "https://api.example" });
  applyApiOverride(`?api_override_url=${encodeURIComponent(url)}`);
  expect(apiOverride()).toBe(holds ? url : undefined);
});

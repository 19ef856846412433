// @vitest-environment happy-dom
import type { Alert } from "app/frame/alerts/core";
import { UploadIndicator } from "components/frame/alerts/uploads";
import { Alerts, NamesSummary, useAlertsHeight } from "components/frame/alerts/views";
import type { RouteState } from "lib/router";
import { regEventFx } from "store/events";
import { readSub } from "store/subs";
import { click, find, send, settle, show, startStore } from "tests/support/frame";
import { afterEach, beforeEach, expect, test, vi } from "vitest";

// Only the two timeout functions are replaced, so that the tests can step through alert times
// while dates, intervals and animation frames stay real.
beforeEach(() => void vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] }));
afterEach(() => void vi.useRealTimers());

/**
 * Moves the fake clock on by so many milliseconds and fires the timeouts that fall due on the way,
 * inside settle.
 */
const wait = (ms: number) => settle(() => vi.advanceTimersByTime(ms));
/**
 * The titles come in document order, so comparing them also checks the order of the stack.
 */
const shown = () => [...document.querySelectorAll(".toast-alert-title")].map((title) => title.textContent);
/**
 * Without an id in more, an alert goes by its type, so two such errors count as the same alert.
 * Tests that need two at once give one of them an id.
 */
const error = (message: string, more: { id?: string; timeout?: number } = {}): Alert => ({
  type: "error",
  message,
  ...more,
});
/**
 * A start state in which only the route is set.
 */
const at = (name: string) => ({ route: { name, params: {} } as RouteState });

test("an alert leaves when its time is up or it is closed, and stays otherwise", async () => {
  startStore();
  await show(<Alerts />);
  await send(["alerts/show", error("brief", { id: "a", timeout: 4000 })], ["alerts/show", error("lasting")]);
  // One millisecond before the brief alert is due, so both must still be there.
  await wait(3999);
  expect(shown()).toEqual(["brief", "lasting"]);
  // Far beyond any timeout used here: the alert without one has to be closed by hand.
  await wait(60_000);
  expect(shown()).toEqual(["lasting"]);
  await click(".alert-close-icon");
  expect(document.querySelector(".alerts")).toBeNull();
});

// The first alert is due at 4000 ms. The second replaces it at 3000 and is due at 7000.
test("a second alert with the same id takes the first one's place, and outlives its timer", async () => {
  startStore();
  await show(<Alerts />);
  await send(["alerts/show", error("first", { timeout: 4000 })], ["alerts/show", error("other", { id: "b" })]);
  await wait(3000);
  await send(["alerts/show", error("second", { timeout: 4000 })]);
  // Now at 6000 ms, past the first alert's time. Had its timer survived, it would have closed the
  // second alert, which shares its id.
  await wait(3000);
  expect(shown()).toEqual(["second", "other"]);
  await wait(1000);
  expect(shown()).toEqual(["other"]);
});

// Each row gives the page, the types that remain of the four alerts sent below, and a class the
// stack must have there.
test.each([
  ["dashboard", ["workspace/removed", "error"], "slide-up"],
  ["slide", ["slide-not-found", "group/locked-blocks", "error"], "slide-up"],
  ["reader-slide", ["slide-not-found", "error"], "slide-up"],
  ["player", ["error"], "alerts-player"],
])("on the page %s only %j show", async (page, types, placement) => {
  startStore(at(page));
  await show(<Alerts />);
  const alerts: Alert[] = [
    { type: "workspace/removed", name: "Harbour" },
    { type: "slide-not-found" },
    { type: "group/locked-blocks" },
    error("any"),
  ];
  for (const alert of alerts) await send(["alerts/show", alert]);
  // Alerts that don't suit the page are absent from the queue itself, not merely undrawn.
  expect(readSub("alerts/queue").map(({ type }) => type)).toEqual(types);
  expect(find(".alerts").classList).toContain(placement);
});

test("alerts stay above a bar only while it is there", async () => {
  startStore();
  const Bar = () => <footer ref={useAlertsHeight()} />;
  // The test DOM does no layout, so a rectangle 64 high is supplied. The hook measures as soon as
  // its element is attached, so the stub can go right after the bar is shown.
  const measure = vi.spyOn(HTMLElement.prototype, "getBoundingClientRect").mockReturnValue(new DOMRect(0, 0, 100, 64));
  await show(<Alerts />);
  const bar = await show(<Bar />);
  measure.mockRestore();
  await send(["alerts/show", error("hello")]);
  expect(find(".alerts").style.marginBottom).toBe("64px");
  // Taking the bar away detaches its ref, and the cleanup of useAlertsHeight clears the offset.
  await bar.render(null);
  expect(find(".alerts").style.marginBottom).toBe("");
});

// The empty list, one name, two names and more each have their own wording; the number leaves out
// the name that is shown, so five names give 4.
test.each([
  [[], ""],
  [["Ann"], "<b>Ann</b>"],
  [["Ann", "Bo"], "<b>Ann</b> and one other"],
  [["Ann", "Bo", "Cy", "Di", "Ed"], "<b>Ann</b> and 4 others"],
])("the names %j read %j", async (names, html) => {
  expect((await show(<NamesSummary names={names} />)).element.innerHTML).toBe(html);
});

// Ten seconds is when a ready upload dismisses itself. After a click on the button, the same wait
// must not add a second event.
test.each([true, false])("a finished upload is dismissed once (by hand: %s)", async (byHand) => {
  const events = startStore();
  // A handler without effects, as only the sending of the event is checked.
  regEventFx("upload-indicator/dismiss", () => undefined);
  await show(<UploadIndicator upload={{ id: "v", fileName: "talk.mp4", status: "ready" }} />);
  if (byHand) await click("button");
  await wait(10_000);
  expect(events).toEqual([["upload-indicator/dismiss", "v"]]);
});

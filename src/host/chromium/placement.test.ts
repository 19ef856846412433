/*
 * Drives watchPlacement through two fake sessions and checks in which state and at which bounds a
 * window ends. The first fake keeps a state and throws on the changes that it refuses, so a
 * setState that skipped the detour through normal would fail here. The second answers with
 * whatever bounds the test assigned last.
 */
import { type WindowState, watchPlacement } from "host/chromium/placement";
import type { Session } from "host/chromium/protocol";
import { expect, onTestFinished, test, vi } from "vitest";

const SIZE = { width: 900, height: 600 };

/** Changes the window's state by the browser's rules, its refusals among them. */
function browserWindow(): Session & { state: WindowState } {
  // Leaving full screen with "normal" gives this state back: maximized, fullscreen, normal ends
  // maximized.
  let beforeFullScreen: WindowState = "normal";
  const window = { state: "normal" as WindowState, on: () => {}, send };
  // Each pair is the present state, then the wanted one.
  const refused = ["minimized maximized", "minimized fullscreen", "fullscreen maximized", "fullscreen minimized"];
  async function send(method: string, { bounds }: { bounds?: { windowState?: WindowState } } = {}) {
    const wanted = bounds?.windowState;
    if (method !== "Browser.setWindowBounds" || !wanted) return { bounds: { ...SIZE, windowState: window.state } };
    if (refused.includes(`${window.state} ${wanted}`)) throw new Error("Restore it to normal state first.");
    if (wanted === "fullscreen") beforeFullScreen = window.state;
    window.state = window.state === "fullscreen" && wanted === "normal" ? beforeFullScreen : wanted;
    return {};
  }
  return window as unknown as Session & { state: WindowState };
}

test.each<readonly [steps: readonly WindowState[], end: WindowState]>([
  [["fullscreen", "minimized"], "minimized"],
  [["maximized", "fullscreen", "normal"], "maximized"],
  [["fullscreen", "maximized"], "maximized"],
  [["minimized", "fullscreen"], "fullscreen"],
  [["maximized", "fullscreen", "minimized", "maximized"], "maximized"],
])("a window that goes %j ends %s", async (steps, end) => {
  const window = browserWindow();
  const listener = { onBounds: () => {}, onState: () => {} };
  const placement = await watchPlacement(window, "page", { bounds: SIZE }, listener);
  onTestFinished(placement.stop);
  for (const step of steps) await placement.setState(step);
  expect([window.state, placement.state]).toEqual([end, end]);

  // The second call finds no full screen any more and must change nothing.
  await placement.leaveFullScreen();
  await placement.leaveFullScreen();
  expect(window.state).toBe(end === "fullscreen" ? "normal" : end);
});

test("a window that is maximised comes back to its size, although the new one shows before the new state", async () => {
  const own = { left: 30, top: 40, ...SIZE };
  const whole = { left: 0, top: 0, width: 1600, height: 1000 };
  let bounds: object = own;
  const session = { send: async () => ({ bounds }), on: () => {} } as unknown as Session;
  const onBounds = vi.fn();
  const placement = await watchPlacement(session, "page", { bounds: SIZE }, { onBounds, onState: () => {} });
  // Ends the repeated looks, so that those in the loop decide the order.
  placement.stop();
  // The second look at the same bounds makes them count as at rest. The large ones are seen only
  // once in the normal state, so the maximised look reports 30, 40 again.
  for (const next of [own, own, whole, { ...whole, windowState: "maximized" }]) {
    bounds = next;
    await placement.look();
  }
  expect(onBounds).toHaveBeenLastCalledWith({ x: 30, y: 40, ...SIZE });
});

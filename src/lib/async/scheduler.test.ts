/*
 * Runs the scheduler on fake timers from time 0 and notes each wait. From 1024 ms the time left
 * halves down to 64, which is under the threshold of 100, so the last wait is 0.
 */
import { runAt } from "lib/async/scheduler";
import { expect, test, vi } from "vitest";

test("looks at the clock ever more often, and runs the callback once", () => {
  vi.useFakeTimers({ now: 0 });
  const waits: number[] = [];
  const callback = vi.fn();
  function scheduleFn(run: () => void, ms: number) {
    waits.push(ms);
    return setTimeout(run, ms);
  }
  const waiting = runAt("tick", callback, 1024, { thresholdMs: 100, divisor: 2, scheduleFn });
  expect(waiting.has("tick")).toBe(true);
  vi.runAllTimers();
  expect(waits).toEqual([512, 256, 128, 64, 0]);
  expect([callback.mock.calls.length, waiting.size]).toEqual([1, 0]);
  vi.useRealTimers();
});

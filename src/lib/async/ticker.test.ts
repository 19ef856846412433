/*
 * Drives a ticker of 1000 ms with fake timers through a pause, a late timer and a restart, and
 * compares the counts its listener gets.
 */
import { createTicker } from "lib/async/ticker";
import { afterEach, beforeEach, expect, test, vi } from "vitest";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test("counts the time that it runs, across pauses and late timers, and from 0 after a stop", () => {
  const ticker = createTicker(1000);
  const ticks: number[] = [];
  ticker.watch((count) => ticks.push(count));
  expect([ticker.resume(), ticker.pause(), ticker.stop(), ticker.start(), ticker.start()]).toEqual([
    false,
    false,
    false,
    true,
    false,
  ]);
  vi.advanceTimersByTime(1600);
  ticker.pause();
  vi.advanceTimersByTime(5000);
  ticker.resume();
  // The pause came at 1600 ms, so 400 more complete the second tick.
  vi.advanceTimersByTime(400);
  expect(ticks).toEqual([1, 2]);

  // A window in the background gets its timers late.
  vi.setSystemTime(Date.now() + 60_000);
  // The clock has jumped without firing timers: 2000 + 60000 + 1000 ms make 63 ticks, reported
  // once.
  vi.advanceTimersByTime(1000);
  ticker.stop();
  ticker.start();
  vi.advanceTimersByTime(1000);
  expect(ticks).toEqual([1, 2, 63, 1]);
});

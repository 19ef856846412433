// @vitest-environment happy-dom
import { acquire, acquireWithRetry } from "lib/storage/locking/fast-mutex";
import { afterEach, expect, test, vi } from "vitest";

afterEach(() => vi.useRealTimers());

test("one holder at a time; whoever waits gets it after the release", async () => {
  vi.useFakeTimers();
  const release = await acquire("deck");
  // The lock isn't reentrant: even the window that holds it is refused.
  expect(await acquire("deck")).toBeUndefined();
  const granted = vi.fn();
  void acquireWithRetry("deck").promise.then(granted);
  await vi.advanceTimersByTimeAsync(1000);
  expect(granted).not.toHaveBeenCalled();
  release?.();
  // Attempts come 100 ms apart, so one more interval is enough.
  await vi.advanceTimersByTimeAsync(100);
  expect(granted).toHaveBeenCalledWith(expect.any(Function));
});

// Silence is the time in ms since the holder last registered, and 180,000 is the limit: 1000 still
// counts as alive, 600,000 doesn't. Without a registration the time reads as 0, which is long
// past.
test.each([
  ["is alive", 1000, false],
  ["has crashed", 600_000, true],
  ["was closed", undefined, true],
])("the lock of a window that %s", async (name, silence, isFree) => {
  localStorage.setItem(`ostrel-mutex-B-${name}`, `thread that ${name}`);
  if (silence) localStorage.setItem(`thread that ${name}`, String(Date.now() - silence));
  expect((await acquire(name)) !== undefined).toBe(isFree);
});

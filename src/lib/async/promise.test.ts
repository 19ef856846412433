/*
 * Tries out retries, repetition, time limits and the task queue on a fake clock that starts at 0,
 * so long waits take no real time and Date.now() gives exact figures. Most tests hand their
 * promises to outcomes, which runs all timers and gives results and failures in one list.
 */
import { delay, repeatedly, retry, withAbortSignalTimeout } from "lib/async/promise";
import { createQueue } from "lib/async/task-queue";
import { afterEach, beforeEach, expect, it, vi } from "vitest";

beforeEach(() => void vi.useFakeTimers({ now: 0 }));
afterEach(() => void vi.useRealTimers());

async function outcomes(promises: readonly Promise<unknown>[]) {
  // Failures are caught before the clock moves, so none goes unhandled. An error's data.reason,
  // such as "queue-full", goes before its message.
  const all = Promise.all(promises.map((promise) => promise.catch((error) => error.data?.reason ?? error.message)));
  await vi.runAllTimersAsync();
  return all;
}

it("retries with growing waits up to the limit, then fails with the last error", async () => {
  const times: number[] = [];
  // push gives the new length, so each error carries the number of its try.
  const { promise } = retry(() => Promise.reject(new Error(`try ${times.push(Date.now())}`)), {
    maxTries: 5,
    maxDelay: 5000,
  });
  expect(await outcomes([promise])).toEqual(["try 5"]);
  // The waits double from 1000 to 2000 and 4000; the next would be 8000, but maxDelay makes it
  // 5000.
  expect(times).toEqual([0, 1000, 3000, 7000, 12_000]);
});

it("gives up at once on an error that isn't worth a retry, and stops in the middle of a wait", async () => {
  const run = vi.fn(() => Promise.reject(new Error("no")));
  const stopped = retry(run);
  await vi.advanceTimersByTimeAsync(10);
  stopped.stop();
  // Stopping resolves with undefined instead of failing. Each of the two ran once, and the clock
  // stays at 10 because no wait is left.
  expect(await outcomes([stopped.promise, retry(run, { retry: () => false }).promise])).toEqual([undefined, "no"]);
  expect([run.mock.calls.length, Date.now()]).toEqual([2, 10]);
});

it("tries again at once when it is hurried", async () => {
  // Only the first call fails; the second gives its own time, which is 10 when hurried.
  const hurried = retry(vi.fn(Date.now).mockImplementationOnce(() => Promise.reject(new Error("no")) as never));
  await vi.advanceTimersByTimeAsync(10);
  hurried.hurry();
  expect(await outcomes([hurried.promise])).toEqual([10]);
});

it("doesn't count failed calls when repeating", async () => {
  let calls = 0;
  // Calls 1, 3 and 5 succeed, 2 and 4 fail: three that count take five.
  await outcomes([repeatedly(() => (++calls % 2 ? calls : Promise.reject(new Error("odd"))), { maxCalls: 3 }).promise]);
  expect(calls).toBe(5);
});

it("aborts what runs out of time", async () => {
  const aborted = vi.fn();
  // This promise never settles by itself, so only the default limit of 60 seconds can end it.
  const late = withAbortSignalTimeout((signal) => new Promise(() => signal.addEventListener("abort", aborted)));
  expect(await outcomes([late])).toEqual(["timeout"]);
  expect([aborted.mock.calls.length, Date.now()]).toEqual([1, 60_000]);
});

const slowly = (name: string) => () => delay(10).then(() => `${name} at ${Date.now()}`);

it("lets the newest waiting task displace the one before", async () => {
  // "a" starts at once, "b" takes the only waiting place and loses it to "c", which starts when
  // "a" ends at 10.
  const queue = createQueue({ maxSize: 1 });
  expect(await outcomes(["a", "b", "c"].map((name) => queue.enqueue(slowly(name))))).toEqual([
    "a at 10",
    "queue-full",
    "c at 20",
  ]);
});

it("starts tasks by priority, equal ones in order, a few at a time", async () => {
  const queue = createQueue({ order: "priority", concurrency: 2 });
  const priorities = ["low", "low", "low", "medium", "high", "medium"] as const;
  const done = await outcomes(priorities.map((priority) => queue.enqueue(slowly(priority), priority)));
  // Listed as enqueued, not as finished. The first two start before anything better arrives; at 10
  // "high" and the first "medium" follow, at 20 the other "medium" and the last "low".
  expect(done).toEqual(["low at 10", "low at 10", "low at 30", "medium at 20", "high at 20", "medium at 30"]);
});

it("skips everything after a failure when told to", async () => {
  // The second task waits behind the first and is refused without having run.
  const queue = createQueue({ continueOnError: false });
  const tasks = [() => Promise.reject(new Error("disk")), slowly("never")];
  expect(await outcomes(tasks.map((task) => queue.enqueue(task)))).toEqual(["disk", "queue-failed"]);
});

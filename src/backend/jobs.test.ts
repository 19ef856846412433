/*
 * Checks the job runner on an in-memory backend whose clock stands still until a test moves it.
 * Each test schedules a job that records when and with what payload it ran, advances the timers
 * and compares the record.
 */
import { type Job, JobRunner, jobs, scheduleJob } from "backend/jobs";
import { backendInMemory } from "backend/testing";
import { afterEach, beforeEach, expect, test, vi } from "vitest";

beforeEach(() => {
  vi.useFakeTimers({ now: 0 });
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

function setUp(work: (payload: number) => void | Promise<void> = () => undefined) {
  const runs: [time: number, payload: number][] = [];
  const job: Job<number> = {
    kind: "test",
    run(_, payload) {
      runs.push([Date.now(), payload]);
      return work(payload);
    },
  };
  const backend = backendInMemory([jobs, { jobs: [job] }]);
  backend.jobs.start(backend);
  return { backend, job, runs };
}

// Payloads are asked for at 0, 800, 1600, 2400 and 3200. With a limit of 2500, the third asking
// would be due at 2600 but is held at 2500, when payload 3 runs. Without one, the first due time
// of 1000 stays, and payload 1 runs.
test.each([
  [
    "put off, but not beyond its latest time",
    2500,
    [
      [2500, 3],
      [4200, 4],
    ],
  ],
  [
    "not put off without one",
    undefined,
    [
      [1000, 1],
      [2600, 3],
      [4200, 4],
    ],
  ],
])("a job that is asked for again is %s", async (_, atLatest, expected) => {
  const { backend, job, runs } = setUp();
  for (const payload of [0, 1, 2, 3, 4]) {
    scheduleJob(backend, job, payload, { key: "deck", delay: 1000, atLatest });
    await vi.advanceTimersByTimeAsync(800);
  }
  await vi.runAllTimersAsync();
  expect(runs).toEqual(expected);
});

test("a job goes with a cause that fails", async () => {
  const { backend, job, runs } = setUp();
  expect(() =>
    backend.db.transaction(() => {
      scheduleJob(backend, job, 1);
      throw new Error("The cause fails");
    }),
  ).toThrow();
  await vi.runAllTimersAsync();
  expect(runs).toEqual([]);
});

test("jobs that waited or ran when the backend died go on at the next start", async () => {
  const { backend, job, runs } = setUp(() => new Promise(() => undefined));
  scheduleJob(backend, job, 1);
  scheduleJob(backend, job, 2, { delay: 500 });
  await vi.advanceTimersByTimeAsync(100);
  backend.jobs.stop();
  // It takes a new runner, because the old one still counts job 1 as running and would skip it.
  const next = { ...backend, jobs: new JobRunner() };
  next.jobs.start(next);
  await vi.runAllTimersAsync();
  expect(runs.map(([, payload]) => payload)).toEqual([1, 1, 2]);
});

test("a job that fails is tried again, and one asked for while it runs runs once more", async () => {
  vi.spyOn(console, "error").mockImplementation(() => undefined);
  const work = vi
    .fn(() => new Promise<void>((resolve) => setTimeout(resolve, 300)))
    .mockRejectedValueOnce(new Error("Busy"));
  const { backend, job, runs } = setUp(work);
  scheduleJob(backend, job, 1, { key: "video" });
  // The failure at 0 puts the retry at 1000, and that run lasts until 1300. The asking at 1100
  // falls into it and raises the row's revision, so the row survives the finish and runs with
  // payload 2.
  await vi.advanceTimersByTimeAsync(1100);
  scheduleJob(backend, job, 2, { key: "video" });
  await vi.runAllTimersAsync();
  expect(runs.map(([, payload]) => payload)).toEqual([1, 1, 2]);
  expect(backend.db.all("SELECT * FROM jobs")).toEqual([]);
});

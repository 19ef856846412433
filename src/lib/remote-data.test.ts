/*
 * Runs the remote data manager against a memory store and a simulated IndexedDB, which this import
 * puts in place globally. `watcher` records the entries that one subscriber hears, and the tests
 * compare the last of them with counted, aborted or failing fetches. The last test shares one
 * database among its visits, so their order matters.
 */
import "fake-indexeddb/auto";
import { createRemoteDataManager, type RemoteDataEntry } from "lib/remote-data";
import { idbStore } from "lib/storage/keyval/idb";
import { memoryStore } from "lib/storage/keyval/memory";
import { afterEach, expect, test, vi } from "vitest";

/**
 * Hoisted along with `vi.mock`, whose factory may run before ordinary constants exist. `tryLock`
 * reads `isFree` at each call, so a test can change it midway.
 */
const lock = vi.hoisted(() => ({ isFree: true }));
vi.mock("lib/storage/locking", () => ({ tryLock: async () => (lock.isFree ? () => {} : undefined) }));

afterEach(() => vi.useRealTimers());

function watcher() {
  const seen: RemoteDataEntry<number>[] = [];
  return { onChange: (entry: RemoteDataEntry<number>) => seen.push(entry), last: () => seen.at(-1) };
}

test("subscribers share fetches; a key is refreshed while it has some, and fetched again when stale", async () => {
  vi.useFakeTimers();
  let fetches = 0;
  const query = { key: ["planet", 2], fetch: async () => ++fetches };
  const manager = createRemoteDataManager({ kv: memoryStore() });
  const [a, b] = [watcher(), watcher()];
  const stops = [manager.subscribe(query, a.onChange), manager.subscribe(query, b.onChange)];
  // The first fetch ran on subscribing and the second runs at 30000 ms, each for both subscribers,
  // hence 2 and not 4.
  await vi.advanceTimersByTimeAsync(30_000);
  expect([a.last(), b.last()]).toMatchObject([{ state: "ready", data: 2 }, { data: 2 }]);

  for (const stop of stops) stop();
  // The value dates from the second fetch: at an age of 59000 ms it is within the 60000 allowed,
  // and 2000 ms later, at 61000, it no longer is.
  await vi.advanceTimersByTimeAsync(59_000);
  manager.subscribe(query, a.onChange)();
  expect(fetches).toBe(2);
  await vi.advanceTimersByTimeAsync(2000);
  manager.subscribe(query, a.onChange);
  expect(fetches).toBe(3);
});

test("a fetch that nobody waits for any more is given up, and made anew for whoever asks next", async () => {
  const signals: AbortSignal[] = [];
  const fetch = (signal: AbortSignal) =>
    new Promise<number>((resolve, reject) => {
      signals.push(signal);
      signal.addEventListener("abort", () => reject(signal.reason));
      // Only the second fetch ever answers, so joining the abandoned first one would let the wait
      // below time out.
      if (signals.length === 2) setTimeout(() => resolve(2));
    });
  const manager = createRemoteDataManager({ kv: memoryStore() });
  const [first, second] = [watcher(), watcher()];
  manager.subscribe({ key: ["far"], fetch }, first.onChange)();
  manager.subscribe({ key: ["far"], fetch }, second.onChange);
  await vi.waitFor(() => expect(second.last()).toMatchObject({ state: "ready", data: 2 }));
  expect([signals.map(({ aborted }) => aborted), first.last()?.state]).toEqual([[true, false], "pending"]);
});

test("a new window shows the last known value, also when its own fetch fails; only the lock's holder writes", async () => {
  async function visit(fetch: () => Promise<number>, expected: Partial<RemoteDataEntry<number>>) {
    const kv = idbStore("kv", "values");
    // A store that is closed before it has opened would still be there for the next visit, with its lock.
    await kv.get("");
    const manager = createRemoteDataManager({ kv });
    const { onChange, last } = watcher();
    manager.subscribe({ key: ["k"], fetch }, onChange);
    await vi.waitFor(() => expect(last()).toMatchObject(expected));
    await manager.close();
  }
  await visit(async () => 1, { data: 1 });
  lock.isFree = false;
  await visit(async () => 2, { data: 2 });
  // Data 1 and not 2: the second visit showed its 2 but, without the lock, did not store it.
  await visit(() => Promise.reject("offline"), { state: "error", error: "offline", data: 1 });
});

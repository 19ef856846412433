/*
 * Runs crates against a simulated disk that several windows can share, with a hook to delay or
 * fail writes. What was stored is judged by opening a further window on the same disk, not by the
 * crate that wrote it.
 */
import { createCrate, type Persister } from "lib/storage/crate";
import { Disk, gate, settle } from "tests/support/sync";
import { afterEach, expect, test, vi } from "vitest";

type Data = { readonly log: ReadonlyMap<number, string>; readonly notes: ReadonlyMap<string, string> };

/**
 * Only `log` may be written by all windows; the last test depends on `notes` being left out.
 */
async function opened(persister?: Persister, writeTimeout?: number) {
  const crate = createCrate<Data>({
    path: ["test"],
    kinds: { log: "sorted-map", notes: "map" },
    writtenByAll: ["log"],
    persister,
    writeTimeout,
  });
  await crate.open();
  return crate;
}
const line = (k: number) => ({ id: "log", opType: "assoc", k, v: `line ${k}` }) as const;
const note = (k: string) => ({ id: "notes", opType: "assoc", k, v: k }) as const;
const keysOn = async (disk: Disk) =>
  Object.values((await opened(disk.window())).data.get()).map((map) => [...map.keys()]);

afterEach(() => vi.useRealTimers());

test("changes show at once and are all written before it has closed; a sorted map stays sorted", async () => {
  const disk = new Disk();
  const crate = await opened(disk.window(settle));
  // Changes apply in order, so 5 is gone again after "empty", while 10 and 9 stay. Nothing is
  // awaited here, which leaves it to `close` to wait for the writes.
  void crate.transact([line(5), { id: "log", opType: "empty" }, line(10), line(9)]);
  void crate.transact([line(2), note("a"), { id: "notes", opType: "dissoc", k: "absent" }]);
  expect([...crate.data.get().log.keys()]).toEqual([2, 9, 10]);
  await crate.close();
  expect(await keysOn(disk)).toEqual([[2, 9, 10], ["a"]]);
});

test("after a failed write nothing more is written, and it goes on in memory", async () => {
  const disk = new Disk();
  const full = new Error("The disk is full");
  const crate = await opened(disk.window(vi.fn().mockRejectedValueOnce(full)));
  const errors = vi.fn();
  crate.listen("write-error", errors);
  await expect(crate.transact([line(1)])).rejects.toBe(full);
  await expect(crate.transact([line(2)])).rejects.toThrow("Skipping task");
  // The listener hears of the first failure only, though both calls reject; memory has both lines
  // and the disk none.
  expect([errors.mock.calls, crate.data.get().log.size, await keysOn(disk)]).toEqual([[[full]], 2, [[], []]]);
});

test("a slow write is told of and goes on", async () => {
  vi.useFakeTimers();
  const slow = gate();
  const crate = await opened(
    new Disk().window(() => slow.promise),
    500,
  );
  const delays = vi.fn();
  crate.listen("write-delay", delays);
  const writes = [crate.transact([line(1), line(2)]), crate.transact([line(3)])];
  // Reaches the time limit exactly, with the gate still shut.
  await vi.advanceTimersByTimeAsync(500);
  expect(delays.mock.calls).toEqual([[{ queued: 2, batchSizes: [2], durations: [500] }]]);
  slow.open();
  await Promise.all(writes);
});

test("a second window writes only what all may write", async () => {
  const disk = new Disk();
  await opened(disk.window());
  // The first window is never closed, so this one opens as "read-only".
  const second = await opened(disk.window());
  await second.transact([line(1), note("a")]);
  expect([second.accessMode, await keysOn(disk)]).toEqual(["read-only", [[1], []]]);
});

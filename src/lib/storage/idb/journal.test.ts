// @vitest-environment happy-dom
import { type CrateOp, createCrate, type Persister } from "lib/storage/crate";
import { deleteJournals, openJournal } from "lib/storage/idb/journal";
import { Disk, gate, settle } from "tests/support/sync";
import { afterEach, expect, onTestFinished, test } from "vitest";

/**
 * One structure for each case: `copy` is not journaled, `shared` is journaled and written by all
 * windows, `own` is journaled but written only with read-write access.
 */
type Data = Record<"copy" | "shared" | "own", ReadonlyMap<string, unknown>>;

const put = (id: keyof Data, k: string, v: unknown = k): CrateOp<Data> => ({ id, opType: "assoc", k, v });

async function opened(disk: Persister) {
  // The same database and path each time, so a journal finds what earlier ones left. It looks only
  // once, when it is opened.
  const journal = openJournal("db", "path", () => true);
  onTestFinished(journal.close);
  const crate = createCrate<Data>({
    path: ["test"],
    kinds: { copy: "map", shared: "map", own: "map" },
    writtenByAll: ["shared"],
    journaled: ["shared", "own"],
    persister: { ...disk, open: async (path) => ({ ...(await disk.open(path)), journal }) },
  });
  await crate.open();
  // Opening starts the writes that were left but doesn't wait for them.
  await settle();
  return { crate, journal };
}

/** A window goes away before any of these has been written. */
async function leaveUnwritten(disk: Disk, ...writes: readonly (readonly CrateOp<Data>[])[]): Promise<void> {
  // Nobody keeps the gate, so nothing can open it.
  const stalled = disk.window(() => gate().promise);
  const { crate, journal } = await opened(stalled);
  for (const ops of writes) void crate.transact(ops);
  // Until this event the journal holds its notes in memory only; now it puts them into the local
  // storage.
  dispatchEvent(new Event("pagehide"));
  journal.close();
  stalled.kill();
}

/**
 * Opening applies what was left in memory too, and closing waits for its write. The result lists
 * copy, shared and own, in the order of `kinds`.
 */
async function contentOf(disk: Disk) {
  const { crate } = await opened(disk.window());
  await crate.close();
  return Object.values(crate.data.get()).map((structure) => Object.fromEntries(structure));
}

afterEach(() => localStorage.clear());

test("the next window finishes the writes of one's own work, in their order, and never half a write", async () => {
  const disk = new Disk();
  // The second write touches `copy`, so it is not journaled at all, and its dissoc of "a" is lost
  // with it. The first and third are replayed in order: "b" is set and removed again, "c" and "a"
  // remain.
  await leaveUnwritten(
    disk,
    [put("own", "a", new Set([1])), put("shared", "b"), put("shared", "c")],
    [put("copy", "pulled"), { id: "own", opType: "dissoc", k: "a" }],
    [{ id: "shared", opType: "dissoc", k: "b" }],
  );
  // The first window finishes the writes and drops the entry, so what the second one shows must
  // come from the disk.
  await contentOf(disk);
  expect([localStorage.length, await contentOf(disk)]).toEqual([0, [{}, { c: "c" }, { a: new Set([1]) }]]);
});

test("what a second window may not write waits for one that may", async () => {
  const disk = new Disk();
  await leaveUnwritten(disk, [put("own", "a")]);
  // While this one holds the write access, the next window may not write `own` and therefore
  // leaves the entry in place.
  const writer = await disk.window().open("");
  await contentOf(disk);
  writer.close();
  expect(await contentOf(disk)).toEqual([{}, {}, { a: "a" }]);
});

test("nothing is left of finished writes, nor of a deleted database", async () => {
  const disk = new Disk();
  await leaveUnwritten(disk, [put("own", "deleted")]);
  deleteJournals("db");
  await (await opened(disk.window())).crate.transact([put("own", "written")]);
  // The finished write has left the journal's notes, and saving an empty list removes the key
  // rather than storing it.
  dispatchEvent(new Event("pagehide"));
  expect([localStorage.length, await contentOf(disk)]).toEqual([0, [{}, {}, { written: "written" }]]);
});

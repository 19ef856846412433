/*
 * Runs the persister through real crates on an in-memory IndexedDB. Most cases write with one
 * crate and then open another on the same path, so that what they compare has come from the
 * database. Window locks and time measurement are replaced, which lets a test play another window
 * by adding a lock's name to the set.
 */
import "fake-indexeddb/auto";
import { openWithMigration } from "app/documents/idb/migration";
import { createIdbPersister, type PersisterOptions } from "app/documents/idb/persister";
import { openDB } from "idb";
import { createCrate } from "lib/storage/crate";
import { databaseNames, deleteDb } from "lib/storage/idb";
import { settle } from "tests/support/sync";
import { expect, test, vi } from "vitest";

/**
 * Mock factories are moved above the imports, so the set they share has to be hoisted as well.
 */
const locks = vi.hoisted(() => new Set<string>());
vi.mock("app/services/performance", () => ({
  measureIdbGetAll: (_store: string, _range: unknown, read: unknown) => read,
}));
vi.mock("lib/storage/locking", () => ({
  // Gives undefined when the lock is taken; otherwise takes it and returns the function that
  // releases it.
  tryLock: async (name: string) => (locks.has(name) ? undefined : locks.add(name) && (() => locks.delete(name))),
}));

const stores = ["a", "b"];

async function opened(name: string, path: string, options: Partial<PersisterOptions> = {}) {
  const persister = createIdbPersister({ name, stores, ...options });
  const crate = createCrate<Record<"a" | "b", ReadonlyMap<string, unknown>>>({
    path: [path],
    kinds: { a: "map", b: "map" },
    persister,
  });
  const errors: Error[] = [];
  // Collects failures of the crate, so that a test can also check that there were none.
  crate.listen("write-error", (error) => errors.push(error));
  await crate.open();
  const put = (k: string, v: unknown) => crate.transact([{ id: "a", opType: "assoc", k, v }]);
  return { crate, errors, put, content: () => Object.fromEntries(crate.data.get().a) };
}

test.each([1, 2] as const)(
  "layout %i keeps the crates of one database apart, and a batch in its order",
  async (layout) => {
    const open = (path: string) => opened(`layout-${layout}`, path, { layout });
    // "x" is the beginning of "xy": a careless key range for the first would take in the records
    // of the second.
    const [one, other] = [await open("x"), await open("xy")];
    await Promise.all([one.put("old", 1), other.put("kept", { permissions: new Set(["document:read"]) })]);
    // The order matters: emptying last would lose "new", and deleting "gone" before it was written
    // would keep it.
    await one.crate.transact([
      { id: "a", opType: "empty" },
      { id: "a", opType: "assoc", k: "new", v: 2 },
      { id: "a", opType: "assoc", k: "gone", v: 3 },
      { id: "a", opType: "dissoc", k: "gone" },
    ]);
    expect((await open("x")).content()).toEqual({ new: 2 });
    expect((await open("xy")).content()).toEqual({ kept: { permissions: new Set(["document:read"]) } });
  },
);

test.each([1, 2] as const)("layout %i gives back more records than are read at a time", async (layout) => {
  const open = (path: string) => opened(`pages-${layout}`, path, { layout });
  // Twice the page size of 500, so the second page is full as well, and only an empty third one
  // shows the end.
  const entries = Array.from({ length: 1000 }, (_, index) => [`entry ${index}`, index] as const);
  const { crate } = await open("x");
  await crate.transact(entries.map(([k, v]) => ({ id: "a", opType: "assoc", k, v })));
  await (await open("xy")).put("other", 0);
  expect((await open("x")).content()).toEqual(Object.fromEntries(entries));
});

test("a batch that takes several turns is still written whole or not at all", async () => {
  let now = 0;
  // Each look at the clock moves it on by 10 ms, more than the 4 ms of a slice, so the writing
  // pauses after every op.
  const clock = vi.spyOn(performance, "now").mockImplementation(() => (now += 10));
  const batch = (...values: unknown[]) => values.map((v, k) => ({ id: "a", opType: "assoc", k: `${k}`, v }) as const);
  const { crate } = await opened("long", "x");
  await crate.transact(batch(1, 2, 3));
  // A function can't be encoded. By then 4 and 5 have been handed over, and the abort has to take
  // them back.
  await expect(crate.transact(batch(4, 5, () => "nothing to store"))).rejects.toThrow();
  clock.mockRestore();
  expect((await opened("long", "x")).content()).toEqual({ 0: 1, 1: 2, 2: 3 });
});

test("a database of the older layout is taken over, once", async () => {
  for (const path of ["x", "y"]) {
    const old = await opened("old", path, { layout: 1 });
    await old.put("k", path);
    await old.crate.close();
  }
  const open = openWithMigration({ oldName: "old", stores });
  expect((await opened("new", "y", { open })).content()).toEqual({ k: "y" });
  // The new key is the crate's path, a line feed and the record's encoded key; the record itself
  // no longer names its path.
  expect(await (await openDB("new")).get("a", '["x"]\n["~#\'","k"]')).toEqual({ k: '["~#\'","k"]', v: '["~#\'","x"]' });
  expect(await databaseNames()).not.toContain("old");
});

test("all stores of a window share its lock, which goes with the last; a refused window asks again", async () => {
  // As if another window held the database.
  locks.add("idb-lock-shared");
  const refused = await opened("shared", "x");
  locks.delete("idb-lock-shared");
  const later = [await opened("shared", "y"), await opened("shared", "z")];
  const crates = [refused, ...later].map(({ crate }) => crate);
  // The lock is free again by now, but the crate that was refused stays read-only; only those
  // opened later may write.
  expect(crates.map(({ accessMode }) => accessMode)).toEqual(["read-only", "read-write", "read-write"]);
  for (const crate of crates) {
    // Checked before each close, the last one included: closing some of the crates must not
    // release the lock.
    expect(locks).toContain("idb-lock-shared");
    await crate.close();
  }
  expect((await opened("shared", "x")).crate.accessMode).toBe("read-write");
});

test("a damaged structure is reported as invalid, and the others are still read", async () => {
  await (await opened("damaged", "x")).put("unsent", "work");
  // The key lies within the range of crate "x", so loading finds the record, but "[" is no
  // complete JSON.
  await (await openDB("damaged")).put("b", { k: "[", v: "[" }, '["x"]\n[');
  const { errors, content } = await opened("damaged", "x");
  expect([errors, content()]).toMatchObject([[{ data: { reason: "storage-invalid" } }], { unsent: "work" }]);
});

test("deleting a database that is in use is no failure of its users", async () => {
  const { put, errors } = await opened("doomed", "x");
  await deleteDb("doomed");
  // This crate still holds its closed connection. The write has to end quietly, without an error
  // and without making the database anew.
  await put("late", 1);
  await settle();
  expect([errors, (await databaseNames()).includes("doomed")]).toEqual([[], false]);
});

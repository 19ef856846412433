/*
 * Tests `createIndex` with a map alone, with map and reduce, and with a composite of both. Each
 * test passes `update` just the objects that change, then checks the value, the number of
 * reductions or the identity of the result.
 */
import { createIndex, type IndexDefinition } from "lib/collections/object-index";
import { expect, test, vi } from "vitest";

type Item = { readonly key?: string; readonly n: number };
const byKey: IndexDefinition<Item, number> = { map: (_, { key, n }) => (key ? [[key, n]] : []) };
const add = (values: readonly number[]) => values.reduce((a, b) => a + b);

test("the last emission of a key counts, and the one before it when that goes", () => {
  const index = createIndex(byKey, { a: { key: "k", n: 1 }, b: { key: "k", n: 2 }, c: { key: "other", n: 3 } });
  // Updating a emits its pair anew, after that of b, so 1 replaces 2.
  expect(index.update({ a: { key: "k", n: 1 } })).toEqual({ k: 1, other: 3 });
  expect(index.update({ a: { n: 1 }, c: { key: "moved", n: 3 } })).toEqual({ k: 2, moved: 3 });
});

test("a change costs one reduction for each level", () => {
  const reduce = vi.fn(add);
  const items = Object.fromEntries(Array.from({ length: 1023 }, (_, i) => [`id${i}`, { key: "k", n: 1 }]));
  const index = createIndex({ ...byKey, reduce }, items);
  // Building the index has already called `reduce`; the count below is for the update alone.
  reduce.mockClear();
  expect(index.update({ id500: { key: "k", n: 2 } })).toBe(1024);
  // The 1023 values shrink to 512, 256 and so on down to 1, which makes ten levels.
  expect(reduce).toHaveBeenCalledTimes(10);
  // Without a key id7 takes its 1 away: 1024 - 1 + 10 + 100.
  expect(index.update({ id7: { n: 0 }, added: { key: "k", n: 10 }, more: { key: "k", n: 100 } })).toBe(1133);
});

test("results keep their identity while nothing changes, each part of a composite by itself", () => {
  const total: IndexDefinition<Item, number> = { map: (id, { n }) => [[id, n]], reduce: add };
  const index = createIndex<Item, { byKey: object; total?: number }>(
    { indexes: { byKey, total } },
    { a: { key: "k", n: 1 } },
  );
  const first = index.result();
  expect(index.update({ a: { key: "k", n: 1 } })).toBe(first);
  const second = index.update({ b: { n: 5 } });
  // b has no key, so it adds to the total and leaves the other part's object as it was.
  expect([second.total, second.byKey === first.byKey]).toEqual([6, true]);
  index.reset();
  // The total is undefined after a reset, and `toEqual` ignores such a property.
  expect(index.result()).toEqual({ byKey: {} });
});

test("a definition needs a map", () => {
  expect(() => createIndex({ reduce: add } as never)).toThrow(
    "Object Index config should contain map or map and reduce fns",
  );
});

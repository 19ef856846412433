/*
 * Runs a persistent record and a plainly copied object through the same updates, compares them at
 * each step, and checks that kept versions stay unchanged and writes are refused.
 */
import { plainRecord, updateRecord, valueFinder } from "lib/collections/persistent-record";
import { expect, it } from "vitest";

it("reads like a copied object through many changes, and leaves every earlier version alone", () => {
  let expected: Record<string, number> = { a: 1, k1: 2 };
  let record: Readonly<Record<string, number>> = expected;
  const versions = [];
  const isEven = (value: number) => value % 2 === 0;
  const findEven = valueFinder(isEven);
  for (let step = 0; step < 1500; step++) {
    // 150 steps in a row touch 150 different keys, as 7919 and 150 share no factor: step 3 removes
    // k57, step 153 sets it, step 303 removes it again.
    const key = `k${(step * 7919) % 150}`;
    const value = step % 4 === 3 ? undefined : step;
    record = updateRecord(record, [[key, value]]);
    const { [key]: _, ...rest } = expected;
    expected = value === undefined ? rest : { ...rest, [key]: value };
    expect([record[key], key in record]).toEqual([value, value !== undefined]);
    expect(findEven(record).toSorted()).toEqual(Object.values(expected).filter(isEven).toSorted());
    if (step % 500 === 0) versions.push([record, expected]);
  }
  for (const [version, content] of versions) {
    expect({ ...version }).toEqual(content);
    expect(JSON.parse(JSON.stringify(version))).toEqual(content);
  }
  expect(structuredClone(plainRecord(record))).toEqual(expected);
});

it("can't be written to", () => {
  const record: Record<string, number> = updateRecord({}, [["a", 1]]);
  // An existing key is refused because its descriptor isn't writable, a new one because the
  // `defineProperty` trap gives false; `Object.assign` turns both into a throw.
  expect(() => Object.assign(record, { a: 2 })).toThrow();
  expect(() => Object.assign(record, { b: 2 })).toThrow();
});

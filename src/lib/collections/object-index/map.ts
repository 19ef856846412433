import type { MapDefinition, ObjectIndex } from "lib/collections/object-index/types";
import { isEqual } from "lib/equal";

type Result = Readonly<Record<string, unknown>>;

/** The newest of them. */
function lastOf(values: ReadonlyMap<string, unknown> | undefined): unknown {
  let last: unknown;
  for (const value of values?.values() ?? []) last = value;
  return last;
}

export function mapIndex<Item>({ map }: MapDefinition<Item>): ObjectIndex<Item, Result> {
  const keysOf = new Map<string, readonly string[]>();
  /** For each key, by object and oldest first: when the last one goes, the one before it counts again. */
  const emissions = new Map<string, Map<string, unknown>>();
  let result: Result = {};

  /** Notes the keys that the object emitted, before or now. */
  function remap(id: string, item: Item, touched: Set<string>): void {
    const before = keysOf.get(id);
    for (const key of before ?? []) {
      emissions.get(key)?.delete(id);
      touched.add(key);
    }
    const now: string[] = [];
    for (const [key, value] of map(id, item)) {
      const values = emissions.get(key);
      if (values) values.set(id, value);
      else emissions.set(key, new Map([[id, value]]));
      now.push(key);
      touched.add(key);
    }
    // Most objects are of another kind.
    if (now.length > 0) keysOf.set(id, now);
    else if (before) keysOf.delete(id);
  }

  return {
    result: () => result,
    update(changed) {
      const touched = new Set<string>();
      for (const id in changed) remap(id, changed[id] as Item, touched);
      const different = [...touched].filter((key) => !isEqual(result[key], lastOf(emissions.get(key))));
      if (different.length === 0) return result;
      const next = { ...result };
      for (const key of different) {
        const values = emissions.get(key);
        if (values?.size) next[key] = lastOf(values);
        else delete next[key];
      }
      result = next;
      return result;
    },
    reset() {
      keysOf.clear();
      emissions.clear();
      result = {};
    },
  };
}

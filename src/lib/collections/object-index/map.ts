import type { MapDefinition, ObjectIndex } from "lib/collections/object-index/types";
import { isEqual } from "lib/equal";

type Result = Readonly<Record<string, unknown>>;
type Emission = readonly [key: string, value: unknown];

export function mapIndex<Item>({ map }: MapDefinition<Item>): ObjectIndex<Item, Result> {
  /** By object, with those that changed last at the end. */
  const emitted = new Map<string, readonly Emission[]>();
  let result: Result = {};

  /** The newest of each key that is still there, now that an object doesn't emit it any more. */
  function remaining(keys: ReadonlySet<string>): ReadonlyMap<string, unknown> {
    return new Map([...emitted.values()].flat().filter(([key]) => keys.has(key)));
  }

  /** Notes what the objects emit now. Gives it by key; a key without a value is one that nothing emits any more. */
  function remap(changed: Readonly<Record<string, Item>>): ReadonlyMap<string, unknown> {
    const values = new Map<string, unknown>();
    const dropped = new Set<string>();
    for (const id in changed) {
      for (const [key] of emitted.get(id) ?? []) dropped.add(key);
      emitted.delete(id);
      const emissions = Array.from(map(id, changed[id] as Item));
      // Most objects are of another kind.
      if (emissions.length > 0) emitted.set(id, emissions);
      for (const [key, value] of emissions) {
        values.set(key, value);
        dropped.delete(key);
      }
    }
    if (dropped.size === 0) return values;
    const left = remaining(dropped);
    for (const key of dropped) values.set(key, left.get(key));
    return values;
  }

  return {
    result: () => result,
    update(changed) {
      const different = [...remap(changed)].filter(([key, value]) => !isEqual(result[key], value));
      if (different.length === 0) return result;
      const next = { ...result };
      for (const [key, value] of different) {
        if (value === undefined) delete next[key];
        else next[key] = value;
      }
      result = next;
      return result;
    },
    reset() {
      emitted.clear();
      result = {};
    },
  };
}

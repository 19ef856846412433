import type { MapDefinition, ObjectIndex } from "lib/collections/object-index/types";
import { isEqual } from "lib/equal";

type Result = Readonly<Record<string, unknown>>;

const NO_KEYS: readonly string[] = [];

export function mapIndex<Item>({ map }: MapDefinition<Item>): ObjectIndex<Item, Result> {
  const keysOf = new Map<string, readonly string[]>();
  /** For each key, by object and oldest first: when the last one goes, the one before it counts again. */
  const emissions = new Map<string, Map<string, unknown>>();
  let result: Result = {};

  /** Gives the keys that the object emitted, before or now. */
  function remap(id: string, item: Item): readonly string[] {
    const before = keysOf.get(id) ?? NO_KEYS;
    for (const key of before) emissions.get(key)?.delete(id);
    const pairs = [...map(id, item)];
    // Most objects are of another kind.
    if (pairs.length === 0 && before === NO_KEYS) return NO_KEYS;
    for (const [key, value] of pairs) emissions.set(key, (emissions.get(key) ?? new Map()).set(id, value));
    const now = pairs.map(([key]) => key);
    if (now.length > 0) keysOf.set(id, now);
    else keysOf.delete(id);
    return [...before, ...now];
  }

  const valueOfKey = (key: string) => [...(emissions.get(key)?.values() ?? [])].at(-1);

  return {
    result: () => result,
    update(changed) {
      const touched = Object.entries(changed).flatMap(([id, item]) => remap(id, item));
      const different = touched.filter((key) => !isEqual(result[key], valueOfKey(key)));
      if (different.length === 0) return result;
      const next = { ...result };
      for (const key of different) {
        if (emissions.get(key)?.size) next[key] = valueOfKey(key);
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

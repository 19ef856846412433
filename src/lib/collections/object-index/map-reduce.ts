/*
 * Reduces the values that `map` emits to a single one through a tree of pairs. `mapped` holds the
 * values of each object in order, and `reduceLevels` builds the tree above them, taking nodes from
 * the previous tree where it can.
 */
import type { MapDefinition, ObjectIndex } from "lib/collections/object-index/types";
import { isEqual } from "lib/equal";

type Level = readonly unknown[];
type Reduce = (values: Level) => unknown;

/** Pairs whose values are the very ones of the previous tree are not reduced again. */
function reduceLevels(bottom: Level, previous: readonly Level[], reduce: Reduce): readonly Level[] {
  const levels = [bottom];
  // A single value is the result as it stands, without a reduction; with none the result is
  // undefined.
  for (let level = bottom, depth = 0; level.length > 1; depth += 1) {
    const below = level;
    level = Array.from({ length: Math.ceil(below.length / 2) }, (_, i) => {
      // The last value of an odd level is reduced alone: [1, 2, 3] calls `reduce` with [1, 2] and
      // with [3].
      const pair = below.slice(2 * i, 2 * i + 2);
      const before = previous[depth]?.slice(2 * i, 2 * i + 2);
      const reduced = previous[depth + 1];
      const isSame = before?.length === pair.length && pair.every((value, n) => value === before[n]);
      return isSame && reduced ? reduced[i] : reduce(pair);
    });
    levels.push(level);
  }
  return levels;
}

export function mapReduceIndex<Item>({ map }: MapDefinition<Item>, reduce: Reduce): ObjectIndex<Item, unknown> {
  /** An object keeps its place, so that a change leaves the other pairs as they were. */
  const mapped = new Map<string, Level>();
  let levels: readonly Level[] = [];
  const result = () => levels.at(-1)?.[0];
  return {
    result,
    update(changed) {
      for (const id in changed) {
        const values = Array.from(map(id, changed[id] as Item), ([, value]) => value);
        const before = mapped.get(id);
        // Equal values keep the old array, and with it the identity that saves reductions.
        if (before ? !isEqual(values, before) : values.length > 0) mapped.set(id, values);
      }
      levels = reduceLevels([...mapped.values()].flat(), levels, reduce);
      return result();
    },
    reset() {
      mapped.clear();
      levels = [];
    },
  };
}

// Values derived from a set of objects, kept up to date from the objects that change.
import { mapValues } from "lib/collections";
import { mapIndex } from "lib/collections/object-index/map";
import { mapReduceIndex } from "lib/collections/object-index/map-reduce";
import type { IndexDefinition, ObjectIndex } from "lib/collections/object-index/types";

export type { IndexDefinition } from "lib/collections/object-index/types";

/**
 * Holds the results of its parts in one object, which is replaced when a part's result changes.
 * Callers can therefore compare by identity.
 */
function compositeIndex<Item>(parts: Readonly<Record<string, ObjectIndex<Item, unknown>>>): ObjectIndex<Item, unknown> {
  const gather = () => mapValues(parts, (part) => part.result());
  let result = gather();
  return {
    result: () => result,
    update(changed) {
      // Each part must see the change, so this filters the whole list; `some` would stop at the
      // first part that differs and leave the later ones behind.
      const different = Object.entries(parts).filter(([name, part]) => part.update(changed) !== result[name]);
      if (different.length > 0) result = gather();
      return result;
    },
    reset() {
      for (const part of Object.values(parts)) part.reset();
      result = gather();
    },
  };
}

/**
 * Chooses by the keys that the definition has, and calls itself for the parts, so composites can
 * be nested.
 */
function emptyIndex<Item>(definition: IndexDefinition<Item>): ObjectIndex<Item, unknown> {
  if ("map" in definition)
    return definition.reduce ? mapReduceIndex(definition, definition.reduce) : mapIndex(definition);
  if ("indexes" in definition) return compositeIndex(mapValues(definition.indexes, emptyIndex));
  throw new Error("Object Index config should contain map or map and reduce fns");
}

export function createIndex<Item, Result>(
  definition: IndexDefinition<Item>,
  objects?: Readonly<Record<string, Item>>,
): ObjectIndex<Item, Result> {
  const index = emptyIndex(definition) as ObjectIndex<Item, Result>;
  // The first objects take the same path as later changes.
  if (objects) index.update(objects);
  return index;
}

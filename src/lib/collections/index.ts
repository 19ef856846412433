import { isPlainObject } from "lib/equal";

/** The last with a key stays. */
export function indexBy<Item, Key extends string>(
  items: readonly Item[],
  key: (item: Item) => Key,
): Readonly<Record<Key, Item>> {
  return Object.fromEntries(items.map((item) => [key(item), item])) as Record<Key, Item>;
}

export function groupBy<Item, Key>(items: Iterable<Item>, key: (item: Item) => Key): ReadonlyMap<Key, readonly Item[]> {
  const groups = new Map<Key, Item[]>();
  for (const item of items) {
    const name = key(item);
    const group = groups.get(name);
    if (group) group.push(item);
    else groups.set(name, [item]);
  }
  return groups;
}

/** Each with all that belong to it, be it by way of others. */
export function connected<Item>(
  items: readonly Item[],
  belong: (a: Item, b: Item) => boolean,
): readonly (readonly Item[])[] {
  return items.reduce<readonly (readonly Item[])[]>((sets, item) => {
    const joined = sets.filter((set) => set.some((one) => belong(one, item)));
    return [...sets.filter((set) => !joined.includes(set)), [item, ...joined.flat()]];
  }, []);
}

export function mapValues<Key extends string, From, To>(
  record: Readonly<Record<Key, From>>,
  change: (value: From, key: Key) => To,
): Record<Key, To> {
  const entries = Object.entries(record) as [Key, From][];
  return Object.fromEntries(entries.map(([key, value]) => [key, change(value, key)])) as Record<Key, To>;
}

/** The record without that key; the same record when it lacks it. */
export function without<Value extends object>(record: Value, key: keyof Value): Value {
  if (!(key in record)) return record;
  const { [key]: _removed, ...rest } = record;
  return rest as Value;
}

/** The items that `others` lack, or have fewer of. */
export function surplus<Item>(items: readonly Item[], others: readonly Item[]): readonly Item[] {
  const counts = new Map([...groupBy(others, (item) => item)].map(([item, { length }]) => [item, length]));
  return items.filter((item) => {
    const count = counts.get(item) ?? 0;
    counts.set(item, count - 1);
    return count <= 0;
  });
}

/** For outside services: sets become arrays, keys keep their hyphens. */
export function toPlainObject(value: Readonly<Record<string, unknown>>): Record<string, unknown> {
  return mapValues(value, toPlainValue);
}

function toPlainValue(value: unknown): unknown {
  if (Array.isArray(value) || value instanceof Set) return [...value].map(toPlainValue);
  return isPlainObject(value) ? toPlainObject(value) : value;
}

/** `own` on top of `base`, where a key that holds nothing counts as missing. */
export function over<Base extends object, Own extends object>(base: Base, own: Own | undefined): Base & Own {
  const present = Object.entries(own ?? {}).filter(([, value]) => value !== undefined && value !== null);
  return { ...base, ...Object.fromEntries(present) } as Base & Own;
}

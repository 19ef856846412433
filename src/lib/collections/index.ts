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

/** Plain objects merge at any depth; `combine` decides between other values. */
export function deepMergeWith<Value extends object>(
  combine: (values: readonly unknown[]) => unknown,
  ...values: readonly Partial<Value>[]
): Value {
  function merge(old: unknown, next: unknown): unknown {
    if (!isPlainObject(old) || !isPlainObject(next)) return combine([old, next]);
    return { ...old, ...mapValues(next, (value, key) => (Object.hasOwn(old, key) ? merge(old[key], value) : value)) };
  }
  return values.reduce<unknown>(merge, {}) as Value;
}

export type TreeNode<Item> = Item & { readonly children?: readonly TreeNode<Item>[] };

/** With `children`; nothing for leaves. Items that no root leads to are left out. */
export function treeByParent<Item extends { readonly id: string; readonly parentId?: string }>(
  items: readonly Item[],
  parentId?: string,
): readonly TreeNode<Item>[] {
  const byParent = groupBy(items, (item) => item.parentId);
  const below = (id: string | undefined): TreeNode<Item>[] | undefined =>
    byParent.get(id)?.flatMap((item) => (item.id === parentId ? [] : [{ ...item, children: below(item.id) }]));
  return below(parentId) ?? [];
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

// A record that changes in constant time: a plain record as its base, the changes since in a small trie beside it.
// It reads like any object, through a Proxy, which `structuredClone` refuses: what is stored or posted goes through
// `plainRecord` first.

type Dictionary<Value> = Readonly<Record<string, Value>>;

/** `undefined` marks a key that was removed from the base. */
type Entry<Value> = readonly [key: string, value: Value | undefined];
/** Entries whose hashes agree in all the bits that the branches use. */
interface Leaf<Value> {
  readonly key: string;
  readonly value: Value | undefined;
  readonly next?: Leaf<Value>;
}
/** Branches down to `DEPTH`, leaves there. */
type Trie<Value> = Leaf<Value> | Trie<Value>[] | undefined;

const DEPTH = 3;
const BITS = 4;
const MASK = (1 << BITS) - 1;
const LAYERS = Symbol("layers");

function hash(key: string): number {
  let code = 0x811c9dc5;
  for (let i = 0; i < key.length; i++) code = Math.imul(code ^ key.charCodeAt(i), 0x01000193);
  return code ^ (code >>> 16);
}

function findLeaf<Value>(root: Trie<Value>, key: string): Leaf<Value> | undefined {
  let trie = root;
  for (let code = hash(key); Array.isArray(trie); code >>>= BITS) trie = trie[code & MASK];
  while (trie && trie.key !== key) trie = trie.next;
  return trie;
}

function withoutKey<Value>(leaf: Leaf<Value> | undefined, key: string): Leaf<Value> | undefined {
  if (!leaf || leaf.key === key) return leaf?.next;
  const next = withoutKey(leaf.next, key);
  return next === leaf.next ? leaf : { key: leaf.key, value: leaf.value, next };
}

function withEntry<Value>(trie: Trie<Value>, entry: Entry<Value>, code: number, level = 0): Trie<Value> {
  if (level === DEPTH)
    return { key: entry[0], value: entry[1], next: withoutKey(trie as Leaf<Value> | undefined, entry[0]) };
  const branches: Trie<Value>[] = Array.isArray(trie) ? trie.slice() : new Array(MASK + 1).fill(undefined);
  branches[code & MASK] = withEntry(branches[code & MASK], entry, code >>> BITS, level + 1);
  return branches;
}

function allLeaves<Value>(trie: Trie<Value>, found: Leaf<Value>[] = []): readonly Leaf<Value>[] {
  if (Array.isArray(trie)) for (const branch of trie) allLeaves(branch, found);
  else for (let leaf = trie; leaf; leaf = leaf.next) found.push(leaf);
  return found;
}

class Layers<Value> implements ProxyHandler<Dictionary<Value>> {
  constructor(
    readonly base: Dictionary<Value>,
    readonly changes: Trie<Value>,
  ) {}

  private find(key: string | symbol): Value | undefined {
    if (typeof key !== "string") return undefined;
    const leaf = findLeaf(this.changes, key);
    return leaf ? leaf.value : ownValue(this.base, key);
  }

  get(target: object, key: string | symbol): unknown {
    return key === LAYERS ? this : (this.find(key) ?? Reflect.get(target, key));
  }

  has(_: object, key: string | symbol): boolean {
    return this.find(key) !== undefined;
  }

  ownKeys(): string[] {
    const keys = new Set(Object.keys(this.base));
    for (const { key, value } of allLeaves(this.changes)) {
      if (value === undefined) keys.delete(key);
      else keys.add(key);
    }
    return [...keys];
  }

  getOwnPropertyDescriptor(_: object, key: string | symbol): PropertyDescriptor | undefined {
    const value = this.find(key);
    return value === undefined ? undefined : { value, enumerable: true, configurable: true };
  }

  defineProperty(): boolean {
    return false;
  }

  deleteProperty(): boolean {
    return false;
  }
}

function ownValue<Value>(record: Dictionary<Value>, key: string): Value | undefined {
  return Object.hasOwn(record, key) ? record[key] : undefined;
}

function layersOf<Value>(record: Dictionary<Value>): Layers<Value> | undefined {
  return (record as { [LAYERS]?: Layers<Value> })[LAYERS];
}

/** The record with these values; `undefined` removes a key. The given record stays as it is, and isn't copied. */
export function updateRecord<Value>(record: Dictionary<Value>, updates: Iterable<Entry<Value>>): Dictionary<Value> {
  const { base, changes: before } = layersOf(record) ?? new Layers(record, undefined);
  let changes = before;
  for (const entry of updates) changes = withEntry(changes, entry, hash(entry[0]));
  return changes === before ? record : new Proxy({}, new Layers(base, changes));
}

/** The same content as an ordinary object. */
export function plainRecord<Value>(record: Dictionary<Value>): Dictionary<Value> {
  const layers = layersOf(record);
  if (!layers) return record;
  const entries = new Map(Object.entries(layers.base));
  for (const { key, value } of allLeaves(layers.changes)) {
    if (value === undefined) entries.delete(key);
    else entries.set(key, value);
  }
  return Object.fromEntries(entries);
}

/** Finds the values that pass `test`. The base is walked once for all the records that share it. */
export function valueFinder<Value>(test: (value: Value) => boolean): (record: Dictionary<Value>) => readonly Value[] {
  const inBases = new WeakMap<object, readonly (readonly [string, Value])[]>();
  return (record) => {
    const layers = layersOf(record);
    if (!layers) return Object.values(record).filter(test);
    const inBase = inBases.get(layers.base) ?? Object.entries(layers.base).filter(([, value]) => test(value));
    inBases.set(layers.base, inBase);
    const found = new Map(inBase);
    for (const { key, value } of allLeaves(layers.changes)) {
      if (value !== undefined && test(value)) found.set(key, value);
      else found.delete(key);
    }
    return [...found.values()];
  };
}

// A record that changes in constant time: a plain record as its base, the changes since in a small trie beside it.
// It reads like any object, through a Proxy, which `structuredClone` refuses: what is stored or posted goes through
// `plainRecord` first.

type Dictionary<Value> = Readonly<Record<string, Value>>;

/** `undefined` marks a key that was removed from the base. */
type Entry<Value> = readonly [key: string, value: Value | undefined];
/** Branches down to `DEPTH`, a few entries there. */
interface Trie<Value> {
  readonly branches?: readonly (Trie<Value> | undefined)[];
  readonly entries?: readonly Entry<Value>[];
}

const DEPTH = 3;
const BITS = 4;
const MASK = (1 << BITS) - 1;
const LAYERS = Symbol("layers");

function hash(key: string): number {
  let code = 0x811c9dc5;
  for (let i = 0; i < key.length; i++) code = Math.imul(code ^ key.charCodeAt(i), 0x01000193);
  return code ^ (code >>> 16);
}

function findEntry<Value>(root: Trie<Value>, key: string): Entry<Value> | undefined {
  let trie: Trie<Value> | undefined = root;
  for (let code = hash(key); trie?.branches; code >>>= BITS) trie = trie.branches[code & MASK];
  return trie?.entries?.find((entry) => entry[0] === key);
}

function withEntry<Value>(trie: Trie<Value> | undefined, entry: Entry<Value>, code: number, level = 0): Trie<Value> {
  if (level === DEPTH) return { entries: [...(trie?.entries?.filter(([key]) => key !== entry[0]) ?? []), entry] };
  const branches = trie?.branches?.slice() ?? [];
  branches[code & MASK] = withEntry(branches[code & MASK], entry, code >>> BITS, level + 1);
  return { branches };
}

function allEntries<Value>(trie: Trie<Value> | undefined): readonly Entry<Value>[] {
  return trie?.entries ?? trie?.branches?.flatMap(allEntries) ?? [];
}

class Layers<Value> implements ProxyHandler<Dictionary<Value>> {
  constructor(
    readonly base: Dictionary<Value>,
    readonly changes: Trie<Value>,
  ) {}

  private find(key: string | symbol): Value | undefined {
    if (typeof key !== "string") return undefined;
    const entry = findEntry(this.changes, key);
    return entry ? entry[1] : ownValue(this.base, key);
  }

  get(target: object, key: string | symbol): unknown {
    return key === LAYERS ? this : (this.find(key) ?? Reflect.get(target, key));
  }

  has(_: object, key: string | symbol): boolean {
    return this.find(key) !== undefined;
  }

  ownKeys(): string[] {
    const keys = new Set(Object.keys(this.base));
    for (const [key, value] of allEntries(this.changes)) {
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
  const { base, changes: before } = layersOf(record) ?? new Layers(record, {});
  let changes = before;
  for (const entry of updates) changes = withEntry(changes, entry, hash(entry[0]));
  return changes === before ? record : new Proxy({}, new Layers(base, changes));
}

/** The same content as an ordinary object. */
export function plainRecord<Value>(record: Dictionary<Value>): Dictionary<Value> {
  const layers = layersOf(record);
  if (!layers) return record;
  const entries = new Map(Object.entries(layers.base));
  for (const [key, value] of allEntries(layers.changes)) {
    if (value === undefined) entries.delete(key);
    else entries.set(key, value);
  }
  return Object.fromEntries(entries);
}

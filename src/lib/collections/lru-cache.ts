/** What was asked for longest ago goes first. */
export interface LruCache<Value> {
  /** The value held, else what `load` gives; callers at the same time share one load, and a failure is not kept. */
  load(key: string, load: () => Promise<Value>): Promise<Value>;
}

export function createLruCache<Value>(maxEntries: number): LruCache<Value> {
  const entries = new Map<string, Promise<Value>>();
  return {
    load(key, load) {
      const entry = entries.get(key) ?? load();
      entries.delete(key);
      entries.set(key, entry);
      const [oldest = key] = entries.keys();
      if (entries.size > maxEntries) entries.delete(oldest);
      entry.catch(() => entries.get(key) === entry && entries.delete(key));
      return entry;
    },
  };
}

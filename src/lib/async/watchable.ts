/** A value that changes; fits `useSyncExternalStore`. */
export interface Watchable<Value> {
  get(): Value;
  /** Gives the way to stop. */
  watch(listener: () => void): () => void;
}

export interface Cell<Value> extends Watchable<Value> {
  /** Listeners hear of it unless it is the same value. */
  set(value: Value): void;
}

export function createCell<Value>(initial: Value): Cell<Value> {
  const listeners = new Set<() => void>();
  let current = initial;
  return {
    get: () => current,
    set(value) {
      if (Object.is(value, current)) return;
      current = value;
      for (const listener of [...listeners]) listener();
    },
    watch(listener) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
}

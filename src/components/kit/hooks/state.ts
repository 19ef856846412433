import { useBeforeLeaving } from "headless/leaving";
import { listen } from "headless/listen";
import { useEventCallback } from "headless/refs";
import { type Debounced, debounce } from "lib/async/debounce";
import { read, write } from "lib/codec/transit";
import { logger } from "lib/logging";
import { useCallback, useMemo, useSyncExternalStore } from "react";

const log = logger("components/kit/hooks");
/** A window gets no storage event for its own writes. */
const ownListeners = new Set<() => void>();

function subscribe(listener: () => void): () => void {
  ownListeners.add(listener);
  const stop = listen(window, { storage: listener });
  return () => {
    ownListeners.delete(listener);
    stop();
  };
}

function readStored(key: string, text: string | null): unknown {
  try {
    return text === null ? undefined : read(text);
  } catch (error) {
    log.warn(`What the browser keeps under "${key}" can't be read`, error);
    return undefined;
  }
}

/** Kept in the browser under the key's last part ("theme" for "app/theme"), and in step with other windows. */
export function useLocalStorageState<Value>(
  key: string,
): readonly [value: Value | undefined, set: (value: Value | undefined) => void] {
  const name = key.slice(key.lastIndexOf("/") + 1);
  const text = useSyncExternalStore(subscribe, () => localStorage.getItem(name));
  const value = useMemo(() => readStored(name, text) as Value | undefined, [name, text]);
  const set = useCallback(
    (next: Value | undefined) => {
      localStorage.setItem(name, write(next));
      for (const listener of ownListeners) listener();
    },
    [name],
  );
  return [value, set];
}

/** A pending call runs before the view goes away. */
export function useDebouncedCallback<Args extends readonly unknown[]>(
  callback: (...args: Args) => void,
  ms: number,
): Debounced<Args> {
  const latest = useEventCallback(callback);
  const debounced = useMemo(() => debounce(latest, ms), [latest, ms]);
  useBeforeLeaving(debounced.flush);
  return debounced;
}

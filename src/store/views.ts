import { useMemo, useSyncExternalStore } from "react";
import { type Read, type SubId, subKey, subSource } from "store/subs";

function useSubValue(id: SubId, ...args: readonly unknown[]): unknown {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key stands for the id and for equal arguments
  const { subscribe, get } = useMemo(() => subSource(id, args), [subKey(id, args)]);
  return useSyncExternalStore(subscribe, get, get);
}

/** The present value in a view, which renders again when it changes. */
export const useSub = useSubValue as Read;

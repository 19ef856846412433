import { useMemo, useSyncExternalStore } from "react";
import { arrivedAreaCount, onAreaArrived } from "store/areas";
import { type Read, type SubId, subKey, subSource } from "store/subs";

function useSubValue(id: SubId, ...args: readonly unknown[]): unknown {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key stands for the id and for equal arguments
  const { subscribe, get } = useMemo(() => subSource(id, args), [subKey(id, args)]);
  return useSyncExternalStore(subscribe, get, get);
}

/** The present value in a view, which renders again when it changes. */
export const useSub = useSubValue as Read;

/** Renders the view again whenever an area has arrived, with what it registers. */
export function useAreas(): number {
  return useSyncExternalStore(onAreaArrived, arrivedAreaCount, arrivedAreaCount);
}

import { useEventCallback } from "headless/refs";
import { defaultManager, type RemoteDataEntry, type RemoteDataQuery } from "lib/remote-data";
import { entries, findResource, type ResourceId } from "lib/resource-proxy";
import { useEffect, useState, useSyncExternalStore } from "react";

const NOTHING_YET = { state: "pending" } as const;

/** Pending for as long as the manager is not open. */
export function useRemoteData<Value>(
  query: RemoteDataQuery<Value>,
  managerId: ResourceId<"remote-data-manager"> = defaultManager,
): RemoteDataEntry<Value> & { readonly refresh: () => void } {
  const manager = useSyncExternalStore(entries.watch, () => findResource(managerId));
  const key = JSON.stringify(query.key);
  const [heard, setHeard] = useState<{ readonly key: string; readonly entry: RemoteDataEntry<Value> }>();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key stands for the query
  useEffect(() => manager?.subscribe(query, (entry) => setHeard({ key, entry })), [manager, key]);
  // A failure arrives in the entry.
  const refresh = useEventCallback(() => void manager?.refresh(query.key).catch(() => {}));
  return { ...(heard?.key === key ? heard.entry : NOTHING_YET), refresh };
}

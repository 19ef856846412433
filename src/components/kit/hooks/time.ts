import { createTicker } from "lib/async/ticker";
import { MINUTE, relativeTime } from "lib/time";
import { useSyncExternalStore } from "react";

const minutes = createTicker(MINUTE);

function watchMinutes(listener: () => void): () => void {
  minutes.start();
  return minutes.watch(listener);
}

/** "3 hours ago", which becomes "4 hours ago" in a window that stays open. */
export function useRelativeTime(time: number): string {
  return useSyncExternalStore(watchMinutes, () => relativeTime(time));
}

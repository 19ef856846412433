/*
 * Turns a repeating timer into sync events for whoever listens through `onSync`, with the running
 * loop as its only state besides the listeners.
 */
import { createEmitter } from "lib/async/emitter";
import { repeatedly } from "lib/async/promise";
import { logger } from "lib/logging";
import type { SyncStrategy } from "sync/protocols";

const log = logger("sync/strategies/polling", "sync");

/** Syncs at once and then at a fixed interval. `name` is for the log. */
export function pollingStrategy(interval: number, name: string): SyncStrategy {
  const emitter = createEmitter<{ sync: [] }>();
  let polling: { readonly stop: () => void } | undefined;
  return {
    start() {
      // Without this a second start would overwrite `polling`, and the first loop could no longer
      // be stopped.
      if (polling) return;
      log.debug("Starting polling strategy for", name);
      polling = repeatedly(() => emitter.trigger("sync"), { delayFn: () => interval, logErrors: true });
    },
    stop() {
      polling?.stop();
      polling = undefined;
    },
    onSync: (sync) => emitter.listen("sync", sync),
  };
}

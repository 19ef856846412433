import { channelName } from "api/realtime";
import { createEmitter } from "lib/async/emitter";
import { logger } from "lib/logging";
import type { ResourceId } from "lib/resource-proxy";
import type { SyncStrategy } from "sync/protocols";
import type { RealtimeClient } from "sync/realtime/types";
import { pollingStrategy } from "sync/strategies/polling";

const log = logger("sync/strategies/realtime", "sync");
/** All clients hear a "prefix-update" at the same moment; the backend must not. */
const PREFIX_SPREAD = 30_000;

export interface RealtimeStrategyOptions {
  readonly resourceId: ResourceId<"document-manager" | "object-manager">;
  /** ms */
  readonly pollingInterval: number;
  /** May delay or drop syncs. */
  readonly wrap?: (sync: () => void) => void;
}

/** Syncs when the backend has news, and by polling while it can't tell. */
export function realtimeStrategy(client: RealtimeClient, options: RealtimeStrategyOptions): SyncStrategy {
  const { wrap = (sync) => sync() } = options;
  const name = channelName(options.resourceId);
  const emitter = createEmitter<{ sync: [] }>();
  const fallback = pollingStrategy(options.pollingInterval, name);
  /** Absent while stopped. */
  let bindings: readonly (() => void)[] | undefined;

  const trigger = () => wrap(() => bindings && emitter.trigger("sync"));
  fallback.onSync(trigger);

  function onSubscribed(): void {
    trigger();
    fallback.stop();
  }

  function onPrefixUpdate(data: { readonly prefix?: unknown } | undefined): void {
    const prefix = data?.prefix;
    if (typeof prefix !== "string" || !name.startsWith(prefix)) return;
    const delay = Math.floor(Math.random() * PREFIX_SPREAD);
    log.info("Prefix update", prefix, name, delay);
    setTimeout(trigger, delay);
  }

  return {
    start() {
      if (bindings) return;
      log.debug("Starting pusher strategy for", name);
      const channel = client.subscribe(name);
      bindings = [
        channel.bind("pusher:subscription_succeeded", onSubscribed),
        channel.bind("pusher:subscription_error", fallback.start),
        channel.bind("update", trigger),
        client.global.bind("prefix-update", onPrefixUpdate),
        client.onDisconnected(fallback.start),
      ];
      // A connection that is down already has no change of state to tell of.
      if (!client.isConnected()) fallback.start();
    },
    stop() {
      if (!bindings) return;
      log.debug("Stopping pusher strategy for", name);
      fallback.stop();
      for (const unbind of bindings) unbind();
      bindings = undefined;
      client.unsubscribe(name);
    },
    onSync: (sync) => emitter.listen("sync", sync),
  };
}

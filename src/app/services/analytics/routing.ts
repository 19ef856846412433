import type { Moment } from "app/services/analytics/services/types";
import type { AppState } from "app/state";

export type Service = "segment" | "collector" | "braze" | "intercom";

/** The events that also go to our own collector, with the version of their schema there. */
export const COLLECTOR_EVENTS: ReadonlyMap<string, string> = new Map([
  ["workspace-created", "1-0-0"],
  ["workspace/joined", "1-0-0"],
  ["presentation/opened", "1-0-0"],
  ["performance/measure", "1-0-0"],
]);

export const SUPPORT_CHAT_EVENTS: ReadonlySet<string> = new Set([
  "workspace-created",
  "workspace/joined",
  "error-page/shown",
  "support-chat/tour-started",
]);

export const MESSAGING_EVENTS: ReadonlySet<string> = new Set([
  "workspace-created",
  "workspace/joined",
  "members-invited",
  "document/created",
]);

/** Which services get an event from us. The collection service passes it on to the others of its lists. */
export function directReceivers({ db, running, ownForwarding }: Moment, name: string) {
  const isOurs = (ownForwarding && running.has("braze")) || (running.has("collector") && COLLECTOR_EVENTS.has(name));
  return {
    chat: isOurs && db.supportChat.connected && SUPPORT_CHAT_EVENTS.has(name),
    messaging: (isOurs || db.config["mobile-shell"]) && running.has("braze") && MESSAGING_EVENTS.has(name),
  };
}

/** The services that have a key. None starts for visitors of public pages, nor before it is known who is there. */
export function wantedServices({ config, route, session }: AppState): readonly Service[] {
  if (!session.user) return [];
  const isTracked = route !== undefined && !/^(?:public-|playbook)/.test(route.name);
  const wanted: Record<Service, unknown> = {
    braze: config.analytics_braze_api_key,
    intercom: config.intercom,
    collector: isTracked && config.tevik_snowplow_tracker_address,
    segment: isTracked && config.analytics_tracking && config.segment_api_write_key,
  };
  return (Object.keys(wanted) as Service[]).filter((service) => wanted[service]);
}

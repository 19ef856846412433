import { enableLinkClickTracking, LinkClickTrackingPlugin } from "@snowplow/browser-plugin-link-click-tracking";
import {
  clearUserData,
  enableAnonymousTracking,
  newTracker,
  setCustomUrl,
  setReferrerUrl,
  setUserId,
  trackSelfDescribingEvent,
} from "@snowplow/browser-tracker";
import { logger } from "lib/logging";

const log = logger("lib/collector", "analytics");
const TRACKER = "sp";

export type ContextEntity = readonly [schema: string, version: string, data: Readonly<Record<string, unknown>>];

/** Our own collector of schema-versioned events. */
export interface Collector {
  identify(userId: string): void;
  /** `page`: an address without ids and tokens, sent in place of the window's own. */
  send(event: ContextEntity, contexts: readonly ContextEntity[], page: string): void;
  /** Nothing of the person stays behind, nor comes back until the page is left. */
  reset(): void;
}

const selfDescribing = ([name, version, data]: ContextEntity) => ({
  schema: `iglu:com.ostrel/${name.replaceAll("/", "_")}/jsonschema/${version}`,
  data,
});

export function startCollector(settings: {
  readonly address: string;
  readonly postPath: string;
  readonly appId: string;
}): Collector {
  newTracker(TRACKER, settings.address, {
    appId: settings.appId,
    postPath: settings.postPath,
    eventMethod: "post",
    // On a busy machine the five seconds that it allows by itself pass: it then complained, and sent all once more.
    connectionTimeout: 60_000,
    credentials: "omit",
    stateStorageStrategy: "cookieAndLocalStorage",
    anonymousTracking: false,
    discoverRootDomain: false,
    cookieName: "ostrel.sp.",
    contexts: { webPage: true },
    plugins: [LinkClickTrackingPlugin()],
  });
  setReferrerUrl(location.origin);
  // On the desktop the application's own links have no address, of which the plugin would complain in the console.
  enableLinkClickTracking({ options: { filter: (link) => link.hasAttribute("href") } });
  log.debug("Tevik: Snowplow tracker initialized");
  return {
    identify(userId) {
      log.debug("Tevik: Snowplow: identify: user-id", userId);
      setUserId(userId);
    },
    send(event, contexts, page) {
      setCustomUrl(page);
      trackSelfDescribingEvent({ event: selfDescribing(event), context: contexts.map(selfDescribing) });
    },
    reset() {
      setUserId(undefined);
      // Else each answer that is still to come would store the rest of the queue anew.
      enableAnonymousTracking({ stateStorageStrategy: "none" });
      localStorage.removeItem(`snowplowOutQueue_${TRACKER}`);
      clearUserData();
    },
  };
}

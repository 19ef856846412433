/*
 * Starts Braze for the user who is logged in and returns a tracker that hands on only the events
 * listed in MESSAGING_EVENTS.
 */
import {
  automaticallyShowInAppMessages,
  changeUser,
  initialize,
  logCustomEvent,
  openSession,
  wipeData,
} from "@braze/web-sdk";
import { MESSAGING_EVENTS } from "app/analytics/routing";
import type { StartTracker } from "app/analytics/services/types";
import { toPlainObject } from "lib/coll";

export const start: StartTracker = (user, { db: { config } }) => {
  initialize(config.analytics_braze_api_key, { baseUrl: config.analytics_braze_base_url });
  automaticallyShowInAppMessages();
  // The user is set before the session opens, so that the session counts for that user.
  changeUser(user.userId);
  openSession();
  return {
    track([name, properties = {}], { db, forwardsItself }) {
      // Either condition is enough; with neither, no event is logged from here.
      const isOurs = forwardsItself || db.config["mobile-shell"];
      if (isOurs && MESSAGING_EVENTS.has(name)) logCustomEvent(name, toPlainObject(properties));
    },
    reset: wipeData,
  };
};

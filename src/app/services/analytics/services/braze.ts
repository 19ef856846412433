/*
 * Starts Braze for the signed-in person and logs the events that routing assigns to it directly.
 */
import {
  automaticallyShowInAppMessages,
  changeUser,
  initialize,
  logCustomEvent,
  openSession,
  wipeData,
} from "@braze/web-sdk";
import { directReceivers } from "app/services/analytics/routing";
import type { StartTracker } from "app/services/analytics/services/types";
import { toPlainObject } from "lib/collections";

export const start: StartTracker = (user, { db: { config } }) => {
  initialize(config.analytics_braze_api_key, { baseUrl: config.analytics_braze_base_url });
  automaticallyShowInAppMessages();
  // The person is set before the session opens, so that the session belongs to them.
  changeUser(user.userId);
  openSession();
  return {
    track([name, properties = {}], moment) {
      // Asked anew for each event, since the answer depends on the moment.
      if (directReceivers(moment, name).messaging) logCustomEvent(name, toPlainObject(properties));
    },
    reset: wipeData,
  };
};

/*
 * Connects the support chat and passes it the events that routing assigns to it directly, with the
 * same full properties that the collection service gets.
 */
import { trackPayload } from "app/services/analytics/payloads";
import { directReceivers } from "app/services/analytics/routing";
import type { StartTracker } from "app/services/analytics/services/types";
import { connectSupportChat } from "app/services/support-chat/fx";
import { runEffects } from "store/effects";

export const start: StartTracker = () => {
  connectSupportChat();
  return {
    track(event, moment) {
      const { name, properties } = trackPayload(moment, event);
      if (directReceivers(moment, name).chat) runEffects({ "support-chat/call": ["trackEvent", name, properties] });
    },
    // Shuts the chat down when tracking is reset.
    reset: () => runEffects({ "support-chat/call": ["shutdown"] }),
  };
};

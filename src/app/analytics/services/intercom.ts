/*
 * Connects the support chat and returns a tracker that reaches it through "support-chat/call"
 * effects.
 */
import { trackPayload } from "app/analytics/payloads";
import { SUPPORT_CHAT_EVENTS } from "app/analytics/routing";
import type { StartTracker } from "app/analytics/services/types";
import { connectSupportChat } from "app/support-chat/fx";
import { runEffects } from "store/effects";

export const start: StartTracker = () => {
  connectSupportChat();
  return {
    track(event, moment) {
      const { name, properties } = trackPayload(moment, event);
      // The name looked up is the one that trackPayload returns, so SUPPORT_CHAT_EVENTS has to
      // list that one.
      if (moment.forwardsItself && SUPPORT_CHAT_EVENTS.has(name))
        runEffects({ "support-chat/call": ["trackEvent", name, properties] });
    },
    reset: () => runEffects({ "support-chat/call": ["shutdown"] }),
  };
};

/*
 * Starts the collector for a person, reports the opening of the app and, for a new account, its
 * creation, then forwards the events that have a schema version.
 */
import { appMetaContext, triggerContexts, userContext } from "app/services/analytics/payloads";
import { COLLECTOR_EVENTS } from "app/services/analytics/routing";
import type { Moment, StartTracker } from "app/services/analytics/services/types";
import { startCollector } from "lib/collector";

/**
 * Built from the route's name instead of the real address, so query and hash stay out.
 */
const pageOf = ({ db }: Moment) => `${location.origin}/${db.route?.name ?? ""}`;

export const start: StartTracker = (user, first) => {
  const { config, session } = first.db;
  const collector = startCollector({
    address: config.tevik_snowplow_tracker_address,
    postPath: config.tevik_snowplow_post_path,
    appId: `ostrel-app-${config.platform_group}`,
  });
  collector.identify(user.userId);
  // Only these opening events carry the person's entity; later ones have the app's and the
  // trigger's.
  const opening = [appMetaContext(first), userContext(first, user)];
  collector.send(["app/init", "1-0-0", {}], opening, pageOf(first));
  if (session.newUser) collector.send(["onboarding/create-account", "1-0-1", {}], opening, pageOf(first));
  return {
    track([name, properties = {}], moment) {
      const version = COLLECTOR_EVENTS.get(name);
      const contexts = [appMetaContext(moment, properties), ...triggerContexts(properties)];
      // An event without a version in the list is dropped.
      if (version) collector.send([name, version, properties], contexts, pageOf(moment));
    },
    reset: collector.reset,
  };
};

/*
 * Loads the collection service's client, tells it who is there and which page is open, and from
 * then on sends it each tracked event. The payload builders decide about properties, groups and
 * integrations; this code only makes the calls. The client's promises aren't awaited, as it queues
 * calls made while it loads.
 */
import { AnalyticsBrowser } from "@segment/analytics-next";
import { identifyPayload, trackPayload } from "app/services/analytics/payloads";
import type { StartTracker, Tracker } from "app/services/analytics/services/types";
import { withoutSecrets } from "app/services/error-reporting/core";
import { connectSupportChat } from "app/services/support-chat/fx";
import { mapValues, toPlainObject } from "lib/collections";

export const start: StartTracker = (user, first) => {
  const { config, session } = first.db;
  const client = AnalyticsBrowser.load(
    { writeKey: config.segment_api_write_key },
    { integrations: { Intercom: config.intercom } },
  );
  // The client adds the page's address to everything, and the address may hold a code or a token.
  void client.addSourceMiddleware(({ payload, next }) => {
    const { context } = payload.obj;
    if (context?.page)
      context.page = mapValues<string, unknown, string>({ ...context.page }, (text) => withoutSecrets(String(text)));
    // Stands outside the condition, because an event without page data must be passed on too, or
    // it would go no further.
    next(payload);
  });
  // With satisfies, identify and pageView stay known as present and can be called below without a
  // check.
  const tracker = {
    identify(person, moment) {
      const { id, traits, options, groups } = identifyPayload(moment, person);
      void client.identify(id, traits, options);
      // The order matters: the current workspace comes last.
      for (const group of groups) void client.group(group.id, group.traits);
    },
    track(event, moment) {
      const { name, properties, options, group } = trackPayload(moment, event);
      void client.track(name, toPlainObject(properties), options);
      if (group) void client.group(group.id, group.traits);
    },
    pageView: ({ db }) =>
      void client.page(db.route?.name, { path: `/${db.route?.name}`, url: location.origin, search: "" }),
    reset: () => void client.reset(),
  } satisfies Tracker;
  // The person comes first, so that the page view and the opening events are already theirs.
  tracker.identify(user, first);
  tracker.pageView(first);
  tracker.track(["app/opened"], first);
  if (session.newUser) tracker.track(["onboarding/create-account"], first);
  // The support chat's widget comes into the page as one of this service's integrations.
  if (config.intercom) void client.ready(connectSupportChat);
  return tracker;
};

import { type Service, wantedServices } from "app/services/analytics/routing";
import type { Moment, StartTracker, Tracker } from "app/services/analytics/services/types";
import { reportError } from "app/services/error-reporting";
import { delay } from "lib/async/promise";
import { logger } from "lib/logging";
import { regFx, runEffects } from "store/effects";
import { regEventFx } from "store/events";
import { getState } from "store/state";
import { readSub, regSub, watchSub } from "store/subs";

const log = logger("app/services/analytics", "analytics");

/** A service's client is loaded only when its key is configured. */
const CLIENTS: Readonly<Record<Service, () => Promise<{ readonly start: StartTracker }>>> = {
  segment: () => import("app/services/analytics/services/segment"),
  collector: () => collectorsTurn().then(() => import("app/services/analytics/services/collector")),
  braze: () => import("app/services/analytics/services/braze"),
  intercom: () => import("app/services/analytics/services/intercom"),
};

const sessionId = Date.now();
const trackers = new Map<Service, Promise<Tracker | undefined>>();

const COLLECTOR_DELAY_MS = 1500;

/**
 * The collector runs by default, so its client stays out of the first load; what is tracked meanwhile waits for it.
 * Not for a new account, of which only this page knows.
 */
function collectorsTurn(): Promise<unknown> {
  return delay(getState().session.newUser ? 0 : COLLECTOR_DELAY_MS);
}

function now(): Moment {
  return {
    db: getState(),
    workspaces: readSub("workspaces/list"),
    sessionId,
    running: new Set(trackers.keys()),
    ownForwarding: readSub("feature-flags/enabled", "own-braze-event-tracking"),
  };
}

async function startTracker(service: Service): Promise<Tracker | undefined> {
  try {
    const { start } = await CLIENTS[service]();
    const { user } = getState().session;
    // The person may have signed out while the client was loading.
    return user && trackers.has(service) ? start(user, now()) : undefined;
  } catch (error) {
    log.warn(`The service "${service}" did not start`, error);
    return undefined;
  }
}

/** Tells of the present moment, also those whose client is still loading. */
async function tellTrackers(tell: (tracker: Tracker, moment: Moment) => void): Promise<void> {
  if (trackers.size === 0) return;
  const moment = now();
  await Promise.all(
    [...trackers.values()].map((started) => started.then((tracker) => tracker && tell(tracker, moment))),
  );
}

/** A new person gives a name and gets a workspace only after the services have started. */
function followPerson(): void {
  const identify = () => runEffects({ "analytics/identify": true });
  watchSub("user/current", [], identify);
  watchSub("workspaces/list", [], identify);
}

regEventFx("analytics/start-integrations", ({ db }) => ({
  fx: wantedServices(db).map((service) => ["analytics/start", service]),
}));

regFx("analytics/start", (service) => {
  if (trackers.has(service)) return;
  if (trackers.size === 0) followPerson();
  trackers.set(service, startTracker(service));
});

regEventFx("analytics/track-event", (_, name, properties) => ({ "analytics/track": [name, properties] }));

regFx("analytics/track", (event) => {
  if (getState().logging.logAnalytics) log.info(...event);
  return tellTrackers((tracker, moment) => tracker.track(event, moment));
});

regFx("analytics/identify", () =>
  tellTrackers((tracker, moment) => moment.db.session.user && tracker.identify?.(moment.db.session.user, moment)),
);

regFx("analytics/page-view", () => tellTrackers((tracker, moment) => tracker.pageView?.(moment)));

regFx("analytics/reset", () => {
  const told = tellTrackers((tracker) => tracker.reset());
  trackers.clear();
  return told;
});

regEventFx("app/report-error", (_, report) => ({ "error/report": report }));
regFx("error/report", ({ message, source }) => reportError(message, { source }));

regSub("performance/reporting-enabled", ({ select }) => select((db) => db.config.analytics_tracking));

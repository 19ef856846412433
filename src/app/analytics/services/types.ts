import type { UserInfo } from "api/objects";
import type { AnalyticsEvent } from "app/analytics/core";
import type { Moment } from "app/analytics/payloads";

/** An outside service whose client has been loaded and started. */
export interface Tracker {
  track(event: AnalyticsEvent, moment: Moment): void;
  identify?(user: UserInfo, moment: Moment): void;
  pageView?(moment: Moment): void;
  reset(): void;
}

export type StartTracker = (user: UserInfo, moment: Moment) => Tracker;

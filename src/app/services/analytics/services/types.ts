import type { UserInfo } from "api/objects";
import type { ListedWorkspace } from "app/dashboard/workspace";
import type { AnalyticsEvent } from "app/services/analytics/core";
import type { Service } from "app/services/analytics/routing";
import type { AppState } from "app/state";

/** What is known of the moment at which something is tracked. */
export interface Moment {
  readonly db: AppState;
  readonly workspaces: readonly ListedWorkspace[];
  /** When this page was opened, ms. */
  readonly sessionId: number;
  readonly running: ReadonlySet<Service>;
  /** The flag by which the support chat and the messaging service get all their events from us. */
  readonly ownForwarding: boolean;
}

/** An outside service whose client has been loaded and started. */
export interface Tracker {
  track(event: AnalyticsEvent, moment: Moment): void;
  identify?(user: UserInfo, moment: Moment): void;
  pageView?(moment: Moment): void;
  reset(): void;
}

export type StartTracker = (user: UserInfo, moment: Moment) => Tracker;

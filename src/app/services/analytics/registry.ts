import type { AnalyticsEvent, Properties } from "app/services/analytics/core";
import type { LoggingSettings } from "lib/logging";

declare module "store/registry" {
  interface Effects {
    /** Person, workspace and document are added from the state. */
    "analytics/track": AnalyticsEvent;
    /** Tells the services who is there. */
    "analytics/identify": true;
    "analytics/reset": true;
    "analytics/start": "segment" | "collector" | "braze" | "intercom";
    "analytics/page-view": true;
    "error/report": Events["app/report-error"][0];
  }

  interface Events {
    "analytics/track-event": [name: string, properties?: Properties];
    /** A failure that a view caught. */
    "app/report-error": [report: { readonly source: string; readonly message: string }];
    "logging/set": [changes: Partial<LoggingSettings>];
  }

  interface Subs {
    "logging/settings": [[], LoggingSettings];
    /** By the configuration. */
    "logging/analytics-logging-allowed": [[], boolean];
    "performance/reporting-enabled": [[], boolean];
  }
}

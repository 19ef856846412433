/*
 * Default logging switches: trace and debug are off, the other levels and all listed domains on.
 */
import type { LoggingSettings } from "util/logging";

export const defaultLoggingSettings: LoggingSettings = {
  showDbDiffs: false,
  showErrorDetails: false,
  logAnalytics: false,
  levels: { trace: false, debug: false, info: true, warn: true, error: true, fatal: true, report: true },
  domains: { events: true, analytics: true, sync: true, suggestions: true },
};

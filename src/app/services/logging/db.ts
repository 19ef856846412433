/*
 * Builds the logging settings to start with: each level is on if `isAtLeast` places it at `least`
 * or above, and the extra details are off.
 */
import { isAtLeast, type LoggingSettings, type LogLevel, logLevels } from "lib/logging";

export function initialLoggingSettings(least: LogLevel): LoggingSettings {
  const levels = Object.fromEntries(logLevels.map((level) => [level, isAtLeast(level, least)]));
  return {
    showDbDiffs: false,
    showErrorDetails: false,
    logAnalytics: false,
    levels: levels as LoggingSettings["levels"],
    domains: { events: true, analytics: true, sync: true, suggestions: true },
  };
}

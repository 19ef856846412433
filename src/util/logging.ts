/**
 * Gives a caller one function per level, which writes to the console with the caller's source in
 * front of the message. Seven levels share four console methods. `trace` comes out as `debug`, and
 * `fatal` and `report` come out as `error`, so the console doesn't tell them apart.
 */
export type LogLevel = "trace" | "debug" | "info" | "warn" | "error" | "fatal" | "report";

/** What an entry is about, when that is switched on and off apart from its level. */
export type LogDomain = "events" | "analytics" | "sync" | "suggestions";

export interface LoggingSettings {
  readonly showDbDiffs: boolean;
  readonly showErrorDetails: boolean;
  readonly logAnalytics: boolean;
  readonly levels: Readonly<Record<LogLevel, boolean>>;
  readonly domains: Readonly<Record<LogDomain, boolean>>;
}

export type Log = (...message: readonly unknown[]) => void;
export function logger(source: string, _domain?: LogDomain): Readonly<Record<LogLevel, Log>> {
  const at =
    (method: "debug" | "info" | "warn" | "error"): Log =>
    (...message) =>
      console[method](source, ...message);
  return {
    trace: at("debug"),
    debug: at("debug"),
    info: at("info"),
    warn: at("warn"),
    error: at("error"),
    fatal: at("error"),
    report: at("error"),
  };
}

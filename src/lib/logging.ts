export const logLevels = ["trace", "debug", "info", "warn", "error", "fatal", "report"] as const;
export type LogLevel = (typeof logLevels)[number];

/** What an entry is about, when that is switched on and off apart from its level. */
export type LogDomain = "events" | "analytics" | "sync" | "suggestions";

/** Message parts; a function is called only when the entry is written. */
export type Log = (...message: readonly unknown[]) => void;

export interface LoggingSettings {
  readonly showDbDiffs: boolean;
  readonly showErrorDetails: boolean;
  readonly logAnalytics: boolean;
  readonly levels: Readonly<Record<LogLevel, boolean>>;
  readonly domains: Readonly<Record<LogDomain, boolean>>;
}

export interface LogEntry {
  readonly level: LogLevel;
  readonly source: string;
  readonly domain?: LogDomain;
  /** Builds the message parts, once. */
  readonly message: () => readonly unknown[];
}

/** Where a process's entries go. */
export type Appender = (entry: LogEntry) => void;

export const CONSOLE_METHODS = {
  trace: "trace",
  debug: "debug",
  info: "info",
  warn: "warn",
  error: "error",
  fatal: "error",
  report: "info",
} as const satisfies Record<LogLevel, keyof Console>;

export function isAtLeast(level: LogLevel, least: LogLevel): boolean {
  return logLevels.indexOf(level) >= logLevels.indexOf(least);
}

let append: Appender = ({ level, source, message }) => {
  if (isAtLeast(level, "warn")) console[CONSOLE_METHODS[level]](`[${source}]`, ...message());
};

/** Until a process sets its own, warnings and worse go to the console. */
export function setAppender(appender: Appender): void {
  append = appender;
}

/** For one module, named by its path: "app/templates/fx". In the page, errors are reported too. */
export function logger(source: string, domain?: LogDomain): Readonly<Record<LogLevel, Log>> {
  const at =
    (level: LogLevel): Log =>
    (...parts) => {
      let built: readonly unknown[] | undefined;
      const message = () => (built ??= parts.map((part) => (typeof part === "function" ? part() : part)));
      append({ level, source, domain, message });
    };
  return Object.fromEntries(logLevels.map((level) => [level, at(level)])) as Record<LogLevel, Log>;
}

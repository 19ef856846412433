import { notify } from "app/services/error-reporting";
import { entry } from "lib/config";
import { CONSOLE_METHODS, isAtLeast, type LogEntry, logger, setAppender } from "lib/logging";
import { getState } from "store/state";

const log = logger("app/services/logging");

const BADGE = "color: white;font-weight: bold;background: #3498db;font-size: 9px;padding: 2px 3px;border-radius: 3px;";
const BADGE_COLORS: Readonly<Record<string, string>> = {
  debug: "#91d49b",
  events: "#2c3e50",
  analytics: "#6fba98",
  warn: "#f1c40f",
  error: "#c0392b",
};
const HINT = "background: #2c3e50; padding: 5px; color: white;";

function isPrinted({ level, domain }: LogEntry): boolean {
  const { levels, domains } = getState().logging;
  return levels[level] && (domain === undefined || domains[domain] || isAtLeast(level, "error"));
}

/** Prints with a badge for the domain or level, and hands errors to the crash reports. */
function consoleAppender(logged: LogEntry): void {
  const { level, domain, message } = logged;
  if (level === "error") {
    try {
      notify(message());
    } catch (error) {
      console.error("Exception in report-error", error);
    }
  }
  if (!isPrinted(logged)) return;
  const label = domain ?? level;
  const color = BADGE_COLORS[label];
  console[CONSOLE_METHODS[level]](`%c${label}`, color ? `${BADGE}background: ${color};` : BADGE, ...message());
}

/** The browser says so when a size has changed while sizes were told; it tells that one with the next frame. */
const MEASURED_LATER = "ResizeObserver loop";

export function initLogging(): void {
  if (entry("dev_panel_enabled")) {
    console.info("%cOpen DevPanel by pressing %cCMD + Shift + CTRL + T", HINT, `${HINT} font-weight: bold`);
  }
  window.addEventListener("error", ({ error, message }) => {
    if (!message.startsWith(MEASURED_LATER)) log.error("Uncaught ", error ?? message);
  });
  setAppender(consoleAppender);
}

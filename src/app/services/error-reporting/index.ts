import { errorWithData, type ReportData } from "app/services/error-reporting/core";
import { groupBy } from "lib/collections";
import { logger } from "lib/logging";
import { entries, type ResourceId } from "lib/resource-proxy";
import { getState } from "store/state";

const log = logger("app/services/error-reporting");

type Reporter = (error: Error, data: ReportData) => void;
let reporter: Reporter | undefined;

/** Logs a failure and sends it to the crash reports; never throws. */
export function reportError(message: string, details?: unknown, cause?: unknown): void {
  log.error(message, ...[details, cause].filter((part) => part !== undefined));
}

/** What the started crash-report client is; before that, reports are only logged. */
export function setReporter(next: Reporter): void {
  reporter = next;
}

/** Sends the parts of an error's log entry to the crash reports. */
export function notify(parts: readonly unknown[]): void {
  if (!reporter) return;
  const [message, details, cause] = parts;
  const { error, data } =
    parts.length === 2 || parts.length === 3
      ? errorWithData(String(message), details, cause)
      : { error: new Error(parts.map(String).join(" ")), data: {} };
  reporter(error, data);
}

function idsByOwner(): Readonly<Record<string, readonly ResourceId[]>> {
  const held = entries.get().flatMap(({ id, owners }) => owners.map((owner) => ({ id, owner })));
  return Object.fromEntries(
    [...groupBy(held, ({ owner }) => owner)].map(([owner, own]) => [owner, own.map(({ id }) => id)]),
  );
}

/** What reports tell of the window: sync, environment, open resources. */
export function debugState(): ReportData {
  const { online, syncErrors, config } = getState();
  return {
    app: { online },
    syncState: { errors: syncErrors },
    environment: {
      version: config.version,
      releaseStage: config.release_stage,
      platform: config.platform,
      userAgent: navigator.userAgent,
    },
    resourceOwners: idsByOwner(),
  };
}

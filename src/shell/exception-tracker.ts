import type { ErrorReport } from "api/endpoints";
import { write } from "lib/codec/transit";
import { entry } from "lib/config";
import { errorMessage } from "lib/error";
import { logger } from "lib/logging";
import { appendPath } from "lib/net/url";

const log = logger("shell/exception-tracker");

/** Reports to the backend when "exception_tracking" is on. */
export function notify(error: unknown): void {
  if (!entry("exception_tracking")) return;
  const report: ErrorReport = {
    message: errorMessage(error),
    stack: error instanceof Error ? error.stack : undefined,
    data: { process: "shell", platform: entry("platform"), releaseStage: entry("release_stage") },
    version: entry("version"),
  };
  fetch(appendPath(entry("document_sync_api_endpoint"), "/report-error"), {
    method: "POST",
    headers: { "Content-Type": "application/transit+json" },
    body: write(report),
  }).catch((failure) => log.warn("An error could not be reported:", errorMessage(failure)));
}

export function logAndNotify(error: unknown): void {
  log.error(error);
  notify(error);
}

/** What nothing catches doesn't end the process: that would take the person's windows with it. */
export function trackExceptions(): void {
  Error.stackTraceLimit = 50;
  process.on("uncaughtException", logAndNotify);
  process.on("unhandledRejection", logAndNotify);
  // The terminal may close before the application does.
  for (const stream of [process.stdout, process.stderr]) stream.on("error", () => {});
}

// Outside services. Each stays out of the page unless its key is configured.
import { publicRequest } from "app/services/api-client";
import { debugState, setReporter } from "app/services/error-reporting";
import type { ReportData } from "app/services/error-reporting/core";
import { entry } from "lib/config";
import { logger } from "lib/logging";
import { getState } from "store/state";

const log = logger("modules/main/services");

/** In the life of a page: a failure that repeats must not flood the backend. */
const MOST_REPORTS = 20;

export function startTagManager(): void {
  const id = entry("tag_manager_id");
  if (!id || !entry("web") || !entry("analytics_tracking")) return;
  const page = window as { dataLayer?: unknown[] };
  page.dataLayer = [...(page.dataLayer ?? []), { "gtm.start": Date.now(), event: "gtm.js" }];
  const script = Object.assign(document.createElement("script"), {
    async: true,
    src: `https://www.googletagmanager.com/gtm.js?id=${encodeURIComponent(id)}`,
  });
  document.head.prepend(script);
}

/** Without a service for crash reports our own backend keeps them. */
function reportToBackend(): void {
  let left = MOST_REPORTS;
  function send({ message, stack }: Error, details: ReportData = {}): void {
    if (left-- <= 0) return;
    const { sources, config } = getState();
    const data = { ...details, debugState: debugState() };
    // Its failure isn't logged: that would be the next report.
    publicRequest({
      path: "/report-error",
      params: { message, stack, data, clientId: sources.clientId, version: config.version },
    }).catch(() => {});
  }
  setReporter(send);
  // Uncaught errors come by way of the log.
  addEventListener("unhandledrejection", ({ reason }) => reason instanceof Error && send(reason));
}

export function startExceptionTracking(): void {
  const apiKey = entry("bugsnag_api_key");
  if (!entry("exception_tracking")) return;
  if (apiKey) reportToService(apiKey);
  else reportToBackend();
}

function reportToService(apiKey: string): void {
  const starting = Promise.all([import("@bugsnag/browser"), import("app/services/error-reporting/enrich")]).then(
    ([{ default: bugsnag }, { enrichReport }]) =>
      bugsnag.start({
        apiKey,
        appType: "app",
        appVersion: entry("version"),
        releaseStage: entry("release_stage"),
        onError: enrichReport,
        maxBreadcrumbs: 40,
        collectUserIp: false,
        autoTrackSessions: false,
        autoDetectErrors: true,
      }),
  );
  const client = starting.catch((error) => log.warn("Crash reports are off: their client didn't start", error));
  // Reports wait for the client, so that those of the start aren't lost.
  setReporter((error, data) => {
    void client.then((started) => started?.notify(error, (event) => event.addMetadata("data", data)));
  });
}

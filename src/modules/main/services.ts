// Outside services. Each stays out of the page unless its key is configured.
import { setReporter } from "app/services/error-reporting";
import { entry } from "lib/config";
import { logger } from "lib/logging";

const log = logger("modules/main/services");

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

export function startExceptionTracking(): void {
  const apiKey = entry("bugsnag_api_key");
  if (!apiKey || !entry("exception_tracking")) return;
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

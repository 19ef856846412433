/*
 * Takes a started router and builds the running window around it. It warns of enabled flags first.
 * Then, if the page has an element to draw in, it sets up services, watchers, measuring and
 * navigation effects in order and marks the app as ready. React is mounted last and
 * asynchronously, once a first page is shown in the state or a short wait is over.
 */
import { currentEditorId, currentUserId } from "app/account/auth";
import { resourceFactory } from "app/documents/resources/fx";
import { editorRoutes, readerRoutes } from "app/frame/routes";
import { watchNetwork, watchWindow } from "app/frame/window/dom";
import { applyApiOverride } from "app/services/api-client/override";
import { watchFlags } from "app/services/feature-flags/fx";
import { initLogging } from "app/services/logging/console";
import { installMeasureReporter, startMeasure } from "app/services/performance";
import { bindShutdown } from "app/services/shutdown";
import { Root } from "components/frame/root/views";
import { delay } from "lib/async/promise";
import { entry } from "lib/config";
import { probeImageFormats } from "lib/media/dom";
import { createProxy } from "lib/resource-proxy";
import type { RouteName } from "lib/router";
import { startExceptionTracking, startTagManager } from "modules/main/services";
import { registerNavigationEffects } from "modules/router/module";
import type { RouterApi } from "modules/router/navigation";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import type { ModuleDefinition } from "runtime/app";
import { dispatch } from "store/events";
import { getState } from "store/state";
import { watchSub } from "store/subs";

export interface MainApi {
  /** Runs without a signed-in person. */
  isPublicMode(): boolean;
}

declare module "runtime/app" {
  interface ModuleApis {
    main: MainApi;
  }
}

/**
 * The type admits undefined so that a missing route can be looked up; it is simply not found.
 */
const dashboardRoutes: ReadonlySet<RouteName | undefined> = new Set<RouteName>([
  "dashboard",
  "folder",
  "private-space",
  "private-folder",
  "shared-space",
  "shared-folder",
  "guest-workspace",
  "app",
  "root",
]);

const DRAW_FRAME_AFTER_MS = 100;

function noteEnabledFlags(): void {
  // Returning an empty list drops a flag. With "a" enabled and "b" not, the result is [":a"].
  const enabled = Object.entries(getState().featureFlags.merged).flatMap(([name, flag]) =>
    flag.enabled ? `:${name}` : [],
  );
  if (enabled.length > 0)
    console.warn(`Feature flags enabled, please include in bug reports:\n\n[${enabled.join(" ")}]`);
}

function measureFirstLoad(route: RouteName | undefined): void {
  const options = { data: { trigger: "page-load" } };
  // A route in none of these sets, or no route, starts no measurement.
  if (editorRoutes.has(route) || readerRoutes.has(route))
    startMeasure("measure/presentation-initial-load", "slide-shown", options);
  else if (dashboardRoutes.has(route)) startMeasure("measure/dashboard-initial-load", "dashboard-shown", options);
}

/** The static page shows until then. Without its first page the frame would be drawn twice within a moment. */
async function firstPageOrPatience(): Promise<void> {
  // A placeholder until the promise below sets the real one, which happens at once, as a promise
  // runs its function synchronously.
  let stop = () => {};
  const shown = new Promise<void>((resolve) => {
    stop = watchSub("page/shown-route", [], () => resolve());
  });
  // A page shown after 40 ms ends the wait then; one that needs 300 ms is waited for until 100 ms.
  // The watch is stopped in both cases.
  await Promise.race([shown, delay(DRAW_FRAME_AFTER_MS)]);
  stop();
}

/** Connections that the first page will need are opened while it loads. */
function addHeadLinks(): void {
  const db = getState();
  const editing = currentUserId(db) && currentEditorId(db);
  const urls = [
    entry("document_sync_api_endpoint"),
    entry("publish_user_assets_endpoint"),
    ...(editing ? [entry("asset_upload_api_endpoint"), entry("templates_api_endpoint")] : []),
  ];
  // The set leaves one link for endpoints of the same origin. Relative addresses are resolved
  // against the page.
  for (const href of new Set(urls.map((url) => new URL(url, location.href).origin))) {
    document.head.append(Object.assign(document.createElement("link"), { rel: "preconnect", href }));
  }
}

function start(router: RouterApi, mountPoint: HTMLElement): void {
  applyApiOverride(location.search);
  startTagManager();
  createProxy(resourceFactory);
  initLogging();
  Error.stackTraceLimit = 100_000;
  startExceptionTracking();
  watchNetwork();
  watchWindow();
  watchFlags();
  dispatch(["analytics/start-integrations"]);
  installMeasureReporter();
  measureFirstLoad(router.getCurrentRoute()?.name);
  probeImageFormats();
  addHeadLinks();
  bindShutdown(() => router.stop());
  // Registered before the app is marked as ready, so that what reacts to it can already navigate.
  registerNavigationEffects(router);
  dispatch(["app/set-ready", true]);
  void firstPageOrPatience().then(() =>
    flushSync(() => createRoot(mountPoint).render(<Root page={router.rootView} />)),
  );
}

/** Turns a started router into a running window. */
export const mainModule: ModuleDefinition<"main", undefined, "router"> = {
  deps: ["router"],
  state: undefined,
  start(_, { router }) {
    noteEnabledFlags();
    const mountPoint = document.getElementById("app");
    // Without the element none of the services start, though the module still offers its API.
    if (mountPoint) start(router, mountPoint);
  },
  // The embed code shows a public presentation in another site's page, where nobody can sign in.
  api: () => ({ isPublicMode: () => location.pathname.startsWith("/embed/") }),
};

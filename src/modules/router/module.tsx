/*
 * Joins the router to the modules that declare routes. A route change is recorded in the store,
 * handed to the container, and answered with a view, which lands in a cell that the root view
 * watches. Failures take another path, through the store, and hide the module's view while they
 * last. The subscriber must be in place before the router starts, because starting announces the
 * first route at once.
 */
import { failureOf } from "app/frame/page/failure";
import { PageFailureView } from "components/frame/page-failure/views";
import { LoadingView } from "components/kit/display/spinner/views";
import { type Cell, createCell } from "lib/async/watchable";
import { errorData } from "lib/error";
import { logger } from "lib/logging";
import type { RouteState } from "lib/router";
import { createRouter, type RouterApi } from "modules/router/navigation";
import { useSyncExternalStore } from "react";
import type { AppContainer, ModuleDefinition } from "runtime/app";
import { regFx } from "store/effects";
import { dispatch, dispatchSync } from "store/events";
import { watchSub } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";

declare module "runtime/app" {
  interface ModuleApis {
    router: RouterApi;
  }
}

const log = logger("modules/router/module");

export const routerModule: ModuleDefinition<"router", RouterApi | undefined> = {
  state: undefined,
  start(_state, _deps, container) {
    const router = createRouter([...container.routeIndex().keys()], { name: "last-workspace" });
    const shown = createCell<View | undefined>(undefined);
    const api = { ...router, rootView: rootViewOf(shown) };
    router.subscribe(followWithModules(container, shown));
    // The right side runs when the value is falsy, so going offline dispatches nothing.
    watchSub("app/offline", [], (offline) => offline || dispatch(["page/back-online"]));
    router.start();
    return api;
  },
  stop(router) {
    // The state is undefined until `start` has given its API, hence the optional call.
    router?.stop();
    return router;
  },
};

/** Hands each route to the module that declares it, and shows that module's view. */
function followWithModules(container: AppContainer, shown: Cell<View | undefined>) {
  const modules = container.routeIndex();
  let latest: RouteState | undefined;
  return async (to: RouteState): Promise<void> => {
    // The backend can keep the first page out of a foreign frame, but not those that follow without a load.
    if (window.top !== window && to.name !== "embed" && to.name !== "app-error")
      return dispatch(["error-page/show", { code: "public-document-unavailable", action: "reload" }]);
    const from = latest;
    // On the first route there is no `from`, so `sameModule` is false and the module counts as
    // newly entered.
    const sameModule = from !== undefined && modules.get(from.name) === modules.get(to.name);
    latest = to;
    // Runs before the module is asked, so the store already has the new route, and no old failure,
    // when the module starts its work.
    dispatchSync(["router/route-changed", to]);
    try {
      const view = await container.changeRoute({ to, from, sameModule });
      // If B is entered while A is still loading, `latest` is B and A's late view is dropped. The
      // same test below keeps A's late error off B's page.
      if (view && latest === to) shown.set(view);
    } catch (error) {
      // An error marked as reported has been dealt with elsewhere, so it is neither logged nor
      // shown again.
      if (errorData(error).reported) return;
      log.error("The route's module failed", { route: to.name }, error);
      if (latest === to) dispatchSync(["page/failed", failureOf(error)]);
    }
  };
}

function rootViewOf(shown: Cell<View | undefined>): View {
  return function RootView() {
    const ModuleView = useSyncExternalStore(shown.watch, shown.get);
    // Both hooks run before the first return, since React needs the same hooks on each render.
    const failure = useSub("page/failure");
    if (failure) return <PageFailureView failure={failure} />;
    return ModuleView ? <ModuleView /> : <LoadingView />;
  };
}

/**
 * Gives the navigation effects their router. The forced variant replaces the entry and runs even
 * when the address stays the same.
 */
export function registerNavigationEffects(router: RouterApi): void {
  regFx("router/navigate", (route) => router.navigate(route));
  regFx("router/navigate-replace", (route) => router.navigate(route, { replace: true }));
  regFx("router/navigate-replace-force", (route) => router.navigate(route, { replace: true, force: true }));
  regFx("router/navigate-to-path", (path) => router.navigateToPath(path));
}

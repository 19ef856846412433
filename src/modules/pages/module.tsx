/*
 * Ties the page controller to the app's router. One controller is made at the start and kept as
 * the module's state; entered routes are handed to it, and leaving for another module tells it to
 * let go. Before a page activates it has to pass `admit`, which sees to login and legal consent.
 * The view reads the shown route from the store, not the route just entered, so the two can differ
 * while a page loads.
 */
import { isAuthenticated } from "app/account/auth/manager";
import { trackOpening } from "app/documents/opening/analytics";
import type { PageDefinition } from "app/frame/page/core";
import { pageContext } from "app/frame/page/core";
import { ensureLegalConsent, ensureLoggedIn } from "app/frame/page/lifecycle/util";
import { RouteView } from "components/frame/page/route-view";
import type { RouteName, RouteState } from "lib/router";
import { routeParam } from "lib/router";
import { createPageController, type PageController } from "modules/pages/controller";
import { pages } from "modules/pages/table";
import type { Deps, ModuleDefinition } from "runtime/app";
import { useSub } from "store/views";
import type { View } from "views";

export { pages };

declare module "runtime/app" {
  interface ModuleApis {
    pages: undefined;
  }
}

type Dep = "router" | "auth" | "main";

const PagesRoot: View = () => <RouteView route={useSub("page/shown-route")} />;

export const pagesModule: ModuleDefinition<"pages", PageController | undefined, Dep> = {
  deps: ["router", "auth", "main"],
  state: undefined,
  routes: Object.keys(pages) as RouteName[],
  start(_controller, deps) {
    trackFirstPage();
    return createPageController({ router: deps.router, pages, admit: (page, route) => admit(deps, page, route) });
  },
  api: () => undefined,
  onRouteEntered(controller, _deps, { to }) {
    // Not waited for: a newer route must be able to overtake it.
    controller?.enter(to);
    return controller;
  },
  onRouteExited(controller, _deps, { sameModule }) {
    // Between two pages of this module the controller keeps its active page, which it needs for
    // deactivating that page.
    if (!sameModule) controller?.exit();
    return controller;
  },
  view: () => Promise.resolve(PagesRoot),
};

async function admit({ auth, main }: Deps<Dep>, page: PageDefinition, route: RouteState): Promise<void> {
  if (page.public || main.isPublicMode()) {
    // A public page never forces a login: the session is restored only if the page wants it and
    // somebody is already authenticated.
    if (page.restoreSession && (await isAuthenticated())) await ensureLoggedIn({ skipPreAuthRoute: true });
    return;
  }
  await auth.ensureLoggedIn();
  // The consent page itself is exempt, or it would have to pass the check before it could show.
  if (route.name !== "re-consent") await ensureLegalConsent(route);
}

/** A presentation opened by a click is tracked where the click was; here the one that the window starts with. */
function trackFirstPage(): void {
  trackOpening((route) => {
    const documentId = routeParam(route, "documentId");
    // Undefined means nothing to track: the route has no document, or it belongs to the workspace.
    return documentId && pageContext(route) !== "workspace"
      ? { documentId, method: "link", source: route.name }
      : undefined;
  });
}

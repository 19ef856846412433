import { storePreAuthRoute } from "app/account/auth/dom";
import { isPageOutdated } from "app/frame/areas/dom";
import { isRedirect, type PageDefinition } from "app/frame/page/core";
import { failureOf } from "app/frame/page/failure";
import { classifyError } from "app/services/api-client";
import { errorData } from "lib/error";
import { logger } from "lib/logging";
import { type Route, type RouteName, type RouteState, routeParam } from "lib/router";
import { loadWhenIdle } from "modules/pages/idle";
import type { RouterApi } from "modules/router/navigation";
import { loadAreas } from "store/areas";
import { dispatch, dispatchSync } from "store/events";
import { getState } from "store/state";

/** The old page stays for so long; a quicker change shows no sign of loading. */
const PATIENCE_MS = 300;
const log = logger("app/frame/page/core");

export interface PageController {
  enter(route: RouteState): Promise<void>;
  /** Another module has the window now. */
  exit(): void;
}

export interface ControllerOptions {
  readonly router: Pick<RouterApi, "getCurrentRoute" | "navigate" | "guardLeaving">;
  readonly pages: { readonly [Name in RouteName]?: PageDefinition };
  /** What every page passes before its own activation. */
  readonly admit: (page: PageDefinition, route: RouteState) => Promise<void>;
}

/** Runs one page at a time. Whatever an activation comes to after a newer route was entered is dropped. */
export function createPageController({ router, pages, admit }: ControllerOptions): PageController {
  /** The last route whose activation came to its end. */
  let active: RouteState | undefined;
  /** A redirect goes on from a leaving that has been agreed to. */
  let redirectedTo: RouteName | undefined;

  router.guardLeaving(async (entered) => {
    const isAgreed = entered.name === redirectedTo;
    redirectedTo = undefined;
    // Signing in again leads back to the page that the session ended on, also when it was ended in another window.
    if (entered.name === "invalid-session") storePreAuthRoute(getState().session.user?.userId);
    try {
      if (active && !isAgreed) await pages[active.name]?.deactivate?.(active, entered);
      return true;
    } catch (error) {
      if (errorData(error).reason !== "leave-cancelled") logFailure(error);
      dispatch(["page/stayed"]);
      return false;
    }
  });

  function follow(route: Route): Promise<void> {
    redirectedTo = route.name;
    // In place of the entry that redirects: going back would only lead here again.
    return router.navigate(route, { replace: true, force: true });
  }

  async function activate(route: RouteState, isCurrent: () => boolean): Promise<void> {
    const page = pages[route.name] ?? {};
    dispatchSync(["page/activating", isSameDocumentPage(getState().page.shownRoute, route)]);
    await Promise.all([admit(page, route), loadAreas(page.areas ?? [])]);
    if (!isCurrent()) return;
    const result = await page.activate?.(route, isCurrent);
    if (!isCurrent()) return;
    active = route;
    try {
      page.onActivated?.(result);
    } catch (error) {
      logFailure(error);
    }
    dispatchSync(["page/shown", route]);
    if (page.later) void loadWhenIdle(page.later);
  }

  async function recover(error: unknown, isCurrent: () => boolean): Promise<void> {
    if (isRedirect(error)) return follow(error.redirect);
    dispatchSync(["page/shown"]);
    if (errorData(error).reported) return;
    logFailure(error);
    if (classifyError(error) === "invalid-session") return follow({ name: "invalid-session" });
    const failure = failureOf(error);
    const needsReload = failure === "unreachable" && (await isPageOutdated());
    if (isCurrent()) dispatchSync(["page/failed", needsReload ? "unknown" : failure]);
  }

  return {
    async enter(route) {
      const isCurrent = () => router.getCurrentRoute() === route;
      if (!isCurrent()) return;
      const timer = setTimeout(() => {
        if (isCurrent() && !isSameDocumentPage(getState().page.shownRoute, route)) dispatchSync(["page/shown"]);
      }, PATIENCE_MS);
      try {
        await activate(route, isCurrent);
      } catch (error) {
        if (isCurrent()) await recover(error, isCurrent);
      } finally {
        clearTimeout(timer);
      }
    },
    exit() {
      active = undefined;
      dispatchSync(["page/shown"]);
    },
  };

  /** Going to another slide never takes the editor away. */
  function isSameDocumentPage(before: RouteState | undefined, after: RouteState): boolean {
    const documentId = routeParam(before, "documentId");
    return (
      before !== undefined &&
      pages[before.name] === pages[after.name] &&
      documentId !== undefined &&
      documentId === routeParam(after, "documentId")
    );
  }
}

function logFailure(error: unknown): void {
  log.error("Error during page activation/deactivation", error);
}

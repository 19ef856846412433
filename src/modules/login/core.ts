import { isKeptThroughOnboarding, preAuthRoute } from "app/account/auth/dom";
import { entry } from "lib/config";
import { logger } from "lib/logging";
import type { Route, RouteState } from "lib/router";

const log = logger("modules/login/core");

/** Whether the log-in route has been entered in this window. */
export const loginRoute = { entered: false };

/** Where the person was heading before they signed in. A link that outlasts the onboarding stays stored. */
export function callbackTargetRoute(matchPath: (path: string) => RouteState | undefined): Route {
  const path = (entry("web") && preAuthRoute.current) || "/app";
  const route = matchPath(path) ?? { name: "app" };
  log.debug("/app/login/callback route. Redirecting to", route.name);
  if (!isKeptThroughOnboarding(path)) preAuthRoute.current = undefined;
  return route;
}

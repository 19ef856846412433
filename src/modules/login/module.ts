/*
 * Finishes a sign-in when the log-in route is entered. It waits for the person, then for the
 * workspaces, and works out the stored target. The onboarding takes that target if it is needed;
 * otherwise the router goes there. A rejected wait ends the sequence before anything is navigated.
 */
import { preAuthRoute } from "app/account/auth/dom";
import { ensureWorkspacesLoaded } from "app/frame/page/lifecycle/util";
import { callbackTargetRoute, loginRoute } from "modules/login/core";
import type { ModuleDefinition } from "runtime/app";

declare module "runtime/app" {
  interface ModuleApis {
    login: undefined;
  }
}

/** Completes a sign-in that comes back from the hosted page, and sends the person on. */
export const loginModule: ModuleDefinition<"login", undefined, "router" | "auth" | "onboarding"> = {
  deps: ["router", "auth", "onboarding"],
  state: undefined,
  routes: ["login"],
  async onRouteEntered(state, { router, auth, onboarding }) {
    // Set before the first wait, so it holds even if signing in fails.
    loginRoute.entered = true;
    await auth.ensureLoggedIn();
    await ensureWorkspacesLoaded();
    const target = callbackTargetRoute(router.matchPath);
    if (onboarding.isOnboardingNeeded()) {
      onboarding.startOnboarding(target);
      return state;
    }
    // The target may have been left stored for the onboarding, which isn't needed here.
    preAuthRoute.current = undefined;
    // Replacing keeps the way back from leading to the log-in route again.
    await router.navigate(target, { replace: true });
    return state;
  },
};

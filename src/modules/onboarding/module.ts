import { isKeptThroughOnboarding, preAuthRoute } from "app/account/auth/dom";
import { lacksName, stepNames } from "app/account/onboarding/core";
import { failureOf } from "app/frame/page/failure";
import { returnRoute } from "app/frame/page/return-route";
import { isEnabled, updateContext } from "app/services/feature-flags/fx";
import { type Cell, createCell } from "lib/async/watchable";
import { errorData, errorMessage } from "lib/error";
import { logger } from "lib/logging";
import type { Route } from "lib/router";
import type { Flow, ShownStep } from "modules/onboarding/flow";
import type { RouterApi } from "modules/router/navigation";
import type { ModuleDefinition } from "runtime/app";
import { dispatch } from "store/events";
import { getState } from "store/state";

export interface OnboardingApi {
  isOnboardingNeeded(): boolean;
  /** `route`: where the person goes in the end. */
  startOnboarding(route: Route): void;
}

declare module "runtime/app" {
  interface ModuleApis {
    onboarding: OnboardingApi;
  }
}

export interface OnboardingModuleState {
  readonly flow: Flow;
  readonly shown: Cell<ShownStep | undefined>;
  readonly router?: RouterApi;
}

export type OnboardingDep = "router" | "auth" | "analytics" | "feature-flags" | "main";

/** Which of the two onboardings somebody gets is worth a longer wait for the flags than a page is. */
const FLAGS_LIMIT_MS = 5000;
const log = logger("modules/onboarding/module");
/** Most starts never see a step, so they don't load one. */
const loadSteps = () =>
  import("modules/onboarding/enter").catch((error) => {
    // Not as a network error: browsers remember a script that failed, so trying again has to load the page anew.
    throw new Error(`The steps didn't load: ${errorMessage(error)}`);
  });

export const onboardingModule: ModuleDefinition<"onboarding", OnboardingModuleState, OnboardingDep> = {
  deps: ["router", "auth", "analytics", "feature-flags", "main"],
  state: { flow: {}, shown: createCell<ShownStep | undefined>(undefined) },
  routes: stepNames,
  start(state, { router }) {
    // A reload in the middle of the steps still finds the link that the person came by.
    const waiting = preAuthRoute.current ?? "";
    const pendingRoute = isKeptThroughOnboarding(waiting) ? router.matchPath(waiting) : undefined;
    return { ...state, router, flow: { pendingRoute } };
  },
  api: (state) => ({
    isOnboardingNeeded() {
      const { user, newUser } = getState().session;
      return user !== undefined && (newUser || lacksName(user));
    },
    startOnboarding: (route) => void start(state, route),
  }),
  onRouteEntered(state, deps, { to }) {
    // Not waited for: a step may lead on to another at once.
    loadSteps()
      .then(({ enterStep }) => enterStep(state, deps, to))
      .catch((error) => {
        if (errorData(error).reported) return;
        log.warn("A step could not be entered", to.name, error);
        if (getState().route === to) dispatch(["page/failed", failureOf(error)]);
      });
    return state;
  },
  onRouteExited(state, _deps, { sameModule }) {
    if (!sameModule) state.shown.set(undefined);
    return state;
  },
  view: async ({ shown }) => (await loadSteps()).viewOf(shown),
};

async function start({ flow, router }: OnboardingModuleState, { name, params }: Route): Promise<void> {
  await updateContext(undefined, FLAGS_LIMIT_MS);
  const route = { name, params } as Route;
  const hasSteps = isEnabled("onboarding-v2");
  if (hasSteps) flow.pendingRoute = route;
  else returnRoute.current = route;
  await router?.navigate({ name: hasSteps ? "onboarding/start" : "onboarding" }, { replace: true });
}

/*
 * Turns an onboarding route into a step on the screen. After login and loading, the step's own
 * `enter` decides between props, a redirect and nothing. Props go into the shared `shown` cell
 * together with an action that submits the answers and navigates on, and the view draws whatever
 * the cell holds. An action stays pending until the cell changes again, which is usually when the
 * next step appears.
 */
import { lacksName, type OnboardingSteps, type StepName, stepNames } from "app/account/onboarding/core";
import { lastUsedWorkspace } from "app/dashboard/workspace/list";
import { ensureWorkspacesLoaded } from "app/frame/page/lifecycle/util";
import { signedInUser } from "app/frame/page/lifecycle/visit";
import { Step } from "components/account/onboarding/views";
import { LoadingView } from "components/kit/display/spinner/views";
import type { Cell } from "lib/async/watchable";
import type { RouteState } from "lib/router";
import type { Flow, ShownStep } from "modules/onboarding/flow";
import type { OnboardingDep, OnboardingModuleState } from "modules/onboarding/module";
import { steps, workspaceOf } from "modules/onboarding/steps";
import { useSyncExternalStore } from "react";
import type { Deps } from "runtime/app";
import { loadAreas } from "store/areas";
import { dispatch } from "store/events";
import { getState } from "store/state";
import { readSub } from "store/subs";
import type { View } from "views";

/** Shows the route's step, or passes on to the one that it names. */
export async function enterStep(
  state: OnboardingModuleState,
  deps: Deps<OnboardingDep>,
  route: RouteState,
): Promise<void> {
  // Login comes first: the checks below read the signed-in user and the list of workspaces.
  await deps.auth.ensureLoggedIn();
  await Promise.all([ensureWorkspacesLoaded(), loadAreas(["workspace"])]);
  const step = route.name as StepName;
  if (hasMovedIn(state.flow, step)) return deps.router.navigate({ name: "last-workspace" }, { replace: true });
  await enter(state, deps, route, step);
}

/** The way back from the workspace, and from the questions after it, leads into steps that would make another one. */
function hasMovedIn(flow: Flow, step: StepName): boolean {
  // With a workspace just made in this flow, going back to "onboarding/name" counts as moved in,
  // while "onboarding/role" doesn't, unless that workspace is also the last used one.
  const isBefore = stepNames.indexOf(step) < stepNames.indexOf("onboarding/invite-members");
  const own = [lastUsedWorkspace.current, isBefore ? workspaceOf(flow)?.workspaceId : undefined];
  // Somebody without a name is never turned away, since the steps still have to ask for it.
  return readSub("workspaces/list").some(({ workspaceId }) => own.includes(workspaceId)) && !lacksName(signedInUser());
}

async function enter<Name extends StepName>(
  { flow, shown }: OnboardingModuleState,
  { router, analytics }: Deps<OnboardingDep>,
  route: RouteState,
  step: Name,
): Promise<void> {
  const entry = await steps[step].enter(flow);
  // The route may have changed during the wait; a late step must not cover the newer one. Without
  // an entry the flow has ended and there is nothing to show.
  if (!entry || getState().route !== route) return;
  if ("redirect" in entry) return router.navigate({ name: entry.redirect }, { replace: true });

  async function action(values: OnboardingSteps[Name]["values"]): Promise<void> {
    const { next, once, track = [] } = await steps[step].submit(flow, values);
    // Watches before navigating: the next step may fill the cell during the navigation, and a
    // watch begun later would miss that and leave the action pending.
    const left = nextChange(shown);
    if (next) await router.navigate({ name: next }, { replace: once });
    for (const event of track) analytics.track(...event);
    await left;
  }
  shown.set({ step, props: entry.props, action } as ShownStep);
  dispatch(["page/shown", route]);
}

/**
 * Resolves at the first change after the call and then stops watching. `watch` must not call back
 * before it has returned, as `stop` isn't set until then.
 */
function nextChange(cell: Cell<unknown>): Promise<void> {
  return new Promise((resolve) => {
    const stop = cell.watch(() => {
      stop();
      resolve();
    });
  });
}

/**
 * Keyed weakly by the cell, so a view lasts no longer than the cell it belongs to.
 */
const views = new WeakMap<object, View>();

/** The same view each time, so that a step stays as it is until the next one can show. */
export function viewOf(shown: Cell<ShownStep | undefined>): View {
  // To React a new function is another component: it would unmount the step and lose what was
  // typed.
  const view: View =
    views.get(shown) ??
    function OnboardingRoot() {
      const step = useSyncExternalStore(shown.watch, shown.get);
      return step ? <Step key={step.step} {...step} /> : <LoadingView />;
    };
  views.set(shown, view);
  return view;
}

import type { JoinableWorkspace } from "api/endpoints";
import type { Workspace } from "api/objects";
import type { OnboardingSteps, StepAction, StepName } from "app/account/onboarding/core";
import type { AnalyticsEvent } from "app/services/analytics/core";
import type { Route } from "lib/router";

/** All that is remembered between steps. A reload starts it empty, and each step works from that too. */
export interface Flow {
  /** Where the person was heading; an invitation's or share link's token is among its parameters. */
  pendingRoute?: Route;
  joinable?: Promise<readonly JoinableWorkspace[]>;
  /** The company's workspace was offered and turned down: its name is taken. */
  declined?: boolean;
  joined?: Workspace;
  created?: Workspace;
}

export type Entry<Step extends StepName> =
  | { readonly props: OnboardingSteps[Step]["props"] }
  | { readonly redirect: StepName }
  /** The flow has ended. */
  | undefined;

export interface Submission {
  /** Absent: the flow has ended. */
  readonly next?: StepName;
  /** The way back leaves this step out. */
  readonly once?: boolean;
  readonly track?: readonly AnalyticsEvent[];
}

export interface OnboardingStep<Step extends StepName> {
  enter(flow: Flow): Entry<Step> | Promise<Entry<Step>>;
  submit(flow: Flow, values: OnboardingSteps[Step]["values"]): Submission | Promise<Submission>;
}

export interface ShownStep<Step extends StepName = StepName> {
  readonly step: Step;
  readonly props: OnboardingSteps[Step]["props"];
  readonly action: StepAction<Step>;
}

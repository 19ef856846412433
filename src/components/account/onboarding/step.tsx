/*
 * Picks the view for an onboarding step and stands between it and the action that sends its
 * answer. The view gets `send` as its `action`; `send` awaits the real action and keeps the
 * outcome as a status, which StepContext hands to the views below. The status drives what is
 * shown, while the ref alone decides whether a call goes through.
 */
import type { OnboardingSteps, StepAction, StepName, StepView } from "app/account/onboarding/core";
import { tellIfSessionEnded } from "app/frame/page/failure";
import { StepContext, type StepStatus } from "components/account/onboarding/step-context";
import { CreateWorkspaceStep } from "components/account/onboarding/steps/create";
import { InviteMembersStep } from "components/account/onboarding/steps/invite";
import { JoinWorkspaceStep } from "components/account/onboarding/steps/join";
import {
  CompanySizeStep,
  MarketingOptInStep,
  NameStep,
  RoleStep,
  StartStep,
} from "components/account/onboarding/steps/profile";
import { logger } from "lib/logging";
import { useRef, useState } from "react";
import type { View } from "views";

const log = logger("components/account/onboarding/views");

export const steps: { readonly [Name in StepName]: StepView<Name> } = {
  "onboarding/start": StartStep,
  "onboarding/name": NameStep,
  "onboarding/join-workspace": JoinWorkspaceStep,
  "onboarding/create-workspace": CreateWorkspaceStep,
  "onboarding/invite-members": InviteMembersStep,
  "onboarding/role": RoleStep,
  "onboarding/company-size": CompanySizeStep,
  "onboarding/marketing-opt-in": MarketingOptInStep,
};

interface StepProps<Name extends StepName> {
  readonly step: Name;
  readonly props: OnboardingSteps[Name]["props"];
  readonly action: StepAction<Name>;
}

/** A step's view, which can't be sent twice and says when sending failed. */
export function Step<Name extends StepName>({ step, props, action }: StepProps<Name>) {
  const [status, setStatus] = useState<StepStatus["status"]>();
  // Two clicks can come before the next render.
  const isSending = useRef(false);

  async function send(values: OnboardingSteps[Name]["values"]): Promise<void> {
    // A call made while another is running resolves at once, and its values are dropped.
    if (isSending.current) return;
    isSending.current = true;
    setStatus("submitting");
    try {
      await action(values);
      setStatus(undefined);
    } catch (error) {
      log.warn("A step could not be sent", step, error);
      // The error isn't thrown again but becomes a status, so views can call `action` without
      // catching anything.
      setStatus("error");
      tellIfSessionEnded(error);
    } finally {
      isSending.current = false;
    }
  }

  // The compiler can't narrow this lookup for a generic `Name`. The cast leaves only `action`
  // checked here; StepProps is what ties `props` to the step.
  const StepOwnView = steps[step] as View<{ action: StepAction<Name> }>;
  return (
    <StepContext value={{ step, status }}>
      <StepOwnView {...props} action={send} />
    </StepContext>
  );
}

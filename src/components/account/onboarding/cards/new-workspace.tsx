/*
 * Shows the form for a new workspace and prefills its name and logo with a suggestion. On opening
 * it requests the joinable workspaces and, for a non-public email domain, the brand behind that
 * domain; both answers arrive through the store and refine the suggestion on a later render. What
 * the person enters takes precedence, and submitting dispatches the merged form.
 */
import { isPublicEmailDomain } from "api/rules/workspace";
import { t } from "app/account/onboarding/texts";
import { suggestedWorkspaceName } from "app/dashboard/workspace";
import { fetchBrandDetails } from "app/frame/page/lifecycle/util";
import { usePageState } from "components/account/onboarding/cards/page-state";
import { ErrorText, MainInput, StepForm } from "components/account/onboarding/controls";
import { OnboardingCard } from "components/account/onboarding/frames";
import { useNewWorkspace, WorkspaceLogo } from "components/account/onboarding/logo";
import { Button } from "components/kit/controls/button/views";
import { domain } from "lib/text/email";
import { useEffect } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

export const NewWorkspacePage: View = () => {
  // While `joinable` is undefined, the tests for a length of 0 below fail, so neither brand nor
  // email reaches the suggestion. Only a list known to be empty lets them through.
  const { status, joinable } = usePageState();
  const email = useSub("user/current")?.email ?? "";
  // On other routes the suggestion gets an empty email.
  const isFirst = useSub("router/current-route")?.name === "create-required-workspace";
  const brand = useSub("workspace/brand-details");
  useEffect(() => dispatch(["onboarding/fetch-joinable"]), []);
  // Runs again when the email changes, since the user may not be in the store on the first render.
  useEffect(() => {
    if (!isPublicEmailDomain(domain(email))) void fetchBrandDetails(domain(email));
  }, [email]);
  const hasJoined = useSub("workspaces/list").some(({ name }) => name === brand?.name);
  // Whoever is in their company's workspace, or could join it, doesn't want another one of its name.
  const company = joinable?.length === 0 && !hasJoined ? brand : undefined;
  // Only the first workspace is likely to be the company's.
  const suggestion = suggestedWorkspaceName({
    brandName: company?.name,
    email: isFirst && joinable?.length === 0 ? email : "",
  });
  // `change` merges, so the logo menu and the name field can each report just their own part.
  const [workspace, change] = useNewWorkspace(suggestion, company?.logo);
  // A name of spaces counts as blank. The submit handler tests this as well as the button, so a
  // submit event with a blank name dispatches nothing.
  const isBlank = workspace.workspaceName.trim() === "";

  return (
    <OnboardingCard
      header={t("onboarding/create-header")}
      description={t("onboarding/create-description")}
      aboveHeader={<WorkspaceLogo workspace={workspace} onChange={change} />}
      testId="new-workspace"
    >
      <StepForm
        className="onboarding-card-content"
        onSubmit={() => isBlank || dispatch(["workspace-created", workspace])}
      >
        <MainInput
          name="org-name"
          testId="new-workspace-name-field"
          aria-label={t("onboarding/create-name")}
          maxLength={255}
          value={workspace.workspaceName}
          onText={(workspaceName) => change({ workspaceName })}
        />
        {status === "error" && <ErrorText>{t("workspace/create-failed")}</ErrorText>}
        <Button
          type="submit"
          className="full action big onboarding-card-main-cta"
          testId="new-workspace-button-next"
          disabled={isBlank}
          aria-busy={status === "submitting"}
        >
          {t("onboarding/create")}
        </Button>
        <p className="onboarding-card-footer">{t("onboarding/create-footer")}</p>
      </StepForm>
    </OnboardingCard>
  );
};

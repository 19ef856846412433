/*
 * Asks for the name, logo and primary use of a new workspace and sends them as one object.
 * `useNewWorkspace` holds that object, starting from a suggested name and the brand's logo if
 * there is a brand, and the logo, name field and toggle group each change part of it.
 */
import type { PrimaryUse } from "api/objects";
import { answerOptions } from "app/account/onboarding/answers";
import type { StepView } from "app/account/onboarding/core";
import { t } from "app/account/onboarding/texts";
import { suggestedWorkspaceName } from "app/dashboard/workspace";
import { brandLogo } from "app/frame/page/lifecycle/joining";
import { LabelledField, MainInput, StepForm, ToggleGroup } from "components/account/onboarding/controls";
import { OnboardingPage } from "components/account/onboarding/frames";
import { useNewWorkspace, WorkspaceLogo } from "components/account/onboarding/logo";
import { useSub } from "store/views";

export const CreateWorkspaceStep: StepView<"onboarding/create-workspace"> = ({ brand, personal, action }) => {
  const email = useSub("user/current")?.email ?? "";
  // A personal address is replaced by an empty one, so the suggestion can't be drawn from it.
  const suggestion = suggestedWorkspaceName({ brandName: brand?.name, email: personal ? "" : email });
  const [workspace, change] = useNewWorkspace(suggestion, brand && brandLogo(brand));
  // Trimming serves this check only: a name of spaces counts as missing, but an accepted name is
  // sent as typed. "skipped" in the toggle group stands for an undefined use, so choosing it makes
  // the step incomplete again.
  const isComplete = workspace.workspaceName.trim() !== "" && workspace.primaryUse !== undefined;
  // The form calls this as well as the button, so the disabled button alone wouldn't keep back an
  // incomplete workspace.
  const submit = () => isComplete && action(workspace);
  return (
    <OnboardingPage
      header={t("onboarding/create-header")}
      description={t("onboarding/create-description")}
      aboveHeader={<WorkspaceLogo workspace={workspace} onChange={change} />}
      submitButton={{ label: t("onboarding/create") }}
      submitDisabled={!isComplete}
      onNext={submit}
    >
      <StepForm onSubmit={submit}>
        <LabelledField label={t("onboarding/create-name")} htmlFor="workspace-name">
          <MainInput
            id="workspace-name"
            maxLength={255}
            value={workspace.workspaceName}
            onText={(workspaceName) => change({ workspaceName })}
          />
        </LabelledField>
        <LabelledField label={t("onboarding/create-use")}>
          <ToggleGroup<PrimaryUse>
            options={answerOptions("self-segmentation-primary-use")}
            selected={workspace.primaryUse ?? "skipped"}
            onChange={(use) => change({ primaryUse: use === "skipped" ? undefined : use })}
          />
        </LabelledField>
      </StepForm>
    </OnboardingPage>
  );
};

/*
 * Holds the onboarding steps that ask about the user: a start page, then name, role, company size
 * and consent to marketing mail. Each question keeps its answer in local state, disables the
 * button until there is one, and passes it to `action` on submit. The state lives only as long as
 * the view is mounted, so an answer that wasn't sent is gone when the step is replaced.
 */
import type { CompanySize } from "api/objects";
import { answerOptions } from "app/account/onboarding/answers";
import type { Role, StepView } from "app/account/onboarding/core";
import { t } from "app/account/onboarding/texts";
import { LabelledField, MainInput, PrivacyLink, RadioGroup, StepForm } from "components/account/onboarding/controls";
import { OnboardingPage } from "components/account/onboarding/frames";
import { LetterPicture, NamePicture, RolePicture, StartPicture } from "components/account/onboarding/pictures";
import { Tcomp } from "components/services/l10n/views";
import { classes } from "headless/attributes";
import { useState } from "react";
import type { View } from "views";

/**
 * Nothing is asked here, so the button sends an empty object and is never disabled.
 */
export const StartStep: StepView<"onboarding/start"> = ({ action }) => (
  <OnboardingPage
    header={t("onboarding/start-header")}
    description={t("onboarding/start-description")}
    aboveHeader={<StartPicture />}
    submitButton={{ label: t("onboarding/start-button") }}
    onNext={() => action({})}
  />
);

export const NameStep: StepView<"onboarding/name"> = ({ action }) => {
  const [name, setName] = useState("");
  // Both the form and the button end up here, and the guard keeps an empty name from being sent by
  // either.
  const submit = () => name !== "" && action({ name });
  return (
    <OnboardingPage
      header={t("onboarding/name-header")}
      description={t("onboarding/name-description")}
      aboveHeader={<NamePicture name={name} />}
      submitDisabled={name === ""}
      onNext={submit}
    >
      <StepForm onSubmit={submit}>
        <LabelledField label={t("onboarding/name-label")} htmlFor="your-name">
          <MainInput id="your-name" autoComplete="name" maxLength={255} value={name} onText={setName} />
        </LabelledField>
      </StepForm>
    </OnboardingPage>
  );
};

/**
 * Keeps no state: the caller owns the choice, and a click only reports the new one. With `chosen`
 * undefined no item matches, so none is marked as pressed. Titles serve as keys and therefore have
 * to differ from each other.
 */
const RolesGrid: View<{ chosen?: Role; onChoose: (role: Role) => void }> = ({ chosen, onChoose }) => (
  <div className="roles-grid">
    {answerOptions("self-segmentation-role").map(({ title, value }) => (
      <button
        key={title}
        type="button"
        className={classes("role-item", value === chosen && "selected")}
        aria-pressed={value === chosen}
        onClick={() => onChoose(value)}
      >
        <div className="role-item-image">
          <RolePicture value={value} />
        </div>
        <h4 className="role-item-title">{title}</h4>
        <div className="role-item-subtitle">{t(`onboarding/role-text/${value}`)}</div>
      </button>
    ))}
  </div>
);

/**
 * Choosing a role only marks it; the button sends it. Another role can be picked until then, and
 * the last one counts.
 */
export const RoleStep: StepView<"onboarding/role"> = ({ action }) => {
  const [role, setRole] = useState<Role>();
  return (
    <OnboardingPage
      header={t("onboarding/role-header")}
      description={t("onboarding/role-description")}
      containerClassName="roles"
      submitButton={{ className: "role-submit-btn" }}
      submitDisabled={!role}
      onNext={() => role && action({ role })}
    >
      <RolesGrid chosen={role} onChoose={setRole} />
    </OnboardingPage>
  );
};

/**
 * Skipping sends "skipped" in the same field as a real size, whatever is selected at that moment.
 * The undefined state means something else, namely that nothing has been chosen yet, and can't be
 * sent.
 */
export const CompanySizeStep: StepView<"onboarding/company-size"> = ({ action }) => {
  const [companySize, setCompanySize] = useState<CompanySize>();
  const submit = () => companySize && action({ companySize });
  return (
    <OnboardingPage
      header={t("onboarding/size-header")}
      description={t("onboarding/size-description")}
      submitDisabled={!companySize}
      onNext={submit}
      onSkip={() => action({ companySize: "skipped" })}
    >
      <StepForm onSubmit={submit}>
        <RadioGroup
          groupName="company-size"
          options={answerOptions("self-segmentation-size")}
          selected={companySize}
          onChange={setCompanySize}
        />
      </StepForm>
    </OnboardingPage>
  );
};

/**
 * Starts with neither option selected, so that refusing is an explicit answer and isn't confused
 * with not having answered.
 */
export const MarketingOptInStep: StepView<"onboarding/marketing-opt-in"> = ({ action }) => {
  const [answer, setAnswer] = useState<"yes" | "no">();
  // `as const` keeps the values as the literals "yes" and "no", which the text keys and the type
  // of `answer` rely on; plain strings wouldn't fit.
  const options = (["yes", "no"] as const).map((value) => ({ value, title: t(`onboarding/opt-in-${value}`) }));
  // The guard tests for a missing answer, not for a refusal: "no" is a non-empty string, so it
  // passes and is sent as `optIn: false`, while "yes" gives true.
  const submit = () => answer && action({ optIn: answer === "yes" });
  return (
    <OnboardingPage
      header={t("onboarding/opt-in-header")}
      description={<Tcomp text={t("onboarding/opt-in-description")} components={{ link: <PrivacyLink /> }} />}
      aboveHeader={
        <div className="marketing-subscribe-head-illustration">
          <LetterPicture />
        </div>
      }
      submitButton={{ label: t("onboarding/finish"), className: "marketing-subscribe-btn" }}
      submitDisabled={!answer}
      onNext={submit}
    >
      <StepForm className="marketing-subscribe-form" onSubmit={submit}>
        <RadioGroup groupName="marketing-subscribe" options={options} selected={answer} onChange={setAnswer} />
      </StepForm>
    </OnboardingPage>
  );
};

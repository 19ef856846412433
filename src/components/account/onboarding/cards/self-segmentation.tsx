/*
 * Asks for the person's name, if none is known, and for what they will use the product, then sends
 * everything in one event. Each answer has its own local state, and the questions about role and
 * company size appear only once the use is "work". A config entry can turn the questions off,
 * which leaves at most the name to fill in.
 */
import type { CompanySize, PrimaryUse } from "api/objects";
import { answerLabel } from "app/account/onboarding/answers";
import { answers, type Questions, type Role } from "app/account/onboarding/core";
import { t } from "app/account/onboarding/texts";
import { usePageState } from "components/account/onboarding/cards/page-state";
import { ErrorText, MainInput } from "components/account/onboarding/controls";
import { OnboardingCard } from "components/account/onboarding/frames";
import { NamePicture } from "components/account/onboarding/pictures";
import { Button } from "components/kit/controls/button/views";
import { Select } from "components/kit/controls/list/views";
import { entry } from "lib/config";
import { useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * The type parameter ties the answer to its question, so a role cannot be passed to the select for
 * company size.
 */
interface AnswerSelectProps<Question extends keyof Questions> {
  readonly question: Question;
  readonly selected?: Questions[Question];
  readonly onSelect: (answer: Questions[Question]) => void;
}

/**
 * The select stands at null while unanswered. A null from `onChange` is dropped, so `onSelect`
 * receives real answers only.
 */
function AnswerSelect<Question extends keyof Questions>({ question, selected, onSelect }: AnswerSelectProps<Question>) {
  return (
    <Select<Questions[Question] | null>
      name={question}
      matchTriggerWidth
      triggerClassName={selected ? "big" : "big unanswered"}
      options={answers[question]}
      selected={selected ?? null}
      label={(answer) => answerLabel(question, answer ?? undefined)}
      onChange={(answer) => answer && onSelect(answer)}
    />
  );
}

export const SelfSegmentationCard: View = () => {
  const { status } = usePageState();
  const user = useSub("user/current");
  // Decided once: the field must not vanish when the name has been stored.
  const [fullName, setFullName] = useState(user?.name === user?.email ? "" : undefined);
  const [primaryUse, setPrimaryUse] = useState<PrimaryUse>();
  const [role, setRole] = useState<Role>();
  const [companySize, setCompanySize] = useState<CompanySize>();
  // Someone may pick "work", fill in both further answers and then change the use. The two answers
  // stay in state, but are then neither required nor sent.
  const isWork = primaryUse === "work";
  const isAsked = entry("prompt-self-segmentation");
  // With "work" and a role but no company size this is undefined, so the button stays disabled.
  const isAnswered = primaryUse && (!isWork || (role && companySize));
  // An undefined name passes, because the field isn't shown then; a name of spaces trims to "" and
  // fails.
  const isComplete = fullName?.trim() !== "" && (isAnswered || !isAsked);
  // Spreading `false` adds nothing, so role and company size are absent from the event unless the
  // use is "work".
  const submit = () =>
    dispatch(["onboarding/submit-self-segmentation", { fullName, primaryUse, ...(isWork && { role, companySize }) }]);

  return (
    <OnboardingCard
      header={t("onboarding/about-header")}
      description={t("onboarding/about-description")}
      aboveHeader={<NamePicture name={fullName ?? user?.name ?? ""} />}
      testId="self-segmentation"
    >
      {fullName !== undefined && (
        <MainInput
          name="name"
          aria-label={t("onboarding/name-label")}
          placeholder={t("onboarding/name-label")}
          autoComplete="name"
          maxLength={255}
          value={fullName}
          onText={setFullName}
        />
      )}
      {isAsked && (
        <AnswerSelect question="self-segmentation-primary-use" selected={primaryUse} onSelect={setPrimaryUse} />
      )}
      {isWork && <AnswerSelect question="self-segmentation-role" selected={role} onSelect={setRole} />}
      {isWork && <AnswerSelect question="self-segmentation-size" selected={companySize} onSelect={setCompanySize} />}
      {status === "error" && <ErrorText>{t("onboarding/failed")}</ErrorText>}
      <Button
        className="action big full onboarding-card-main-cta"
        disabled={!isComplete}
        aria-busy={status === "submitting"}
        onClick={submit}
      >
        {t("onboarding/continue")}
      </Button>
    </OnboardingCard>
  );
};

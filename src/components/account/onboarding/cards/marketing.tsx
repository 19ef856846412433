/*
 * Shows a card with a yes-or-no question and sends the answer to the store as one boolean. The
 * choice stays in local state until the form is submitted, while the request's status and the
 * wording come from the store. After the dispatch the card does not navigate; it only follows the
 * status, marking the button busy or showing the error line.
 */
import { t } from "app/account/onboarding/texts";
import { usePageState } from "components/account/onboarding/cards/page-state";
import { ErrorText, PrivacyLink, Radio, StepForm } from "components/account/onboarding/controls";
import { OnboardingCard } from "components/account/onboarding/frames";
import { LetterPicture } from "components/account/onboarding/pictures";
import { Button } from "components/kit/controls/button/views";
import { Tcomp } from "components/services/l10n/views";
import { classes } from "headless/attributes";
import { useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Each word is the React key, part of the radio's id and the end of a text key, so a further word
 * needs its own `onboarding/opt-in-` text.
 */
const choices = [
  ["yes", true],
  ["no", false],
] as const;

export const MarketingSubscribeCard: View = () => {
  const { status } = usePageState();
  // Undefined means nothing is picked yet, which is not the same as a picked "no": only undefined
  // disables the button, while false can be submitted.
  const [optIn, setOptIn] = useState<boolean>();
  // A falsy "user/new" picks the second set of texts, for example
  // `onboarding/opt-in-header-again`.
  const wording = useSub("user/new") ? "" : "-again";
  return (
    <OnboardingCard
      header={t(`onboarding/opt-in-header${wording}`)}
      description={t(`onboarding/opt-in-card${wording}`)}
      aboveHeader={<LetterPicture />}
      testId="marketing-subscribe"
    >
      <StepForm
        className="onboarding-card-content"
        onSubmit={() => dispatch(["onboarding/set-marketing-opt-in", optIn === true])}
      >
        {choices.map(([word, value]) => (
          <label
            key={word}
            htmlFor={`opt-in-${word}`}
            className={classes("marketing-opt-in-label radio-group-label", optIn === value && "checked")}
          >
            <Radio
              id={`opt-in-${word}`}
              testId={`marketing-subscribe-option-${word}`}
              name="is-opt-in"
              value={String(value)}
              required
              onChange={() => setOptIn(value)}
            />
            {t(`onboarding/opt-in-${word}`)}
          </label>
        ))}
        {status === "error" && <ErrorText className="color-red mts">{t("onboarding/failed")}</ErrorText>}
        <Button
          type="submit"
          className="action full big onboarding-card-main-cta"
          testId="marketing-subscribe-action-btn"
          disabled={optIn === undefined}
          aria-busy={status === "submitting"}
        >
          {t("onboarding/finish")}
        </Button>
        <p className="onboarding-card-footer">
          <Tcomp text={t("onboarding/opt-in-footer")} components={{ link: <PrivacyLink /> }} />
        </p>
      </StepForm>
    </OnboardingCard>
  );
};

/*
 * Shows the page on which somebody accepts the current terms before going on. The form holds the
 * tick and calls back when it is submitted; the page stores the accepted version, follows the
 * progress in its status and then navigates. A failure leads back to the same form with an error
 * text, so the person can try again.
 */
import { updateLegalConsentVersion } from "app/account/consent/fx";
import { t } from "app/account/onboarding/texts";
import { tellIfSessionEnded } from "app/frame/page/failure";
import { returnRoute } from "app/frame/page/return-route";
import { ErrorText } from "components/account/onboarding/controls";
import { StartPicture } from "components/account/onboarding/pictures";
import { OnboardingCard, StepForm } from "components/account/onboarding/views";
import { Button } from "components/kit/controls/button/views";
import { Checkbox } from "components/kit/controls/checkbox/views";
import { Link } from "components/kit/controls/link/views";
import { Tcomp } from "components/services/l10n/views";
import { entry } from "lib/config";
import { logger } from "lib/logging";
import { useId, useState } from "react";
import { dispatch } from "store/events";
import type { View } from "views";
import "./styles.css";

const log = logger("components/account/consent/views");

/**
 * The button is disabled only while the box isn't ticked. During a request it is merely marked
 * busy and can still submit, so the handler checks busy itself and drops a second submission.
 */
const ConsentForm: View<{ onConfirm: () => void; busy: boolean; error?: string }> = ({ onConfirm, busy, error }) => {
  const [isTicked, setTicked] = useState(false);
  // A generated id ties the label to the checkbox without clashing with other ids on the page.
  const id = useId();
  return (
    <StepForm className="onboarding-card-content" onSubmit={() => isTicked && !busy && onConfirm()}>
      <label className="consent-statement" htmlFor={id}>
        <Checkbox id={id} classic checked={isTicked} onChange={setTicked} />
        {t("consent/statement")}
      </label>
      {error && <ErrorText>{error}</ErrorText>}
      <Button type="submit" className="big full action onboarding-card-main-cta" disabled={!isTicked} aria-busy={busy}>
        {t("consent/confirm")}
      </Button>
    </StepForm>
  );
};

/** Asks for the new terms, then goes on to the page that was wanted. */
export const ConsentPage: View = () => {
  // Undefined until the first attempt. After a success it stays at "submitting", so the button
  // remains busy until the navigation takes the page away.
  const [status, setStatus] = useState<"submitting" | "error">();

  async function accept(): Promise<void> {
    // Also clears the error text of an earlier attempt.
    setStatus("submitting");
    try {
      // Awaited, so that nobody is sent on before the consent is stored. The version comes from
      // the configuration, not from the form.
      await updateLegalConsentVersion(entry("legal-consent-version"));
      // Replaces the history entry, so that going back doesn't lead to the consent page again.
      // Without a remembered route the last workspace is opened.
      dispatch(["router/navigate-replace", returnRoute.current ?? { name: "last-workspace" }]);
    } catch (error) {
      log.warn("The consent could not be stored", error);
      setStatus("error");
      // The error text is set in any case; this additionally looks at whether the failure came
      // from an ended session.
      tellIfSessionEnded(error);
    }
  }

  const link = (
    <Link href={entry("legal_tou_uri")} target="_blank">
      {t("consent/link")}
    </Link>
  );
  return (
    <OnboardingCard
      header={t("consent/header")}
      description={<Tcomp text={t("consent/description")} components={{ link }} />}
      aboveHeader={<StartPicture />}
      testId="consent"
      required
    >
      <ConsentForm
        onConfirm={accept}
        busy={status === "submitting"}
        error={status === "error" ? t("onboarding/failed") : undefined}
      />
    </OnboardingCard>
  );
};

/*
 * Collects addresses to invite and, for a domain that isn't public, the choice to make the
 * workspace discoverable. `useAddresses` owns the addresses, which the field edits and `submit`
 * checks before sending. Skipping goes round both checks and sends its own kind of answer.
 */
import type { StepView } from "app/account/onboarding/core";
import { t } from "app/account/onboarding/texts";
import { ADDRESS_FIELD_ID, AddressField, AllowDomain, useAddresses } from "components/account/onboarding/addresses";
import { LabelledField, StepForm } from "components/account/onboarding/controls";
import { OnboardingPage } from "components/account/onboarding/frames";
import { InvitePicture } from "components/account/onboarding/pictures";
import { useState } from "react";

export const InviteMembersStep: StepView<"onboarding/invite-members"> = ({
  domain,
  publicDomain,
  failedEmails,
  action,
}) => {
  const addresses = useAddresses();
  // Stays false for a public domain, because the checkbox that could change it isn't rendered
  // then.
  const [discoverable, setDiscoverable] = useState(false);
  const emails = addresses.all;
  // Either answer is enough: with 0 addresses and the box ticked, the step can be sent with an
  // empty list.
  const canSend = emails.length > 0 || discoverable;
  // The order matters: `check` runs only when there is something to send, and a false result from
  // it stops the action.
  const submit = () => canSend && addresses.check() && action({ emails, discoverable });
  return (
    <OnboardingPage
      header={t("onboarding/invite-header")}
      description={t("onboarding/invite-description")}
      aboveHeader={<InvitePicture />}
      submitButton={{ label: t("onboarding/invite-button", { count: emails.length }) }}
      submitDisabled={!canSend}
      onNext={submit}
      onSkip={() => action({ skipped: true })}
    >
      <StepForm onSubmit={submit}>
        <LabelledField label={t("onboarding/invite-label")} htmlFor={ADDRESS_FIELD_ID}>
          <AddressField
            autoFocus
            addresses={addresses}
            domain={publicDomain ? undefined : domain}
            failedEmails={failedEmails}
          />
        </LabelledField>
        {!publicDomain && (
          <AllowDomain
            className="onboarding--invite-members--allow-domain"
            domain={domain}
            checked={discoverable}
            onChange={setDiscoverable}
          />
        )}
      </StepForm>
    </OnboardingPage>
  );
};

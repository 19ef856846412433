/*
 * Shows the onboarding page for inviting others to the workspace. Variant "b" of the test has
 * separate inputs held in entries; otherwise there is one field with chips, held by useAddresses.
 * Both are reduced to the one list emails, which feeds the count on the button, the check for
 * refused addresses and the dispatched invitation. Sending and its outcome lie outside the
 * component and come back through usePageState.
 */
import { hasRight, isPublicEmailDomain } from "api/rules/workspace";
import { t } from "app/account/onboarding/texts";
import {
  ADDRESS_FIELD_ID,
  AddressField,
  AllowDomain,
  addressPlaceholder,
  useAddresses,
} from "components/account/onboarding/addresses";
import { usePageState } from "components/account/onboarding/cards/page-state";
import { type AddressEntry, newEntry, StackedEmailInputs } from "components/account/onboarding/cards/stacked-addresses";
import { ErrorText } from "components/account/onboarding/controls";
import { ExplainerButton } from "components/account/onboarding/explainer";
import { keepFocus, OnboardingCard } from "components/account/onboarding/frames";
import { InvitePicture } from "components/account/onboarding/pictures";
import { Button } from "components/kit/controls/button/views";
import { distinctAddresses, domain as domainOf, isValidEmail } from "lib/text/email";
import { useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const isFilled = ({ value }: AddressEntry) => value.trim() !== "";
/**
 * Rows left empty are never invalid, so somebody can fill one of the three and send.
 */
const marked = (entry: AddressEntry) => ({ ...entry, invalid: isFilled(entry) && !isValidEmail(entry.value) });

export const InviteEditorsPage: View = () => {
  const { status, failedEmails } = usePageState();
  const domain = domainOf(useSub("user/current")?.email ?? "");
  // Undefined at a public mail provider, which removes both the domain from the placeholder and
  // the checkbox for it: gmail.com gives undefined, example.org stays.
  const companyDomain = isPublicEmailDomain(domain) ? undefined : domain;
  const workspace = useSub("workspace/settings");
  const isOpenToDomain = workspace?.discoverableDomains.includes(domain);
  // The checkbox is offered only to a role that may manage the workspace, and no longer once the
  // domain is open.
  const mayAllowDomain = hasRight(workspace?.role, "manage-workspace") && !isOpenToDomain;
  const variant = useSub("feature-flags/variant", "invite-members-ab-test");
  const addresses = useAddresses();
  // The initial entries are made in a function, so that they are created once and not on each
  // render.
  const [entries, setEntries] = useState<readonly AddressEntry[]>(() => [newEntry(true), newEntry(), newEntry()]);
  // Ticking this is enough to go on: the button is enabled with no address at all if the domain is
  // to be opened.
  const [discoverable, setDiscoverable] = useState(false);
  const isStacked = variant === "b";
  const stacked = entries.filter(isFilled).map(({ value }) => value.trim());
  // Stacked rows count as soon as they hold text, even a mistyped one, so the button can be
  // pressed and submit can mark the mistake.
  const emails = isStacked ? distinctAddresses(stacked) : addresses.all;
  // Compared with what is entered now, so the error goes when a refused address is corrected or
  // taken out.
  const refused = emails.filter((email) => failedEmails?.includes(email));

  function submit(): void {
    // Kept in a variable because setEntries shows its effect only at the next render, while the
    // test below needs the marks now.
    const checked = entries.map(marked);
    setEntries(checked);
    // Either way the mistakes are marked before the return: the rows by the line above, the chip
    // field by check itself.
    if (isStacked ? checked.some(({ invalid }) => invalid) : !addresses.check()) return;
    // The typed address becomes a chip only in the next render. The dispatch below still includes
    // it, since emails was taken from addresses.all, which has it already.
    addresses.settle();
    dispatch(["onboarding/invite", { emails, variant, discoverable, domain }]);
  }

  return (
    <OnboardingCard
      header={t("onboarding/invite-header")}
      description={t("onboarding/invite-description")}
      aboveHeader={<InvitePicture />}
      extra={<ExplainerButton />}
      testId="invite-editors"
    >
      {isStacked ? (
        <StackedEmailInputs entries={entries} placeholder={addressPlaceholder(companyDomain)} onChange={setEntries} />
      ) : (
        <div>
          <p className="mbs">
            <label htmlFor={ADDRESS_FIELD_ID}>
              <b>{t("onboarding/invite-label")}</b>
            </label>
          </p>
          <AddressField
            autoFocus
            className={variant === "a" ? "fixed-hight" : undefined}
            testId="email-invite-multi-input"
            addresses={addresses}
            domain={companyDomain}
            failedEmails={failedEmails ?? []}
          />
        </div>
      )}
      {isStacked && entries.some(({ invalid }) => invalid) && <ErrorText>{t("onboarding/invite-invalid")}</ErrorText>}
      {isStacked && refused.length > 0 && (
        <ErrorText>{t("workspace/addresses-refused", { emails: refused.join(", ") })}</ErrorText>
      )}
      {status === "error" && !failedEmails && <ErrorText>{t("workspace/invitations-failed")}</ErrorText>}
      {companyDomain && mayAllowDomain && (
        <AllowDomain
          className="enable-discoverable-domain"
          domain={domain}
          checked={discoverable}
          onChange={setDiscoverable}
        />
      )}
      <div className="onboarding-footer">
        <Button
          className="full transparent big"
          testId="onboarding-skip-btn"
          onMouseDown={keepFocus}
          onClick={() => dispatch(["onboarding/skip-invite"])}
        >
          {t("onboarding/skip")}
        </Button>
        <Button
          className="full action big"
          testId="onboarding-next-btn"
          disabled={emails.length === 0 && !discoverable}
          aria-busy={status === "submitting"}
          onMouseDown={keepFocus}
          onClick={submit}
        >
          {t("onboarding/invite-button", { count: emails.length })}
        </Button>
      </div>
    </OnboardingCard>
  );
};

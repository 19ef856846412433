/*
 * Holds the state and the fields for entering addresses to invite. useAddresses keeps finished
 * addresses as chips next to the text being typed, and AddressField shows that state and passes
 * the input's events back to it. Whoever sends the addresses calls check first, then settle, and
 * reads the addresses from all. AllowDomain is a separate checkbox whose state stays with its
 * caller.
 */
import { t } from "app/account/onboarding/texts";
import { ErrorText } from "components/account/onboarding/controls";
import { keepFocus } from "components/account/onboarding/frames";
import { Checkbox } from "components/kit/controls/checkbox/views";
import { Tcomp } from "components/services/l10n/views";
import { EmailMultiInput } from "components/sharing/dialog/email-multi-input";
import { bareAddress, distinctAddresses, isValidEmail } from "lib/text/email";
import { useState } from "react";
import type { View } from "views";

/** The addresses to invite: those that are chips, and the one being typed. */
export function useAddresses() {
  const [chips, setChips] = useState<readonly string[]>([]);
  const [text, setText] = useState("");
  const [isMarked, setMarked] = useState(false);
  // A list of one or none, worked out on each render, so that it can be joined to the chips
  // without a test for undefined.
  const typed = isValidEmail(text) ? [bareAddress(text)] : [];
  // Works on the latest list rather than the one of this render, so that an add and a remove in
  // the same event, as in edit, both take effect.
  const add = (added: readonly string[]) => setChips((list) => distinctAddresses([...list, ...added]));
  const remove = (email: string) => setChips((list) => list.filter((chip) => chip !== email));
  return {
    chips,
    text,
    isMarked,
    // Typing takes the mark away at once; it comes back only when check runs again.
    setText(typing: string) {
      setText(typing);
      setMarked(false);
    },
    add,
    remove,
    /** With the typed one, when it is an address. */
    all: distinctAddresses([...chips, ...typed]),
    edit(email: string) {
      add(typed);
      remove(email);
      setText(email);
    },
    /** Whether all can be sent. A mistyped address is marked, and waits to be mended. */
    check(): boolean {
      // An empty field or one with only spaces is no mistake, so chips alone can be sent.
      const isMistyped = text.trim() !== "" && typed.length === 0;
      setMarked(isMistyped);
      return !isMistyped;
    },
    /** Makes a chip of the typed address. */
    settle() {
      // Text that is no address makes no chip and stays in the field.
      add(typed);
      if (typed.length > 0) setText("");
    },
  };
}

interface AddressFieldProps {
  readonly addresses: ReturnType<typeof useAddresses>;
  /** Absent for addresses at a mail provider. */
  readonly domain?: string;
  readonly failedEmails: readonly string[];
  readonly autoFocus?: boolean;
  readonly className?: string;
  readonly testId?: string;
}

/**
 * Shared with the page that renders the label, whose htmlFor has to name the same input.
 */
export const ADDRESS_FIELD_ID = "invited-addresses";

export function addressPlaceholder(domain: string | undefined): string {
  return domain ? t("onboarding/invite-placeholder-domain", { domain }) : t("onboarding/invite-placeholder");
}

/** A refused address is marked for as long as it is a chip. */
export const AddressField: View<AddressFieldProps> = ({
  addresses,
  domain,
  failedEmails,
  autoFocus,
  className,
  testId,
}) => {
  // Keeps only refused addresses that are still chips, so removing a chip clears its mark although
  // failedEmails stays as it was.
  const invalid = new Set(failedEmails.filter((email) => addresses.chips.includes(email)));
  return (
    <>
      <EmailMultiInput
        id={ADDRESS_FIELD_ID}
        autoFocus={autoFocus}
        className={className}
        testId={testId}
        values={addresses.chips}
        text={addresses.text}
        onTextChange={addresses.setText}
        onAdd={addresses.add}
        onRemove={addresses.remove}
        onItemClick={addresses.edit}
        invalid={invalid}
        status={invalid.size > 0 || addresses.isMarked ? "error" : undefined}
        addOnBlur
        removeTitle={t("onboarding/invite-remove")}
        placeholder={addresses.chips.length === 0 ? addressPlaceholder(domain) : undefined}
      />
      {invalid.size > 0 && <ErrorText>{t("onboarding/invite-invalid")}</ErrorText>}
      {addresses.isMarked && <ErrorText>{t("onboarding/invite-mistyped", { text: addresses.text.trim() })}</ErrorText>}
    </>
  );
};

interface AllowDomainProps {
  readonly domain: string;
  readonly checked: boolean;
  readonly onChange: (checked: boolean) => void;
  readonly className: string;
}

/**
 * The id of the checkbox is fixed, because the label refers to it, so a page can hold only one of
 * these.
 */
export const AllowDomain: View<AllowDomainProps> = ({ domain, checked, onChange, className }) => (
  // biome-ignore lint/a11y/noStaticElementInteractions: the checkbox inside is the control
  <div className={className} data-test-id="enable-discoverable-domain" onMouseDown={keepFocus}>
    <Checkbox
      id="allow-domain--input"
      className="enable-discoverable-domain-input"
      testId="enable-discoverable-domain-checkbox"
      classic
      checked={checked}
      onChange={onChange}
    />
    <label htmlFor="allow-domain--input" data-test-id="enable-discoverable-domain-label">
      <Tcomp text={t("onboarding/invite-allow-domain")} components={{ domain: <b>{domain}</b> }} />
    </label>
  </div>
);

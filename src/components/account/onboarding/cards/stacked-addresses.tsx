/*
 * Draws a growing column of email fields whose contents belong to the parent. Every edit, cleared
 * error mark or added field goes out through `onChange` as a new array, and the fields change only
 * when the parent passes that array back. Validation happens elsewhere: `invalid` is only
 * displayed here, and cleared when the field gets the focus.
 */
import { t } from "app/account/onboarding/texts";
import { Button } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { classes } from "headless/attributes";
import type { View } from "views";

export interface AddressEntry {
  /**
   * Serves as the React key, so it must stay the same while the value changes; otherwise the input
   * would be replaced and lose the focus.
   */
  readonly id: string;
  readonly value: string;
  readonly autoFocus?: boolean;
  readonly invalid?: boolean;
}

/**
 * Limits the add button only; a longer list from the parent is still drawn in full.
 */
const MAX_ENTRIES = 30;

export function newEntry(autoFocus = false): AddressEntry {
  return { id: crypto.randomUUID(), value: "", autoFocus };
}

interface Props {
  readonly entries: readonly AddressEntry[];
  readonly placeholder: string;
  readonly onChange: (entries: readonly AddressEntry[]) => void;
}

/** A column of fields, one for each address. */
export const StackedEmailInputs: View<Props> = ({ entries, placeholder, onChange }) => {
  // The button is given `aria-disabled`, not `disabled`, so its click handler has to refuse by
  // itself.
  const isFull = entries.length >= MAX_ENTRIES;
  // Replaces one entry by id and keeps the order and the other entry objects.
  const change = (id: string, changes: Partial<AddressEntry>) =>
    onChange(entries.map((entry) => (entry.id === id ? { ...entry, ...changes } : entry)));
  return (
    <div>
      <p className="mbs">
        <b>{t("onboarding/invite-label")}</b>
      </p>
      {entries.map(({ id, value, autoFocus, invalid }, index) => (
        <div key={id} className="stacked-email-input-invite-container mbs">
          <input
            type="text"
            inputMode="email"
            className={classes("input big stacked-email-input-invite", invalid && "is-error")}
            aria-label={t("onboarding/invite-field", { number: index + 1 })}
            aria-invalid={invalid}
            // biome-ignore lint/a11y/noAutofocus: the person has just asked for this field
            autoFocus={autoFocus}
            placeholder={placeholder}
            value={value}
            onFocus={() => invalid && change(id, { invalid: false })}
            onChange={(event) => change(id, { value: event.target.value })}
          />
          {invalid && <SvgIcon name="error-filled" className="error" />}
        </div>
      ))}
      <Button
        className={classes("big full has-icon", isFull && "disabled")}
        aria-disabled={isFull}
        onClick={() => isFull || onChange([...entries, newEntry(true)])}
      >
        <SvgIcon name="plus-small" className="action" />
        {t("onboarding/invite-add")}
      </Button>
    </div>
  );
};

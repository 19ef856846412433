/*
 * Gives the account settings steps a common form: their fields, an error text and a submit button.
 * The caller's `onSubmit` starts the saving, and the form follows its progress through the step's
 * status in the store, not through a returned value.
 */
import type { AccountSettingsStep } from "app/account/settings/registry";
import { t } from "app/account/settings/texts";
import { Button } from "components/kit/controls/button/views";
import type { FormEvent } from "react";
import { useSub } from "store/views";
import type { Children, View } from "views";

interface StepFormProps {
  /**
   * Selects which status the form follows, so it has to be the step that `onSubmit` saves.
   */
  readonly step: AccountSettingsStep;
  readonly onSubmit: () => void;
  /** Of the button: "Save". */
  readonly label?: string;
  readonly disabled?: boolean;
  /**
   * Shown only while the status is "error"; without it a general text appears.
   */
  readonly failure?: string;
  readonly children: Children;
}

export const Failure: View<{ children: Children }> = ({ children }) => (
  <p className="field-hint error" role="alert">
    {children}
  </p>
);

/** Fields, what went wrong, and the button. */
export const StepForm: View<StepFormProps> = ({ step, onSubmit, label, disabled, failure, children }) => {
  const status = useSub("account-settings/status", step);
  function submit(event: FormEvent): void {
    // Keeps the browser from sending the form and reloading the page.
    event.preventDefault();
    onSubmit();
  }
  return (
    <form className="account-step" onSubmit={submit}>
      {children}
      {status === "error" && <Failure>{failure ?? t("account/not-saved")}</Failure>}
      <div className="modal-controls">
        <Button type="submit" className="medium action" disabled={disabled} aria-busy={status === "progress"}>
          {label ?? t("account/save")}
        </Button>
      </div>
    </form>
  );
};

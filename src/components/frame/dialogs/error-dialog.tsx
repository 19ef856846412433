/*
 * Turns the current error from the store into a confirmation with a single button, drawn by the
 * shared mask. While a question is open the error stays in the store, and it appears once the
 * question is gone.
 */
import type { Confirmation, ErrorDialog } from "app/frame/dialogs/types";
import { t } from "app/services/l10n";
import { ConfirmationMask } from "components/frame/dialogs/views";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

export function errorDialogProps({ key, detail, intendedFor }: ErrorDialog): Confirmation {
  // `detail` is an email address for this one key and an error code for the others; without it
  // there is no note.
  const note =
    detail &&
    (key === "invitation-for-another-address"
      ? t("error-dialog/signed-in-as", { email: detail })
      : t("dialog/error-code", { code: detail }));
  return {
    message: t(`error-dialog/${key}`),
    comment: (
      <>
        <p>{t(`error-dialog/${key}-text`)}</p>
        {intendedFor && (
          <p className="confirmation-dialog-note">{t("page/invitation-sent-to", { email: intendedFor })}</p>
        )}
        {note && <p className="confirmation-dialog-note">{note}</p>}
      </>
    ),
    showCancel: false,
    confirmLabel: t("common/close"),
  };
}

/**
 * Serves as both answers, so confirming and dismissing alike just close the dialog.
 */
const close = () => dispatch(["dialog/close"]);

/** Waits for an open question: never a dialog over a dialog. */
export const ErrorDialogHost: View = () => {
  const dialog = useSub("dialog/current");
  const asking = useSub("confirmation-dialog/state");
  return dialog && !asking && <ConfirmationMask {...errorDialogProps(dialog)} onConfirm={close} onCancel={close} />;
};

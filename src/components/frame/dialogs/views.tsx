/*
 * Asks the user a question and passes on the answer. The dialog draws text and buttons, the mask
 * around it holds the focus and handles keys and dismissal, and the host connects both to the
 * question in the store. The first two know only the callbacks they are given, so other views can
 * use them with their own state.
 */
import type { Confirmation, Question } from "app/frame/dialogs/types";
import { t } from "app/services/l10n";
import { Button } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { classes, hasClass } from "headless/attributes";
import { useDoubleClickGuard } from "headless/double-click";
import { useFocusTrap } from "headless/focus";
import { useConfirmOnEnter } from "headless/focus/enter";
import { useDismissLayer } from "headless/layers";
import { useId, useRef } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

type Props = Confirmation & { readonly onConfirm: () => void; readonly onCancel: () => void };

const Header: View<Confirmation> = ({ confirmClassName, showCancel }) => {
  // Compared with false because the raw props arrive here, where a missing `showCancel` means that
  // the button is shown. A dialog with nothing to decline gets the warning sign, as does one whose
  // button has the `error` class.
  const grave = hasClass(confirmClassName, "error") || showCancel === false;
  return <SvgIcon name={grave ? "warning" : "help"} className={[!grave && "action"]} />;
};

/** The question alone, for views with an open state of their own. */
export const ConfirmationDialog: View<Props> = (props) => {
  const { message, comment, showCancel = true, showConfirm = true, onCancel, onConfirm } = props;
  // Unique to each dialog, so the ARIA references cannot point into another one on the page.
  const id = useId();
  return (
    <div
      role="alertdialog"
      aria-modal="true"
      aria-labelledby={`${id}-message`}
      aria-describedby={comment ? `${id}-comment` : undefined}
      className="confirmation-dialog"
      data-test-id="confirmation-dialog"
    >
      <div className="confirmation-dialog-content">
        {!props.hideHeader && <Header {...props} />}
        <div id={`${id}-message`} className="confirmation-dialog-message" data-test-id="confirmation-dialog-message">
          {message}
        </div>
        {comment && (
          <div
            id={`${id}-comment`}
            className={classes("confirmation-dialog-comment", props.commentClassName)}
            data-test-id="confirmation-dialog-comment"
          >
            {comment}
          </div>
        )}
      </div>
      <div className="confirmation-dialog-buttons">
        {showCancel && (
          <Button className="medium" testId="confirmation-dialog-button-cancel" onClick={() => onCancel()}>
            {props.cancelLabel ?? t("common/cancel")}
          </Button>
        )}
        {showConfirm && (
          <Button
            className={classes("action medium", props.confirmClassName)}
            testId={props.confirmTestId ?? "confirmation-dialog-button-confirm"}
            onClick={() => onConfirm()}
          >
            {props.confirmLabel ?? t("dialog/confirm")}
          </Button>
        )}
      </div>
    </div>
  );
};

/** The question over the page, which takes neither presses nor keys meanwhile. */
export const ConfirmationMask: View<Props> = (props) => {
  const mask = useRef<HTMLDivElement>(null);
  // The mask itself takes the first focus, not a button, so Enter reaches the handler below
  // instead of pressing whichever button came first.
  useFocusTrap(mask, { initialFocus: mask, over: true });
  // Dismissing counts as declining, even when the cancel button is hidden.
  useDismissLayer(true, props.onCancel, "nested-popover");
  useDoubleClickGuard(true);
  // Without a confirm button there is nothing for Enter to confirm, so the callback gives
  // undefined.
  const confirmOnEnter = useConfirmOnEnter(mask, () => (props.showConfirm === false ? undefined : props.onConfirm));

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it holds the focus for the dialog inside it
    <div
      ref={mask}
      className="confirmation-dialog-mask"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: Enter confirms while the focus is here
      tabIndex={0}
      data-floating
      data-override-shortcuts="*"
      onMouseDown={(event) => event.stopPropagation()}
      onKeyDown={confirmOnEnter}
    >
      <ConfirmationDialog {...props} />
    </div>
  );
};

// Closed first: the answer may itself ask the next question.
function confirm({ event }: Question): void {
  dispatch(["confirmation-dialog/close"]);
  dispatch(event);
}

/**
 * A yes dispatches the question's own event from here. A no is only announced as declined, and the
 * host does not read the question's `cancelEvent`.
 */
export const ConfirmationHost: View = () => {
  const question = useSub("confirmation-dialog/state");
  return (
    question && (
      <ConfirmationMask
        {...question.props}
        onConfirm={() => confirm(question)}
        onCancel={() => dispatch(["confirmation-dialog/decline"])}
      />
    )
  );
};

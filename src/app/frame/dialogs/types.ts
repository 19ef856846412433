import type { ErrorDialogKey } from "api/shell";
import type { AppEvent } from "store/registry";
import type { Children } from "views";

/** A question with two buttons. */
export interface Confirmation {
  /** The question. */
  readonly message: Children;
  /** Smaller, below it. */
  readonly comment?: Children;
  readonly commentClassName?: string;
  readonly confirmLabel?: string;
  readonly cancelLabel?: string;
  /** "error": it destroys something. */
  readonly confirmClassName?: string;
  readonly confirmTestId?: string;
  /** Both true. */
  readonly showCancel?: boolean;
  readonly showConfirm?: boolean;
  readonly hideHeader?: boolean;
}

/** Confirming dispatches `event`, anything else `cancelEvent`. */
export interface Question {
  readonly props: Confirmation;
  readonly event: AppEvent;
  readonly cancelEvent?: AppEvent;
}

export interface ErrorDialog {
  readonly key: ErrorDialogKey;
  readonly detail?: string;
  /** The address that an invitation was sent to. */
  readonly intendedFor?: string;
}

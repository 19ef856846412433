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

/** Chooses the error dialog's texts. */
export type ErrorDialogKey =
  | "error--trying-to-logout-when-offline"
  | "error--auto-updater-failed"
  | "error--auto-updating-not-in-applications-folder"
  | "folder-not-found"
  | "role-required"
  | "too-many-files"
  | "unsupported-files"
  | "upload-unavailable"
  | "restore-failed"
  /** Status 400, 404, 422, any other. detail: the trace id; for 422 the signed-in address. */
  | "invitation-malformed"
  | "invitation-not-found"
  | "invitation-for-another-address"
  | "invitation-failed";

/*
 * Provides the small parts that the dashboard's dialogs share: closing by id, the buttons for
 * cancelling and for creating a workspace, and a note with an icon. The buttons take the id of the
 * dialog they stand in, since closing goes through a store event and not through a callback.
 */
import type { ModalId } from "app/frame/modal/core";
import { t } from "components/dashboard/modals/texts";
import { Button } from "components/kit/controls/button/views";
import { Checkbox } from "components/kit/controls/checkbox/views";
import { SvgIcon } from "components/kit/icon/views";
import { classes } from "headless/attributes";
import { dispatch } from "store/events";
import type { Children, View } from "views";
import "./styles.css";

export const close = (id: ModalId): void => dispatch(["modal/close", id]);

export const CancelButton: View<{ id: ModalId; label?: string; className?: string }> = ({ id, label, className }) => (
  <Button className={["big", className]} onClick={() => close(id)}>
    {label ?? t("common/cancel")}
  </Button>
);

/** For whoever is a guest everywhere. */
export const CreateWorkspaceButton: View<{ id: ModalId }> = ({ id }) => {
  // Closes the dialog first, so that it doesn't stay open above the page it leads to.
  function create(): void {
    close(id);
    dispatch(["router/navigate", { name: "new-workspace" }]);
  }
  return (
    <Button className="big full action" onClick={create}>
      {t("guest/create")}
    </Button>
  );
};

interface NotificationStatusProps {
  readonly kind: "info" | "warning";
  readonly checkbox?: { readonly checked: boolean; readonly onChange: (checked: boolean) => void };
  readonly className?: string;
  readonly testId?: string;
  readonly children: Children;
}

/** A note with its icon, perhaps to be ticked. */
export const NotificationStatus: View<NotificationStatusProps> = ({ kind, checkbox, className, testId, children }) => {
  // As a label, the whole row toggles the checkbox inside it.
  const Row = checkbox ? "label" : "div";
  // A warning without a checkbox is announced by screen readers as an alert; one to be ticked is a
  // control and isn't. The “disabled” look needs checked to be exactly false, so a note without a
  // checkbox, where it is undefined, keeps its normal look.
  return (
    <Row
      className={classes("notification-status", kind, checkbox?.checked === false && "disabled", className)}
      role={kind === "warning" && !checkbox ? "alert" : undefined}
      data-test-id={testId}
    >
      <SvgIcon name={kind} />
      <div className="notification-status-content">{children}</div>
      {checkbox && <Checkbox className="notification-status-checkbox" {...checkbox} />}
    </Row>
  );
};

// The views of alerts that belong to no one feature.
import { t } from "app/services/l10n";
import { ToastAlert } from "components/frame/alerts/pieces";
import { registerAlert } from "components/frame/alerts/registry";
import { dispatch } from "store/events";

// Views are registered when this module is imported, which must happen before such an alert is
// drawn. The general text replaces only a missing message; an empty one is kept.
registerAlert("error", ({ alert }) => <ToastAlert icon="warning" title={alert.message ?? t("alerts/error")} />);

registerAlert("slide-not-found", () => <ToastAlert icon="slide-link-deleted" title={t("alerts/slide-not-found")} />);

// The whole alert is passed as the text's parameters, so renaming one of its fields can affect the
// text.
registerAlert("presence/follow", ({ alert }) => <ToastAlert icon="eye" title={t("alerts/follow", alert)} />);

registerAlert("presence/stop-following", ({ alert }) => (
  <ToastAlert icon="eye-off-outline" title={t("alerts/stop-following", alert)} />
));

registerAlert("presence/followed-user-left", ({ alert }) => (
  <ToastAlert icon="eye-off-outline" title={t("alerts/followed-user-left", alert)} />
));

registerAlert("invitations-sent", ({ alert }) => (
  <ToastAlert icon="success" title={t("alerts/invitations-sent", alert)} />
));

// One type covers two endings. Without the deleted flag the alert reads as a removal from the
// workspace.
registerAlert("workspace/removed", ({ alert }) =>
  alert.deleted ? (
    <ToastAlert icon="trash" title={t("alerts/workspace-deleted", alert)} />
  ) : (
    <ToastAlert icon="leave-workspace" title={t("alerts/workspace-removed", alert)} />
  ),
);

// The action only sends areas/retry; ToastAlert doesn't close itself after an action.
registerAlert("areas/failed", () => (
  <ToastAlert
    icon="warning"
    title={t("alerts/area-failed")}
    actionLabel={t("common/try-again")}
    onAction={() => dispatch(["areas/retry"])}
  />
));

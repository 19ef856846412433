// What changes in a workspace: its guests and its fonts.
import { t } from "app/services/l10n";
import { ToastAlert } from "components/frame/alerts/pieces";
import { registerAlert } from "components/frame/alerts/registry";

// Registered on import, with the whole alert as the text's parameters.
registerAlert("workspace/guest-removed", ({ alert }) => (
  <ToastAlert icon="success" title={t("guests/removed", alert)} />
));

// The failure is a type of its own instead of a flag on the success, so each has a fixed icon and
// text.
registerAlert("workspace/guest-remove-failed", ({ alert }) => (
  <ToastAlert icon="warning" title={t("guests/remove-failed", alert)} />
));

registerAlert("workspace/guest-converted", ({ alert }) => (
  <ToastAlert icon="success" title={t("guests/converted", alert)} />
));

// Only reports; unlike the alert for failed areas it offers no action to try again.
registerAlert("workspace/guest-convert-failed", ({ alert }) => (
  <ToastAlert icon="warning" title={t("guests/convert-failed", alert)} />
));

// Shares the import of this module with the guest alerts.
registerAlert("fonts/uploaded", ({ alert }) => <ToastAlert icon="success" title={t("fonts/uploaded", alert)} />);

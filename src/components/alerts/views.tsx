import "components/alerts/kinds";
import "components/alerts/workspace";

export { AlertBanner, NamesSummary, ToastAlert, UndoAlertAction } from "components/alerts/pieces";
export { registerAlert } from "components/alerts/registry";
export { Alerts, AlertView, useAlertsHeight } from "components/alerts/stack";
export { UploadIndicators } from "components/alerts/uploads";

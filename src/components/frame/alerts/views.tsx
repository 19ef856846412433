import "components/frame/alerts/kinds";
import "components/frame/alerts/workspace";

export { AlertBanner, NamesSummary, ToastAlert } from "components/frame/alerts/pieces";
export { registerAlert } from "components/frame/alerts/registry";
export { Alerts, AlertView, useAlertsHeight } from "components/frame/alerts/stack";

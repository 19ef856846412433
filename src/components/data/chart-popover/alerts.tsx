/*
 * Registers, on import, a warning toast for each of these Google failures, titled by the text
 * under its own key.
 */
import { t } from "app/data/sources/texts";
import { ToastAlert } from "components/frame/alerts/pieces";
import { registerAlert } from "components/frame/alerts/registry";

for (const name of ["authorization-failed", "popup-blocked", "spreadsheet-failed", "analytics-failed"] as const) {
  registerAlert(`google/${name}`, ({ alert }) => (
    <ToastAlert id={alert.id} icon="warning" title={t(`google/${name}`)} />
  ));
}

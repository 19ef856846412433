/*
 * Registers the alerts that accompany an export to PowerPoint, from its start to its success or
 * failure.
 */
import { t } from "app/import-export/pptx-exporter/texts";
import { ToastAlert } from "components/frame/alerts/pieces";
import { registerAlert } from "components/frame/alerts/registry";
import { dispatch } from "store/events";

registerAlert("pptx/exporting", ({ alert: { title } }) => (
  <ToastAlert icon="ppt-file" title={t("pptx/exporting", { title })} />
));

registerAlert("pptx/export-running", () => <ToastAlert icon="info" title={t("pptx/export-running")} />);

// The count decides the tone: 0 gives the success alert, 3 a warning that mentions 3.
registerAlert("pptx/exported", ({ alert: { missing } }) =>
  missing > 0 ? (
    <ToastAlert icon="warning" title={t("pptx/export-incomplete", { count: missing })} />
  ) : (
    <ToastAlert icon="success" title={t("pptx/exported")} />
  ),
);

// Trying again starts a new export whose event carries just its source, nothing of the failed
// attempt.
registerAlert("pptx/export-failed", () => (
  <ToastAlert
    icon="warning"
    title={t("pptx/export-failed")}
    actionLabel={t("common/try-again")}
    onAction={() => dispatch(["pptx/export", { source: "alert" }])}
  />
));

/*
 * Registers the alert for a finished PowerPoint import, which names the location and offers to
 * open the document.
 */
import { t } from "app/import-export/importer/texts";
import { ToastAlert } from "components/frame/alerts/pieces";
import { registerAlert } from "components/frame/alerts/registry";
import { dispatch } from "store/events";

registerAlert("pptx-imported", ({ alert: { id, documentId, workspaceId, locationName } }) => (
  <ToastAlert
    id={id}
    icon="ppt-file"
    title={t("importer/imported-alert", { name: locationName })}
    actionLabel={t("importer/open")}
    onAction={() => {
      // Without an id there is nothing to close, but the document is opened all the same.
      if (id) dispatch(["alerts/close", id]);
      dispatch(["documents/open", { documentId, workspaceId, source: "importer" }]);
    }}
  />
));

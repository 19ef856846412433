/*
 * Registers the views of the sharing alerts as a side effect of being imported.
 */
import { ToastAlert } from "components/frame/alerts/pieces";
import { registerAlert } from "components/frame/alerts/registry";
import { t } from "components/sharing/texts";
import { dispatch } from "store/events";

registerAlert("share/copied", ({ alert }) => <ToastAlert icon="link" title={alert.message} />);

registerAlert("embed-copied", () => <ToastAlert icon="embed" title={t("embed/copied")} />);

// The alert carries the ids that undoing needs, so its button works from them alone and reads
// nothing from the dialog.
registerAlert("share-link-revoked", ({ alert: { email, documentId, editorId, shareLinkId } }) => (
  <ToastAlert
    icon="revoke"
    title={t("invite/revoked", { email })}
    actionLabel={t("invite/undo")}
    onAction={() => dispatch(["share-link/unrevoke", { documentId, editorId, shareLinkId }])}
  />
));

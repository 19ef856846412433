/*
 * Registers, on import, the toast for a deleted outline. The alert carries the whole outline,
 * which is what undo sends back.
 */
import { t } from "app/text/outline/texts";
import { ToastAlert } from "components/frame/alerts/pieces";
import { registerAlert } from "components/frame/alerts/registry";
import { dispatch } from "store/events";

registerAlert("outline/deleted", ({ alert: { outline } }) => (
  <ToastAlert
    icon="trash"
    title={t("outline/deleted")}
    actionLabel={t("outline/undo")}
    onAction={() => dispatch(["outline/restore", outline])}
  />
));

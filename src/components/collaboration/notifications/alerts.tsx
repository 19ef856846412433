/*
 * Registers, when it is imported, the toasts for a received notification and for the two outcomes
 * of connecting Slack, so the module has to be loaded before such an alert can be drawn.
 */
import { messageText } from "api/rules/comments";
import { actionOf } from "app/collaboration/notifications/core";
import { t } from "app/collaboration/notifications/texts";
import { ToastAlert } from "components/frame/alerts/pieces";
import { registerAlert } from "components/frame/alerts/registry";
import { dispatch } from "store/events";

// Without an actionUrl there is no action label; with one, inbox/open serves where actionOf has no
// answer. The "alert" in the event tells this click from one in the inbox list.
registerAlert("notifications/received", ({ alert: { notification } }) => (
  <ToastAlert
    icon="bell"
    title={messageText(notification.title)}
    actionLabel={notification.actionUrl && t(actionOf(notification) ?? "inbox/open")}
    onAction={() => dispatch(["notifications/notification-clicked", notification, "alert"])}
  />
));

registerAlert("slack-install-succeeded", () => <ToastAlert icon="success" title={t("inbox/slack-connected")} />);
registerAlert("slack-install-failed", () => <ToastAlert icon="warning" title={t("inbox/slack-failed")} />);

/*
 * Registers the toasts for calls: device trouble, a copied link, leaving, the connection, and
 * somebody joining. Registration happens on import, so this module has to be loaded before such an
 * alert is raised.
 */
import { t } from "app/collaboration/live-collab/texts";
import { ToastAlert } from "components/frame/alerts/pieces";
import { registerAlert } from "components/frame/alerts/registry";
import { entry } from "lib/config";

/**
 * A function, so the texts and the help address are looked up when the toast is drawn, not on
 * import.
 */
const accessError = () => (
  <>
    {t("call/device-error")}
    <a
      className="call-help-link"
      href={`${entry("base_web_url")}/help/calls`}
      target="_blank"
      rel="noreferrer noopener"
    >
      {t("call/help-article")}
    </a>
  </>
);

// The alert's own message wins; only a null or absent one gives way to the general text with its
// help link.
registerAlert("camera-error", ({ alert }) => <ToastAlert icon="no-video" title={alert.message ?? accessError()} />);

registerAlert("live-collab/live-link-copied", () => <ToastAlert icon="link" title={t("call/link-copied")} />);

registerAlert("live-collab/leave", () => <ToastAlert icon="headphones" title={t("call/left")} />);

registerAlert("live-collab/network-connection", ({ alert: { good } }) => (
  <ToastAlert icon={good ? "success" : "offline"} title={t(good ? "call/connection-back" : "call/connection-lost")} />
));

registerAlert("live-session/member-joined", ({ alert }) => (
  <ToastAlert icon="headphones" title={t("call/member-joined", { name: alert.member.displayName })} />
));

// What sync tells of by itself, on whichever page.
import { t } from "app/l10n";
import { AlertBanner } from "components/alerts/pieces";
import { registerAlert } from "components/alerts/registry";
import { Button } from "components/button/views";
import { registerView } from "components/registry/views";
import { describeFailure } from "components/sync/descriptions";
import { SyncFailedPrompt } from "components/sync/views";
import type { Alerts } from "store/registry";
import { useSub } from "store/views";
import type { Children, View } from "views";

/**
 * The layout that both alerts below share: title and text go into the banner's info, an optional
 * button into its children.
 */
const Notice: View<{ title: string; text: Children; children?: Children }> = ({ title, text, children }) => (
  <AlertBanner
    className="sync-alert"
    info={
      <>
        <b className="sync-alert-title">{title}</b>
        {text}
      </>
    }
  >
    {children}
  </AlertBanner>
);

/** It stays for as long as anything fails, and the reason may change meanwhile. */
const InterruptedNotice: View<{ alert: Alerts["sync-interrupted"] }> = ({ alert }) => {
  // The current failure wins, so the text follows it while the notice is open; the reason stored
  // in the alert serves when there is no current one.
  const { title, content } = describeFailure(useSub("sync/failure") ?? alert.reason, alert.persistent);
  return <Notice title={title} text={content} />;
};

// Registration happens on import, so this module has to be loaded before such an alert can be
// drawn.
registerAlert("sync-interrupted", InterruptedNotice);

// The cause is part of the text key, so each cause needs its own text. Whether download is given
// decides both the wording and whether there is a button.
registerAlert("sync/changes-set-aside", ({ alert: { cause, title, download } }) => (
  <Notice
    title={t(`sync/set-aside-${cause}`, { title })}
    text={t(download ? "sync/backup-offered" : "sync/backup-written")}
  >
    {download && (
      <Button className="small transparent" onClick={download}>
        {t("sync/download-backup")}
      </Button>
    )}
  </Notice>
));

registerView("sync-failed", SyncFailedPrompt);

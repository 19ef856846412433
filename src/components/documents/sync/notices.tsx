// What sync tells of by itself, on whichever page.
import { t } from "app/services/l10n";
import { describeFailure } from "components/documents/sync/descriptions";
import { SyncFailedPrompt } from "components/documents/sync/views";
import { AlertBanner } from "components/frame/alerts/pieces";
import { registerAlert } from "components/frame/alerts/registry";
import { registerView } from "components/frame/registered-views/views";
import { Button } from "components/kit/controls/button/views";
import { useAskBeforeLeaving } from "headless/leaving";
import { dispatch } from "store/events";
import type { Alerts } from "store/registry";
import { useSub } from "store/views";
import type { View } from "views";

/** It stays for as long as anything fails, and the reason may change meanwhile. */
const InterruptedNotice: View<{ alert: Alerts["sync-interrupted"] }> = ({ alert }) => {
  const { title, content } = describeFailure(useSub("sync/failure") ?? alert.reason, alert.persistent);
  return <AlertBanner title={title} info={content} />;
};

registerAlert("sync-interrupted", InterruptedNotice);

/** The browser may yet ask where to put the file: somebody who says no there can press again. */
const DOWNLOADED_MS = 10_000;

registerAlert("sync/changes-set-aside", ({ alert }) => {
  const { cause, title, download, timeout } = alert;
  // Nowhere else are they kept: until they have been downloaded, a reload would take them.
  useAskBeforeLeaving(download !== undefined && timeout === undefined);
  function downloadBackup(): void {
    download?.();
    dispatch(["alerts/show", { ...alert, timeout: DOWNLOADED_MS }]);
  }
  return (
    <AlertBanner
      title={t(`sync/set-aside-${cause}`, { title })}
      info={t(download ? "sync/backup-offered" : "sync/backup-written")}
    >
      {download && (
        <Button className="small transparent" onClick={downloadBackup}>
          {t("sync/download-backup")}
        </Button>
      )}
    </AlertBanner>
  );
});

registerView("sync-failed", SyncFailedPrompt);

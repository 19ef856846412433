// What sync tells of by itself, on whichever page.
import { t } from "app/services/l10n";
import { describeFailure } from "components/documents/sync/descriptions";
import { SyncFailedPrompt } from "components/documents/sync/views";
import { AlertBanner } from "components/frame/alerts/pieces";
import { registerAlert } from "components/frame/alerts/registry";
import { registerView } from "components/frame/registered-views/views";
import { Button } from "components/kit/controls/button/views";
import type { Alerts } from "store/registry";
import { useSub } from "store/views";
import type { View } from "views";

/** It stays for as long as anything fails, and the reason may change meanwhile. */
const InterruptedNotice: View<{ alert: Alerts["sync-interrupted"] }> = ({ alert }) => {
  const { title, content } = describeFailure(useSub("sync/failure") ?? alert.reason, alert.persistent);
  return <AlertBanner title={title} info={content} />;
};

registerAlert("sync-interrupted", InterruptedNotice);

registerAlert("sync/changes-set-aside", ({ alert: { cause, title, download } }) => (
  <AlertBanner
    title={t(`sync/set-aside-${cause}`, { title })}
    info={t(download ? "sync/backup-offered" : "sync/backup-written")}
  >
    {download && (
      <Button className="small transparent" onClick={download}>
        {t("sync/download-backup")}
      </Button>
    )}
  </AlertBanner>
));

registerView("sync-failed", SyncFailedPrompt);

/*
 * Draws a row for each download in the store and turns clicks on its buttons into store events
 * that carry the download's id. The row keeps no state: the download's own state picks icon, label
 * and event from one table, and the text key as well. Loading the module also registers the view
 * of the alert "pdf/needs-account".
 */
import { type Download, progressText } from "app/import-export/downloads/core";
import { t } from "app/import-export/downloads/texts";
import { ToastAlert } from "components/frame/alerts/pieces";
import { registerAlert } from "components/frame/alerts/registry";
import { Button, IconButton } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

const underWay = { icon: "download", label: "download/cancel", event: "downloads/cancel" } as const;
/**
 * Keyed by the download's state, so a new state needs an entry here. A failed download has its
 * main button taken by the retry, which is why the row gives it a close button of its own that
 * sends "downloads/remove".
 */
const BY_STATE = {
  pending: underWay,
  loading: underWay,
  saved: { icon: "success", label: "download/dismiss", event: "downloads/remove" },
  failed: { icon: "warning", label: "download/retry", event: "downloads/retry" },
} as const;

const DownloadEntry: View<{ download: Download }> = ({ download: { id, state, filename, progress } }) => {
  const { icon, label, event } = BY_STATE[state];
  return (
    <div className="toast-alert" role="status" data-test-id={`download-${state}`}>
      <SvgIcon name={icon} className="toast-alert-icon" />
      <div className="download-status">
        <span className="truncate">{t(`download/${state}`, { filename })}</span>
        {progress && <span className="download-progress">{progressText(progress)}</span>}
      </div>
      <Button className="transparent" onClick={() => dispatch([event, id])}>
        {t(label)}
      </Button>
      {state === "failed" && (
        <IconButton
          name="close"
          size="small"
          className="alert-close-icon"
          aria-label={t("common/close")}
          onClick={() => dispatch(["downloads/remove", id])}
        />
      )}
    </div>
  );
};

/** How the running downloads get on, with a way to stop them. An audience isn't shown them. */
export const Downloads: View = () => {
  const downloads = useSub("downloads/all");
  // Both subscriptions are read before this return, so the hooks run in the same order on every
  // render.
  if (useSub("page/context") === "player") return null;
  return (
    <div className="downloads">
      {downloads.map((download) => (
        <DownloadEntry key={download.id} download={download} />
      ))}
    </div>
  );
};

registerAlert("pdf/needs-account", () => <ToastAlert icon="warning" title={t("pdf/needs-account")} />);

/*
 * Registers the alerts for downloads. An alert carries only an id; the download itself is looked
 * up in the store at each render, so its icon, text and button follow its state.
 */
import { type Download, progressText } from "app/import-export/downloads/core";
import { t } from "app/import-export/downloads/texts";
import { ToastAlert } from "components/frame/alerts/pieces";
import { registerAlert } from "components/frame/alerts/registry";
import { classes } from "headless/attributes";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/**
 * Waiting and loading downloads look alike and can both be cancelled.
 */
const underWay = { icon: "download", label: "common/cancel", event: "downloads/cancel" } as const;
const BY_STATE = {
  pending: underWay,
  loading: underWay,
  saved: { icon: "success", label: "download/dismiss", event: "downloads/remove" },
  failed: { icon: "warning", label: "common/try-again", event: "downloads/retry" },
} as const;

/**
 * Only a failed download keeps the close button, because its action tries again. In the other
 * states the action itself cancels or dismisses.
 */
const DownloadAlert: View<{ download: Download }> = ({ download: { id, state, filename, progress } }) => {
  const { icon, label, event } = BY_STATE[state];
  const inEditor = useSub("page/context") === "editor";
  const title = (
    <span className={classes("download-status", inEditor && "in-editor")}>
      <span className="truncate">{t(`download/${state}`, { filename })}</span>
      {progress && <span className="download-progress">{progressText(progress)}</span>}
    </span>
  );
  return (
    <ToastAlert
      icon={icon}
      title={title}
      actionLabel={t(label)}
      onAction={() => dispatch([event, id])}
      onClose={() => dispatch(["downloads/remove", id])}
      noClose={state !== "failed"}
      testId={`download-${state}`}
    />
  );
};

// An alert whose download is no longer in the list renders nothing.
registerAlert("download", ({ alert }) => {
  const download = useSub("downloads/all").find(({ id }) => id === alert.id);
  return download && <DownloadAlert download={download} />;
});

// Needs nothing from the alert, as its text is fixed.
registerAlert("pdf/needs-account", () => <ToastAlert icon="warning" title={t("pdf/needs-account")} />);

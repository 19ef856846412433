/*
 * Shows the progress of the current slide's video uploads, one card per upload. A running upload
 * offers to cancel; once its status is ready, a different component takes its place, which
 * dismisses itself after a while or on a click. Both only send events with the upload's id, and
 * the list changes through the subscription.
 */
import type { VideoUpload } from "app/media/video/fx";
import { t } from "app/services/l10n";
import { Button } from "components/kit/controls/button/views";
import { Spinner } from "components/kit/display/spinner/views";
import { SvgIcon } from "components/kit/icon/views";
import { useEffect, useRef } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/**
 * How long a ready card stays without a click.
 */
const READY_MS = 10_000;

/**
 * Any status other than "uploading" reads as transcoding here; "ready" doesn't get this far, as
 * UploadIndicator sorts it out first.
 */
const RunningUpload: View<{ upload: VideoUpload }> = ({ upload: { id, fileName, status } }) => (
  <div className="upload-indicator alert flat narrow">
    <Spinner className="white upload-indicator-spinner" />
    <div className="upload-indicator-file">
      <div className="upload-status">{t(status === "uploading" ? "uploads/uploading" : "uploads/transcoding")}</div>
      <div className="upload-indicator-file-name truncate" data-test-id="upload-indicator-file-name">
        {fileName}
      </div>
    </div>
    <Button
      className="small transparent"
      testId="upload-indicator-cancel"
      // The second half of a double click would meet the next upload.
      onClick={({ detail }) => detail < 2 && dispatch(["upload-indicator/cancel", id])}
    >
      {t("common/cancel")}
    </Button>
  </div>
);

const ReadyUpload: View<{ upload: VideoUpload }> = ({ upload: { id, fileName } }) => {
  // A ref, so that dismiss can reach the timer the effect has set without causing another render.
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => {
    timer.current = setTimeout(() => dispatch(["upload-indicator/dismiss", id]), READY_MS);
    // Runs when the card leaves or its id changes. A card that is taken away and later mounted
    // again starts with the full time.
    return () => clearTimeout(timer.current);
  }, [id]);
  function dismiss() {
    // Without this, a card still mounted when the time is up would send the dismissal a second
    // time.
    clearTimeout(timer.current);
    dispatch(["upload-indicator/dismiss", id]);
  }
  return (
    <div className="upload-indicator alert flat narrow">
      <SvgIcon name="success" className="white" />
      <div className="upload-indicator-file">
        <div className="upload-status">
          <span className="upload-indicator-ready-file-name truncate" data-test-id="upload-indicator-ready-file-name">
            {fileName}
          </span>
          {t("uploads/ready")}
        </div>
        <div className="upload-indicator-body-text">{t("uploads/ready-text")}</div>
      </div>
      <Button className="small transparent" testId="upload-indicator-cancel" onClick={dismiss}>
        {t("common/close")}
      </Button>
    </div>
  );
};

/**
 * The change to ready mounts a new component, so the ten seconds count from then and not from the
 * start of the upload.
 */
export const UploadIndicator: View<{ upload: VideoUpload }> = ({ upload }) =>
  upload.status === "ready" ? <ReadyUpload upload={upload} /> : <RunningUpload upload={upload} />;

/** The current slide's video uploads. */
export const UploadIndicators: View = () => {
  // The uploads are looked up by slide, so moving to another slide swaps the cards.
  const uploads = useSub("upload-indicator/uploads", useSub("editor/current-slide-id") ?? "");
  return (
    <div className="upload-indicators">
      {uploads.map((upload) => (
        <UploadIndicator key={upload.id} upload={upload} />
      ))}
    </div>
  );
};

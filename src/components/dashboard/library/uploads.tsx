/*
 * Shows the library's uploads as cards, offers the dialog that chooses files, and asks before the
 * window closes on running uploads. Upload state lives in the store: the views read it and answer
 * clicks by dispatching events with the upload's id or the chosen files. A card's picture comes
 * from the upload itself or, for a video, from a frame extracted in the browser, whose object URL
 * belongs to the hook that asked for it.
 */
import { isRunning, type LibraryUpload } from "app/dashboard/library/core";
import { t } from "components/dashboard/library/texts";
import { IconButton } from "components/kit/controls/button/views";
import { FileInputButton } from "components/kit/controls/file-input/views";
import { Card } from "components/kit/display/card/views";
import { ImageWithLoadingClass } from "components/kit/display/image/views";
import { CircularProgress } from "components/kit/display/progress/views";
import { Spinner } from "components/kit/display/spinner/views";
import { Modal, useModalProps } from "components/kit/overlays/modal/views";
import { useAskBeforeLeaving } from "headless/leaving";
import { logger } from "lib/logging";
import { acceptedMimeTypes } from "lib/media";
import { loadVideo, videoFrameUrl } from "lib/media/dom";
import { useEffect, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const log = logger("components/dashboard/library");

/**
 * Gives an object URL of a video frame, which the caller has to revoke. A file that can't be
 * loaded or drawn gives undefined instead of an error, so the card merely lacks a picture.
 */
async function frameOf(file: File): Promise<string | undefined> {
  const url = URL.createObjectURL(file);
  try {
    // Without this await, the finally block would revoke the file's URL while the video is still
    // loading from it.
    return await videoFrameUrl((await loadVideo(url)).element);
  } catch {
    log.info("Could not extract video preview from local file.");
    return undefined;
  } finally {
    URL.revokeObjectURL(url);
  }
}

function useLocalVideoPreview(file: File | undefined): string | undefined {
  const [frame, setFrame] = useState<string>();
  useEffect(() => {
    const made = file && frameOf(file);
    void made?.then(setFrame);
    // Cleanup waits on the same promise, so a frame that is finished only after the unmount or a
    // change of file is revoked too.
    return () => void made?.then((url) => url && URL.revokeObjectURL(url));
  }, [file]);
  return frame;
}

/**
 * The settled and special states are answered first, so that progress counts only for an upload
 * that is waiting or under way.
 */
function statusLabel({ status, progress, mediaKind }: LibraryUpload): string {
  if (status === "success" || status === "aborted") return "";
  if (status === "unusable") return t(`upload/unusable-${mediaKind}`);
  if (status === "processing" || status === "failed") return t(`upload/${status}`);
  // Progress is a fraction from 0 to 1: 0.256 reads as 26 percent, while exactly 0 means that
  // nothing was sent yet and reads as waiting.
  return progress > 0 ? t("upload/uploading", { percent: Math.round(progress * 100) }) : t("upload/waiting");
}

/**
 * Failed, unusable and aborted uploads get no icon. A successful one keeps the spinner for as long
 * as its card is shown.
 */
const StatusIcon: View<{ upload: LibraryUpload }> = ({ upload: { status, progress } }) =>
  status === "not-started" || status === "uploading" ? (
    <CircularProgress progress={progress * 100} width={48} variant="blue" />
  ) : (
    (status === "processing" || status === "success") && <Spinner />
  );

export const UploadCard: View<{ upload: LibraryUpload }> = ({ upload }) => {
  const { id, name, file, mediaKind, status } = upload;
  // An unusable video is passed as undefined, which skips the attempt to extract a frame from it.
  const frame = useLocalVideoPreview(mediaKind === "video" && status !== "unusable" ? file : undefined);
  const src = upload.image?.previewUrl ?? frame;
  const running = isRunning(upload);
  // Only the wording depends on the state: cancelling a running upload and dismissing a stopped
  // one send the same event.
  const label = t(running ? "upload/cancel" : "upload/dismiss", upload);
  const preview = (
    <div className="upload-card-wrapper">
      {src && (
        <ImageWithLoadingClass
          src={src}
          className="card-preview card-preview--uploading"
          loadingClassName="card-preview card-preview--loading"
        />
      )}
      <div className="upload-card-controls">
        <div className="card-button-container">
          <IconButton
            name="revoke"
            className="bubble round-toggle"
            title={label}
            aria-label={label}
            disabled={status === "success"}
            onClick={() => dispatch(["library/cancel-upload", id])}
          />
        </div>
        <StatusIcon upload={upload} />
      </div>
    </div>
  );
  const subtitle = <span className={running ? undefined : "upload-card-failure"}>{statusLabel(upload)}</span>;
  return <Card withoutHover testId="upload-card" preview={preview} title={name} subtitle={subtitle} />;
};

export const UploadModal: View = () => {
  const mediaKind = useModalProps("library/upload")?.mediaKind;
  // Without the modal's props there is no media kind to choose texts and accepted types by, so
  // nothing renders.
  if (!mediaKind) return null;
  const button = (
    <FileInputButton
      className="action big"
      multiple
      accept={acceptedMimeTypes[mediaKind].join()}
      onFiles={(files) => dispatch(["library/upload-files", { files, mediaKind, source: "empty-modal" }])}
    >
      {t("library/choose-files")}
    </FileInputButton>
  );
  const title = t(`library/add-${mediaKind}s`);
  return (
    <Modal id="library/upload" width={480} dim="light" noDismiss showClose title={title} footer={button}>
      <p className="secondary">{t(`library/no-${mediaKind}s-text`)}</p>
    </Modal>
  );
};

/** Uploads outlive the library's page, but not the window: the browser asks before that goes. */
export const RunningUploadsGuard: View = () => {
  useAskBeforeLeaving(useSub("library/uploading"));
  return null;
};

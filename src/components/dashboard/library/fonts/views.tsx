/*
 * Runs the font upload dialog, from choosing files to confirming them. FontUploadModal mounts
 * OpenDialog while the modal is open, and OpenDialog reads the upload from the store and lets
 * `screenOf` pick one of four screens: rejected files, the manager, the progress or the start. No
 * step is kept here: the buttons send events, and the screen follows from the state. Files come by
 * the chooser or by a drop, and both ways lead through `addFiles`.
 */
import { EMPTY_UPLOAD } from "app/dashboard/library/font-upload";
import { type FontUpload, isComplete } from "app/slides/fonts/upload";
import { FontManager } from "components/dashboard/library/fonts/manager";
import { t } from "components/dashboard/library/fonts/texts";
import { Button } from "components/kit/controls/button/views";
import { FileInputButton } from "components/kit/controls/file-input/views";
import { Link } from "components/kit/controls/link/views";
import { CountBadge } from "components/kit/display/badge/views";
import { Spinner } from "components/kit/display/spinner/views";
import { SvgIcon } from "components/kit/icon/views";
import { Modal } from "components/kit/overlays/modal/views";
import { Tcomp } from "components/services/l10n/views";
import { entry } from "lib/config";
import { type DragEvent, useEffect, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";
import "./upload.css";

const addFiles = (files: readonly File[]) => dispatch(["font-upload/add-files", files]);

const helpLink = (label: string) => (
  <Link href={entry("fonts-help-uri")} target="_blank">
    {label}
  </Link>
);

/**
 * `accept` narrows the file chooser only. Dropped files go to `addFiles` without passing it.
 */
const FilesButton: View<{ className: string; label: string }> = ({ className, label }) => (
  <FileInputButton
    className={className}
    testId="font-upload-more-button"
    inputTestId="font-upload-input"
    accept="font/*,.ttf,.otf,.woff,.woff2"
    multiple
    onFiles={addFiles}
  >
    {label}
  </FileInputButton>
);

/** The first names, and how many more there are. */
const TruncatedNameList: View<{ names: readonly string[]; limit: number; children: Children }> = (props) => {
  // With 12 names and a limit of 5, five are listed and the last line counts 7. At exactly the
  // limit that line is left out. The index serves as key because two files may have the same name.
  const { names, limit } = props;
  return (
    <div className="font-upload-names">
      {props.children}
      <ul>
        {names.slice(0, limit).map((name, index) => (
          <li key={index} className="truncate">
            {name}
          </li>
        ))}
      </ul>
      {names.length > limit && (
        <p className="secondary">{t("font-upload/and-more", { count: names.length - limit })}</p>
      )}
    </div>
  );
};

const Start: View = () => (
  <div className="font-upload-start">
    <p>
      <Tcomp text={t("font-upload/intro")} components={{ help: helpLink(t("font-upload/help")) }} />
    </p>
    <div className="secondary">
      {t("font-upload/needs")}
      <ul>
        <li>{t("font-upload/needs-files")}</li>
        <li>{t("font-upload/needs-licence")}</li>
      </ul>
    </div>
    <div className="drop-zone">
      <FilesButton className="action medium font-upload-upload-button" label={t("font-upload/choose")} />
      {t("font-upload/or-drop")}
    </div>
  </div>
);

const Rejected: View<{ names: readonly string[] }> = ({ names }) => (
  <TruncatedNameList names={names} limit={5}>
    <h2 role="alert">
      <SvgIcon name="warning" className="warning" />
      {t("font-upload/rejected", { count: names.length })}
    </h2>
    <p className="secondary">
      <Tcomp text={t("font-upload/rejected-text")} components={{ help: helpLink(t("font-upload/rejected-help")) }} />
    </p>
  </TruncatedNameList>
);

const Uploading: View<{ names: readonly string[] }> = ({ names }) => (
  <TruncatedNameList names={names} limit={8}>
    <h2>
      <Spinner />
      {t("font-upload/uploading", { count: names.length })}
    </h2>
  </TruncatedNameList>
);

const ConfirmFooter: View<{ upload: FontUpload }> = ({ upload }) => {
  // Counts the kinds of problem, not the files that have them: if only `family` is set, the count
  // is 1.
  const count = Object.values(useSub("font-upload/problems")).filter(Boolean).length;
  const components = { before: <b>{t("font-upload/problems-before")}</b>, help: helpLink(t("font-upload/help")) };
  // Confirming needs both: no problem, and an upload that `isComplete` accepts. The notice speaks
  // only of the problems, so the button can be disabled without one.
  return (
    <>
      {count > 0 && (
        <div className="warnings-notice" role="status">
          <CountBadge count={count} />
          <span>
            <Tcomp text={t("font-upload/problems", { count })} components={components} />
          </span>
        </div>
      )}
      <FilesButton className="medium" label={t("font-upload/choose-more")} />
      <Button
        className="action medium"
        testId="font-upload-confirm"
        disabled={count > 0 || !isComplete(upload)}
        onClick={() => dispatch(["fonts/confirm-upload"])}
      >
        {t("font-upload/confirm")}
      </Button>
    </>
  );
};

/**
 * The order of the tests decides when several lists are filled. Rejected files come first, so with
 * 2 rejected and 3 accepted the rejection shows until it is dismissed, and then the manager.
 */
function screenOf(upload: FontUpload): { title?: string; body: Children; footer?: Children; narrow?: boolean } {
  const { files, uploading, rejected } = upload;
  const title = t("font-upload/title", { count: files.length });
  // Restricted to two events that carry nothing but their name, so the name alone makes the whole
  // event.
  const button = (label: string, event: "font-upload/dismiss-rejected" | "font-upload/cancel-uploads") => (
    <Button className="medium" onClick={() => dispatch([event])}>
      {label}
    </Button>
  );
  if (rejected.length > 0)
    return { body: <Rejected names={rejected} />, footer: button(t("kit/back"), "font-upload/dismiss-rejected") };
  // One finished file is enough for the manager, even while others are uploading. It shows their
  // progress itself, so the screen for uploading is left for when no file is there yet.
  if (files.length > 0)
    return { title, body: <FontManager upload={upload} />, footer: <ConfirmFooter upload={upload} /> };
  if (uploading.length === 0) return { title, body: <Start />, narrow: true };
  return {
    body: <Uploading names={uploading.map(({ name }) => name)} />,
    footer: button(t("common/cancel"), "font-upload/cancel-uploads"),
  };
}

const OpenDialog: View = () => {
  // Without a state in the store the dialog begins as an empty upload, which leads to the start
  // screen.
  const upload = useSub("font-upload/state") ?? EMPTY_UPLOAD;
  // Every element that the drag crosses tells of its entering and leaving.
  const [entered, setEntered] = useState(0);
  // Sent from the cleanup, so it goes out however the dialog comes to be unmounted.
  useEffect(() => () => dispatch(["font-upload/closed"]), []);
  // While rejected files are shown, a drop adds nothing and the overlay stays away.
  const takesDrops = upload.rejected.length === 0;
  const { title, body, footer, narrow } = screenOf(upload);

  function drop(event: DragEvent): void {
    // Even a drop that isn't taken has to be stopped, or the browser would open the file in place
    // of the app.
    event.preventDefault();
    event.stopPropagation();
    // A drop sends no leave event, so the count would otherwise stay up and keep the overlay on.
    setEntered(0);
    if (takesDrops) addFiles([...event.dataTransfer.files]);
  }

  // Entering the modal gives 1 and moving on to a child 2; the modal's leave event then brings it
  // back to 1, so the overlay doesn't flicker. Only drags that carry files count, and the floor of
  // 0 catches a leave whose entering wasn't counted.
  const count = (step: number) => (event: DragEvent) => {
    if (event.dataTransfer.types.includes("Files")) setEntered((old) => Math.max(0, old + step));
  };
  return (
    <Modal
      id="font-upload"
      className="font-upload"
      dim="light"
      noDismiss
      showClose
      width={narrow ? 480 : 900}
      aria-label={title ?? t("font-upload/title", { count: 0 })}
      title={title}
      footer={footer}
      onDragEnter={count(1)}
      onDragLeave={count(-1)}
      onDrop={drop}
    >
      <div id="font-upload-body">{body}</div>
      {takesDrops && entered > 0 && (
        <div className="font-upload-drop-overlay">
          <SvgIcon name="upload" size="medium-large" />
          {t("font-upload/drop")}
        </div>
      )}
    </Modal>
  );
};

/**
 * The dialog is a component of its own so that its effect and drag count live only as long as it
 * is open.
 */
export const FontUploadModal: View = () => useSub("modal/open", "font-upload") && <OpenDialog />;

/*
 * Draws the import dialog from the importer's state in the store. ImportPptxModal subscribes to
 * that state and turns callbacks into events. ImporterContent looks up a function by the status,
 * which returns the parts that differ, and sets them into a fixed frame. A dropped and a chosen
 * file end in the same event, told apart by "via", and what is shown next follows from the state.
 * Closing also resets the importer, so the result of one import isn't carried into the next.
 */
import { type ImporterState, importHelpAddress } from "app/import-export/importer/core";
import { t } from "app/import-export/importer/texts";
import type { TrackingDetails } from "app/services/analytics/tracking";
import { FileDropZone } from "components/import-export/importer/drop-zone";
import { Button, IconButton } from "components/kit/controls/button/views";
import { FileInputButton } from "components/kit/controls/file-input/views";
import { Link } from "components/kit/controls/link/views";
import { Spinner } from "components/kit/display/spinner/views";
import { Modal } from "components/kit/overlays/modal/views";
import { Tcomp } from "components/services/l10n/views";
import { sum } from "lib/number";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";
import "./styles.css";

/**
 * Passed whole to the function of the current status, which picks out what it needs. Nothing below
 * this level dispatches, so the content can be drawn for a given state without the modal.
 */
interface ContentProps {
  readonly state: ImporterState;
  readonly onFile: (file: File, via: TrackingDetails["via"]) => void;
  readonly onClose: () => void;
  readonly onRetry: () => void;
  readonly onOpen: () => void;
}

/**
 * Path data for the right half of the picture. The marks have to stay inside the slide's frame,
 * which spans 79 to 151 across and 11 to 53 down. The keys serve as tones too: "error" colours the
 * frame through the variable --error-text, so a new key needs such a variable.
 */
const SLIDE_MARKS = {
  action: "M88 22h22M88 29h14M122 44v-8M131 44V29M140 44V22",
  success: "M105 32l7 7 13-14",
  error: "M115 22v12M115 41v1",
};

/** A file that becomes a slide. */
const Picture: View<{ tone: keyof typeof SLIDE_MARKS }> = ({ tone }) => (
  <svg className="importer-picture" width="152" height="64" viewBox="0 0 152 64" aria-hidden="true">
    <path d="M5 6h24l12 12v36a4 4 0 0 1-4 4H5a4 4 0 0 1-4-4V10a4 4 0 0 1 4-4zM29 6v8a4 4 0 0 0 4 4h8M20 30a9 9 0 1 0 9 9h-9zM24 26a9 9 0 0 1 9 9h-9z" />
    <path d="M51 32h18M64 27l5 5-5 5" />
    <g style={{ stroke: `var(--${tone}-text)` }}>
      <rect x="79" y="11" width="72" height="42" rx="5" />
      <path d={SLIDE_MARKS[tone]} />
    </g>
  </svg>
);

const HelpLink: View = () => (
  <a href={importHelpAddress()} target="_blank" rel="noreferrer noopener">
    {t("importer/help")}
  </a>
);

/**
 * The parts that change with the status. The title, its close button and the live region around
 * the body stay in place, so screen readers can announce a new body.
 */
interface StateParts {
  readonly tone: keyof typeof SLIDE_MARKS;
  readonly body: Children;
  readonly footer: Children;
}

/**
 * Offers two ways to give a file. The file button takes the first file and ignores an empty
 * selection, while the drop zone has its own choice of file before it calls onFile.
 */
function initial({ onFile }: ContentProps): StateParts {
  return {
    tone: "action",
    body: (
      <>
        <p>
          <Tcomp text={t("importer/description")} components={{ link: <HelpLink /> }} />
        </p>
        <FileDropZone className="drop-zone" onFile={(file) => onFile(file, "drag-and-drop")}>
          <div className="drop-zone-content">
            <Tcomp text={t("importer/drop")} components={{ extension: <strong>.pptx</strong> }} />
          </div>
        </FileDropZone>
      </>
    ),
    footer: (
      <FileInputButton
        className="action medium full"
        accept=".pptx"
        onFiles={([file]) => file && onFile(file, "click")}
      >
        {t("importer/choose")}
      </FileInputButton>
    ),
  };
}

/**
 * Needs no props, as its footer is a plain text without buttons; the close button in the title
 * remains.
 */
function processing(): StateParts {
  return {
    tone: "action",
    body: (
      <>
        <p>{t("importer/working")}</p>
        <Spinner />
      </>
    ),
    footer: t("importer/goes-on"),
  };
}

function success({ state, onClose, onOpen }: ContentProps): StateParts {
  // Adds up the counts of what wasn't taken over. Counts of 2 and 1 give 3, which shows the
  // incomplete text with that number and the help link; 0 shows the bold text of a complete import
  // instead.
  const count = sum(Object.values(state.unsupported));
  return {
    tone: "success",
    body: (
      <>
        <p>
          {count === 0 && <b>{t("importer/complete")}</b>}
          {t("importer/location", { name: state.presentation?.locationName || "selected" })}
        </p>
        {count > 0 && (
          <p>
            <Tcomp text={t("importer/incomplete", { count })} components={{ link: <HelpLink /> }} />
          </p>
        )}
      </>
    ),
    footer: (
      <>
        <Button className="medium full" onClick={onClose}>
          {t("common/close")}
        </Button>
        <Button className="action medium full" onClick={onOpen}>
          {t("importer/open")}
        </Button>
      </>
    ),
  };
}

/**
 * Serves two statuses. "error" tells being offline from other failures and sets the retry link
 * into the text. The remaining one, a wrong file type, gets a plain text in which the link isn't
 * used.
 */
function failure({ state, onClose, onRetry }: ContentProps): StateParts {
  const retry = <Link onClick={onRetry}>{t("importer/retry")}</Link>;
  return {
    tone: "error",
    body: (
      <p>
        {state.status === "error" ? (
          <Tcomp text={t(state.offline ? "importer/offline" : "importer/failed")} components={{ retry }} />
        ) : (
          t("importer/wrong-type")
        )}
      </p>
    ),
    footer: (
      <Button className="action medium full" onClick={onClose}>
        {t("common/close")}
      </Button>
    ),
  };
}

/**
 * The keys are the possible values of the status. A status without an entry here would leave
 * ImporterContent with nothing to call.
 */
const STATES = { initial, processing, success, error: failure, "unsupported-file-type": failure };

export const ImporterContent: View<ContentProps> = (props) => {
  const { tone, body, footer } = STATES[props.state.status](props);
  return (
    <div className="importer-view" data-state={props.state.status}>
      <div className="modal-title">
        <span className="modal-title-text">{t("importer/title")}</span>
        <IconButton name="close" aria-label={t("common/close")} onClick={props.onClose} />
      </div>
      <div className="modal-body" aria-live="polite">
        <Picture tone={tone} />
        {body}
      </div>
      <div className="modal-footer">{footer}</div>
    </div>
  );
};

/**
 * Shared by the close buttons, the modal's own closing and the opening of the document, so that
 * none of them leaves the old state behind.
 */
function close(): void {
  dispatch(["modal/close", "pptx-importer"]);
  dispatch(["importer/reset"]);
}

export const ImportPptxModal: View = () => {
  const state = useSub("importer/state");
  function open(): void {
    // The reset in here doesn't disturb the lines below: they read the state that this render has
    // captured, which still holds the presentation. Without a presentation the dialog just closes.
    close();
    if (!state.presentation) return;
    const { documentId, workspaceId } = state.presentation;
    dispatch(["documents/open", { documentId, workspaceId, source: "importer" }]);
  }
  // A retry sends only the reset, not the file again, so the user has to give a file once more.
  // The dialog itself stays open for that, unlike with the close callback.
  return (
    <Modal
      id="pptx-importer"
      aria-label={t("importer/title")}
      dim="light"
      styled={false}
      noDismiss
      onClose={close}
      // A file that misses the drop zone would be opened by the browser, in place of the application.
      onDrop={(event) => event.preventDefault()}
    >
      <ImporterContent
        state={state}
        onFile={(file, via) => dispatch(["importer/import-pptx", file, { via, source: "importer" }])}
        onClose={close}
        onRetry={() => dispatch(["importer/reset"])}
        onOpen={open}
      />
    </Modal>
  );
};

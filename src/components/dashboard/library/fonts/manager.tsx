/*
 * Edits the fonts of an upload before it is confirmed: the family's name, and the label, weight
 * and style of each file. The values come from the `upload` prop and the problems from the store,
 * and each change goes out as an event while it is being made. The one piece of state kept by
 * FontManager is whose warning is pointed at. It passes that to all rows, so that those which
 * clash with the pointed file can mark their fields.
 */
import { weightNames } from "app/slides/fonts/core";
import { clashesOf, type FontUpload, type FontUploadFile, sameLabel, sameStyle } from "app/slides/fonts/upload";
import { FontSample } from "components/dashboard/library/fonts/sample";
import { t } from "components/dashboard/library/fonts/texts";
import { Button, IconButton } from "components/kit/controls/button/views";
import { Checkbox } from "components/kit/controls/checkbox/views";
import { EditableLabel } from "components/kit/controls/editable-label/views";
import { Select } from "components/kit/controls/list/views";
import { Spinner } from "components/kit/display/spinner/views";
import { SvgIcon } from "components/kit/icon/views";
import { type HintProps, Tooltip } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import { useId, useLayoutEffect, useRef, useState } from "react";
import { dispatch, dispatchSync } from "store/events";
import type { Events } from "store/registry";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * In the order of the map, which is the order in the menu.
 */
const WEIGHTS = [...weightNames.keys()];
const MOVE_MS = 200;

type WarningProps = Pick<HintProps, "onShow" | "onClose"> & { title: string; text?: string };

/**
 * The remaining props pass on to the tooltip, which is how a row learns that its warning is shown
 * or closed.
 */
const DuplicateWarning: View<WarningProps> = ({ title, text, ...hint }) => (
  <Tooltip theme="large" placement="right" delay={0} title={title} label={text} {...hint}>
    <IconButton
      name="warning"
      iconClassName="warning"
      className="small"
      testId="duplicate-warning"
      aria-label={title}
    />
  </Tooltip>
);

const nameFamily = (name: string) => dispatchSync(["font-upload/set-family-name", name]);

/** Counts as it is typed: whoever has named the family wants to press the button next. */
const FamilyName: View<{ name: string }> = ({ name }) => {
  // The name as it was before the edit. Typing already changes the stored name, so giving up has
  // to send the old one: after "Abc" has become "Abcd", aborting sends "Abc".
  const before = useRef(name);
  return (
    <>
      <div className="font-manager-heading">{t("font-upload/family")}</div>
      <div className="font-manager-family" data-test-id="font-manager-font-family-control">
        <EditableLabel
          className="font-manager-font-family-input"
          text={name}
          placeholder={t("font-upload/family")}
          showEditIcon
          onEdit={() => {
            // Taken when an edit starts, since the ref's first value is that of the first render,
            // and later `name` already follows the typing.
            before.current = name;
          }}
          onType={nameFamily}
          onAccept={nameFamily}
          onAbort={() => nameFamily(before.current)}
        />
        {useSub("font-upload/problems").family && (
          <DuplicateWarning
            title={t("font-upload/duplicate-family", { name })}
            text={t("font-upload/duplicate-family-text")}
          />
        )}
      </div>
    </>
  );
};

/** A row glides to its new place when another one arrives above it or goes. */
function useGlide() {
  const ref = useRef<HTMLLIElement>(null);
  // Where the row lay after the last render. It is undefined until the first one is over, so a new
  // row appears in its place without gliding.
  const top = useRef<number>(undefined);
  // Without a dependency list it runs after every render, because a row is moved by changes to its
  // neighbours, not to itself. As a layout effect it measures and starts before the browser
  // paints, so the row isn't seen to jump ahead.
  useLayoutEffect(() => {
    const row = ref.current;
    if (!row) return;
    // A row that goes from 120 up to 80 gets 40: it starts 40 pixels below its new place and
    // glides to it. On the first render the difference is 0.
    const moved = (top.current ?? row.offsetTop) - row.offsetTop;
    if (moved) row.animate({ translate: [`0 ${moved}px`, "0 0"] }, MOVE_MS);
    // `offsetTop` ignores the translation, so this is the row's real place even in the middle of a
    // glide.
    top.current = row.offsetTop;
  });
  return ref;
}

interface FileProps {
  readonly file: FontUploadFile;
  readonly files: readonly FontUploadFile[];
  /** The file whose warning is pointed at. */
  readonly pointed?: FontUploadFile;
  /**
   * Called with the file's key when its warning shows, and with nothing when it closes.
   */
  readonly onPoint: (key?: string) => void;
}

const FileItem: View<FileProps> = ({ file, files, pointed, onPoint }) => {
  // A file without a name goes by its label in the texts for screen readers and in the title.
  const { key, label, name = label } = file;
  const italicId = useId();
  const clash = clashesOf(file, files);
  // Picks the ending of the text's key: "style-and-label" when both clash, otherwise the one that
  // does. Without a clash it is falsy and no warning is drawn.
  const warning = clash.style ? (clash.label ? "style-and-label" : "style") : clash.label && "label";
  // Marked only while a warning is pointed at, and only for a clash with that very file. If A and
  // B share one style and C and D another, pointing at A's warning marks B but neither C nor D.
  const styleMark = clash.style && pointed && sameStyle(file, pointed) && "warning";
  const labelMark = clash.label && pointed && sameLabel(file, pointed) && "warning";
  // Takes just the fields that change. The label's input shows what the store holds, so the change
  // has to arrive before the handler ends: React would otherwise put the old text back and the
  // caret would jump.
  const change = (changes: Events["font-upload/change-file"][1]) =>
    dispatchSync(["font-upload/change-file", key, changes]);
  return (
    <li ref={useGlide()} className="font-file-item" aria-label={name}>
      <div className="font-file-header" title={name}>
        <SvgIcon name="paper-clip" size="small" className="action" />
        <span className="truncate">{label}</span>
      </div>
      <FontSample id={key} face={file} />
      <input
        className={classes("input font-manager-input", labelMark)}
        aria-label={t("font-upload/label")}
        placeholder={t("font-upload/label")}
        maxLength={255}
        value={label}
        onChange={(event) => change({ label: event.target.value })}
      />
      <Select
        name={`library/font-weight/${key}`}
        triggerClassName={[styleMark]}
        triggerTestId="font-weight"
        options={WEIGHTS}
        selected={file.weight}
        label={(weight) => weightNames.get(weight) ?? weight}
        onChange={(weight) => change({ weight })}
      />
      <label className="font-file-italic" htmlFor={italicId}>
        <Checkbox
          id={italicId}
          classic
          className={["font-manager-checkbox", styleMark]}
          checked={file.style === "italic"}
          onChange={(italic) => change({ style: italic ? "italic" : "normal" })}
        />
        {t("font-upload/italic")}
      </label>
      <div>
        {warning && (
          <DuplicateWarning
            title={t(`font-upload/duplicate-${warning}`)}
            onShow={() => onPoint(key)}
            onClose={() => onPoint()}
          />
        )}
      </div>
      <IconButton
        name="trash"
        aria-label={t("font-upload/remove", { name })}
        onClick={() => dispatch(["font-upload/remove-file", key])}
      />
    </li>
  );
};

export const FontManager: View<{ upload: FontUpload }> = ({ upload: { familyName, files, uploading } }) => {
  // The key is kept rather than the file, because an edit may bring a new file object. The lookup
  // below finds the current one, and once the file is removed it finds none and the marks go.
  const [pointedKey, point] = useState<string>();
  const pointed = files.find(({ key }) => key === pointedKey);
  // Files still uploading get a notice below the list, so those already here can be edited
  // meanwhile.
  return (
    <>
      <FamilyName name={familyName} />
      <div className="font-file-captions" aria-hidden>
        <span className="font-manager-heading">{t("font-upload/files")}</span>
        {(["preview", "label", "weight", "style"] as const).map((column) => (
          <span key={column}>{t(`font-upload/${column}`)}</span>
        ))}
      </div>
      <ol className="font-manager-font-list">
        {files.map((file) => (
          <FileItem key={file.key} file={file} files={files} pointed={pointed} onPoint={point} />
        ))}
      </ol>
      {uploading.length > 0 && (
        <div className="font-upload-toast" role="status">
          <Spinner />
          {t("font-upload/uploading", { count: uploading.length })}
          <Button
            className="small transparent font-upload-toast-cancel"
            onClick={() => dispatch(["font-upload/cancel-uploads"])}
          >
            {t("common/cancel")}
          </Button>
        </div>
      )}
    </>
  );
};

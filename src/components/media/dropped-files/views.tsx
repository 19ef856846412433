/*
 * Tells in a modal which files were turned away as empty, naming the first few and counting the
 * rest.
 */
import { translator } from "app/services/l10n";
import { Button } from "components/kit/controls/button/views";
import { Modal, useModalProps } from "components/kit/overlays/modal/views";
import { dispatch } from "store/events";
import type { View } from "views";
import "./styles.css";

const t = translator({
  "dropped-files/title": "Some files weren’t added",
  "dropped-files/text": "These files are empty. Check that they were saved completely, then add them again.",
  "dropped-files/more": "and {count} more",
});

/**
 * With 7 names, five are listed and "and 2 more" follows; with exactly 5 the extra line is left
 * out.
 */
const NAMES_SHOWN = 5;

/** Names the files that were turned away. */
export const FileNamesModal: View = () => {
  // Missing props count as an empty list, which renders nothing.
  const { fileNames = [] } = useModalProps("dropped-files-notice") ?? {};
  if (fileNames.length === 0) return null;
  const close = (
    <Button className="action" onClick={() => dispatch(["modal/close", "dropped-files-notice"])}>
      {t("common/close")}
    </Button>
  );
  // The list's keys are places, not names, because two files from different folders can share a
  // name.
  return (
    <Modal id="dropped-files-notice" title={t("dropped-files/title")} width={440} dim="light" footer={close}>
      <p>{t("dropped-files/text")}</p>
      <ul className="dropped-file-names">
        {[...fileNames.slice(0, NAMES_SHOWN).entries()].map(([place, name]) => (
          <li key={place} className="truncate">
            {name}
          </li>
        ))}
      </ul>
      {fileNames.length > NAMES_SHOWN && <p>{t("dropped-files/more", { count: fileNames.length - NAMES_SHOWN })}</p>}
    </Modal>
  );
};

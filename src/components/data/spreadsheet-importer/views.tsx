/*
 * Opens the importer in a modal and turns the source into sheets. Text from a file or the
 * clipboard is split by a detected delimiter, while a Google sheet is loaded first, with views for
 * waiting and failure. Either way the rows end up in the same importer, or a refusal is shown if
 * they cannot be used. Unusable data arrives as a string naming the reason in place of rows, which
 * is why the code tests for strings.
 */
import "./styles.css";
import type { Sheet } from "app/data/chart/data-import";
import { detectDelimiter, MOST_MEGABYTES, normalRows, readRows, type Unusable } from "app/data/importer/files";
import { t } from "app/data/importer/texts";
import { DelimiterField } from "components/data/spreadsheet-importer/fields";
import { Importer, type ImporterProps } from "components/data/spreadsheet-importer/importer";
import { Hero, LoadFailure } from "components/kit/display/hero/views";
import { LoadingView } from "components/kit/display/spinner/views";
import { useAnswer } from "components/kit/hooks/answer";
import { SvgIcon } from "components/kit/icon/views";
import { Modal, useModalProps } from "components/kit/overlays/modal/views";
import { useMemo, useState } from "react";
import { dispatch } from "store/events";
import type { View } from "views";

/**
 * Narrows the props to those of the given source, so that text or load can be read without further
 * checks.
 */
type From<Source> = { readonly props: Extract<ImporterProps, { source: Source }> };

/**
 * The reason is also the end of the title's text key. Only the refusal for size names the limit.
 */
const Refusal: View<{ reason: Unusable }> = ({ reason }) => (
  <Hero
    title={t(`importer/${reason}`)}
    description={
      reason === "too-large" ? t("importer/too-large-next", { megabytes: MOST_MEGABYTES }) : t("importer/no-table-next")
    }
    action={{ label: t("common/close"), onClick: () => dispatch(["modal/close", "spreadsheet-importer"]) }}
  />
);

const TextImporter: View<From<"file" | "clipboard">> = ({ props }) => {
  const { text, source } = props;
  // Detected once, on mounting; after that the choice in the field counts.
  const [delimiter, setDelimiter] = useState(() => detectDelimiter(text));
  const data = useMemo(() => readRows(text, delimiter), [text, delimiter]);
  if (typeof data === "string") return <Refusal reason={data} />;
  // Another delimiter gives other cells, so the key discards the edits and the selection along
  // with the old importer. Only a file offers the choice, though the clipboard's delimiter is
  // detected too.
  return (
    <Importer key={delimiter} props={props} sheets={[{ name: "", data }]} commaLikely={delimiter === "semicolon"}>
      {source === "file" && <DelimiterField value={delimiter} onChange={setDelimiter} />}
    </Importer>
  );
};

const SheetImporter: View<From<"google-sheet">> = ({ props }) => {
  const { answer, failed, retry } = useAnswer(props.load);
  // Stays undefined until there is an answer, which is how waiting is told from a workbook without
  // sheets.
  const sheets = useMemo(() => answer?.map(({ name, data }) => ({ name, data: normalRows(data) })), [answer]);
  if (failed)
    return <LoadFailure title={t("importer/failed")} description={t("importer/failed-next")} onRetry={retry} />;
  if (!sheets) return <LoadingView />;
  const isUsable = (sheet: (typeof sheets)[number]): sheet is Sheet => typeof sheet.data !== "string";
  // One unusable sheet refuses the whole workbook. Past this check the compiler knows that the
  // data of each sheet are rows.
  return sheets.every(isUsable) ? <Importer props={props} sheets={sheets} /> : <Refusal reason="too-large" />;
};

const Title: View<{ props: ImporterProps }> = ({ props }) =>
  props.source === "clipboard" ? (
    t("importer/title-clipboard")
  ) : (
    <>
      {props.source === "google-sheet" && <SvgIcon name="google-sheets" />}
      {t(`importer/title-${props.source}`, { source_label: props.label })}
    </>
  );

export const ImporterModal: View = () => {
  // While there are no props, the modal has neither title nor content, and closing it reports no
  // cancellation. Text is keyed by itself, so importing another text begins with a newly detected
  // delimiter.
  const props = useModalProps("spreadsheet-importer");
  return (
    <Modal
      id="spreadsheet-importer"
      className="spreadsheet-importer"
      dim="light"
      width="95vw"
      height="100%"
      title={props && <Title props={props} />}
      onClose={() => props && dispatch(["spreadsheet-importer/cancel", props.source])}
    >
      {props &&
        (props.source === "google-sheet" ? (
          <SheetImporter props={props} />
        ) : (
          <TextImporter key={props.text} props={props} />
        ))}
    </Modal>
  );
};

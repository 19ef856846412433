/*
 * Draws the small pieces of the importer's setup column: a captioned wrapper, the two corners of
 * the range as editable cell names, a chart thumbnail or its placeholder, and the choice of
 * delimiter. None of them holds state here; values come in as props and edits go out through
 * onChange to the owner, which passes the new values back. The preview marks the first cell of
 * each row in a copy, so the chart handed in keeps its category names for the import.
 */
import { type CellRange, cellName, cellReference } from "app/data/chart/ranges";
import { t as chartText } from "app/data/chart/texts";
import { type Delimiter, delimiters } from "app/data/importer/files";
import { t } from "app/data/importer/texts";
import { type BuiltChart, fitsPreview, hasNumbers } from "app/data/importer/visualizations";
import { ChartPreview } from "components/data/chart-preview/views";
import { DebouncedInput } from "components/kit/controls/input/views";
import { Select } from "components/kit/controls/list/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import type { Color } from "model/types";
import type { Children, View } from "views";

const PREVIEW_WIDTH = 319;

export const Field: View<{ label: Children; className?: string; children: Children }> = ({
  label,
  className,
  children,
}) => (
  <div className={className}>
    <div className="importer-label">{label}</div>
    {children}
  </div>
);

/**
 * The range is numeric, as first row, first column, last row, last column, while the inputs show
 * names. An edit to one name is joined with the other one as it stands, and both are read back
 * into numbers.
 */
export const RangeFields: View<{ range: CellRange; onChange: (range: CellRange) => void }> = ({ range, onChange }) => {
  const names = { start: cellName(range[0], range[1]), end: cellName(range[2], range[3]) };
  function change(changed: Partial<typeof names>): void {
    const { start, end } = { ...names, ...changed };
    const [[r1, c1], [r2, c2]] = [cellReference(start), cellReference(end)];
    // The first cell wins: the last is raised to it where it would lie before, and the two are not
    // swapped. With the first cell at row 6, column 0 and the last at row 4, column 2, the range
    // becomes [6, 0, 6, 2].
    onChange([r1, c1, Math.max(r1, r2), Math.max(c1, c2)]);
  }
  const field = (which: keyof typeof names) => (
    <DebouncedInput<string>
      className="medium"
      testId={`selected-range-label-${which}`}
      aria-label={t(which === "start" ? "importer/first-cell" : "importer/last-cell")}
      value={names[which]}
      parse={(text) => text}
      onChange={(text) => change({ [which]: text })}
    />
  );
  return (
    <div className="data-range">
      {field("start")}
      {t("importer/to")}
      {field("end")}
    </div>
  );
};

/** Without a chart, that of a table. */
export const Preview: View<{ chart?: BuiltChart; colors?: readonly Color[] }> = ({ chart, colors }) => {
  const type = chart?.chartType ?? "table";
  // Doubles as the end of a text key. It is undefined without a chart and false when the chart can
  // be drawn; missing numbers are looked for first, so they are the reason given even if the size
  // would not fit either.
  const hindrance = chart && (!hasNumbers(chart) ? "no-numbers" : !fitsPreview(chart) && "no-preview");
  return (
    <div className="importer-preview" data-test-id="importer-preview">
      {chart && !hindrance ? (
        // The names of categories would be too small to read.
        <ChartPreview
          width={PREVIEW_WIDTH}
          chart={{ ...chart, colors, data: chart.data.map((row) => row.with(0, "■")) }}
        />
      ) : (
        <div className="importer-placeholder">
          <SvgIcon name={type === "table" ? type : `${type}-chart`} />
          <strong>{chartText(`chart/type-${type}`)}</strong>
          {hindrance && t(`importer/${hindrance}`)}
        </div>
      )}
    </div>
  );
};

/**
 * The options are the keys of the delimiters table in reverse, so the order in which that table is
 * written decides the order in the list.
 */
export const DelimiterField: View<{ value: Delimiter; onChange: (value: Delimiter) => void }> = ({
  value,
  onChange,
}) => (
  <Field
    className="delimiter-selector"
    label={
      <>
        {t("importer/delimiter")}
        <Tooltip label={t("importer/delimiter-hint")} placement="top">
          <SvgIcon name="info" size="small" />
        </Tooltip>
      </>
    }
  >
    <Select
      name="chart-data/delimiter"
      matchTriggerWidth
      triggerTestId="importer-delimiter"
      options={Object.keys(delimiters).toReversed() as Delimiter[]}
      selected={value}
      label={(name) => t(`importer/delimiter-${name}`)}
      onChange={onChange}
    />
  </Field>
);

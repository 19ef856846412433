// A chart's figures: in the workbook that makes them editable, and as the chart refers to them.
import { Archive, officeType, Part } from "app/import-export/pptx-exporter/archive";
import { declare, el, escapeXml, NAMESPACES, val, wrap } from "app/import-export/pptx-exporter/xml";
import { clamp } from "lib/number";
import { currencyOf, valueFormat } from "model/chart/format";
import { chartSeries } from "model/chart/layout";
import type { ChartBlock } from "model/types";

/**
 * The chart's references and the workbook are both made from this, which keeps the two in step.
 */
export interface ChartData {
  readonly categories: readonly string[];
  /** A value that can't be drawn leaves a gap. */
  readonly series: readonly { readonly name: string; readonly values: readonly (number | undefined)[] }[];
}

/**
 * Turns rows into columns: rows of [1, 2] and [3, 4] become the series [1, 3] and [2, 4]. The
 * first row decides how many series there are, so without rows there are none. A pie keeps only
 * its first.
 */
export function chartData(chart: ChartBlock): ChartData {
  const rows = chartSeries({ ...chart, piePercentages: false });
  const series = (rows[0]?.values ?? []).map((_, index) => ({
    name: chart.seriesNames?.[index] || `Series ${index + 1}`,
    values: rows.map(({ values }) => values[index]?.value),
  }));
  return {
    categories: rows.map(({ label }) => label.text),
    series: chart.chartType === "pie" ? series.slice(0, 1) : series,
  };
}

/**
 * Only of a chart with one column of values. A code is always written with comma and point, and shown with the reader's
 * own; it ends in "0", or a zero would have no label.
 */
export function numberFormat({ formats }: ChartBlock): string | undefined {
  const format = valueFormat(formats);
  if (formats?.length !== 2 || format.kind === "none") return undefined;
  const { kind, style = "with-thousand-sep", decimals = 0, multiplier } = format;
  if (!["with-thousand-sep", "without-thousand-sep", "short-form"].includes(style))
    throw new Error(`No matching clause: ${style}`);
  // Six groups and "##0" give room for 21 digits, such as "###,###,…,##0"; the zero makes sure
  // that a value below 1 still shows a digit.
  const groups = [...Array(6).fill("###"), "##0"].join(style === "with-thousand-sep" ? "," : "");
  const number = groups + (decimals >= 1 ? `.${"0".repeat(clamp(decimals, 1, 20))}` : "");
  // A bare percent sign multiplies by 100 when shown, a quoted one is mere text. So 0.45 needs the
  // bare sign, and 45 with a multiplier of 0.01 the quoted one; both read "45%".
  if (kind === "percentage") return number + (multiplier === 0.01 ? '"%"' : "%");
  // A quote within the symbol would end the quoted text too early, so quotes are taken out.
  function withUnit(code: string): string {
    if (kind !== "currency") return code;
    const { symbol, before } = currencyOf(format);
    const quoted = symbol.replaceAll('"', "");
    return before ? `"${quoted}"${code}` : `${code}" ${quoted}"`;
  }
  // The comma after the number divides by 1000: with one decimal, 2500 reads "2.5k". What is below
  // 1000 takes the second section and is written in full.
  return style === "short-form" ? `[>=1000]${withUnit(`${number},"k"`)};${withUnit(number)}` : withUnit(number);
}

/** 0 is "A", 26 "AA". */
function columnName(index: number): string {
  // There is no digit for zero, hence the minus 1: 27 gives "A" for 27 / 26 and "B" for the
  // remainder, so "AB".
  return (index >= 26 ? columnName(Math.floor(index / 26) - 1) : "") + String.fromCharCode(65 + (index % 26));
}

/**
 * Gives the cells and a copy of their values, which can be shown without opening the workbook.
 * Column 1 from row 2 with three values is "$B$2:$B$4". An undefined value has no point, but still
 * counts in `ptCount` and keeps the indices of those after it.
 */
function reference(kind: "str" | "num", column: number, firstRow: number, values: readonly unknown[]): string {
  const cell = (row: number) => `$${columnName(column)}$${row}`;
  const range = values.length > 1 ? `${cell(firstRow)}:${cell(firstRow + values.length - 1)}` : cell(firstRow);
  const points = values.map(
    (value, idx) => value !== undefined && el("c:pt", { idx }, wrap("c:v", escapeXml(String(value)))),
  );
  return wrap(
    `c:${kind}Ref`,
    wrap("c:f", `Sheet1!${range}`),
    wrap(`c:${kind}Cache`, kind === "num" && wrap("c:formatCode", "General"), val("c:ptCount", values.length), points),
  );
}

/**
 * The columns and rows must match the sheet of `workbookBytes`: categories in column A from row 2,
 * and series 0 in column B with its name in row 1.
 */
export function seriesReferences({ categories, series }: ChartData, index: number) {
  const { name, values = [] } = series[index] ?? {};
  return {
    name: wrap("c:tx", reference("str", index + 1, 1, [name])),
    figures: [wrap("c:cat", reference("str", 0, 2, categories)), wrap("c:val", reference("num", index + 1, 2, values))],
  };
}

/**
 * Strings stand in the cell itself, so no table of shared strings is needed. An undefined value
 * writes no cell; the others keep their place by their address.
 */
function rowXml(cells: readonly (string | number | undefined)[], index: number): string {
  const written = cells.map((value, column) => {
    const r = columnName(column) + (index + 1);
    if (typeof value === "string") return el("c", { r, t: "inlineStr" }, wrap("is", wrap("t", escapeXml(value))));
    return value !== undefined && el("c", { r }, wrap("v", String(value)));
  });
  return el("row", { r: index + 1 }, written);
}

export async function workbookBytes({ categories, series }: ChartData): Promise<Uint8Array> {
  const archive = new Archive();
  const [book, sheet] = [new Part("xl/workbook.xml"), new Part("xl/worksheets/sheet1.xml")];
  // The corner A1 stays empty, above the categories and left of the names.
  const rows = [
    [undefined, ...series.map(({ name }) => name)],
    ...categories.map((label, row) => [label, ...series.map(({ values }) => values[row])]),
  ];
  const xmlns = NAMESPACES.sheet;
  // `refer` has to come before the book is added, because `addPart` writes the relationships known
  // by then.
  const entry = el("sheet", { name: "Sheet1", sheetId: 1, "r:id": book.refer("worksheet", sheet.path) });
  archive.addPart(
    sheet,
    officeType("spreadsheetml.worksheet"),
    el("worksheet", { xmlns }, wrap("sheetData", rows.map(rowXml))),
  );
  archive.addPart(
    book,
    officeType("spreadsheetml.sheet.main"),
    el("workbook", { xmlns, ...declare("r") }, wrap("sheets", entry)),
  );
  archive.root.refer("officeDocument", book.path);
  return new Uint8Array(await new Blob([...archive.finish()]).arrayBuffer());
}

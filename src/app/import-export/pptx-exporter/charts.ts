/*
 * Writes a chart block as a native chart whose figures stay editable: a chart part, a workbook
 * with the same figures, and a frame that shows the chart. `exportChart` gathers what is needed in
 * a `Drawing`, and `plot` picks the writer for the chart type. The writers share `allSeries` for
 * the frame of a series and `labelSettings` for the labels. All but pies also get the two axes.
 * The format prescribes the order of child elements, so arguments can't be moved freely.
 */
import { officeType, Part } from "app/import-export/pptx-exporter/archive";
import {
  AXIS_IDS,
  axes,
  type Chart,
  formatCode,
  isHorizontal,
  labelText,
} from "app/import-export/pptx-exporter/chart-axes";
import {
  type ChartData,
  chartData,
  numberFormat,
  seriesReferences,
  workbookBytes,
} from "app/import-export/pptx-exporter/chart-data";
import type { ExportContext } from "app/import-export/pptx-exporter/context";
import {
  graphicFrame,
  NO_FILL,
  NO_OUTLINE,
  outline,
  pixelSize,
  solidFill,
} from "app/import-export/pptx-exporter/drawing";
import { type Content, declare, el, val, wrap } from "app/import-export/pptx-exporter/xml";
import { BLACK, contrastColor } from "lib/color";
import { clamp } from "lib/number";
import { chartTypeInfo, isArea, seriesColors, withChartDefaults } from "model/chart/core";
import { valueFormat } from "model/chart/format";
import type { ChartBlock, Color } from "model/types";

/**
 * Passed unchanged through all writers. `colors` is read by slice in a pie and by series in the
 * other charts.
 */
interface Drawing {
  readonly chart: Chart;
  readonly data: ChartData;
  readonly colors: readonly Color[];
  /** Of labels and of the scale. */
  readonly code: string | undefined;
  readonly context: ExportContext;
}

const painted = (color: Color, opacity?: number) => wrap("c:spPr", solidFill(color, opacity), NO_OUTLINE);

/**
 * `data` holds a pie's plain values, so for percentages the showing program is asked to work out
 * the shares itself; value and share are never both shown. `position` must be left out for rings
 * and areas, whose labels can't take one in this format.
 */
function labelSettings({ chart, code, context }: Drawing, position?: string, color?: Color): Content {
  const asShares =
    chart.chartType === "pie" && chart.piePercentages && valueFormat(chart.formats).kind === "percentage";
  const shown = {
    LegendKey: false,
    Val: chart.showValueLabels && !asShares,
    CatName: false,
    SerName: false,
    Percent: chart.showValueLabels && asShares,
    BubbleSize: false,
  };
  return [
    formatCode(asShares ? "0%" : code),
    wrap("c:spPr", NO_FILL, NO_OUTLINE),
    labelText(chart, "value-labels", context, { color }),
    position && val("c:dLblPos", position),
    Object.entries(shown).map(([name, isShown]) => val(`c:show${name}`, isShown)),
  ];
}

const valueLabels = (drawing: Drawing, position?: string, color?: Color) =>
  wrap("c:dLbls", labelSettings(drawing, position, color));

/** A ring has no place for labels but on itself. */
function ringLabels(drawing: Drawing): string {
  // Each slice has its own entry, as the label colour must stand out from that slice. The general
  // settings have to come after these entries.
  const each = drawing.colors.map((color, index) =>
    wrap("c:dLbl", val("c:idx", index), labelSettings(drawing, undefined, contrastColor(color))),
  );
  return wrap("c:dLbls", each, labelSettings(drawing));
}

/** `look` stands between a series' name and its figures, `last` after them. */
function allSeries({ data, colors }: Drawing, look: (color: Color, index: number) => Content, last?: Content): Content {
  // The index ties a series to its column in the workbook and to its colour; where there are fewer
  // colours than series, black steps in.
  return data.series.map((_, index) => {
    const { name, figures } = seriesReferences(data, index);
    return wrap(
      "c:ser",
      val("c:idx", index),
      val("c:order", index),
      name,
      look(colors[index] ?? BLACK, index),
      figures,
      last,
    );
  });
}

function barChart(drawing: Drawing): string {
  const { chart, data } = drawing;
  const { stacked } = chartTypeInfo(chart);
  const { width, height } = pixelSize(chart.frame);
  // The pixels for one category. There is at least one category here, since a chart without rows
  // has no series and isn't exported.
  const room = (isHorizontal(chart) ? height : width) / data.categories.length;
  // The gap is counted in bar widths, after the bars themselves are taken off. With 200 pixels for
  // a category, bars of 40 and two series side by side, 200 / 40 - 2 leaves 3, written as 300
  // percent. Stacked bars take up one width, which leaves 4. The result is held between 20 and
  // 500, the most that the format allows.
  const gap = room / Math.max(chart.barWidth, 1) - (stacked ? 1 : data.series.length);
  // Stacked bars need the full overlap of 100, or the pieces of a stack would stand side by side.
  return wrap(
    "c:barChart",
    val("c:barDir", isHorizontal(chart) ? "bar" : "col"),
    val("c:grouping", stacked ? "stacked" : "clustered"),
    val("c:varyColors", false),
    allSeries(drawing, (color) => [
      painted(color),
      val("c:invertIfNegative", false),
      stacked ? valueLabels(drawing, "ctr", contrastColor(color)) : valueLabels(drawing, "outEnd"),
    ]),
    val("c:gapWidth", clamp(gap * 100, 20, 500)),
    stacked && val("c:overlap", 100),
    AXIS_IDS,
  );
}

/** They have the colour of their line. The lowest of a category hangs from it, so that it doesn't meet those of the next. */
function lineLabels(drawing: Drawing, color: Color, seriesIndex: number): string {
  const { chart, data } = drawing;
  const own = chart.labelColor === "auto" ? color : undefined;
  // A gap counts as infinite and so is never the lowest, and a category with a single value has no
  // lowest at all. On a tie the first series wins: of 5, 3 and 3 the second label hangs.
  function isLowest(_: string, index: number): boolean {
    const values = data.series.map((series) => series.values[index] ?? Number.POSITIVE_INFINITY);
    return values.filter(Number.isFinite).length > 1 && values.indexOf(Math.min(...values)) === seriesIndex;
  }
  const lowest = chart.lineLabelPlacement === "above-below" ? data.categories.map(isLowest) : [];
  // Only the lowest points get an entry of their own, with "b" for below; the general settings
  // after them put all others on top.
  const below = lowest.map((is, index) => is && wrap("c:dLbl", val("c:idx", index), labelSettings(drawing, "b", own)));
  return wrap("c:dLbls", below, labelSettings(drawing, "t", own));
}

function lineChart(drawing: Drawing): string {
  const { lineWidth, showDots, dotRadius, smooth } = drawing.chart;
  // The format takes marker sizes from 2 to 72, hence the clamp. A size is written even when dots
  // are off, as the symbol alone hides them.
  const look = (color: Color, index: number) => [
    wrap("c:spPr", outline(0.5 * lineWidth, solidFill(color))),
    wrap(
      "c:marker",
      val("c:symbol", showDots ? "circle" : "none"),
      val("c:size", clamp(dotRadius, 2, 72)),
      painted(color),
    ),
    lineLabels(drawing, color, index),
  ];
  return wrap(
    "c:lineChart",
    val("c:grouping", "standard"),
    val("c:varyColors", false),
    allSeries(drawing, look, val("c:smooth", smooth)),
    val("c:marker", true),
    AXIS_IDS,
  );
}

function areaChart(drawing: Drawing): string {
  // The opacity concerns only the fill; labels get no position, since an area chart allows none.
  const series = allSeries(drawing, (color) => [painted(color, drawing.chart.areaOpacity), valueLabels(drawing)]);
  const grouping = chartTypeInfo(drawing.chart).stacked ? "stacked" : "standard";
  return wrap("c:areaChart", val("c:grouping", grouping), val("c:varyColors", false), series, AXIS_IDS);
}

function pieChart(drawing: Drawing): string {
  const { doughnut, holeSize, padAngle } = drawing.chart;
  // `padAngle` counts up to 1 and becomes a whole percentage of up to 10: 0.5 moves the slices out
  // by 5.
  const separation = val("c:explosion", Math.trunc(10 * clamp(padAngle, 0, 1)));
  const slices = drawing.colors.map((color, index) => wrap("c:dPt", val("c:idx", index), separation, painted(color)));
  // The hole is a whole percentage from 1 to 90, so a `holeSize` of 0.6 is written as 60. Only a
  // ring may have it.
  return wrap(
    doughnut ? "c:doughnutChart" : "c:pieChart",
    val("c:varyColors", true),
    allSeries(drawing, () => [separation, slices, doughnut ? ringLabels(drawing) : valueLabels(drawing, "outEnd")]),
    val("c:firstSliceAng", 0),
    doughnut && val("c:holeSize", Math.trunc(clamp(100 * holeSize, 1, 90))),
  );
}

function plot(drawing: Drawing): Content {
  const { chart, code, context } = drawing;
  if (chart.chartType === "pie") return pieChart(drawing);
  // Whatever is neither line nor area is drawn as bars.
  const draw = chart.chartType === "line" ? lineChart : isArea(chart) ? areaChart : barChart;
  return [draw(drawing), axes(chart, code, context)];
}

function legend({ chart, context }: Drawing): Content {
  const isPie = chart.chartType === "pie";
  // A pie has no category axis and its labels leave out the category name, so its legend also
  // appears when category labels are wanted.
  if (!chart.showLegend && !(isPie && chart.showCategoryLabels)) return undefined;
  const text = labelText(chart, "category-labels", context);
  return wrap("c:legend", val("c:legendPos", isPie ? "b" : "t"), val("c:overlay", false), text);
}

/**
 * Gives undefined for a chart without series, before any path is taken or relationship made, so
 * nothing of it is left in the archive.
 */
export async function exportChart(block: ChartBlock, context: ExportContext): Promise<string | undefined> {
  const { archive, theme } = context;
  const chart = withChartDefaults(block);
  const data = chartData(chart);
  if (data.series.length === 0) return undefined;
  const drawing = { chart, data, colors: seriesColors(chart, theme), code: numberFormat(chart), context };
  const ground = wrap("c:spPr", chart.background ? solidFill(chart.background) : NO_FILL, NO_OUTLINE);
  const content = wrap(
    "c:chart",
    val("c:autoTitleDeleted", true),
    wrap("c:plotArea", el("c:layout"), plot(drawing), ground),
    legend(drawing),
    val("c:plotVisOnly", true),
    val("c:dispBlanksAs", "gap"),
  );
  const part = new Part(archive.nextPath("ppt/charts/chart", "xml"));
  const workbook = archive.nextPath("ppt/embeddings/workbook", "xlsx");
  // This enters the chart among the relationships of `context.part`, so that part must be added to
  // the archive only afterwards.
  const link = el("c:chart", { ...declare("c"), "r:id": context.part.refer("chart", part.path) });
  // The workbook must be referred to before the chart part is added below, which writes the
  // relationships made so far.
  const source = el("c:externalData", { "r:id": part.refer("package", workbook) }, val("c:autoUpdate", false));
  const space = [val("c:roundedCorners", false), content, wrap("c:spPr", NO_FILL, NO_OUTLINE), source];
  archive.addPart(part, officeType("drawingml.chart"), el("c:chartSpace", declare("c", "a", "r"), space));
  archive.addBytes(workbook, await workbookBytes(data));
  return graphicFrame("Chart", chart.frame, context, link);
}

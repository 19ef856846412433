/*
 * Writes the two axes of a chart, along with the label text and number format that the chart's
 * other parts use too. `axes` gives the category axis and then the value axis; each names the
 * other by its id, and the chart element that uses them must list the same two ids. The format
 * prescribes the order of child elements, so the order of arguments in the `wrap` calls must stay.
 */
import type { ExportContext } from "app/import-export/pptx-exporter/context";
import { angle, NO_OUTLINE, outline, solidFill } from "app/import-export/pptx-exporter/drawing";
import { characterProperties, textBody } from "app/import-export/pptx-exporter/text";
import { type Content, el, val, wrap } from "app/import-export/pptx-exporter/xml";
import { type FilledChart, isArea, labelFont } from "model/chart/core";
import { BASE_FONT_SIZE } from "model/slide-size";
import type { ChartBlock, ChartLabelKind, Color } from "model/types";

export type Chart = FilledChart<ChartBlock>;

const [CATEGORY_AXIS, VALUE_AXIS] = [1001, 1002];
export const AXIS_IDS = [val("c:axId", CATEGORY_AXIS), val("c:axId", VALUE_AXIS)];
const LINE_POINTS = 0.5;
const GRID_OPACITY = 0.2;

export const isHorizontal = ({ chartType }: Chart) => chartType.endsWith("horizontal-bar");

/**
 * The paragraph holds no words: it only carries the default look for labels that the showing
 * program writes itself. A colour in `own` wins over that of the label font.
 */
export function labelText(
  chart: Chart,
  kind: ChartLabelKind,
  context: ExportContext,
  own: { readonly color?: Color; readonly rot?: number } = {},
): string {
  const { family, size, weight, style, color } = labelFont(chart, kind, context.theme);
  const look = {
    fontFamily: family,
    fontSize: size / BASE_FONT_SIZE,
    fontWeight: weight,
    fontStyle: style,
    textColor: own.color ?? color,
  };
  const paragraph = wrap("a:p", wrap("a:pPr", characterProperties("a:defRPr", look, context)), el("a:endParaRPr"));
  return textBody(el("a:bodyPr", { rot: own.rot }), paragraph, "c:txPr");
}

export const formatCode = (code: string | undefined) =>
  el("c:numFmt", { formatCode: code ?? "General", sourceLinked: false });

/**
 * `isShown` concerns only the line; ticks and labels are set apart from it. "low" keeps labels at
 * the edge of the plot even where values are negative, while "nextTo" keeps them beside their
 * axis.
 */
function axisLine(isShown: boolean | undefined, hasTicks: boolean | undefined, color: Color, labels = "low"): Content {
  return [
    val("c:majorTickMark", hasTicks ? "out" : "none"),
    val("c:minorTickMark", "none"),
    val("c:tickLblPos", labels),
    wrap("c:spPr", isShown ? outline(LINE_POINTS, solidFill(color)) : NO_OUTLINE),
  ];
}

function categoryAxis(chart: Chart, context: ExportContext): string {
  // Positive angles turn clockwise in this format, so the minus makes the labels rise to the
  // right.
  const rot = chart.categoryLabelMode === "rotate" ? -angle(45) : undefined;
  const color = chart.categoryAxisColor ?? context.theme.styles.chart.axisColor;
  return wrap(
    "c:catAx",
    val("c:axId", CATEGORY_AXIS),
    // Lying bars begin at the top, as they do on the slide.
    wrap("c:scaling", val("c:orientation", isHorizontal(chart) ? "maxMin" : "minMax")),
    val("c:delete", !chart.showCategoryLabels),
    val("c:axPos", isHorizontal(chart) ? "l" : "b"),
    axisLine(chart.showCategoryAxis, chart.showCategoryTicks, color),
    labelText(chart, "category-labels", context, { rot }),
    val("c:crossAx", VALUE_AXIS),
    val("c:crosses", "autoZero"),
  );
}

function valueAxis(chart: Chart, code: string | undefined, context: ExportContext): string {
  const color = chart.scaleAxisColor ?? context.theme.styles.chart.axisColor;
  // A missing, NaN or infinite limit is left out, and the showing program picks its own; 0 is a
  // real limit and is written.
  const limit = (name: string, value?: number) => Number.isFinite(value) && val(name, String(value));
  const grid = [solidFill(color, GRID_OPACITY), val("a:prstDash", chart.dashedGrid ? "dash" : "solid")];
  // The scale crosses at the last category. With lying bars the categories run from top to bottom,
  // so the last one is at the bottom, where the scale belongs; with upright ones it is at the
  // right.
  const isAtEnd = isHorizontal(chart) || chart.scalePosition === "right";
  return wrap(
    "c:valAx",
    val("c:axId", VALUE_AXIS),
    wrap("c:scaling", val("c:orientation", "minMax"), limit("c:max", chart.scaleMax), limit("c:min", chart.scaleMin)),
    val("c:delete", !chart.showScaleLabels),
    val("c:axPos", isHorizontal(chart) ? "b" : "l"),
    chart.showGrid && wrap("c:majorGridlines", wrap("c:spPr", outline(LINE_POINTS, grid))),
    formatCode(code),
    axisLine(chart.showScaleAxis, chart.showScaleTicks, color, "nextTo"),
    labelText(chart, "scale-labels", context, { color: chart["scale-labels/font-color"] ?? chart.scaleAxisColor }),
    val("c:crossAx", CATEGORY_AXIS),
    val("c:crosses", isAtEnd ? "max" : "autoZero"),
    val("c:crossBetween", isArea(chart) ? "midCat" : "between"),
  );
}

export function axes(chart: Chart, code: string | undefined, context: ExportContext): Content {
  return [categoryAxis(chart, context), valueAxis(chart, code, context)];
}

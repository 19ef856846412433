/*
 * What a chart block has beyond the common attributes, as a plain shape that `block` can spread.
 * Families of options that differ only in their names are generated by `labelFonts` and
 * `labelOption`. No rule ties an option to a `chartType`: a `holeSize` on a bar chart is valid.
 */
import { optional } from "lib/schema";
import { color, flag, fontStyle, number, text } from "model/specs/values";
import * as z from "zod/mini";

/**
 * `locale` and `currencyCode` pass as any text, so whoever formats the values can't count on a
 * known one.
 */
const valueFormat = z.object(
  optional({
    kind: z.enum(["number", "currency", "percentage", "none"]),
    decimals: number,
    style: z.enum(["with-thousand-sep", "without-thousand-sep", "short-form"]),
    locale: text,
    sourceLocale: text,
    currencyCode: text,
    multiplier: number,
  }),
);

const labelFont = { family: text, size: number, color, weight: number, style: fontStyle };
/**
 * Three kinds of label times five font attributes give 15 keys, such as "value-labels/font-size".
 * The type `object` hides them from TypeScript: they are checked at run time, but the inferred
 * type of `chartAttributes` doesn't list them.
 */
const labelFonts: object = Object.fromEntries(
  ["value-labels", "category-labels", "scale-labels"].flatMap((labels) =>
    Object.entries(labelFont).map(([name, type]) => [`${labels}/font-${name}`, z.optional(type)]),
  ),
);

/**
 * `labelOption("hide")` takes "hide" or "none", not true or false.
 */
const labelOption = <const On extends string>(on: On) => z.enum([on, "none"]);

/**
 * The cells of `data` are texts, figures included: "12" passes, 12 fails. `margin` needs exactly
 * four numbers.
 */
export const chartAttributes = {
  chartType: z.enum([
    "bar",
    "horizontal-bar",
    "stack-bar",
    "stack-horizontal-bar",
    "line",
    "area",
    "stack-area",
    "pie",
  ]),
  data: z.array(z.array(text)),
  ...labelFonts,
  ...optional({
    seriesNames: z.array(text),
    formats: z.array(valueFormat),
    colors: z.array(color),
    categoryMeta: z.array(z.unknown()),
    background: color,
    margin: z.tuple([number, number, number, number]),
    svgString: text,
    smooth: flag,
    showDots: flag,
    dotRadius: number,
    lineWidth: number,
    barWidth: number,
    cornerRadius: number,
    areaOpacity: number,
    gradientEndOpacity: number,
    doughnut: flag,
    holeSize: number,
    padAngle: number,
    pieCornerRadius: number,
    piePercentages: flag,
    labelPositioning: z.enum(["callout", "radial"]),
    showValueLabels: flag,
    showCategoryLabels: flag,
    showLegend: flag,
    categoryLabelMode: z.enum(["auto", "rotate", "hide"]),
    scaleMin: number,
    scaleMax: number,
    scaleSteps: number,
    scalePosition: z.enum(["left", "right"]),
    showScaleLabels: flag,
    showScaleAxis: flag,
    showScaleTicks: flag,
    showGrid: flag,
    dashedGrid: flag,
    showCategoryAxis: flag,
    showCategoryTicks: flag,
    scaleAxisColor: color,
    categoryAxisColor: color,
    lineLabelPlacement: labelOption("above-below"),
    labelStroke: labelOption("background"),
    labelStacking: labelOption("stack"),
    labelOverflow: labelOption("hide"),
    labelPosition: labelOption("center"),
    labelSegmentStroke: labelOption("segment"),
    labelColor: labelOption("auto"),
  }),
};

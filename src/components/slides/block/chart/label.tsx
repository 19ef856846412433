/*
 * Draws one piece of chart text, possibly of several lines, beside or around a point. The side is
 * given for the upright chart and translated to the side seen on the slide, which then settles
 * both the text anchor and how many lines go above the point.
 */
import type { PreparedChart } from "components/slides/block/chart/types";
import { classes } from "headless/attributes";
import { toCss } from "lib/color";
import { chartTypeInfo, labelFont } from "model/chart/core";
import { LINE_HEIGHT } from "model/chart/layout";
import { fontFamilyCss } from "model/theme/core";
import type { ChartLabelKind, Color } from "model/types";
import type { View } from "views";

/** Where a label lies from its point, in the upright chart. */
export type LabelSide = "above" | "below" | "left" | "right" | "around";

/** A horizontal chart is the upright one turned clockwise. */
const TURNED: Readonly<Record<LabelSide, LabelSide>> = {
  above: "right",
  right: "below",
  below: "left",
  left: "above",
  around: "around",
};

const CLASSES: Readonly<Record<ChartLabelKind, string>> = {
  "category-labels": "chart-category-label",
  "scale-labels": "chart-scale-label",
  "value-labels": "chart-value-label",
};

interface LabelProps {
  readonly chart: PreparedChart;
  readonly kind: ChartLabelKind;
  readonly text: string;
  /**
   * In the coordinates of the surrounding group, before any turn of the label itself.
   */
  readonly x: number;
  readonly y: number;
  readonly side: LabelSide;
  /** Of the chart's font size. */
  readonly scale?: number;
  /**
   * Has no effect on the angle in a horizontal chart, where the label is turned back by 90 degrees
   * instead.
   */
  readonly slanted?: boolean;
  /**
   * Adds a class name only; the place of the label comes from `side`.
   */
  readonly negative?: boolean;
  readonly color?: Color;
  /**
   * An outline painted behind the letters, so it does not eat into them.
   */
  readonly stroke?: Color;
}

export const Label: View<LabelProps> = (props) => {
  const { chart, kind, text, x, y, side, scale = 1, slanted, negative, color, stroke } = props;
  const font = labelFont(chart, kind, chart.theme);
  const { horizontal } = chartTypeInfo(chart);
  const seen = horizontal ? TURNED[side] : side;
  // The surrounding group is turned by 90 degrees, and this undoes it for the text. The rotation
  // follows the translation, so the label turns about its own point.
  const turn = horizontal ? " rotate(-90)" : slanted ? " rotate(-45)" : "";
  const lines = text.split("\n");
  // Counted in lines: three lines have their centres at -2.5, -1.5 and -0.5 when above, at 0.5,
  // 1.5 and 2.5 when below, and at -1, 0 and 1 otherwise.
  const linesAbove = seen === "above" ? lines.length : seen === "below" ? 0 : lines.length / 2;
  return (
    <g
      className={classes(CLASSES[kind], turn && "rotate", negative && "negative", stroke && "stroke")}
      transform={`translate(${x} ${y})${turn}`}
    >
      <text
        textAnchor={seen === "left" ? "end" : seen === "right" ? "start" : "middle"}
        dominantBaseline="central"
        style={{
          fontFamily: fontFamilyCss(font.family),
          fontSize: font.size * scale,
          fontWeight: font.weight,
          fontStyle: font.style,
          fill: toCss(color ?? font.color),
          ...(stroke && { stroke: toCss(stroke), strokeWidth: 4, strokeLinejoin: "round", paintOrder: "stroke" }),
        }}
      >
        {lines.map((line, index) => (
          <tspan key={index} x={0} y={(index + 0.5 - linesAbove) * font.size * scale * LINE_HEIGHT}>
            {line}
          </tspan>
        ))}
      </text>
    </g>
  );
};

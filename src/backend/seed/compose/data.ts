import { type Box, type Draft, type Extras, type Hex, rgb } from "backend/seed/compose/draft";
import { richText } from "backend/seed/compose/markup";
import { BLACK } from "lib/color";
import { type Point, REFERENCE_HEIGHT, REFERENCE_WIDTH } from "lib/geometry";
import { sum } from "lib/number";
import { labelArrangement } from "model/chart/core";
import { getColorPalette } from "model/chart/palettes";
import { BASE_FONT_SIZE, pixelFrame } from "model/slide-size";
import type { CellKey, CellStyle, ChartType, Color } from "model/types";

interface Figures {
  readonly categories: readonly string[];
  /** By the series' name. A gap is undefined. */
  readonly series: Readonly<Record<string, readonly (number | undefined)[]>>;
  /** Not given: the style's. */
  readonly colors?: readonly Hex[];
}

/** For a chart whose values stand at its bars. */
export const withoutScale = { showGrid: false, showScaleLabels: false, showCategoryAxis: false };

/** For stacks that show one value each. */
export const aboveBars = { labelPosition: "none", labelOverflow: "none" } as const;

/** For a chart that is read by its scale and its legend. */
export const withLegend = { showValueLabels: false, showLegend: true };

export function labelSizes(values: number, categories: number): Extras<"chart"> {
  return {
    "value-labels/font-size": values / BASE_FONT_SIZE,
    "category-labels/font-size": categories / BASE_FONT_SIZE,
  };
}

const MOST_SERIES = 8;

/** The design's own, and others for the series that somebody adds. */
function withOthers(colors: readonly Color[]): readonly Color[] {
  const [first = BLACK] = colors;
  const others = getColorPalette(first, "varied")?.colors.slice(1) ?? [];
  return [...colors, ...others].slice(0, MOST_SERIES);
}

export function chart(chartType: ChartType, box: Box, figures: Figures, extras?: Extras<"chart">): Draft<"chart"> {
  const columns = Object.values(figures.series);
  return {
    type: "chart",
    chartType,
    frame: pixelFrame(...box),
    data: figures.categories.map((category, row) => [category, ...columns.map((column) => String(column[row] ?? ""))]),
    seriesNames: Object.keys(figures.series),
    colors: figures.colors && withOthers(figures.colors.map(rgb)),
    "value-labels/font-weight": 700,
    ...labelArrangement(chartType),
    ...extras,
  };
}

interface TableLayout extends Extras<"table"> {
  /** px */
  readonly columns: readonly number[];
  readonly rowHeight: number;
  /** The columns from this one on hold figures, and stand flush right. */
  readonly figuresFrom?: number;
  /** The row that the slide is about. */
  readonly marked?: { readonly row: number; readonly fill: Hex; readonly color: Hex };
}

const BORDER = 2;

/** The first row is the header. */
export function table([left, top]: Point, layout: TableLayout, rows: readonly (readonly string[])[]): Draft<"table"> {
  const { columns, rowHeight, figuresFrom = columns.length, marked, ...extras } = layout;
  const mark = marked && { background: rgb(marked.fill), textColor: rgb(marked.color), fontWeight: 700 };
  const cellStyles: Record<CellKey, CellStyle> = {};
  for (const row of rows.keys()) {
    for (const column of columns.keys()) {
      const own: CellStyle = { ...(column >= figuresFrom && { textAlign: "right" }), ...(row === marked?.row && mark) };
      if (Object.keys(own).length > 0) cellStyles[`${row},${column}`] = own;
    }
  }
  const heights = rows.map(() => rowHeight);
  const withBorders = (lengths: readonly number[]) => sum(lengths) + (lengths.length + 1) * BORDER;
  return {
    type: "table",
    frame: pixelFrame(left, top, withBorders(columns), withBorders(heights)),
    sizes: {
      columns: columns.map((width) => width / REFERENCE_WIDTH),
      rows: heights.map((height) => height / REFERENCE_HEIGHT),
    },
    cells: rows.map((cells) => cells.map((cell) => cell && richText(cell))),
    cellStyles,
    header: true,
    headerFontWeight: 700,
    alternateRows: true,
    verticalAlign: "center",
    padding: 0.6,
    ...extras,
  };
}

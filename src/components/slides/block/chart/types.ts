import type { ChartAttributes, FilledChart } from "model/chart/core";
import type { ChartCell } from "model/chart/format";
import type { ChartCategory, LabelSizes, Measure, Sides } from "model/chart/layout";
import type { SlideBackground } from "model/theme/core";
import type { Color, ResolvedTheme } from "model/types";
import type { Children, Style } from "views";

/** A stretch of a line that is drawn differently, dashed for instance. */
export interface LineStyleRange {
  /** Absent: every series. */
  readonly series?: number;
  /** A category; negative: from the end. */
  readonly start: number;
  /** In categories; absent: to the end. */
  readonly span?: number;
  readonly style: Style;
}

export interface ChartDrawing extends ChartAttributes {
  /** px of the reference slide */
  readonly width: number;
  readonly height: number;
  /** Drawn px for each of them, 1 */
  readonly scale?: number;
  readonly opacity?: number;
  /** Absent: the default theme. */
  readonly theme?: ResolvedTheme;
  readonly slideBackground?: SlideBackground;
  /** Absent: measured. */
  readonly labels?: LabelSizes;
  readonly lineStyleRanges?: readonly LineStyleRange[];
  /** These make it react to the pointer. */
  readonly tooltip?: (category: ChartCategory, value: ChartCell) => Children;
  readonly onHover?: (category: ChartCategory, value: ChartCell) => void;
  readonly onLeave?: () => void;
}

/** A drawing with its gaps filled and its data read. */
export interface PreparedChart extends FilledChart<ChartDrawing> {
  readonly theme: ResolvedTheme;
  readonly margin: Sides;
  readonly categories: readonly ChartCategory[];
  readonly seriesColors: readonly Color[];
  /** Behind the labels. */
  readonly backdrop: Color;
  readonly textColor: Color;
  readonly measure: Measure;
}

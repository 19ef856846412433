import type { ChartAttributes, FilledChart } from "model/chart/core";
import type { ChartCategory, Measure, Sides } from "model/chart/layout";
import type { SlideBackground } from "model/theme/core";
import type { Color, ResolvedTheme } from "model/types";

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

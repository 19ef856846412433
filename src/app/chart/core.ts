import type { BlockBase, ChartBlock, Color, ResolvedTheme } from "app/entities/types";
import { getColorPalette, lightnessRange } from "color";

/** A chart apart from its place on a slide. */
export type ChartAttributes = Omit<ChartBlock, keyof BlockBase | "type">;

/** The eight behind the classes "chart-fill-1" to "-8". */
export function themeChartColors(theme: ResolvedTheme): readonly Color[] {
  const { color, palette } = theme.styles.chart;
  const colors = getColorPalette(color, palette)?.colors ?? lightnessRange(color);
  return Array.from({ length: 8 }, (_, index) => colors[index % colors.length] ?? color);
}

// A column or line in the colour of what its chart stands on can't be seen.
import type { Place } from "app/text/styles/following";
import { asGiven, isGiven } from "app/text/styles/grounds";
import { contrast, contrastColor, isFaint } from "lib/color";
import { isEqual } from "lib/equal";
import { themeChartColors } from "model/chart/core";
import type { ChartBlock, Color, ResolvedTheme } from "model/types";

/** Pale ones are mostly meant so. */
const LEAST_SEEN = 1.3;

const isHidden = (color: Color, ground: Color) => contrast(color, ground) < LEAST_SEEN;

const isGivenSeries = (color: Color, theme: ResolvedTheme) =>
  isGiven(color, theme) || themeChartColors(theme).some((one) => isEqual(asGiven(one), color));

/** Those that can't be told from the ground get others of the style; once they can be seen there again, its usual ones. */
export function seriesOn(
  { colors }: ChartBlock,
  was: Place | undefined,
  { theme, ground }: Required<Place>,
): ChartBlock["colors"] {
  const usual = themeChartColors(theme);
  const before = colors?.length ? colors : usual;
  const chosen = before.map((color, index) =>
    was && isGivenSeries(color, was.theme) ? (usual[index % usual.length] ?? color) : color,
  );
  const isLost = (color: Color) => isHidden(color, ground) && !(was?.ground && isHidden(color, was.ground));
  const free = usual.filter((color) => !isFaint(color, ground) && !chosen.some((one) => isEqual(one, color)));
  const seen = chosen.map((color) => (isLost(color) ? asGiven(free.shift() ?? contrastColor(ground)) : color));
  if (isEqual(seen, before)) return colors;
  return isEqual(seen, usual) ? undefined : seen;
}

// A column or line in the colour of what its chart stands on can't be seen.
import type { Place } from "app/text/styles/following";
import { asGiven, isGiven } from "app/text/styles/grounds";
import { contrast, contrastColor, isFaint } from "lib/color";
import { isEqual } from "lib/equal";
import { seriesColors, themeChartColors } from "model/chart/core";
import type { ChartBlock, Color, ResolvedTheme } from "model/types";

/** A style's own pale ones are mostly meant so on its own ground. On another nobody has looked at them. */
const least = { atHome: 1.3, elsewhere: 1.6 };

function isHidden(color: Color, { ground, home, theme }: Place): boolean {
  const isAtHome = isEqual(ground, home) && themeChartColors(theme).some((one) => isEqual(one, color));
  return ground !== undefined && contrast(color, ground) < (isAtHome ? least.atHome : least.elsewhere);
}

const isGivenSeries = (color: Color, theme: ResolvedTheme) =>
  isGiven(color, theme) || themeChartColors(theme).some((one) => isEqual(asGiven(one), color));

/** Some were replaced for an earlier ground, and the others are the style's: nobody has chosen any. */
function areStyled(colors: readonly Color[], theme: ResolvedTheme): boolean {
  const usual = themeChartColors(theme);
  return colors.every((color, index) => isGivenSeries(color, theme) || isEqual(color, usual[index]));
}

/** Those that can't be told from the ground get others of the style; once they can be seen there again, its usual ones. */
export function seriesOn(chart: ChartBlock, was: Place | undefined, now: Required<Place>): ChartBlock["colors"] {
  const { colors } = chart;
  const { theme, ground } = now;
  const usual = themeChartColors(theme);
  const before = colors?.length ? colors : usual;
  const isStyled = was && areStyled(before, was.theme);
  const chosen = before.map((color, index) =>
    was && (isStyled || isGivenSeries(color, was.theme)) ? (usual[index] ?? color) : color,
  );
  // A chart that has all from the style goes on doing so where only colours beyond its series are lost.
  const looked = colors ? before.length : seriesColors(chart, theme).length;
  // What somebody has put on its like is meant so.
  const isMeant = (color: Color) => !isStyled && colors && was && isHidden(color, was);
  const isLost = (color: Color, index: number) => index < looked && isHidden(color, now) && !isMeant(color);
  const free = usual.filter((color) => !isFaint(color, ground) && !chosen.some((one) => isEqual(one, color)));
  const seen = chosen.map((color, index) =>
    isLost(color, index) ? asGiven(free.shift() ?? contrastColor(ground)) : color,
  );
  if (isEqual(seen, before)) return colors;
  return isEqual(seen, usual) ? undefined : seen;
}

// Some attributes contradict the document unless others change with them.
import type { BlockAttributes } from "app/editor/operations/attributes";
import { styleAttributes } from "app/editor/operations/marks";
import { frameAsBefore } from "app/editor/operations/pie-room";
import { fontVariants } from "app/slides/fonts/variants";
import {
  hasNarrowBars,
  labelArrangement,
  labelsForNarrower,
  newChartBlock,
  relayout,
  seriesCount,
  withChartDefaults,
} from "model/chart/core";
import { defaultOverlay, defaultShadow, recordingPresets } from "model/presets";
import { blockTypes } from "model/specs/blocks";
import { blockStyle } from "model/theme/core";
import type { Block, ChartBlock, ChartType, FontFamily, FontFamilyName, ResolvedTheme } from "model/types";

/**
 * What the rules need beyond the block itself. `family` may find nothing for a name, and then the
 * weight stays as it is.
 */
export interface Surroundings {
  readonly theme: ResolvedTheme;
  readonly family: (name: FontFamilyName) => FontFamily | undefined;
}

/** Those that the block's type knows. */
export function attributesFor(block: Block, attributes: BlockAttributes): BlockAttributes {
  // Only the key is looked up, so an attribute given as undefined passes and can still take its
  // value away. A table refuses the value "justify" under whichever key it comes.
  const isKnown = ([key, value]: readonly [string, unknown]) =>
    key in blockTypes[block.type].shape && !(block.type === "table" && value === "justify");
  return Object.fromEntries(Object.entries(attributes).filter(isKnown));
}

/**
 * The family needs at least one variant, as the reduction has no start value. On a tie the earlier
 * variant stays: for 550 between 400 and 700, in that order, it is 400.
 */
export function nearestWeight(family: FontFamily, weight: number): number {
  const weights = fontVariants(family).map((variant) => variant.weight);
  return weights.reduce((best, one) => (Math.abs(one - weight) < Math.abs(best - weight) ? one : best));
}

/**
 * Gives a weight only if the new family lacks the present one: 600 becomes 700 where there are
 * just 400 and 700. Otherwise the result is empty, so that a weight coming from the theme isn't
 * written into the block.
 */
function weightFor(block: Block, name: FontFamilyName, { theme, family }: Surroundings): BlockAttributes {
  const chosen = family(name);
  const weight = ("fontWeight" in block && block.fontWeight) || (blockStyle(theme, block).fontWeight ?? 400);
  const fontWeight = chosen ? nearestWeight(chosen, weight) : weight;
  return fontWeight === weight ? {} : { fontWeight };
}

/** Its names stand beside its slices, and need no legend; its values have room that narrow bars didn't give them. */
const labelsOfPie = (chart: ChartBlock): Partial<ChartBlock> => ({
  ...(chart.showLegend && chart.showCategoryLabels !== false && { showLegend: undefined }),
  ...(hasNarrowBars(chart) && { showValueLabels: undefined }),
});

/** Those that a pie has in its legend alone stand at the axis of other charts, whose legend tells several series apart. */
function namesOutsidePie(chart: ChartBlock): Partial<ChartBlock> {
  const isNamedByLegend = chart.showLegend && chart.showCategoryLabels === false;
  // The second spread wins over the first: with several series the legend comes back as true, with
  // a single one it goes.
  return {
    ...(isNamedByLegend && { showLegend: undefined, showCategoryLabels: undefined }),
    ...(seriesCount(chart) > 1 && chart.showLegend !== false && { showLegend: true }),
  };
}

/** A pie is square and has its labels around it; the other charts have theirs inside their frame. */
function forChartType(chart: ChartBlock, chartType: ChartType, theme: ResolvedTheme): Partial<ChartBlock> {
  const { labelStroke, labelColor, margin } = newChartBlock(chartType, chart.data);
  // An arrangement that the chart already has a key for is kept; only the gaps are filled from the
  // new type.
  const arrangement = Object.entries(labelArrangement(chartType)).filter(([name]) => !(name in chart));
  const labels = {
    ...Object.fromEntries(arrangement),
    labelStroke,
    labelColor: chart["value-labels/font-color"] ? undefined : labelColor,
    ...labelsForNarrower(chart, { chartType }),
  };
  // From bars to lines, say, both sides are false: margin, frame and legend stay untouched.
  if ((chartType === "pie") === (chart.chartType === "pie")) return labels;
  const names = chartType === "pie" ? labelsOfPie(chart) : namesOutsidePie(chart);
  return { ...labels, ...names, margin, frame: frameAsBefore(chart, theme) };
}

/**
 * `chart` is still the one before the change, which the comparison of types and the ratio of
 * opacities depend on.
 */
function chartCompanions(chart: ChartBlock, given: BlockAttributes, theme: ResolvedTheme): Partial<ChartBlock> {
  const { areaOpacity, gradientEndOpacity } = withChartDefaults(chart);
  // The end of the gradient keeps its ratio to the area: from 0.8 and 0.2, a new opacity of 0.4
  // gives 0.1. If either was zero or unset, the ratio is 0.4, so 0.5 gives 0.2.
  return {
    ...(given.chartType && given.chartType !== chart.chartType && forChartType(chart, given.chartType, theme)),
    ...(given["value-labels/font-color"] && { labelColor: undefined }),
    ...(given.labelColor === "auto" && { "value-labels/font-color": undefined }),
    ...(given.areaOpacity !== undefined && {
      gradientEndOpacity:
        given.areaOpacity * (areaOpacity && gradientEndOpacity ? gradientEndOpacity / areaOpacity : 0.4),
    }),
  };
}

/** Another text style is meant to be seen, but the colour was chosen for what lies behind the text. */
const AFTER_NEW_STYLE = Object.fromEntries(
  styleAttributes.filter((name) => name !== "textColor").map((name) => [name, undefined]),
);

function companionsOf(block: Block, given: BlockAttributes, surroundings: Surroundings): object {
  if (block.type === "chart") return chartCompanions(block, given, surroundings.theme);
  const preset = block.type === "clip" && Object.entries(recordingPresets).find(([name]) => name === given.preset)?.[1];
  const isOverlaid = given.overlayColor || given.overlayOpacity !== undefined;
  // Giving one of the two writes the other as well, from the block or else from the defaults.
  const { overlayColor, overlayOpacity } = { ...defaultOverlay, ...block };
  // A condition that fails spreads nothing, while undefined marks what `withCompanions` takes
  // away. The weight comes after the new style's clearing, so it survives when style and family
  // change together. What an embed knows of its page goes only when the address really differs.
  return {
    ...(given.fillColor && block.type === "shape" && { fillGradient: undefined }),
    ...(given.fillGradient && { fillColor: undefined }),
    ...(isOverlaid && { overlayColor, overlayOpacity }),
    ...(block.type === "text" && given.textStyle && given.textStyle !== block.textStyle && AFTER_NEW_STYLE),
    ...(given.fontFamily && weightFor(block, given.fontFamily, surroundings)),
    ...(preset && { borderRadius: undefined, ...preset }),
    ...(block.type === "embed" &&
      given.url !== undefined &&
      given.url !== block.url && {
        title: undefined,
        iconUrl: undefined,
        forbidsFraming: undefined,
        thumbnails: undefined,
        aspectRatio: undefined,
      }),
  };
}

/** The block with these attributes and those that follow from them; one given as undefined is taken away. */
export function withCompanions<Target extends Block>(
  block: Target,
  given: BlockAttributes,
  surroundings: Surroundings,
): Target {
  // A partial shadow is filled up from the block's own, then from the defaults. One given as
  // undefined skips this and is removed below.
  const shadow = given.shadow && { shadow: { ...defaultShadow, ...block.shadow, ...given.shadow } };
  const base = block.type === "chart" ? relayout(block) : block;
  // Later spreads win: a weight given along with a family beats the nearest one, and a font size
  // given with a new text style isn't cleared.
  const merged = { ...base, ...companionsOf(block, given, surroundings), ...given, ...shadow };
  // The keys themselves must go, since `forChartType` asks with `in` whether a chart has an
  // attribute.
  return Object.fromEntries(Object.entries(merged).filter(([, value]) => value !== undefined)) as unknown as Target;
}

/*
 * Breaks the legend into rows and draws them as HTML. The layout works in pixels of the reference
 * slide and measures names in em, so the same widths serve for each font size it tries. The view
 * multiplies the result by the chart's scale and hands the same spacings to the style sheet.
 */
import type { PreparedChart } from "components/slides/block/chart/types";
import { toCss } from "lib/color";
import { sum } from "lib/number";
import { labelFont, seriesCount, themeIndex } from "model/chart/core";
import { LINE_HEIGHT } from "model/chart/layout";
import { fontFamilyCss } from "model/theme/core";
import type { View } from "views";

// In em of the legend's font.
const BULLET = 0.6;
/**
 * These spacings are used both for the row breaks and as CSS variables, so the two agree.
 */
const BULLET_GAP = 0.4;
const ENTRY_GAP = 1.1;
const ROW_HEIGHT = LINE_HEIGHT + 0.2;
const ROOM_BELOW = 0.6;
/** Of the chart's height; a longer legend is set smaller. */
const LARGEST_SHARE = 0.3;

export interface LegendLayout {
  /**
   * `series` is the index of the entry's colour.
   */
  readonly rows: readonly (readonly { readonly name: string; readonly series: number }[])[];
  /** px of the reference slide */
  readonly fontSize: number;
  readonly height: number;
}

/** Of a pie, its slices. */
function legendNames(chart: PreparedChart): readonly string[] {
  if (chart.chartType !== "pie") return (chart.seriesNames ?? []).slice(0, seriesCount(chart));
  // A category whose first value is not a number gets no entry.
  return chart.categories.flatMap(({ label, values }) => (values[0]?.type === "number" ? label.text : []));
}

/** The rows are settled here, not by the browser, so that the plot knows how much room is left for it. */
export function layoutLegend(chart: PreparedChart): LegendLayout | undefined {
  const names = chart.showLegend ? legendNames(chart) : [];
  // Entries are numbered before blank names are dropped, so the rest keep their colours: of "A", "
  // " and "C", the last is still 2.
  const entries = names.map((name, series) => ({ name: String(name).trim(), series })).filter(({ name }) => name);
  if (entries.length === 0) return undefined;
  const { size } = labelFont(chart, "category-labels", chart.theme);
  // A name 60 px wide at a size of 30 takes 2 em, and 4.1 em with its bullet and gaps.
  const emsOf = ({ name }: { name: string }) =>
    chart.measure(name, "category-labels")[0] / size + BULLET + BULLET_GAP + ENTRY_GAP;

  function at(fontSize: number): LegendLayout {
    const rows: (typeof entries)[] = [];
    for (const entry of entries) {
      const row = rows.at(-1);
      // The last entry in a row needs no gap after it. With 20 em of room, five entries of 4.1 em
      // fit, as they take 19.4; a sixth opens a new row. A name too long for the width still gets
      // a row of its own.
      if (row && sum([...row, entry].map(emsOf)) - ENTRY_GAP <= chart.width / fontSize) row.push(entry);
      else rows.push([entry]);
    }
    const height = (rows.length * ROW_HEIGHT + ROOM_BELOW) * fontSize;
    // A smaller font makes rows lower and lets more entries into each. The search ends at a size
    // of 1 px or less, even if the legend is still too high.
    return height > chart.height * LARGEST_SHARE && fontSize > 1 ? at(fontSize * 0.85) : { rows, fontSize, height };
  }
  return at(size);
}

export const ChartLegend: View<{ chart: PreparedChart; legend: LegendLayout }> = ({ chart, legend }) => {
  const { scale = 1, opacity } = chart;
  const font = labelFont(chart, "category-labels", chart.theme);
  const style = {
    height: legend.height * scale,
    opacity,
    color: toCss(font.color),
    fontFamily: fontFamilyCss(font.family),
    fontSize: legend.fontSize * scale,
    fontStyle: font.style,
    fontWeight: font.weight,
    lineHeight: ROW_HEIGHT,
    "--bullet": `${BULLET}em`,
    "--bullet-gap": `${BULLET_GAP}em`,
    "--entry-gap": `${ENTRY_GAP}em`,
  };
  return (
    <div className="chart-legend chart-label" style={style}>
      {legend.rows.map((row) => (
        <ul key={row[0]?.series} className="horizontal">
          {row.map(({ name, series }) => (
            <li key={series}>
              <span
                className={`bullet-dot bullet-color-${themeIndex(series)}`}
                style={{ background: toCss(chart.seriesColors[series]) }}
              />
              <span className="series-name">{name}</span>
            </li>
          ))}
        </ul>
      ))}
    </div>
  );
};

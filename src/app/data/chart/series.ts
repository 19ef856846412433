// A chart's columns go with their names, formats and colours.
import { t } from "app/data/chart/texts";
import { type ChartAttributes, labelsForNarrower, seriesCount } from "model/chart/core";
import { readValue, valueFormat } from "model/chart/format";
import { areShares, dataInNotation } from "model/chart/notation";
import type { ValueFormat } from "model/types";

type Changes = Partial<ChartAttributes>;

export const seriesName = (series: number): string => t("chart/series", { number: series + 1 });

/** One for each series, given or not. */
export function namesOf(chart: Pick<ChartAttributes, "data" | "seriesNames">): readonly string[] {
  return Array.from({ length: seriesCount(chart) }, (_, series) => chart.seriesNames?.[series] ?? seriesName(series));
}

/** The second format governs all values. */
export function withFormat({ formats = [] }: Pick<ChartAttributes, "formats">, changes: ValueFormat): Changes {
  const [categories = {}, values, ...others] = formats;
  return { formats: [categories, { ...values, ...changes }, ...others] };
}

/** Whoever has written 71 means 71 per cent, and not 71 times the whole. */
export function withKind(chart: ChartAttributes, kind: ValueFormat["kind"]): Changes {
  const format = valueFormat(chart.formats);
  const values = chart.data.flatMap((row) => row.slice(1).map((text) => readValue(text, format) || 1));
  const isChosen = chart.formats?.[1]?.multiplier !== undefined;
  const inHundreds = values.every((value) => Math.abs(value) >= 1) && values.some((value) => Math.abs(value) > 1);
  return withFormat(chart, { kind, ...(kind === "percentage" && !isChosen && inHundreds && { multiplier: 0.01 }) });
}

const MOST_DECIMALS = 4;

function decimalsOf(data: ChartAttributes["data"], format: ValueFormat): number {
  const values = data.flatMap((row) => row.slice(1).map((text) => readValue(text, format) ?? 0));
  const digits = values.map((value) => String(value).split(".")[1]?.length ?? 0);
  return Math.min(MOST_DECIMALS, Math.max(0, ...digits));
}

/** Values show as they are written, unless somebody has chosen to round what was there. */
function withDecimals(chart: Pick<ChartAttributes, "formats">, before: number, needed: number): Changes {
  const { kind, style, decimals = 0 } = valueFormat(chart.formats);
  const isRounded = kind === "percentage" || style === "short-form" || before > decimals;
  const hasOnlyWhole = needed === 0 && before === decimals && decimals > 0;
  const isOther = needed > decimals || hasOnlyWhole;
  return isOther && !isRounded ? withFormat(chart, { decimals: needed }) : {};
}

export function withTyped(chart: ChartAttributes, data: ChartAttributes["data"]): Changes {
  const format = valueFormat(chart.formats);
  const needed = decimalsOf(data, format);
  const typed = { data, ...labelsForNarrower(chart, { data }) };
  if (format.kind === "number" && areShares(data) && !areShares(chart.data))
    return { ...typed, ...withFormat(chart, { kind: "percentage", multiplier: 0.01, decimals: needed }) };
  return { ...typed, ...withDecimals(chart, decimalsOf(chart.data, format), needed) };
}

/** Values keep what they mean, and what is typed from now on is read as all of them are written. */
export function withLocale(chart: ChartAttributes, locale: string): Changes {
  const data = dataInNotation(chart, locale);
  const changed = withFormat(chart, { locale, sourceLocale: locale });
  // Some may not have been read before: "3,5" was no number.
  const needed = decimalsOf(data, valueFormat(changed.formats));
  return { data, ...changed, ...withDecimals(changed, decimalsOf(chart.data, valueFormat(chart.formats)), needed) };
}

/** What follows when series come at this place, or go: `count` is below 0 then. */
export function withSeries(chart: ChartAttributes, series: number, count: number): Changes {
  const names = namesOf(chart);
  const gone = Math.max(0, -count);
  const added = Array.from({ length: Math.max(0, count) }, (_, index) => seriesName(names.length + index));
  const { formats, colors } = chart;
  return {
    seriesNames: names.toSpliced(series, gone, ...added),
    formats: formats?.slice(0, Math.max(2, names.length + count + 1)),
    // The other series keep their colours.
    ...(colors &&
      colors.length > gone && { colors: [...colors.toSpliced(series, gone), ...colors.slice(series, series + gone)] }),
    // One series needed none, so nobody has chosen to do without.
    ...(names.length === 1 && count > 0 && chart.showLegend === undefined && { showLegend: true }),
  };
}

/** Other data in the same chart. */
export function withData(chart: ChartAttributes, given: Pick<ChartAttributes, "data"> & Changes): Changes {
  const count = seriesCount(given);
  const kept = { formats: chart.formats?.slice(0, count + 1) };
  return {
    seriesNames: chart.seriesNames?.slice(0, count),
    categoryMeta: undefined,
    ...labelsForNarrower(chart, given),
    ...given,
    // Shown as they are written, and not in the notation of what was there before.
    ...(given.formats?.[1] ? withFormat(kept, { locale: undefined, ...given.formats[1] }) : kept),
  };
}

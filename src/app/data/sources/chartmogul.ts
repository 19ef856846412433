/*
 * Holds the choices for revenue charts and shapes fetched rows into a chart. `timeframe` keeps a
 * period and an interval within the pairs that `periods` allows, and `revenueChart` joins a
 * metric's entry with its rows.
 */
import type { FilledRows } from "app/data/chart/data-import";
import type { BuiltChart } from "app/data/importer/visualizations";
import { shownDate } from "app/data/sources/requests";
import { t } from "app/data/sources/texts";

export type Interval = "day" | "week" | "month";
export type Period = keyof typeof periods;

/** The intervals that give a period a useful number of values; the first is its usual one. */
export const periods = {
  "1-months": ["day", "week"],
  "3-months": ["week", "day", "month"],
  "6-months": ["month", "week"],
  "12-months": ["month", "week"],
  "24-months": ["month"],
} as const satisfies Record<string, readonly Interval[]>;

/**
 * Each period named here has to list its interval in `periods`, or `timeframe` would answer with a
 * pair that isn't allowed.
 */
export const usualPeriods: Readonly<Record<Interval, Period>> = {
  day: "1-months",
  week: "3-months",
  month: "12-months",
};

/** What wasn't chosen just now gives way when the two don't go together. */
export function timeframe(period: Period, interval: Interval, chosen: "period" | "interval") {
  const allowed: readonly Interval[] = periods[period];
  if (allowed.includes(interval)) return { period, interval };
  // Choosing "24-months" while the interval is "day" gives "month", the first of that period.
  // Choosing "day" while the period is "12-months" gives "1-months".
  return chosen === "period" ? { period, interval: periods[period][0] } : { period: usualPeriods[interval], interval };
}

const money = { kind: "currency", currencyCode: "USD", decimals: 0 } as const;

export const revenueMetrics = [
  { id: "mrr", chartType: "area", format: money },
  { id: "arr", chartType: "line", format: money },
  { id: "customers", chartType: "bar", format: { kind: "number", decimals: 0 } },
  { id: "arpa", chartType: "line", format: money },
  { id: "churn", chartType: "line", format: { kind: "percentage", multiplier: 0.01, decimals: 1 } },
  { id: "ltv", chartType: "bar", format: money },
] as const;

export type RevenueMetric = (typeof revenueMetrics)[number];

export function revenueChart(
  { id, chartType, format }: RevenueMetric,
  interval: Interval,
  rows: FilledRows,
): BuiltChart {
  // With one row a month the day says nothing, so only month and year are written; other intervals
  // leave the form to `shownDate`.
  const written = interval === "month" ? ({ month: "short", year: "numeric" } as const) : undefined;
  return {
    chartType,
    data: rows.map(([date = "", ...values]) => [shownDate(date, written), ...values]),
    seriesNames: [t(`metric/${id}`)],
    formats: [{}, { ...format, sourceLocale: "en-US" }],
    showValueLabels: false,
    categoryLabelMode: "hide",
  };
}

/*
 * Fetches accounts, properties and reports of Google Analytics and turns report rows into charts.
 * Each fetch goes one of two ways: with a personal token to Google itself, with a schema for the
 * answer, or without one through the workspace's connection. Both ways end in the same shape and
 * share `failing`, which reports an error and rejects again. An id from `fetchProperties` goes
 * into a query as its `viewId`, and `analyticsChart` ranks the resulting rows or labels them by
 * date.
 */
import type { IntegrationOperations } from "api/integrations";
import type { FilledRows } from "app/data/chart/data-import";
import type { BuiltChart } from "app/data/importer/visualizations";
import { reportIntegrationError } from "app/data/integrations/fx";
import { fetchFromGoogle, integrationRequest, shownDate } from "app/data/sources/requests";
import { t } from "app/data/sources/texts";
import { errorData } from "lib/error";
import { logger } from "lib/logging";
import { dispatch } from "store/events";
import * as z from "zod/mini";

const log = logger("app/data/sources/google-analytics");

export const analyticsDays = [7, 14, 30, 90];

// biome-ignore format: a table
export const analyticsMetrics = [
  { id: "users", metric: "users", dimension: "date", chartType: "line" },
  { id: "sessions", metric: "sessions", dimension: "date", chartType: "bar" },
  { id: "pageviews", metric: "pageviews", dimension: "date", chartType: "area" },
  { id: "pages-per-session", metric: "pageviewsPerSession", dimension: "date", chartType: "line" },
  { id: "countries", metric: "users", dimension: "country", chartType: "horizontal-bar", top: 5 },
  { id: "browsers", metric: "users", dimension: "browser", chartType: "bar", top: 5 },
  { id: "devices", metric: "sessions", dimension: "deviceCategory", chartType: "pie", top: 5 },
  { id: "channels", metric: "sessions", dimension: "channelGrouping", chartType: "pie", top: 6 },
] as const;

export type AnalyticsMetric = (typeof analyticsMetrics)[number];

export interface AnalyticsQuery {
  readonly option: AnalyticsMetric;
  /**
   * Without the "ga:" in front, which `fetchReport` adds.
   */
  readonly viewId: string;
  /**
   * Counted back from today, while the report ends yesterday: 7 covers seven full days and leaves
   * out the unfinished one.
   */
  readonly days: number;
  /** The person's own; without it the workspace's connection is used. */
  readonly token?: string;
}

export interface Named {
  readonly id: string;
  readonly name: string;
}

/**
 * An answer without `items` is valid, and the callers read it as an empty list.
 */
const items = <Item extends z.ZodMiniType>(item: Item) => z.object({ items: z.optional(z.array(item)) });
const accounts = items(z.object({ id: z.string(), name: z.string() }));
const properties = items(z.object({ defaultProfileId: z.optional(z.string()), name: z.string() }));
const report = z.object({ rows: z.optional(z.array(z.array(z.string()))) });

/** Says it, and passes it on. With their own token the person is signed out, so that Google is asked anew. */
const failing = (token: string | undefined) => (error: unknown) => {
  if (token) {
    // `String` turns a missing body into text, so the search can't throw while an error is being
    // handled.
    const lacksPermission = String(errorData(error).body).includes("insufficientPermissions");
    dispatch(["chart-popover/update", { analyticsToken: undefined, lacksPermission }]);
    // A lack of permission is kept in the state instead of being shown as an alert.
    if (!lacksPermission) dispatch(["alerts/show", { type: "google/analytics-failed", timeout: 8000 }]);
    log.error("There was an error fetching data from Google Analytics.", error);
  } else reportIntegrationError("google-analytics-integration", error);
  // Thrown again so that a failure isn't taken for an empty list. Callers have to catch it, but
  // needn't report it a second time.
  throw error;
};

const ACCOUNTS = "/analytics/v3/management/accounts";

export function fetchAccounts(token?: string): Promise<readonly Named[]> {
  const asked = token
    ? fetchFromGoogle(ACCOUNTS, token, accounts).then(({ items = [] }) => items)
    : integrationRequest("accounts", undefined);
  return asked.catch(failing(token));
}

/** Each by the id of its default view, which is what reports ask by. */
export async function fetchProperties(accountId: string, token?: string): Promise<readonly Named[]> {
  async function ask() {
    if (!token)
      return (await integrationRequest("properties", { accountId })).map(({ defaultViewId: id, name }) => ({
        id,
        name,
      }));
    const { items = [] } = await fetchFromGoogle(
      `${ACCOUNTS}/${encodeURIComponent(accountId)}/webproperties`,
      token,
      properties,
    );
    // A property without a default view is dropped, since there would be no id to ask a report by.
    return items.flatMap(({ defaultProfileId: id, name }) => (id ? { id, name } : []));
  }
  return ask().catch(failing(token));
}

export function fetchReport({ option, viewId, days, token }: AnalyticsQuery): Promise<FilledRows> {
  const query: IntegrationOperations["report"]["parameters"] = {
    ids: `ga:${viewId}`,
    startDate: `${days}daysAgo`,
    endDate: "yesterday",
    metrics: `ga:${option.metric}`,
    dimensions: `ga:${option.dimension}`,
  };
  // Google's address wants these two names with a dash, while the backend takes `query` as it
  // stands.
  const { startDate, endDate, ...rest } = query;
  const path = `/analytics/v3/data/ga?${new URLSearchParams({ ...rest, "start-date": startDate, "end-date": endDate })}`;
  const asked = token
    ? fetchFromGoogle(path, token, report).then(({ rows = [] }) => rows)
    : integrationRequest("report", query);
  return asked.catch(failing(token));
}

/**
 * Options with `top` are ranked by value and cut, and the rest is dropped, not summed up:
 * "browsers" keeps five rows of any number. The values are text, so `Number` is needed to put "10"
 * above "9". Dated rows keep the order they came in.
 */
export function analyticsChart(option: AnalyticsMetric, rows: FilledRows): BuiltChart {
  const { chartType, dimension, metric } = option;
  const data =
    "top" in option
      ? rows.toSorted((a, b) => Number(b[1]) - Number(a[1])).slice(0, option.top)
      : rows.map(([date = "", ...values]) => [shownDate(date), ...values]);
  // The fixed bar width is for long rows of dates: "sessions" over 14 days has more than 10 bars
  // and gets it, over 7 days it doesn't, and "browsers" with at most five never does.
  return {
    chartType,
    data,
    seriesNames: [t(`metric/${option.id}`)],
    formats: [{}, { kind: "number", decimals: metric === "pageviewsPerSession" ? 1 : 0, sourceLocale: "en-US" }],
    showValueLabels: false,
    ...(chartType === "bar" && data.length > 10 && { barWidth: 24 }),
    ...(dimension === "date" && { categoryLabelMode: "hide" }),
  };
}

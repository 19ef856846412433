// What the stand-ins know. The figures are invented, and the same whenever they are asked for.
import type { IntegrationOperations } from "api/integrations";
import { malformed } from "backend/refusal";
import { DAY } from "lib/time";

/**
 * A label or date first, then its value written as text.
 */
type Rows = readonly (readonly [string, string])[];

/**
 * The rows are uneven on purpose of the readers: a sheet of undefined is served as one without a
 * grid, an empty row as an empty object, and some rows are shorter than their heading.
 */
export const spreadsheets = [
  {
    id: "beds-sold",
    name: "Beds sold",
    sheets: {
      "By month": [
        ["Month", "Seats", "Couchettes", "Cabins"],
        ["March", "28", "41", "54"],
        ["April", "44", "58", "72"],
        ["May", "61", "76", "91"],
        ["June", "84", "93", "100"],
        ["July", "95", "98", "100"],
        ["August", "92", "97", "99"],
      ],
      Chart: undefined,
      "By route": [
        ["Route", "Revenue"],
        ["Brack", "$48,200.00"],
        ["Lower Tarn", "$61,950.50"],
        ["Port Ansel", "$90,400.00"],
      ],
    },
  },
  {
    id: "survey",
    name: "Passenger survey",
    sheets: {
      Answers: [
        ["What passengers liked"],
        [],
        ["Topic", "Spring", "Autumn", "Remarks"],
        ["Sleep", "72%", "81%"],
        ["Breakfast", "64%", "88%", "New bakery"],
        ["Price", "41%"],
        ["Punctuality", "n/a", "69%"],
      ],
    },
  },
] as const;

/**
 * The order counts: analyticsReport divides its figures by a view's position across all accounts,
 * so a property inserted earlier changes the reports of those after it.
 */
export const analyticsAccounts = [
  {
    id: "1001",
    name: "Vesper Line",
    properties: [
      { defaultViewId: "2001", name: "Web site" },
      { defaultViewId: "2002", name: "Booking" },
    ],
  },
  { id: "1002", name: "Hallow Hill Bakery", properties: [{ defaultViewId: "2003", name: "Shop" }] },
];

/**
 * An unknown account gives an empty list, not an error.
 */
export const propertiesOf = (accountId: string) =>
  analyticsAccounts.find(({ id }) => id === accountId)?.properties ?? [];

/** Between 0.8 and 1.2. */
const ripple = (step: number) => 1 + 0.13 * Math.sin(step * 0.9) + 0.07 * Math.sin(step * 2.3);
const isoDay = (time: number) => new Date(time).toISOString().slice(0, 10);

const DAILY = new Map(Object.entries({ users: 1200, sessions: 1650, pageviews: 5400, pageviewsPerSession: 3.3 }));
/**
 * Each group adds up to 100, because analyticsReport reads the shares as percentages.
 */
const SHARES = new Map(
  Object.entries({
    country: { Austria: 9, Denmark: 12, France: 14, Germany: 31, Netherlands: 11, Norway: 5, Sweden: 18 },
    browser: { Chrome: 52, Edge: 8, Firefox: 11, Opera: 2, Safari: 26, Other: 1 },
    deviceCategory: { desktop: 38, mobile: 55, tablet: 7 },
    channelGrouping: { Direct: 27, Email: 9, "Organic Search": 41, Referral: 10, Social: 13 },
  }),
);

export function analyticsReport({
  ids,
  startDate,
  metrics,
  dimensions,
}: IntegrationOperations["report"]["parameters"]): Rows {
  const view = analyticsAccounts
    .flatMap(({ properties }) => properties)
    .findIndex(({ defaultViewId }) => ids === `ga:${defaultViewId}`);
  // slice(3) drops "ga:". The lookups are Maps, so a name such as "constructor" finds nothing, as
  // it would not in a plain object.
  const [daily, shares] = [DAILY.get(metrics.slice(3)), SHARES.get(dimensions.slice(3))];
  // "30daysAgo" gives 30. Another form gives NaN, which the next check refuses together with 0.
  const days = Number(/^(\d{1,3})daysAgo$/.exec(startDate)?.[1]);
  if (view < 0 || !daily || !days || (!shares && dimensions !== "ga:date")) throw malformed("There is no such report.");
  // A base below 10 is a ratio, kept to three decimals and not divided by view. Sessions on
  // desktop over 30 days for view 2002, at position 1: 1650 * 30 * 38 / 100 = 18810, halved to
  // 9405.
  const written = (value: number) => (daily < 10 ? value.toFixed(3) : String(Math.round(value / (view + 1))));
  if (shares) return Object.entries(shares).map(([name, share]) => [name, written((daily * days * share) / 100)]);
  // Counts whole UTC days and stops at yesterday: 7 days run from today - 7 to today - 1. The
  // ripple depends on the day number, so a day has the same figure in every range.
  const today = Math.floor(Date.now() / DAY);
  return Array.from({ length: days }, (_, index) => today - days + index).map((day) => [
    isoDay(day * DAY).replaceAll("-", ""),
    written(daily * ripple(day)),
  ]);
}

const LATEST = new Map(
  Object.entries({ mrr: 84_000, arr: 1_008_000, customers: 1260, arpa: 67, churn: 2.4, ltv: 2780 }),
);

export function revenueMetric({ metric, period, interval }: IntegrationOperations["metric"]["parameters"]): Rows {
  const [latest, months] = [LATEST.get(metric), Number(/^(\d{1,2})-months$/.exec(period)?.[1])];
  if (!latest || !months) throw malformed("There is no such metric.");
  const step = { day: 1, week: 7, month: 30 }[interval];
  const now = new Date();
  // Months are counted on the calendar, as steps of 30 days would drift from it. Date.UTC carries
  // a negative month into the year before.
  const timeOf = (ago: number) =>
    interval === "month" ? Date.UTC(now.getUTCFullYear(), now.getUTCMonth() - ago) : now.getTime() - ago * step * DAY;
  // "12-months" by week makes 360 / 7, rounded to 51 points. Point 0 is the present, so the list
  // is reversed to put the oldest first.
  return Array.from({ length: Math.round((months * 30) / step) }, (_, ago) => {
    // Each 30 days back multiplies by 0.96, with a tenth of the ripple on top. At 0 the factor is
    // 1, so the series ends on the latest figure; mrr one month earlier is about 81,882. Churn
    // only ripples around its figure.
    const growth = metric === "churn" ? ripple(ago) : 0.96 ** ((ago * step) / 30) * (0.9 + ripple(ago) / 10);
    return [isoDay(timeOf(ago)), (latest * growth).toFixed(metric === "customers" ? 0 : 2)] as const;
  }).reverse();
}

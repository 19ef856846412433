/*
 * Turns viewings into figures for charts, over time and by slide. `visitsChart` lays out the
 * starts of its steps first, the oldest in front, and then counts the viewings between each start
 * and the next. `slideViews` reads the tallies kept with every counted open instead of going
 * through single viewings, and matches them to the slides by id.
 */
import type { Timeframe, VisitsAnswer, VisitsChart } from "api/endpoints";
import type { Time } from "api/ids";
import type { Backend } from "backend/context";
import type { DocumentRow } from "backend/documents/documents";
import { filterForReader } from "backend/documents/filter";
import { contentOf } from "backend/documents/log";
import { visitorAccess } from "backend/documents/rights";
import { type Scope, viewingTime } from "backend/visits/lists";
import type { Channel } from "backend/visits/record";
import { resolveDocument } from "model/entities/read";
import type { SlideId } from "model/types";

type Interval = VisitsChart["interval"];

/** How many steps a chart has, the running one included; that of all time has more where the visits are older. */
const PERIODS: Readonly<Record<Timeframe, readonly [Interval, steps: number]>> = {
  "last-day": ["hour", 24],
  "last-week": ["day", 7],
  "last-month": ["day", 30],
  "last-quarter": ["day", 90],
  "last-year": ["week", 52],
  "all-time": ["month", 3],
};

/** By the calendar, in which not every day has 24 hours. Weeks begin on Monday. */
function startOfStep(now: Date, interval: Interval, back: number): Time {
  const [year, month, day] = [now.getFullYear(), now.getMonth(), now.getDate()];
  // `Date` carries over what falls below zero, here and in the cases below: at 1 o'clock, 3 hours
  // back is hour -2, which becomes 22 o'clock of the day before.
  if (interval === "hour") return new Date(year, month, day, now.getHours() - back).getTime();
  if (interval === "day") return new Date(year, month, day - back).getTime();
  // `getDay` begins with Sunday as 0, so this takes off the days since Monday: 2 on a Wednesday (3
  // + 6 = 9, 9 % 7), 6 on a Sunday.
  if (interval === "week") return new Date(year, month, day - ((now.getDay() + 6) % 7) - 7 * back).getTime();
  return new Date(year, month - back).getTime();
}

export function visitsChart(backend: Backend, scope: Required<Scope>, timeframe: Timeframe): VisitsChart {
  const [interval, steps] = PERIODS[timeframe];
  const now = new Date();
  // Infinity where there is no viewing or the timeframe is a fixed one; the loop below then stops
  // at `steps`.
  const reach = (timeframe === "all-time" && viewingTime(backend, scope, "first")) || Number.POSITIVE_INFINITY;
  const starts: Time[] = [];
  // The number of starts so far is also how far to go back. For all time in August, the 3 steps
  // are June to August; a first viewing in April adds May and April.
  while (starts.length < steps || (starts[0] ?? 0) > reach) starts.unshift(startOfStep(now, interval, starts.length));
  // `total` gives 0 over no rows, where `sum` would give NULL.
  const sql = `SELECT count(*) AS count, total(isFirst) AS firstCount, total(opens) AS secondCount FROM viewings
    WHERE documentId = ? AND channel = ? AND startedAt >= ? AND startedAt < ?`;
  const data = starts.map((date, index) => {
    // A viewing right on a boundary belongs to the later step alone. The running step has no end
    // yet.
    const end = starts[index + 1] ?? Number.MAX_SAFE_INTEGER;
    const counts = backend.db.get<Omit<VisitsChart["data"][number], "date">>(
      sql,
      scope.documentId,
      scope.channel,
      date,
      end,
    );
    return { date, count: 0, firstCount: 0, secondCount: 0, ...counts };
  });
  return { interval, data };
}

/** Of the slides that a visitor would be shown now. */
export function slideViews(backend: Backend, document: DocumentRow, channel: Channel): VisitsAnswer["slideViews"] {
  const { documentId } = document;
  const { entities } = filterForReader(contentOf(backend, document), documentId, visitorAccess);
  const slides = resolveDocument(entities, documentId)?.slides ?? [];
  const sql = "SELECT slideId, opens FROM slideTallies WHERE documentId = ? AND channel = ?";
  const tallies = backend.db.all<{ slideId: SlideId; opens: number }>(sql, documentId, channel);
  const opens = new Map(tallies.map((tally) => [tally.slideId, tally.opens]));
  // Goes by the slides, not the tallies: a slide nobody opened gets 0, and tallies of slides no
  // longer shown are left out.
  return { slides, views: slides.map(({ id }, slideIndex) => ({ slideIndex, views: opens.get(id) ?? 0 })) };
}

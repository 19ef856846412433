/*
 * Turns counts and timestamps into short texts for the sharing views, with numbers and times of
 * day in the reader's locale.
 */
import { formatDate } from "lib/time";

/** "1.2K" */
export const compactNumber = (count: number): string =>
  count.toLocaleString(undefined, { notation: "compact", maximumFractionDigits: 1 });

export const timeOfDay = (time: number): string => new Date(time).toLocaleTimeString(undefined, { timeStyle: "short" });

/** "Today at 11:48", "3 May 2026 at 09:15" */
export function dateAtTime(time: number): string {
  // Days are compared as formatted texts, so the time of day plays no part.
  const date = formatDate(time);
  const now = new Date();
  // Copies now, because setDate changes its object and now is needed again below. On 1 May the day
  // becomes 0, which Date turns into 30 April.
  const yesterday = formatDate(new Date(now).setDate(now.getDate() - 1));
  const day = date === formatDate(now.getTime()) ? "Today" : date === yesterday ? "Yesterday" : date;
  return `${day} at ${timeOfDay(time)}`;
}

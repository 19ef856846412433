import { DAY, HOUR } from "lib/time";

/** Times are counted back from the first start, so that the demonstration never looks old. */
export function daysAgo(days: number): number {
  return Math.round(Date.now() - days * DAY);
}

export function hoursAgo(hours: number): number {
  return daysAgo((hours * HOUR) / DAY);
}

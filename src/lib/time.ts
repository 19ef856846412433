import { memoLimit } from "lib/collections/memo";

export const SECOND = 1000;
export const MINUTE = 60 * SECOND;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;

const DATE_FORMATS = {
  date: { day: "numeric", month: "short", year: "numeric" },
  "date-time": { dateStyle: "medium", timeStyle: "short" },
  hour: { hour: "numeric" },
  day: { day: "numeric", month: "short" },
  month: { month: "short", year: "numeric" },
} satisfies Record<string, Intl.DateTimeFormatOptions>;

// Making a format takes as long as drawing a card, and the first of its kind as long as many cards.
const dateFormat = memoLimit(
  (format: keyof typeof DATE_FORMATS) => new Intl.DateTimeFormat(undefined, DATE_FORMATS[format]),
  Object.keys(DATE_FORMATS).length,
);
let relativeFormat: Intl.RelativeTimeFormat | undefined;

/** In the person's language. "hour", "day" and "month" are for charts. */
export function formatDate(time: number, format: keyof typeof DATE_FORMATS = "date"): string {
  return dateFormat(format).format(time);
}

/** "moments ago", "3 hours ago", "yesterday", after a week the date. */
export function relativeTime(
  time: number,
  options: { readonly moments?: boolean; readonly formatDate?: (time: number) => string } = {},
): string {
  const elapsed = Date.now() - time;
  if (elapsed < MINUTE)
    return options.moments === false ? `${Math.round(elapsed / SECOND)} seconds ago` : "moments ago";
  if (elapsed >= 7 * DAY)
    return options.formatDate?.(time) ?? `${formatDate(time, "day")}, ${new Date(time).getFullYear()}`;
  relativeFormat ??= new Intl.RelativeTimeFormat(undefined, { numeric: "auto" });
  if (elapsed < HOUR) return relativeFormat.format(-Math.floor(elapsed / MINUTE), "minute");
  if (elapsed < DAY) return relativeFormat.format(-Math.floor(elapsed / HOUR), "hour");
  return relativeFormat.format(-Math.max(1, calendarDaysSince(time)), "day");
}

/** Monday night is not "yesterday" on Wednesday morning, though less than two days have passed. */
function calendarDaysSince(time: number): number {
  const midnight = (moment: number) => new Date(moment).setHours(0, 0, 0, 0);
  return Math.round((midnight(Date.now()) - midnight(time)) / DAY);
}

/** "3:07", from an hour on "1:03:07". */
export function formatDuration(ms: number): string {
  const length = Number.isFinite(ms) ? Math.max(0, ms) : 0;
  const hours = Math.floor(length / HOUR);
  const minutes = Math.floor((length % HOUR) / MINUTE);
  const seconds = twoDigits(Math.floor((length % MINUTE) / SECOND));
  return hours > 0 ? `${hours}:${twoDigits(minutes)}:${seconds}` : `${minutes}:${seconds}`;
}

function twoDigits(value: number): string {
  return String(value).padStart(2, "0");
}

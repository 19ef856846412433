/*
 * Shows a stopwatch and a wall clock for the presenter. The stopwatch module owns a ticker and
 * turns its count of seconds into milliseconds for a display that holds no state itself. The clock
 * reads the system time every second and passes it through a pure function that also decides
 * between 12 and 24 hours. Both take their timing from the window they are shown in.
 */
import { t } from "app/presenting/texts";
import { IconButton } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { classes } from "headless/attributes";
import { useWindow } from "headless/window";
import { createTicker } from "lib/async/ticker";
import { formatDuration, SECOND } from "lib/time";
import { Fragment, type MouseEvent, useEffect, useMemo, useState } from "react";
import type { Children, View } from "views";

/**
 * Paused keeps the time that has run, while stopped follows a reset and shows zero.
 */
type Status = "active" | "paused" | "stopped";

interface StopwatchProps {
  /** ms */
  readonly time: number;
  readonly status: Status;
  /**
   * Belongs to the whole element, so clicks on what stands before or after the digits bubble into
   * it unless they are stopped.
   */
  readonly onClick?: () => void;
  readonly before?: Children;
  readonly after?: Children;
}

/**
 * Pads the formatted time to five characters and splits it at the colons: "1:05" becomes "01:05"
 * and then two groups. A longer text such as "1:02:03" stays as it is and gives three.
 */
export const Stopwatch: View<StopwatchProps> = ({ time, status, onClick, before, after }) => (
  // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: the button beside the digits does the same
  <div
    className={classes("studio-v2--timer studio-v2--stopwatch", [
      status !== "stopped" && `studio-v2--stopwatch__${status}`,
      onClick && "studio-v2--timer__interactive",
    ])}
    onClick={onClick}
  >
    {before}
    <div className="studio-v2--stopwatch--digits-wrapper" role="timer">
      {formatDuration(time)
        .padStart("00:00".length, "0")
        .split(":")
        .map((digits, place) => (
          <Fragment key={place}>
            {place > 0 && <span className="studio-v2--stopwatch--colon">:</span>}
            <span className="studio-v2--stopwatch--digit">{digits}</span>
          </Fragment>
        ))}
    </div>
    {after}
  </div>
);

/** With its buttons; runs from the moment it shows. */
export const StopwatchModule: View = () => {
  const view = useWindow();
  // Memoized by window, as a new ticker on each render would make the effect below stop and
  // restart the count.
  const ticker = useMemo(() => createTicker(SECOND, { window: view }), [view]);
  const [ticks, setTicks] = useState(0);
  const [status, setStatus] = useState<Status>("active");
  // Watching begins before the start so that no tick is missed. The cleanup undoes both, also when
  // the window changes and another ticker takes over.
  useEffect(() => {
    const unwatch = ticker.watch(setTicks);
    ticker.start();
    return () => {
      unwatch();
      ticker.stop();
    };
  }, [ticker]);

  // The single action for starting, resuming and pausing. It relies on start and resume both
  // returning a falsy value while the ticker runs; only then does it pause.
  function toggle(): void {
    const runs = ticker.start() || ticker.resume();
    if (!runs) ticker.pause();
    setStatus(runs ? "active" : "paused");
  }

  function reset(event: MouseEvent): void {
    // The button lies inside the clickable stopwatch; without this the same click would go on to
    // toggle and start it again.
    event.stopPropagation();
    ticker.stop();
    // The count shown lives in this state, so it is cleared here along with the ticker.
    setTicks(0);
    setStatus("stopped");
  }

  // Picks the icon and label of the second button, which has no handler of its own: its click
  // bubbles up to toggle.
  const active = status === "active";
  return (
    <Stopwatch
      time={ticks * SECOND}
      status={status}
      onClick={toggle}
      before={
        <IconButton
          name="arrow-reset-default"
          className="studio-v2--stopwatch--reset-button"
          aria-label={t("speaker/reset")}
          onClick={reset}
        />
      }
      after={
        <IconButton
          name={active ? "pause-medium-outline" : "play-medium-outline"}
          aria-label={t(active ? "speaker/pause" : "speaker/start")}
        />
      }
    />
  );
};

const twoDigits = (value: number) => String(value).padStart(2, "0");

/**
 * With 12 hours, 0 and 12 both leave a remainder of 0 and become "12", while 13 becomes "1"
 * without padding. Noon already counts as PM, since only hours below 12 are AM. With 24 hours the
 * hour is padded and the day half is undefined.
 */
export function clockDigits(now: Date, is24h: boolean) {
  const hour = now.getHours();
  return {
    hours: is24h ? twoDigits(hour) : String(hour % 12 || 12),
    minutes: twoDigits(now.getMinutes()),
    seconds: twoDigits(now.getSeconds()),
    dayHalf: is24h ? undefined : t(hour < 12 ? "speaker/am" : "speaker/pm"),
  };
}

/**
 * Hidden from assistive technology because the button around it carries the time in its label. The
 * hours are anchored at their end, so "9" and "12" both finish beside the colon.
 */
const TimerDigits: View<ReturnType<typeof clockDigits>> = ({ hours, minutes, seconds, dayHalf }) => (
  <svg className="studio-v2--timer--svg" viewBox="0 0 90 54" aria-hidden="true">
    <text x="24.3" y="42.48" fontSize="40" textAnchor="end">
      {hours}
    </text>
    <text x="25.6328" y="35.61" fontSize="30" fontWeight="bold" opacity="0.5">
      :
    </text>
    <text x="34.7969" y="42.48" fontSize="40">
      {minutes}
    </text>
    <text x="86.8984" y="41.74" fontSize="20" fontWeight="bold" opacity="0.5">
      {seconds}
    </text>
    <text x="88.5312" y="21.644" fontSize="12" fontWeight="900" opacity="0.5">
      {dayHalf}
    </text>
  </svg>
);

/**
 * The hour has to be requested: without it hour12 is undefined and every locale would pass for one
 * with 24 hours.
 */
const localeHas24h = () => !new Intl.DateTimeFormat(undefined, { hour: "numeric" }).resolvedOptions().hour12;

export const Clock: View = () => {
  const view = useWindow();
  const [now, setNow] = useState(() => new Date());
  // The locale gives just the first value; a click flips it for as long as the clock stays
  // mounted.
  const [is24h, set24h] = useState(localeHas24h);
  useEffect(() => {
    // Each tick reads the time afresh instead of adding a second, so late ticks cannot add up to
    // an error.
    const timer = view.setInterval(() => setNow(new Date()), SECOND);
    return () => view.clearInterval(timer);
  }, [view]);
  // Used for the drawing and the label alike. Without a day half the label would end in a blank,
  // which trim removes.
  const digits = clockDigits(now, is24h);
  return (
    <button
      type="button"
      className="studio-v2--timer studio-v2--clock studio-v2--timer__interactive"
      aria-label={t("speaker/clock", { time: `${digits.hours}:${digits.minutes} ${digits.dayHalf ?? ""}`.trim() })}
      onClick={() => set24h(!is24h)}
    >
      <SvgIcon name="clock" />
      <TimerDigits {...digits} />
    </button>
  );
};

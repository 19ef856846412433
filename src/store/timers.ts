/*
 * Effects that put off or repeat the dispatch of events. Debounced and repeating timers are kept
 * by key, so that a later effect can replace or stop them.
 */
import { regFx } from "store/effects";
import { dispatch } from "store/events";

const waiting = new Map<string, ReturnType<typeof setTimeout>>();
const intervals = new Map<string, ReturnType<typeof setInterval>>();

regFx("dispatch-later", (entries) => {
  for (const entry of entries) setTimeout(dispatch, entry.ms, entry.dispatch);
});

regFx("dispatch-debounce", ({ key, ms, dispatch: event }) => {
  clearTimeout(waiting.get(key));
  const fire = () => {
    waiting.delete(key);
    dispatch(event);
  };
  waiting.set(key, setTimeout(fire, ms));
});

regFx("interval/start", (entries) => {
  for (const { key, ms, event } of entries) {
    // A second start under a running key changes nothing, not even its `ms`.
    if (!intervals.has(key)) intervals.set(key, setInterval(dispatch, ms, event));
  }
});

regFx("interval/stop", (keys) => {
  for (const key of keys) {
    clearInterval(intervals.get(key));
    intervals.delete(key);
  }
});

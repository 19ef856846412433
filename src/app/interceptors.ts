import { followOwnObjects } from "app/auth/interceptor";
import type { AppState } from "app/state";
import { undoHistory } from "app/undo/interceptor";
import type { Interceptor, Step } from "store/events";

/** Leaves a measure for each handler on the page's performance timeline. */
function eventTiming(): Interceptor {
  const mark = ({ event }: Step) => performance.mark(`:${event[0]}${Math.random()}`).name;
  let start: string | undefined;
  return {
    id: "event-timing",
    before(step) {
      start = mark(step);
      return step;
    },
    after(step) {
      if (start) performance.measure(`Event handler - :${step.event[0]}`, start, mark(step));
      return step;
    },
  };
}

/** What runs around every handler. The debugging ones and their schemas are loaded only when they are wanted. */
export async function globalInterceptors(state: AppState): Promise<readonly Interceptor[]> {
  const { performance_marks: timed, debug_interceptors: debugged } = state.config;
  return [
    undoHistory,
    followOwnObjects,
    ...(timed ? [eventTiming()] : []),
    ...(debugged ? (await import("app/debug-interceptors")).debugInterceptors(state) : []),
  ];
}

import { followOwnObjects } from "app/account/auth/interceptor";
import { undoHistory } from "app/documents/undo/interceptor";
import type { AppState } from "app/state";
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
    ...(debugged ? (await import("app/services/interceptors/debug")).debugInterceptors(state) : []),
  ];
}

import { followOwnObjects } from "app/auth/interceptor";
import type { AppState } from "app/state";
import { undoHistory } from "app/undo/interceptor";
import type { Interceptor } from "store/events";

/** Leaves a measure for each handler on the page's performance timeline. */
function eventTiming(): Interceptor {
  let start = 0;
  return {
    id: "event-timing",
    before(step) {
      start = performance.now();
      return step;
    },
    after(step) {
      performance.measure(`Event handler - :${step.event[0]}`, { start });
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

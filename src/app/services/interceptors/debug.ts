// These only log: the event is handled, and its result stands, whatever they find.
import { eventSchemas, stateSchemas } from "app/services/specs/application";
import type { AppState } from "app/state";
import { isEqual, isPlainObject } from "lib/equal";
import { logger } from "lib/logging";
import { type Interceptor, type Step, traceOrigins } from "store/events";

const log = logger("app/services/interceptors/debug", "events");

/**
 * Makes an interceptor step out of a function that only looks: whatever `look` returns is dropped
 * and the same step is handed on.
 */
function looking(look: (step: Step) => void): (step: Step) => Step {
  return (step) => {
    look(step);
    return step;
  };
}

/** They come many times a second, and would drown the rest. */
function isNoisy({ event }: Step): boolean {
  return event[0].startsWith("presence/");
}

/** What `value` has and `other` lacks, or has otherwise. */
function onlyIn(value: unknown, other: unknown): unknown {
  if (!isPlainObject(value) || !isPlainObject(other)) return value;
  // The keys are those of `value`, so both directions need a call each. { a: 1, b: { c: 2, d: 3 }
  // } against { a: 1, b: { c: 2, d: 4 } } gives { b: { d: 3 } }: `a` and `c` are equal and drop
  // out.
  const differing = Object.keys(value).filter((key) => !isEqual(value[key], other[key]));
  return Object.fromEntries(differing.map((key) => [key, onlyIn(value[key], other[key])]));
}

const dbDiff: Interceptor = {
  id: "db-diff",
  after: looking((step) => {
    const [before, after] = [step.db, step.effects.db];
    // The setting is read from the state before the event, so the event that turns diffs on isn't
    // itself compared. A handler that gave no new state leaves `after` undefined.
    if (!before.logging.showDbDiffs || !after || isNoisy(step) || isEqual(before, after)) return;
    console.groupCollapsed(" Diff");
    log.info("only before :", onlyIn(before, after));
    log.info("only after :", onlyIn(after, before));
    console.groupEnd();
  }),
};

function trace(): Interceptor {
  // Made once for the interceptor, so that every event is looked up with the same `originOf`.
  const originOf = traceOrigins();
  function show({ event }: Step): void {
    const origin = originOf(event);
    log.info(event);
    if (!origin) return;
    console.groupCollapsed(` Origin of ${event[0]}`);
    console.log(origin);
    console.groupEnd();
  }
  return { id: "debug", before: looking((step) => isNoisy(step) || show(step)) };
}

const validateDb: Interceptor = {
  id: "validate-db",
  after: looking(({ db: before, effects: { db: after } }) => {
    if (!after) return;
    for (const key of Object.keys(stateSchemas) as (keyof AppState)[]) {
      // Compared by reference: a part of the state that the handler left alone isn't checked
      // again, and one changed in place would go unnoticed. Keys without a schema are passed over.
      const problem = after[key] !== before[key] && stateSchemas[key]?.explain(after[key]);
      if (problem) log.warn(`The state's "${key}" is not valid:`, problem);
    }
  }),
};

const validateEvent: Interceptor = {
  id: "validate-event",
  before: looking(({ event: [id, ...args] }) => {
    // The id is split off first because the schema describes the arguments alone. An event without
    // a schema passes silently.
    const problem = eventSchemas[id]?.explain(args);
    if (problem) log.warn(`The event "${id}" is not valid:`, problem);
  }),
};

export function debugInterceptors({ devFlags }: AppState): readonly Interceptor[] {
  // The flag is read when the list is built, so switching it later doesn't change a list already
  // handed out.
  return devFlags["quiet-events"] ? [dbDiff] : [dbDiff, trace(), validateDb, validateEvent];
}

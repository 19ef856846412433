import type { AppState } from "app/state";
import { logger } from "lib/logging";
import { waitForArea } from "store/areas";
import { type EffectMap, regFx, runEffects } from "store/effects";
import type { AppEvent, Events } from "store/registry";
import { batch, getState } from "store/state";
import { type Read, readSub } from "store/subs";
import { noteUnhandled } from "store/unhandled";

export type EventId = keyof Events;
export type EventArgs<Id extends EventId> = Extract<Events[Id], readonly unknown[]>;
export type EventOf<Id extends EventId> = readonly [id: Id, ...args: EventArgs<Id>];

export interface Context {
  readonly db: AppState;
  readonly event: AppEvent;
  /** A subscription's value in `db`. */
  readonly read: Read;
}

export interface Step {
  readonly event: AppEvent;
  /** Before the event. */
  readonly db: AppState;
  /** The handler's; empty before it. */
  readonly effects: EffectMap;
}

/** Runs around every handler: `before` in the order of registration, `after` in the reverse. */
export interface Interceptor {
  readonly id: string;
  readonly before?: (step: Step) => Step;
  readonly after?: (step: Step) => Step;
}

type Handler = (context: Context, ...args: readonly unknown[]) => EffectMap | undefined;

const log = logger("store/events");
const handlers = new Map<string, Handler>();
const interceptors = new Map<string, Interceptor>();
const afterEventCallbacks = new Set<(event: AppEvent) => void>();
const queue: AppEvent[] = [];
let followUps: AppEvent[] = [];
let origins: WeakMap<AppEvent, string> | undefined;
let draining = false;
let inHandler = false;

export function regEventFx<Id extends EventId>(
  id: Id,
  handler: (context: Context, ...args: EventArgs<Id>) => EffectMap | undefined,
): void {
  handlers.set(id, handler as unknown as Handler);
}

export function regEventDb<Id extends EventId>(
  id: Id,
  handler: (db: AppState, ...args: EventArgs<Id>) => AppState,
): void {
  regEventFx(id, ({ db }, ...args) => ({ db: handler(db, ...args) }));
}

export function registeredEvents(): readonly string[] {
  return [...handlers.keys()];
}

/** Has a handler now; false while its area isn't there. */
export function isHandled(id: EventId): boolean {
  return handlers.has(id);
}

/** Before the first event. One with the same id is replaced. */
export function regInterceptor(interceptor: Interceptor): void {
  interceptors.set(interceptor.id, interceptor);
}

/** Called after each event and its effects; gives the way to stop. */
export function afterEvent(callback: (event: AppEvent) => void): () => void {
  afterEventCallbacks.add(callback);
  return () => afterEventCallbacks.delete(callback);
}

/** For the trace: from now on `dispatch` notes who called it. Gives the way to ask. */
export function traceOrigins(): (event: AppEvent) => string | undefined {
  origins ??= new WeakMap();
  return (event) => origins?.get(event);
}

/** Queues an event; events are handled one at a time, in order. */
export function dispatch(event: AppEvent): void {
  origins?.set(event, new Error("Dispatched").stack ?? "");
  queue.push(event);
  if (draining) return;
  draining = true;
  queueMicrotask(drain);
}

/** Handles it, effects included, before it returns. Handlers use the effect "dispatch-after" instead. */
export function dispatchSync(event: AppEvent): void {
  if (inHandler) throw new Error(`"${event[0]}" was dispatched inside a handler: give "dispatch-after" back instead.`);
  batch(() => handle(event));
}

function drain(): void {
  for (const event of queue) {
    try {
      dispatchSync(event);
    } catch (error) {
      log.error(`The event "${event[0]}" failed`, error);
    }
  }
  queue.length = 0;
  draining = false;
}

function handle(event: AppEvent): void {
  if (!handlers.has(event[0]) && waitForArea(event[0], () => dispatch(event))) return;
  const outer = followUps;
  const own: AppEvent[] = [];
  followUps = own;
  try {
    runEffects(effectsOf(event));
  } finally {
    followUps = outer;
  }
  for (const callback of [...afterEventCallbacks]) callback(event);
  for (const followUp of own) handle(followUp);
}

function effectsOf(event: AppEvent): EffectMap {
  const [id, ...args] = event;
  const handler = handlers.get(id);
  if (!handler) {
    noteUnhandled("events", id);
    return {};
  }
  const chain = [...interceptors.values()];
  inHandler = true;
  try {
    const start: Step = { event, db: getState(), effects: {} };
    const entered = chain.reduce((step, { before }) => before?.(step) ?? step, start);
    const effects = handler({ db: entered.db, event, read: readSub }, ...args) ?? {};
    return chain.reduceRight<Step>((step, { after }) => after?.(step) ?? step, { ...entered, effects }).effects;
  } finally {
    inHandler = false;
  }
}

regFx("dispatch", dispatch);

regFx("dispatch-n", (events) => {
  for (const event of events) if (event) dispatch(event);
});

regFx("dispatch-after", (events) => {
  for (const event of events) if (event) followUps.push(event);
});

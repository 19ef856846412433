// The tables of names. Each feature extends them in its own registry.ts; a name that is in no table doesn't compile.
import type { AppState } from "app/state";
import type { EffectEntry } from "store/effects";

/** Event id: its arguments. Dispatched as [id, ...arguments]. */
export interface Events {}
/** Subscription id: [arguments, value]. */
export interface Subs {}
/** Modal id: its props. */
export interface Modals {}
/** Named popover id: its props. */
export interface Popovers {}
/** Alert type: its data. */
export interface Alerts {}

export type AppEvent = {
  [Id in keyof Events]: readonly [Id, ...Extract<Events[Id], readonly unknown[]>];
}[keyof Events];

/** Effect id: its one value, as it stands in a handler's effect map. */
export interface Effects {
  /** The new state. */
  db: AppState;
  /** In place of "db", for what changes all the time and no view shows: subscriptions tell of it with the next change. */
  "db-untold": AppState;
  /** Effects in a given order, or one of them twice. */
  fx: readonly (EffectEntry | undefined)[];
  dispatch: AppEvent;
  "dispatch-n": readonly (AppEvent | undefined)[];
  /** Handled right after the current event, before those already queued. */
  "dispatch-after": readonly (AppEvent | undefined)[];
  "dispatch-later": readonly { readonly ms: number; readonly dispatch: AppEvent }[];
  /** One event waits for each key; a new one takes its place. */
  "dispatch-debounce": { readonly key: string; readonly ms: number; readonly dispatch: AppEvent };
  /** Until stopped; a key that runs already goes on unchanged. */
  "interval/start": readonly { readonly key: string; readonly ms: number; readonly event: AppEvent }[];
  /** By key. */
  "interval/stop": readonly string[];
}

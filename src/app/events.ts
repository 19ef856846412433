import type { AppState } from "app/state";
import type { EffectMap } from "store/effects";
import { type Context, type EventArgs, type EventId, regEventFx } from "store/events";

/** Where a part of the state lies. If that depends on the state, the state before the event decides. */
export interface Place<Part> {
  readonly get: (db: AppState) => Part;
  readonly set: (db: AppState, part: Part) => AppState;
}
export type PartContext<Part> = Omit<Context, "db"> & { readonly db: Part };
export type PartEffects<Part> = Omit<EffectMap, "db"> & { readonly db?: Part };

/** The place of one top-level slice. */
export function slice<Key extends keyof AppState>(key: Key): Place<AppState[Key]> {
  return { get: (db) => db[key], set: (db, part) => (db[key] === part ? db : { ...db, [key]: part }) };
}

/** Handlers that get and give one part of the state as `db`. */
export function regEventFxIn<Part>(place: Place<Part>) {
  return <Id extends EventId>(
    id: Id,
    handler: (context: PartContext<Part>, ...args: EventArgs<Id>) => PartEffects<Part> | undefined,
  ): void =>
    regEventFx(id, (context, ...args) => {
      const effects = handler({ ...context, db: place.get(context.db) }, ...args);
      if (!effects) return undefined;
      return { ...effects, db: "db" in effects ? place.set(context.db, effects.db as Part) : undefined };
    });
}

export function regEventDbIn<Part>(place: Place<Part>) {
  return <Id extends EventId>(id: Id, handler: (part: Part, ...args: EventArgs<Id>) => Part): void =>
    regEventFxIn(place)(id, ({ db }, ...args) => ({ db: handler(db, ...args) }));
}

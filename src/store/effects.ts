/*
 * Carries out what event handlers give back. A map's state goes into the store first, then the
 * other values go to the functions registered under their ids. An effect whose area is absent is
 * kept until that area arrives.
 */
import { logger } from "lib/logging";
import { waitForArea } from "store/areas";
import type { Effects } from "store/registry";
import { setState, setStateUntold } from "store/state";
import { noteUnhandled } from "store/unhandled";

export type EffectId = keyof Effects;
/** What a handler gives back. "db" is applied first, the rest in the order of the keys. */
export type EffectMap = { readonly [Id in EffectId]?: Effects[Id] };
type ListableId = Exclude<EffectId, "db" | "fx">;
export type EffectEntry = { [Id in ListableId]: readonly [id: Id, value: Effects[Id]] }[ListableId];

const log = logger("store/effects");
const runners = new Map<string, (value: never) => void | Promise<void>>();

export function regFx<Id extends EffectId>(id: Id, run: (value: Effects[Id]) => void | Promise<void>): void {
  runners.set(id, run);
}

export function registeredEffects(): readonly string[] {
  return ["db", ...runners.keys()];
}

export function runEffects({ db, ...effects }: EffectMap): void {
  if (db) setState(db);
  for (const [id, value] of Object.entries(effects)) {
    // Undefined stands for no effect, so a handler may give a key conditionally; false, 0 and null
    // do run.
    if (value !== undefined) runEffect(id, value);
  }
}

/** One effect's failure doesn't keep the others from running. */
function runEffect(id: string, value: unknown): void {
  const run = runners.get(id);
  const fail = (error: unknown) => log.error(`The effect "${id}" failed`, error);
  try {
    // A promise's rejection is caught here, a direct throw below. An effect that waits for its
    // area runs after the later keys of its map.
    if (run) run(value as never)?.catch(fail);
    else if (!waitForArea(id, () => runEffect(id, value))) noteUnhandled("effects", id);
  } catch (error) {
    fail(error);
  }
}

regFx("db-untold", setStateUntold);

regFx("fx", (entries) => {
  for (const entry of entries) if (entry) runEffect(entry[0], entry[1]);
});

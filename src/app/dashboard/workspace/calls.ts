import { logger } from "lib/logging";
import { type EffectId, regFx } from "store/effects";
import { dispatch } from "store/events";
import type { AppEvent, Effects } from "store/registry";

export const log = logger("app/dashboard/workspace/fx");

interface Call<Value> {
  /** Gives the events that a success ends with. */
  run(value: Value): Promise<readonly AppEvent[]>;
  failed(error: unknown, value: Value): readonly AppEvent[];
  /** How a failure is logged; as an error under the effect's name, unless given. */
  logFailure?(error: unknown): void;
}

/** An effect that calls the backend, changes no state itself, and always ends with events. */
export function regCall<Id extends EffectId>(id: Id, call: Call<Effects[Id]>): void {
  const { run, failed, logFailure = (error) => log.error(`"${id}" failed`, error) } = call;
  regFx(id, async (value) => {
    const events = await run(value).catch((error) => {
      logFailure(error);
      return failed(error, value);
    });
    for (const event of events) dispatch(event);
  });
}

/** For failures that the person is told of and that nobody has to look into. */
export const unlogged = (): void => undefined;

import { createQueue } from "lib/async/task-queue";
import { logger } from "lib/logging";
import { regFx } from "store/effects";
import { dispatch } from "store/events";
import type { AppEvent } from "store/registry";

type Outcome = readonly (AppEvent | false | undefined)[];

/** For lists of events that the compiler would find too many ways to read. */
export const outcome = (...events: Outcome): Outcome => events;

export interface SharingCall {
  /** Gives the events that it ends with. */
  readonly send: () => Promise<Outcome>;
  /** For the log; without it a failure is only shown. */
  readonly name?: string;
  readonly failed: Outcome;
}

const log = logger("app/sharing");

/** One after the other: the backend ends with the last wish, and no list comes back older than a change before it. */
const calls = createQueue();

regFx("sharing/call", async ({ send, name, failed }) => {
  const attempt = () =>
    send().catch((error) => {
      if (name) log.error(`${name} failed`, error);
      return failed;
    });
  for (const event of await calls.enqueue(attempt)) if (event) dispatch(event);
});

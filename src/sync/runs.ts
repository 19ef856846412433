// How the managers run their pulls and pushes.
import { type RetryHandle, retry } from "lib/async/promise";

/** One run at a time. All requests that come during a run share the next one, and settle with it. */
export function coalesce(run: () => Promise<void>): () => Promise<void> {
  let previous: Promise<unknown> = Promise.resolve();
  let waiting: Promise<void> | undefined;
  return () => {
    if (!waiting) {
      waiting = previous.then(() => {
        waiting = undefined;
        return run();
      });
      previous = Promise.allSettled([waiting]);
    }
    return waiting;
  };
}

export interface Retries {
  /** Until the step succeeds, fails for good, or is cancelled: then it gives nothing. */
  run<Result>(step: () => Promise<Result>): Promise<Result | undefined>;
  /** What waits after a failure tries again at once. */
  hurry(): void;
  cancel(): void;
}

export function createRetries(mayPass: (error: unknown) => boolean): Retries {
  const running = new Set<RetryHandle<unknown>>();
  return {
    run(step) {
      const handle = retry(step, { initialDelay: 100, maxDelay: 5000, retry: mayPass });
      running.add(handle);
      return handle.promise.finally(() => running.delete(handle));
    },
    hurry() {
      for (const handle of running) handle.hurry();
    },
    cancel() {
      for (const handle of running) handle.stop();
    },
  };
}

/** For a run whose failures reach the listeners as events. */
export function inBackground(run: Promise<unknown>): void {
  run.catch(() => {});
}

/** Settles with whatever `listen` hears first, and then ends the listening. */
export function firstOutcome(
  listen: (resolve: () => void, reject: (error: unknown) => void) => readonly (() => void)[],
): Promise<void> {
  let stops: readonly (() => void)[] = [];
  const outcome = new Promise<void>((resolve, reject) => {
    stops = listen(resolve, reject);
  });
  return outcome.finally(() => {
    for (const stop of stops) stop();
  });
}

/*
 * Repeats work until it succeeds or is stopped, and puts time limits on promises. The loop in
 * repeatedly calls, reports and waits; retry is that loop ended by one success, with a growing
 * wait. Their handles end a wait early by aborting the signal that the current delay listens to.
 * Both timeouts go through limit, which sets a timer against the promise.
 */
import { AppError } from "lib/error";
import { logger } from "lib/logging";

const log = logger("lib/async/promise");

export interface RetryHandle<Result> {
  /** Nothing when stopped. */
  readonly promise: Promise<Result | undefined>;
  readonly stop: () => void;
  /** Ends the wait for the next try. */
  readonly hurry: () => void;
}

export interface RepeatOptions<Result> {
  /** ms, asked before each wait; 1000 */
  readonly delayFn?: () => number;
  readonly continue?: (error: unknown) => boolean;
  readonly maxCalls?: number;
  readonly onSuccess?: (result: Result) => void;
  readonly onError?: (error: unknown) => void;
  readonly logErrors?: boolean;
}

export interface RetryOptions {
  readonly maxTries?: number;
  readonly initialDelay?: number;
  readonly maxDelay?: number;
  readonly retry?: (error: unknown) => boolean;
}

/** Resolves after `ms`, or as soon as the signal aborts. */
export function delay(ms: number, signal?: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    const end = () => {
      clearTimeout(timer);
      // The loop passes the same signal to one wait after another, so without this every finished
      // wait would leave a listener behind.
      signal?.removeEventListener("abort", end);
      resolve();
    };
    // A signal that has already aborted sends no further event, so the listener below would never
    // be called; the timer of 0 ms ends the wait instead.
    const timer = setTimeout(end, signal?.aborted ? 0 : ms);
    signal?.addEventListener("abort", end);
  });
}

/** Again and again; failed calls don't count. A call under way when it is stopped still reports its outcome. */
export function repeatedly<Result>(
  run: () => Promise<Result> | Result,
  options: RepeatOptions<Result> = {},
): RetryHandle<void> {
  const { delayFn = () => 1000, maxCalls = Number.POSITIVE_INFINITY } = options;
  let waiting = new AbortController();
  let isStopped = false;

  // An aborted controller stays aborted, so later waits need a new one. During a call nothing
  // listens to the old signal, and the wait after that call keeps its full length.
  function hurry(): void {
    waiting.abort();
    waiting = new AbortController();
  }

  async function succeeds(): Promise<boolean> {
    try {
      const result = await run();
      // An error thrown by this callback lands in the catch below, so the call then counts as
      // failed.
      options.onSuccess?.(result);
      return true;
    } catch (error) {
      options.onError?.(error);
      // Only an explicit false ends the loop, by rejecting its promise; that last error reaches
      // onError but isn't logged here.
      if (options.continue?.(error) === false) throw error;
      if (options.logErrors) log.error("Error while repeatedly calling fn.", error);
      return false;
    }
  }

  async function loop(): Promise<undefined> {
    for (let calls = 0; !isStopped; await delay(delayFn(), waiting.signal)) {
      if (await succeeds()) calls += 1;
      // Looked at before the wait, so that no delay follows the last call.
      if (calls >= maxCalls || isStopped) return;
    }
  }

  function stop(): void {
    isStopped = true;
    hurry();
  }

  // The loop runs up to its first await right here, so the first call of run begins before the
  // caller has the handle.
  return { promise: loop(), stop, hurry };
}

/** Until it succeeds; waits 1 s, then twice as long each time, up to 10 s. */
export function retry<Result>(run: () => Promise<Result> | Result, options: RetryOptions = {}): RetryHandle<Result> {
  const { maxTries = Number.POSITIVE_INFINITY, initialDelay = 1000, maxDelay = 10_000 } = options;
  let failures = 0;
  let outcome: Result | undefined;
  const { promise, ...handle } = repeatedly(run, {
    maxCalls: 1,
    // The failure has already been counted in continue when this is asked: the first gives 1000 *
    // 2 ** 0 = 1000, the fourth 8000, and the fifth 16000, cut to 10000.
    delayFn: () => Math.min(maxDelay, initialDelay * 2 ** (failures - 1)),
    continue: (error) => ++failures < maxTries && (options.retry?.(error) ?? true),
    onSuccess: (result) => {
      outcome = result;
    },
  });
  return { promise: promise.then(() => outcome), ...handle };
}

function limit<Result>(promise: Promise<Result>, ms: number, message: string, onLate?: () => void): Promise<Result> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => {
      reject(new AppError(message, { reason: "timeout", timeout: ms, transient: true }));
      onLate?.();
    }, ms);
    // Once the limit has passed, a late result or error changes nothing, as a promise settles only
    // once.
    promise.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}

/** Fails with the reason "timeout". */
export function timeout<Result>(promise: Promise<Result>, ms: number): Promise<Result> {
  return limit(promise, ms, `No answer within ${ms} ms`);
}

/** The same, aborting what runs. */
export function withAbortSignalTimeout<Result>(
  run: (signal: AbortSignal) => Promise<Result>,
  ms = 60_000,
): Promise<Result> {
  const controller = new AbortController();
  // Calling run inside then turns an exception that it throws at once into a rejection.
  const running = Promise.resolve(controller.signal).then(run);
  return limit(running, ms, "with-abort-signal-timeout+: promise timed out", () => controller.abort());
}

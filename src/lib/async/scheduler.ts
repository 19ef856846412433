export interface DeadlineOptions<Handle> {
  /** With no more than this left, in ms, the callback is due. */
  readonly thresholdMs: number;
  /** Each wait is the time left divided by it. */
  readonly divisor: number;
  readonly scheduleFn: (run: () => void, ms: number) => Handle;
}

const handles = new Map<string, unknown>();

/**
 * Runs the callback at a time of the wall clock, which it reads at ever shorter intervals, since one long timer
 * stands still while the computer sleeps. Gives the handles of all waiting keys; a second call for a key takes the
 * place of its handle and leaves its timer running.
 */
export function runAt<Handle>(
  key: string,
  callback: () => void,
  deadline: number,
  options: DeadlineOptions<Handle>,
): ReadonlyMap<string, unknown> {
  const { thresholdMs, divisor, scheduleFn } = options;
  const remaining = deadline - Date.now();
  function run(): void {
    handles.delete(key);
    callback();
  }
  const again = () => runAt(key, callback, deadline, options);
  return handles.set(key, remaining > thresholdMs ? scheduleFn(again, remaining / divisor) : scheduleFn(run, 0));
}

/** Counts while it runs. The four give false when they change nothing. */
export interface Ticker {
  start(): boolean;
  pause(): boolean;
  resume(): boolean;
  stop(): boolean;
  /** ms that it has run. */
  elapsed(): number;
  /** Ticks since the start; gives the way to stop listening. */
  watch(listener: (ticks: number) => void): () => void;
}

interface Timers {
  setTimeout(handler: () => void, ms: number): unknown;
  clearTimeout(timer: never): void;
}

/**
 * `window`: by that one's timers, which go on while the main window is hidden. The count comes from the clock, so a
 * timer that is late or slowed down loses no time.
 */
export function createTicker(ms: number, { window: timers = globalThis }: { readonly window?: Timers } = {}): Ticker {
  const listeners = new Set<(ticks: number) => void>();
  let status: "stopped" | "running" | "paused" = "stopped";
  /** ms that it had run when it last started or resumed, and when that was. */
  let [before, since] = [0, 0];
  let timer: unknown;

  const elapsed = () => before + Date.now() - since;

  function schedule(): void {
    timer = timers.setTimeout(tick, ms - (elapsed() % ms));
  }

  function tick(): void {
    const ticks = Math.floor(elapsed() / ms);
    schedule();
    for (const listener of [...listeners]) listener(ticks);
  }

  function run(from: typeof status): boolean {
    if (status !== from) return false;
    [status, since] = ["running", Date.now()];
    schedule();
    return true;
  }

  function halt(next: typeof status, kept: number): true {
    timers.clearTimeout(timer as never);
    [status, before] = [next, kept];
    return true;
  }

  return {
    start: () => run("stopped"),
    resume: () => run("paused"),
    pause: () => status === "running" && halt("paused", elapsed()),
    stop: () => status !== "stopped" && halt("stopped", 0),
    elapsed: () => (status === "running" ? elapsed() : before),
    watch(listener) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
}

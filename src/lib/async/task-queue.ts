/*
 * Runs tasks with a limit on how many are under way at once and gives each caller a promise for
 * its own result. enqueue puts a task in its place in the waiting list, and startWhatMay moves
 * tasks from the front into free slots. When work ends, it frees its slot and looks for more.
 */
import { AppError } from "lib/error";

export type Priority = "high" | "medium" | "low";

export interface TaskQueue {
  enqueue<Result>(task: () => Promise<Result> | Result, priority?: Priority): Promise<Result>;
}

export interface QueueOptions {
  /** "fifo" */
  readonly order?: "fifo" | "priority";
  /** Waiting ones; no limit */
  readonly maxSize?: number;
  /** 1 */
  readonly concurrency?: number;
  /** true */
  readonly continueOnError?: boolean;
}

interface Waiting {
  readonly rank: number;
  readonly run: () => Promise<void>;
  readonly reject: (error: unknown) => void;
}

const RANKS: Readonly<Record<Priority, number>> = { high: 1, medium: 2, low: 3 };

const skipped = (reason: "queue-full" | "queue-failed") => new AppError("Skipping task", { reason });

/** A task that had to make room fails with the reason "queue-full", one after a failure with "queue-failed". */
export function createQueue(options: QueueOptions = {}): TaskQueue {
  const { order = "fifo", maxSize = Number.POSITIVE_INFINITY, concurrency = 1, continueOnError = true } = options;
  const waiting: Waiting[] = [];
  let running = 0;
  let failed = false;

  async function work({ run, reject }: Waiting): Promise<void> {
    running += 1;
    try {
      // The code that queued the task finishes first.
      await undefined;
      // The failure flag is never reset, so without continueOnError each task that gets here after
      // a failure is refused, also one queued later.
      if (failed && !continueOnError) throw skipped("queue-failed");
      await run();
    } catch (error) {
      failed = true;
      reject(error);
    }
    running -= 1;
    startWhatMay();
  }

  function startWhatMay(): void {
    for (const task of waiting.splice(0, concurrency - running)) void work(task);
  }

  return {
    enqueue: (task, priority = "low") =>
      new Promise((resolve, reject) => {
        // With maxSize 2 and two waiting, 2 + 1 - 2 = 1 task leaves the front; running ones don't
        // count.
        const displaced = waiting.splice(0, Math.max(0, waiting.length + 1 - maxSize));
        for (const other of displaced) other.reject(skipped("queue-full"));
        const rank = order === "priority" ? RANKS[priority] : 0;
        // Behind the last one of equal or smaller rank, so equals keep their order: rank 2 goes to
        // place 2 in [1, 2, 3]. With none found, -1 + 1 gives the front.
        const place = waiting.findLastIndex((other) => other.rank <= rank) + 1;
        waiting.splice(place, 0, { rank, reject, run: async () => resolve(await task()) });
        startWhatMay();
      }),
  };
}

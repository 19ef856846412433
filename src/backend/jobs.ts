import { randomUUID } from "node:crypto";
import type { Backend } from "backend/context";
import type { Feature } from "backend/feature";
import { logFailure } from "backend/log";
import { HOUR, SECOND } from "lib/time";

/**
 * Delayed work that outlives a crash. A job that doesn't wait is one transaction with the removal of its row;
 * one that waits may run a second time after a crash. A job that throws is tried again later.
 */
export interface Job<Payload = void> {
  readonly kind: string;
  /** Runs by itself, soon after each start and then at this distance. */
  readonly every?: number;
  /** The payload has been through JSON. */
  run(backend: Backend, payload: Payload): void | Promise<void>;
}

export interface Timing {
  readonly delay?: number;
  /** Only one job of a kind waits under a key; it gets the newest payload. */
  readonly key?: string;
  /** Asking again puts the waiting job off, but at most this long after the first asking. Not given: its time stays. */
  readonly atLatest?: number;
}

interface JobRow {
  readonly kind: string;
  readonly key: string;
  readonly payload?: string;
  readonly dueAt: number;
  readonly attempts: number;
  readonly revision: number;
}

const maxAttempts = 12;
const firstPeriodicRun = 5 * SECOND;

export function scheduleJob<Payload>(backend: Backend, job: Job<Payload>, payload: Payload, timing: Timing = {}): void {
  const { delay = 0, key = randomUUID(), atLatest = delay } = timing;
  const now = Date.now();
  backend.db.run(
    `INSERT INTO jobs (kind, key, payload, dueAt, latestAt) VALUES (?, ?, ?, ?, ?)
     ON CONFLICT DO UPDATE SET payload = excluded.payload, dueAt = min(excluded.dueAt, latestAt), revision = revision + 1`,
    job.kind,
    key,
    JSON.stringify(payload),
    now + delay,
    now + atLatest,
  );
  backend.db.afterCommit(() => backend.jobs.wakeAt(now + delay));
}

export class JobRunner {
  #backend: Backend | undefined;
  #timer: NodeJS.Timeout | undefined;
  #wakesAt = Number.POSITIVE_INFINITY;
  readonly #jobs = new Map<string, Job<unknown>>();
  readonly #running = new Set<string>();

  start(backend: Backend): void {
    this.#backend = backend;
    for (const job of backend.features.flatMap((feature) => feature.jobs ?? [])) {
      this.#jobs.set(job.kind, job);
      if (job.every) scheduleJob<unknown>(backend, job, undefined, { key: "periodic", delay: firstPeriodicRun });
    }
    this.wakeAt(Date.now());
  }

  /** Jobs that are running keep their rows and begin anew at the next start. */
  stop(): void {
    this.#backend = undefined;
    clearTimeout(this.#timer);
  }

  wakeAt(time: number): void {
    const backend = this.#backend;
    if (!backend || time >= this.#wakesAt) return;
    clearTimeout(this.#timer);
    this.#wakesAt = time;
    this.#timer = setTimeout(() => this.#runDue(backend), Math.min(time - Date.now(), HOUR));
  }

  #runDue(backend: Backend): void {
    this.#wakesAt = Number.POSITIVE_INFINITY;
    const now = Date.now();
    for (const row of backend.db.all<JobRow>("SELECT * FROM jobs WHERE dueAt <= ? ORDER BY dueAt, rowid", now)) {
      this.#run(backend, row).catch((error) => {
        logFailure("The job table can't be written", error);
        this.wakeAt(Date.now() + 10 * SECOND);
      });
    }
    const next = backend.db.get<{ dueAt?: number }>("SELECT min(dueAt) AS dueAt FROM jobs WHERE dueAt > ?", now);
    if (next?.dueAt !== undefined) this.wakeAt(next.dueAt);
  }

  async #run(backend: Backend, row: JobRow): Promise<void> {
    const job = this.#jobs.get(row.kind);
    const name = `${row.kind} ${row.key}`;
    if (!job || this.#running.has(name)) return;
    this.#running.add(name);
    try {
      const waiting = backend.db.transaction(() => {
        const result = job.run(backend, row.payload === undefined ? undefined : JSON.parse(row.payload));
        if (!result) this.#finish(backend, job, row);
        return result;
      });
      if (!waiting) return;
      await waiting;
      if (this.#backend) backend.db.transaction(() => this.#finish(backend, job, row));
    } catch (error) {
      // Stopping closes the database under a job that waits; it begins anew at the next start.
      if (!this.#backend) return;
      logFailure(`The job "${row.kind}" failed`, error);
      this.#retry(backend, job, row);
    } finally {
      this.#running.delete(name);
    }
  }

  #finish(backend: Backend, job: Job<unknown>, { kind, key, revision }: JobRow): void {
    const removed = backend.db.run("DELETE FROM jobs WHERE kind = ? AND key = ? AND revision = ?", kind, key, revision);
    // Asked for again while it ran.
    if (!removed) this.wakeAt(Date.now());
    else if (job.every) scheduleJob(backend, job, undefined, { key, delay: job.every });
  }

  #retry(backend: Backend, job: Job<unknown>, row: JobRow): void {
    if (row.attempts + 1 >= maxAttempts) {
      this.#finish(backend, job, row);
      return;
    }
    const dueAt = Date.now() + 2 ** row.attempts * SECOND;
    backend.db.run(
      "UPDATE jobs SET attempts = attempts + 1, dueAt = ?, latestAt = ? WHERE kind = ? AND key = ?",
      dueAt,
      dueAt,
      row.kind,
      row.key,
    );
    this.wakeAt(dueAt);
  }
}

export const jobs: Feature = {
  migrations: [
    {
      name: "jobs",
      sql: `
        CREATE TABLE jobs (
          kind TEXT NOT NULL, key TEXT NOT NULL, payload TEXT,
          dueAt INTEGER NOT NULL, latestAt INTEGER NOT NULL,
          attempts INTEGER NOT NULL DEFAULT 0, revision INTEGER NOT NULL DEFAULT 0,
          PRIMARY KEY (kind, key)
        );
        CREATE INDEX jobsByTime ON jobs (dueAt);`,
    },
  ],
};

import type { RouteTransition } from "lib/router";

/** Entry type: its data. */
export interface LogEntries {
  /** The route's module is ready. */
  "router/transition": RouteTransition;
}

export interface LogEntry<Type extends keyof LogEntries = keyof LogEntries> {
  /** Sorts by time. */
  readonly id: string;
  readonly type: Type;
  /** ms */
  readonly time: number;
  readonly data: LogEntries[Type];
}

/** What has happened, for trackers and flags. */
export interface EventLog {
  append<Type extends keyof LogEntries>(entry: {
    readonly type: Type;
    readonly data: LogEntries[Type];
    readonly time?: number;
  }): LogEntry<Type>;
  /** Gives the way to stop. */
  listen<Type extends keyof LogEntries>(type: Type, listener: (entry: LogEntry<Type>) => void): () => void;
}

export interface BatchingLog extends EventLog {
  /** Entries appended while `work` runs reach their listeners when it has ended, also when it fails. */
  batch<Result>(work: () => Promise<Result>): Promise<Result>;
}

interface Registration {
  readonly type: keyof LogEntries;
  listener(entry: LogEntry): void;
}

export function createEventLog(now: () => number = Date.now, nodeId: string = randomNodeId()): BatchingLog {
  const nextId = idGenerator(nodeId);
  const registrations = new Set<Registration>();
  const heldBack: LogEntry[] = [];
  let holding = false;

  /** What a listener appends waits for its turn. A listener's failure ends that entry's delivery only, and is thrown last. */
  function deliver(): void {
    const failures: unknown[] = [];
    holding = true;
    for (let entry = heldBack.shift(); entry; entry = heldBack.shift()) {
      try {
        for (const { type, listener } of [...registrations]) if (type === entry.type) listener(entry);
      } catch (error) {
        failures.push(error);
      }
    }
    holding = false;
    if (failures.length > 0) throw failures[0];
  }

  return {
    append(given) {
      if ("id" in given) throw new Error("Must not contain `:id`", { cause: given });
      const time = now();
      const entry = { id: nextId(time), type: given.type, time: given.time ?? time, data: given.data };
      heldBack.push(entry);
      if (!holding) deliver();
      return entry;
    },
    listen(type, listener) {
      const registration: Registration = { type, listener };
      registrations.add(registration);
      return () => registrations.delete(registration);
    },
    batch(work) {
      holding = true;
      return work().finally(deliver);
    },
  };
}

function base36(value: number, width: number): string {
  return value.toString(36).padStart(width, "0");
}

function randomNodeId(): string {
  return base36(Math.floor(Math.random() * 36 ** 8), 8);
}

function idGenerator(nodeId: string): (time: number) => string {
  let last = { time: Number.NaN, count: 0 };
  return (time) => {
    last = { time, count: time === last.time ? last.count + 1 : 0 };
    return base36(time, 8) + nodeId + base36(last.count, 4);
  };
}

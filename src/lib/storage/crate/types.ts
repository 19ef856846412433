import type { Listen } from "lib/async/emitter";
import type { Watchable } from "lib/async/watchable";

/** Named maps in memory, written through to a persister. */
export interface Crate<Data extends Structures = Structures> {
  readonly data: Watchable<Data>;
  /** Once open. */
  readonly accessMode: AccessMode;
  readonly listen: Listen<CrateEvents>;
  open(): Promise<void>;
  /**
   * In memory at once; resolves when written. After a failed write nothing more is written.
   * "write-error" tells of the failure, so the promise may be left alone.
   */
  transact(ops: readonly CrateOp<Data>[]): Promise<void>;
  /** Until the writes queued so far have ended, well or not. */
  settled(): Promise<void>;
  /** Waits for them too. */
  close(): Promise<void>;
}
export type Structures = Readonly<Record<string, ReadonlyMap<unknown, unknown>>>;

/** read-only: another window writes; unavailable: in memory only. */
export type AccessMode = "read-write" | "read-only" | "unavailable";

/** sorted-map: by key. */
export type CrateKind = "map" | "sorted-map";

export type CrateOp<Data extends Structures = Structures> = {
  [Id in keyof Data & string]: Data[Id] extends ReadonlyMap<infer Key, infer Value>
    ?
        | { readonly id: Id; readonly opType: "assoc"; readonly k: Key; readonly v: Value }
        | { readonly id: Id; readonly opType: "dissoc"; readonly k: Key }
        | { readonly id: Id; readonly opType: "empty" }
    : never;
}[keyof Data & string];

export interface WriteStatistics {
  readonly queued: number;
  /** These two: of the latest writes. */
  readonly batchSizes: readonly number[];
  readonly durations: readonly number[];
}

export interface CrateEvents {
  "write-delay": [statistics: WriteStatistics];
  /** Also for a structure that could not be read: the crate goes on in memory without it. */
  "write-error": [error: Error];
  close: [];
}

export interface CrateOptions<Data extends Structures> {
  /** Keeps crates of one persister apart. */
  readonly path: readonly unknown[];
  readonly kinds: { readonly [Id in keyof Data]: CrateKind };
  /** Structures in which windows never use each other's keys: a read-only window writes these too. */
  readonly writtenByAll?: readonly (keyof Data)[];
  /** Structures with work that exists nowhere else: a write to these alone outlives the window. `writtenByAll` */
  readonly journaled?: readonly (keyof Data)[];
  /** Absent: in memory only. */
  readonly persister?: Persister;
  /** ms, 90000 */
  readonly writeTimeout?: number;
}

/** `Op`: the persister's own form of a change. */
export interface Persister<Op = unknown> {
  isAvailable(): Promise<boolean>;
  open(
    path: string,
  ): Promise<{ readonly accessMode: AccessMode; readonly close: () => void; readonly journal?: Journal }>;
  /** All or none. */
  execute(ops: readonly Op[]): Promise<void>;
  interpreter(kind: CrateKind): Interpreter<Op>;
}

/** Hands the writes that a window had no time to finish on to the next one that opens the crate. */
export interface Journal {
  /** By windows that have gone; some may have been written after all. */
  readonly left: readonly CrateOp[];
  dropLeft(): void;
  /** All that would be lost if the window went now. */
  note(unwritten: readonly CrateOp[]): void;
  close(): void;
}

export interface Interpreter<Op = unknown> {
  translate(structure: string, op: CrateOp, path: string): Op;
  load(structure: string, path: string): Promise<ReadonlyMap<unknown, unknown>>;
}

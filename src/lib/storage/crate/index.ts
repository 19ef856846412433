import { createEmitter } from "lib/async/emitter";
import { createQueue } from "lib/async/task-queue";
import { createCell } from "lib/async/watchable";
import { applyOps, arrange } from "lib/storage/crate/ops";
import type {
  AccessMode,
  Crate,
  CrateEvents,
  CrateKind,
  CrateOp,
  CrateOptions,
  Journal,
  Persister,
  Structures,
} from "lib/storage/crate/types";

export type * from "lib/storage/crate/types";

const WRITES_REMEMBERED = 20;

/** Not yet opened. */
export function createCrate<Data extends Structures>(options: CrateOptions<Data>): Crate<Data> {
  const { writeTimeout = 90_000, writtenByAll = [], journaled = writtenByAll } = options;
  const kinds: Readonly<Record<string, CrateKind>> = options.kinds;
  const path = JSON.stringify(options.path);
  const data = createCell(Object.fromEntries(Object.keys(kinds).map((id) => [id, new Map()])) as Structures as Data);
  const emitter = createEmitter<CrateEvents>();
  const writeQueue = createQueue({ continueOnError: false });
  const statistics = { queued: 0, batchSizes: [] as number[], durations: [] as number[] };
  let accessMode: AccessMode = "unavailable";
  /** While there is something to write to. */
  let store: Persister | undefined;
  let journal: Journal | undefined;
  const unwritten = new Set<readonly CrateOp[]>();
  let opened: Promise<void> | undefined;
  let lastWrite = Promise.resolve();

  const interpreterOf = (persister: Persister, id: string) => persister.interpreter(kinds[id] as CrateKind);
  const mayWrite = ({ id }: CrateOp) => accessMode === "read-write" || writtenByAll.includes(id);

  async function open(): Promise<void> {
    const { persister } = options;
    if (!(await persister?.isAvailable()) || !persister) return;
    const access = await persister.open(path);
    emitter.listen("close", access.close);
    accessMode = access.accessMode;
    if (accessMode === "unavailable") return;
    store = persister;
    const loaded = await Promise.all(Object.keys(kinds).map(async (id) => [id, await load(persister, id)] as const));
    data.set(Object.fromEntries(loaded) as Data);
    journal = access.journal;
    if (journal) finishWritesOf(journal);
  }

  /** What this window may not write stays for one that may. */
  function finishWritesOf({ left, dropLeft }: Journal): void {
    if (left.length === 0) return;
    const takesAll = store !== undefined && left.every(mayWrite);
    transact(left).then(
      () => takesAll && dropLeft(),
      () => {}, // "write-error" has told of it.
    );
  }

  function keepUntilWritten(ops: readonly CrateOp[], written: Promise<void>): void {
    const note = () => journal?.note([...unwritten].flat());
    unwritten.add(ops);
    note();
    written.then(
      () => unwritten.delete(ops) && note(),
      () => {}, // They stay: the next window may have more luck.
    );
  }

  /** What can be read is kept when another structure is damaged: it may hold work that was never sent. */
  async function load(persister: Persister, id: string): Promise<ReadonlyMap<unknown, unknown>> {
    const interpreter = interpreterOf(persister, id);
    try {
      return arrange(kinds[id], await interpreter.load(id, path));
    } catch (error) {
      store = undefined;
      emitter.trigger("write-error", error as Error);
      return new Map();
    }
  }

  async function writeBatch(persister: Persister, ops: readonly CrateOp[]): Promise<void> {
    const start = Date.now();
    const noteDuration = () => {
      statistics.durations = [...statistics.durations, Date.now() - start].slice(-WRITES_REMEMBERED);
    };
    const timer = setTimeout(() => {
      noteDuration();
      emitter.trigger("write-delay", { ...statistics });
    }, writeTimeout);
    statistics.batchSizes = [...statistics.batchSizes, ops.length].slice(-WRITES_REMEMBERED);
    try {
      await persister.execute(ops.map((op) => interpreterOf(persister, op.id).translate(op.id, op, path)));
    } catch (error) {
      emitter.trigger("write-error", error as Error);
      throw error;
    } finally {
      clearTimeout(timer);
      noteDuration();
    }
  }

  function transact(ops: readonly CrateOp[]): Promise<void> {
    data.set(applyOps(data.get(), kinds, ops) as Data);
    const persister = store;
    const toWrite = ops.filter(mayWrite);
    if (!persister || toWrite.length === 0) return Promise.resolve();
    statistics.queued += 1;
    const written = writeQueue.enqueue(() => writeBatch(persister, toWrite));
    if (toWrite.every(({ id }) => journaled.includes(id))) keepUntilWritten(toWrite, written);
    lastWrite = Promise.allSettled([written]).then(() => {
      statistics.queued -= 1;
    });
    return written;
  }

  return {
    data,
    get accessMode() {
      return accessMode;
    },
    listen: emitter.listen,
    open: () => (opened ??= open()),
    transact,
    settled: () => lastWrite,
    async close() {
      store = undefined;
      await lastWrite;
      journal?.close();
      emitter.trigger("close");
      emitter.clear();
    },
  };
}

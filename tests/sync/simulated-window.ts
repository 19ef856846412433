import type { RequestFn } from "api/endpoints";
import { type Keyspace, typeCodes, workspaceQuery } from "api/objects";
import { createDocumentManager } from "app/documents/manager/impl/crate";
import { entriesToObjects } from "app/documents/objects/core";
import { createObjectManager } from "app/documents/objects/manager/impl/crate";
import { delay } from "lib/async/promise";
import { typedUuid } from "lib/id";
import { transactionOf } from "model/entities/fixtures";
import { invertOps } from "model/entities/inverse";
import { uncontestedOps } from "model/entities/replay";
import { validateTransaction } from "model/entities/transactions";
import type { DocumentId, EditorId, Op } from "model/types";
import { documentConnector, keyspaceConnector } from "sync/connector/remote";
import { pollingStrategy } from "sync/strategies/polling";
import { type Disk, networkError } from "tests/support/sync";
import type { Count } from "tests/sync/bad-network";
import { randomOps } from "tests/sync/edits";
import type { Random } from "tests/sync/random";

/** One change that a person made. `isOwed`: it was kept or shown as saved, so it must never be lost. */
export interface Edit {
  readonly name: string;
  /** The document or the folder. */
  readonly target: string;
  isOwed: boolean;
}

export interface Seat {
  readonly editorId: EditorId;
  readonly documentId: DocumentId;
  readonly keyspace: Keyspace;
  readonly disk: Disk;
  readonly request: RequestFn;
  readonly random: Random;
  readonly count: Count;
  /** Only this seat renames them. */
  readonly ownFolders: string[];
}

const POLLING_INTERVAL = 120;
let editCount = 0;

/** The real managers of one page, from its load until it is closed or killed. */
export class SimulatedWindow {
  readonly documents;
  readonly objects;
  readonly transactions: Edit[] = [];
  readonly renames: Edit[] = [];
  /** Changes that the managers gave up, and failures that no network explains. */
  readonly surprises: unknown[] = [];
  private readonly persister;
  private readonly undoStack: (readonly Op[])[] = [];
  private writing = 0;
  private isAlive = true;

  constructor(private readonly seat: Seat) {
    const { documentId, editorId, keyspace } = seat;
    const diskRandom = seat.random.fork();
    const request: RequestFn = (call) => (this.isAlive ? seat.request(call) : Promise.reject(networkError()));
    const persister = seat.disk.window(async () => {
      this.writing += 1;
      await delay(diskRandom.below(diskRandom.chance(0.05) ? 150 : 3));
      this.writing -= 1;
    });
    this.persister = persister;
    const strategy = () => pollingStrategy(POLLING_INTERVAL, "test");
    this.documents = createDocumentManager({
      documentId,
      editorId,
      persister,
      connector: documentConnector(request),
      strategy: strategy(),
    });
    const connector = keyspaceConnector(request, { keyspace, editorId });
    this.objects = createObjectManager({
      keyspace,
      persister,
      connector,
      query: workspaceQuery,
      strategy: strategy(),
      reserved: new Set(),
    });
    this.documents.listen("set-aside", (changes) => this.surprises.push(changes));
    this.documents.listen("interrupted", ({ reason, error }) => {
      if (reason !== "network" && reason !== "server-error") this.surprises.push(error);
    });
  }

  async load(): Promise<void> {
    await this.objects.init();
    this.objects.start();
    // What such a window wrote before may be newer than the store it starts from: then it counts as another writer.
    if (this.objects.accessMode === "read-only") this.seat.ownFolders.length = 0;
    await this.documents.start({ localFirst: true });
  }

  editDocument(): void {
    const { documentId, random } = this.seat;
    const name = `edit ${++editCount}`;
    const { entities } = this.documents.document();
    const undone = random.chance(0.2) && this.undoStack.pop();
    const ops = undone
      ? uncontestedOps(entities, invertOps(undone))
      : validateTransaction(entities, transactionOf(randomOps(entities, documentId, random))).ops;
    if (ops.length === 0) return;
    if (undone) this.seat.count("undos");
    // An undo can be taken back, too.
    this.undoStack.push(ops);
    const meta = { name, ...(undone && { undo: true as const }) };
    this.documents.transact(transactionOf(ops, { documentId, meta, createdAt: editCount }));
    this.seat.count("document edits");
    this.transactions.push({ name, target: documentId, isOwed: false });
  }

  /** One of its own, or the one that everybody fights over. */
  renameFolder(contested: string): void {
    const { ownFolders, random } = this.seat;
    if (ownFolders.length < 2) ownFolders.push(typedUuid(typeCodes.dirent));
    const target = random.pick([...ownFolders, contested]) ?? contested;
    const name = `edit ${++editCount}`;
    this.objects.write(entriesToObjects([["dirent", target, { entryType: "folder", name }]]));
    this.objects.sync().catch(() => {});
    this.seat.count("object writes");
    if (target !== contested) this.renames.push({ name, target, isOwed: false });
  }

  /** Between tasks, when no write is under way, none is waiting either. */
  noteWhatIsOwed(): void {
    const isWritten = this.writing === 0;
    if (isWritten || this.documents.isSynced()) owe(this.transactions);
    if ((isWritten && this.objects.accessMode === "read-write") || this.objects.isSynced()) owe(this.renames);
  }

  async close(): Promise<void> {
    await Promise.all([this.documents.close(), this.objects.close()]);
    this.noteWhatIsOwed();
  }

  async kill(): Promise<void> {
    this.noteWhatIsOwed();
    this.isAlive = false;
    this.persister.kill();
    await Promise.all([this.documents.stop(), this.objects.stop()]);
  }
}

function owe(edits: readonly Edit[]): void {
  for (const edit of edits) edit.isOwed = true;
}

// What this device keeps of one document: the backend's state at a version, and the local transactions on top of it.
import type { DocumentMeta, PushedTransaction, StoredTransaction } from "api/endpoints";
import type { SeqId } from "api/ids";
import { MAX_FOLLOWING } from "api/rules/documents";
import { isEqual } from "lib/equal";
import { type CrateOp, createCrate, type Persister } from "lib/storage/crate";
import { applyTransaction } from "model/entities/apply";
import { withoutTakenBack } from "model/entities/taken-back";
import type { DocumentId, DocumentValue, Entity, EntityId, Transaction } from "model/types";

/** The base lies there entity by entity, so that a small change is a small write. */
interface DocRecord {
  /** Under "meta". */
  readonly documentMeta?: DocumentMeta;
  /** These two under "base". */
  readonly version?: SeqId;
  readonly schemaVersion?: number;
  /** These two under the entity's id. */
  readonly stored?: Entity;
  readonly stamp?: number;
}

type DocumentData = {
  readonly doc: ReadonlyMap<string, DocRecord>;
  /** By sequence number, until they are part of the base. */
  readonly transactions: ReadonlyMap<number, PushedTransaction>;
  /** By sequence number: the version that the push was answered with. */
  readonly acks: ReadonlyMap<number, SeqId>;
  readonly "sync-state": ReadonlyMap<"last-pushed", number>;
};
type Op = CrateOp<DocumentData>;

const kinds = { doc: "map", transactions: "sorted-map", acks: "sorted-map", "sync-state": "map" } as const;
const EMPTY: DocumentValue = { entities: {} };

const put = (k: string, v: DocRecord): Op => ({ id: "doc", opType: "assoc", k, v });

function baseOps(base: DocumentValue, version: SeqId, changed: Iterable<EntityId>): readonly Op[] {
  const records = Array.from(changed, (id) => put(id, { stored: base.entities[id], stamp: base.entityStamps?.[id] }));
  return [put("base", { version, schemaVersion: base.schemaVersion }), ...records];
}

function readBase(doc: DocumentData["doc"]): DocumentValue {
  const entities: Record<EntityId, Entity> = {};
  const entityStamps: Record<EntityId, number> = {};
  for (const [id, { stored, stamp }] of doc) {
    if (stored) entities[id] = stored;
    if (stamp !== undefined) entityStamps[id] = stamp;
  }
  return { entities, entityStamps, schemaVersion: doc.get("base")?.schemaVersion };
}

function removalOps(locals: readonly PushedTransaction[]): readonly Op[] {
  return locals.flatMap(({ sequence: k }): Op[] => [
    { id: "transactions", opType: "dissoc", k },
    { id: "acks", opType: "dissoc", k },
  ]);
}

/** Changes are in memory at once. The crate tells of writes that fail. */
export class DocumentStore {
  readonly crate;
  readonly sessionId = crypto.randomUUID();
  /** The base with the local transactions. */
  document = EMPTY;
  private base = EMPTY;
  /** A pull may bring a transaction, and with it take its number from the others, before its push is answered. */
  private lastGiven = 0;

  constructor(documentId: DocumentId, persister: Persister | undefined) {
    const path = ["document-manager", documentId];
    this.crate = createCrate<DocumentData>({ path, kinds, persister, writtenByAll: ["transactions", "acks"] });
  }

  async open(): Promise<void> {
    await this.crate.open();
    this.base = readBase(this.data.doc);
    void this.crate.transact(removalOps(this.includedAt(this.version)));
    this.replay();
  }

  private get data(): DocumentData {
    return this.crate.data.get();
  }

  /** Those that are not part of the base yet, oldest first. */
  get locals(): readonly PushedTransaction[] {
    return [...this.data.transactions.values()];
  }

  get meta(): DocumentMeta | undefined {
    return this.data.doc.get("meta")?.documentMeta;
  }

  get version(): SeqId {
    return this.data.doc.get("base")?.version ?? 0;
  }

  /** There is something to show. */
  get holdsDocument(): boolean {
    return this.data.doc.has("base") || this.locals[0]?.transaction.meta.initial === true;
  }

  /** Those that the backend has not acknowledged. */
  get unsent(): readonly PushedTransaction[] {
    return this.locals.filter(({ sequence }) => !this.data.acks.has(sequence));
  }

  get nextUnsent(): PushedTransaction | undefined {
    return this.unsent[0];
  }

  /** The same without what the backend will leave out of them. */
  get standing(): readonly PushedTransaction[] {
    const unsent = new Map(withoutTakenBack(this.unsent).map((local) => [local.sequence, local]));
    return this.locals.map((local) => unsent.get(local.sequence) ?? local);
  }

  /** Up to the last that takes something back: only with what it takes back do others hear of neither. */
  get sentWithNext(): readonly PushedTransaction[] {
    const next = this.isNew ? [] : this.unsent.slice(0, 1 + MAX_FOLLOWING);
    const standing = withoutTakenBack(next);
    const last = next.findLastIndex((local, index) => local !== standing[index] || local.transaction.meta.undo);
    return next.slice(1, last + 1);
  }

  /** The backend doesn't know of it yet. */
  get isNew(): boolean {
    return this.nextUnsent?.transaction.meta.initial === true;
  }

  setMeta(documentMeta: DocumentMeta): void {
    void this.crate.transact([put("meta", { documentMeta })]);
  }

  add(transaction: Transaction): void {
    this.document = applyTransaction(this.document, transaction);
    // From the clock, so that windows which share the store never take the same number.
    const now = Date.now() * 1000 + Math.floor(Math.random() * 1000);
    const known = Math.max(this.locals.at(-1)?.sequence ?? 0, this.data["sync-state"].get("last-pushed") ?? 0);
    const sequence = Math.max(now, known + 1, this.lastGiven + 1);
    this.lastGiven = sequence;
    const local = { sessionId: this.sessionId, sequence, transaction };
    void this.crate.transact([{ id: "transactions", opType: "assoc", k: sequence, v: local }]);
  }

  acknowledge(local: PushedTransaction, version: SeqId): void {
    const { sequence } = local;
    void this.crate.transact([
      { id: "acks", opType: "assoc", k: sequence, v: version },
      { id: "sync-state", opType: "assoc", k: "last-pushed", v: sequence },
    ]);
    if (version <= this.version) this.remove(local);
  }

  remove(local: PushedTransaction): void {
    const wasApplied = this.data.transactions.has(local.sequence);
    void this.crate.transact(removalOps([local]));
    if (wasApplied) this.replay();
  }

  /** Gives those of the pulled transactions that were new here and are not this session's. */
  rebase(pulled: readonly StoredTransaction[]): readonly StoredTransaction[] {
    const fresh = pulled.filter(({ seqId }) => seqId > this.version);
    const version = fresh.at(-1)?.seqId;
    if (version === undefined) return [];
    this.base = fresh.reduce(applyTransaction, this.base);
    const brought = fresh.flatMap(({ sessionId, sequence }) => {
      const local = this.data.transactions.get(sequence);
      return local?.sessionId === sessionId ? [local] : [];
    });
    const touched = new Set(fresh.flatMap(({ ops }) => ops.map(({ entity }) => entity)));
    const included = new Set([...brought, ...this.includedAt(version)]);
    void this.crate.transact([...baseOps(this.base, version, touched), ...removalOps([...included])]);

    const foreign = fresh.filter(({ sessionId }) => sessionId !== this.sessionId);
    const shown = this.document;
    this.replay();
    // This session's own transactions mostly show already, and what shows keeps its identity.
    const isShown = (id: EntityId) => isEqual(shown.entities[id], this.document.entities[id]);
    if (foreign.length === 0 && [...touched].every(isShown)) this.document = shown;
    return foreign;
  }

  setBase(base: DocumentValue, version: SeqId): void {
    this.base = base;
    const records = baseOps(base, version, Object.keys(base.entities));
    void this.crate.transact([{ id: "doc", opType: "empty" }, ...records, ...removalOps(this.includedAt(version))]);
    this.replay();
  }

  /** Transactions that another window has stored since this one opened stay: that window answers for them. */
  async clear(): Promise<void> {
    const emptied: readonly Op[] = [
      { id: "doc", opType: "empty" },
      { id: "sync-state", opType: "empty" },
    ];
    const written = this.crate.transact([...emptied, ...removalOps(this.locals)]);
    this.base = EMPTY;
    this.replay();
    await Promise.allSettled([written]);
  }

  private includedAt(version: SeqId): readonly PushedTransaction[] {
    return this.locals.filter(({ sequence }) => (this.data.acks.get(sequence) ?? Number.POSITIVE_INFINITY) <= version);
  }

  private replay(): void {
    this.document = this.standing.reduce(
      (document, { transaction }) => applyTransaction(document, transaction),
      this.base,
    );
  }
}

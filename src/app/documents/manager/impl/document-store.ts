// What this device keeps of one document: the backend's state at a version, and the local transactions on top of it.
import type { DocumentMeta, StoredTransaction } from "api/endpoints";
import type { SeqId } from "api/ids";
import { type CrateOp, createCrate, type Persister } from "lib/storage/crate";
import { applyTransaction, isSameEntity } from "model/entities/apply";
import type { DocumentId, DocumentValue, Entity, EntityId, Transaction } from "model/types";

/** Session and sequence number tell it apart at the backend, whichever window sends it and however often. */
interface LocalTransaction {
  readonly sessionId: string;
  readonly sequence: number;
  readonly transaction: Transaction;
  /** The number of the first of those that are void with this one: after it all is as it was before them. */
  readonly takesBack?: number;
}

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
  readonly transactions: ReadonlyMap<number, LocalTransaction>;
  /** By sequence number: the version that the push was answered with. */
  readonly acks: ReadonlyMap<number, SeqId>;
  readonly "sync-state": ReadonlyMap<"last-pushed", number>;
};
type Op = CrateOp<DocumentData>;

const kinds = { doc: "map", transactions: "sorted-map", acks: "sorted-map", "sync-state": "map" } as const;
const EMPTY: DocumentValue = { entities: {} };

/** How far back a transaction is looked for that a new one takes back. */
const MOST_TAKEN_BACK = 50;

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

function removalOps(locals: readonly LocalTransaction[]): readonly Op[] {
  return locals.flatMap(({ sequence: k }): Op[] => [
    { id: "transactions", opType: "dissoc", k },
    { id: "acks", opType: "dissoc", k },
  ]);
}

/** Its number is used up all the same: another window that has it may send it, too. */
function emptied({ sessionId, sequence, transaction }: LocalTransaction): Op {
  const v = { sessionId, sequence, transaction: { ...transaction, ops: [] } };
  return { id: "transactions", opType: "assoc", k: sequence, v };
}

/** Changes are in memory at once. The crate tells of writes that fail. */
export class DocumentStore {
  readonly crate;
  readonly sessionId = crypto.randomUUID();
  /** The base with the local transactions. */
  document = EMPTY;
  private base = EMPTY;
  /** As it was before each of the latest local transactions, as long as nobody else's have come since. */
  private befores: readonly { readonly local: LocalTransaction; readonly document: DocumentValue }[] = [];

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
  get locals(): readonly LocalTransaction[] {
    return [...this.data.transactions.values()];
  }

  /** Without those that have been taken back before the backend had them: what others have done there meanwhile stays. */
  get standing(): readonly LocalTransaction[] {
    const standing: LocalTransaction[] = [];
    // Those of another window may lie between.
    const voidFrom = new Map<string, number>();
    for (const local of this.locals.toReversed()) {
      const { sessionId, sequence, takesBack } = local;
      if (sequence >= (voidFrom.get(sessionId) ?? Number.POSITIVE_INFINITY)) continue;
      if (takesBack !== undefined && this.isUnsent(takesBack)) voidFrom.set(sessionId, takesBack);
      else standing.push(local);
    }
    return standing.reverse();
  }

  private isUnsent(sequence: number): boolean {
    return this.data.transactions.has(sequence) && !this.data.acks.has(sequence);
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
  get unsent(): readonly LocalTransaction[] {
    return this.locals.filter(({ sequence }) => this.isUnsent(sequence));
  }

  get nextUnsent(): LocalTransaction | undefined {
    return this.unsent[0];
  }

  /** The backend doesn't know of it yet. */
  get isNew(): boolean {
    return this.nextUnsent?.transaction.meta.initial === true;
  }

  setMeta(documentMeta: DocumentMeta): void {
    void this.crate.transact([put("meta", { documentMeta })]);
  }

  add(transaction: Transaction): void {
    const { document } = this;
    this.document = applyTransaction(document, transaction);
    // From the clock, so that windows which share the store never take the same number.
    const now = Date.now() * 1000 + Math.floor(Math.random() * 1000);
    const last = Math.max(this.locals.at(-1)?.sequence ?? 0, this.data["sync-state"].get("last-pushed") ?? 0);
    const sequence = Math.max(now, last + 1);
    const local = { sessionId: this.sessionId, sequence, transaction, takesBack: this.firstTakenBack(transaction) };
    this.befores = [...this.befores.slice(1 - MOST_TAKEN_BACK), { local, document }];
    void this.crate.transact([{ id: "transactions", opType: "assoc", k: sequence, v: local }]);
  }

  private firstTakenBack({ ops }: Transaction): number | undefined {
    const touched = new Set(ops.map(({ entity }) => entity));
    for (const { local, document } of this.befores.toReversed()) {
      if (!this.isUnsent(local.sequence) || local.transaction.meta.initial) return undefined;
      for (const { entity } of local.transaction.ops) touched.add(entity);
      if ([...touched].every((id) => isSameEntity(document.entities[id], this.document.entities[id])))
        return local.sequence;
    }
    return undefined;
  }

  /** With all that was done up to its undo. */
  removeTakenBack(local: LocalTransaction): void {
    void this.crate.transact(removalOps([local, ...this.takenBackWith(local)]));
  }

  private takenBackWith({ sessionId, sequence }: LocalTransaction): readonly LocalTransaction[] {
    const later = this.locals.filter((local) => local.sessionId === sessionId && local.sequence > sequence);
    return later.slice(0, 1 + later.findIndex(({ takesBack }) => takesBack === sequence));
  }

  acknowledge(local: LocalTransaction, version: SeqId): void {
    const { sequence } = local;
    void this.crate.transact([
      { id: "acks", opType: "assoc", k: sequence, v: version },
      { id: "sync-state", opType: "assoc", k: "last-pushed", v: sequence },
    ]);
    if (version <= this.version) this.remove(local);
  }

  remove(local: LocalTransaction): void {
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
    const sentEmpty = new Set(fresh.flatMap(({ sequence, ops }) => (ops.length === 0 ? sequence : [])));
    const takenBack = brought
      .filter(({ sequence }) => sentEmpty.has(sequence))
      .flatMap((one) => this.takenBackWith(one));
    const touched = new Set(fresh.flatMap(({ ops }) => ops.map(({ entity }) => entity)));
    const included = new Set([...brought, ...this.includedAt(version)]);
    void this.crate.transact([
      ...baseOps(this.base, version, touched),
      ...takenBack.map(emptied),
      ...removalOps([...included]),
    ]);

    // This session's own transactions show already, and what shows keeps its identity.
    const foreign = fresh.filter(({ sessionId }) => sessionId !== this.sessionId);
    if (foreign.length > 0) this.replay();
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

  private includedAt(version: SeqId): readonly LocalTransaction[] {
    return this.locals.filter(({ sequence }) => (this.data.acks.get(sequence) ?? Number.POSITIVE_INFINITY) <= version);
  }

  private replay(): void {
    this.befores = [];
    this.document = this.standing.reduce(
      (document, { transaction }) => applyTransaction(document, transaction),
      this.base,
    );
  }
}

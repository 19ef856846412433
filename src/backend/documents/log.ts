// A document is its transactions, numbered without gaps. Snapshots and the cache only save reading them all.
import type { StoredTransaction } from "api/endpoints";
import type { SeqId } from "api/ids";
import { type Backend, perBackend } from "backend/context";
import { type DocumentRow, getDocument } from "backend/documents/documents";
import { packSnapshot, unpackSnapshot } from "backend/documents/snapshot-format";
import { type Job, scheduleJob } from "backend/jobs";
import { logFailure } from "backend/log";
import { read } from "lib/codec/transit";
import { applyTransaction } from "model/entities/core";
import type { DocumentId, DocumentValue, Transaction } from "model/types";

const snapshotEvery = 100;
/** Such as the first transaction of an imported deck. */
const snapshotAfterLength = 100_000;
const maxPageBytes = 16_000_000;
const maxCachedDocuments = 200;
const maxCachedBytes = 200_000_000;

export type Receipt = Omit<StoredTransaction, keyof Transaction>;

interface Version {
  readonly seqId: SeqId;
  readonly value: DocumentValue;
}

/** The documents used last, the most recent at the end. */
const cacheOf = perBackend(() => new Map<DocumentId, Version & { readonly bytes: number }>());

/** Only what has been committed may outlive its database transaction. */
function remember(backend: Backend, { documentId, seqId, maxBytes }: DocumentRow, value: DocumentValue): void {
  backend.db.afterCommit(() => {
    const cache = cacheOf(backend);
    cache.delete(documentId);
    let bytes = [...cache.values()].reduce((total, entry) => total + entry.bytes, maxBytes);
    for (const [oldest, entry] of cache) {
      if (cache.size < maxCachedDocuments && bytes <= maxCachedBytes) break;
      cache.delete(oldest);
      bytes -= entry.bytes;
    }
    cache.set(documentId, { seqId, value, bytes: maxBytes });
  });
}

export function transactionsAfter(
  { db }: Backend,
  documentId: DocumentId,
  offset: SeqId,
  limit: number,
): readonly StoredTransaction[] {
  return db
    .all<Receipt & { body: string }>(
      `SELECT seqId, editorId, sessionId, sequence, body FROM transactions
       WHERE documentId = ? AND seqId > ? ORDER BY seqId LIMIT ?`,
      documentId,
      offset,
      limit,
    )
    .map(({ body, ...receipt }) => ({ ...(read(body) as Transaction), ...receipt }));
}

/** The limit, or less where so many transactions would be too much for one answer; never 0. */
export function pageSize({ db }: Backend, documentId: DocumentId, offset: SeqId, limit: number): number {
  const sql =
    "SELECT octet_length(body) AS bytes FROM transactions WHERE documentId = ? AND seqId > ? ORDER BY seqId LIMIT ?";
  let total = 0;
  for (const [count, { bytes }] of db.all<{ bytes: number }>(sql, documentId, offset, limit).entries()) {
    total += bytes;
    if (total > maxPageBytes && count > 0) return count;
  }
  return limit;
}

function nearestSnapshot({ db }: Backend, documentId: DocumentId, seqId: SeqId): Version {
  const row = db.get<{ seqId: SeqId; body: Buffer }>(
    "SELECT seqId, body FROM snapshots WHERE documentId = ? AND seqId <= ? ORDER BY seqId DESC LIMIT 1",
    documentId,
    seqId,
  );
  try {
    if (row) return { seqId: row.seqId, value: unpackSnapshot(row.body) };
  } catch (error) {
    // Such as one that a newer version of Node has written.
    logFailure(`A snapshot of ${documentId} can't be read, so its transactions are`, error);
  }
  return { seqId: 0, value: { entities: {} } };
}

/** The document now, or as it was at a version. */
export function contentOf(backend: Backend, document: DocumentRow, seqId = document.seqId): DocumentValue {
  const { documentId } = document;
  const cached = cacheOf(backend).get(documentId);
  if (cached?.seqId === seqId) return cached.value;
  const known = cached && cached.seqId < seqId ? cached : nearestSnapshot(backend, documentId, seqId);
  const later = transactionsAfter(backend, documentId, known.seqId, seqId - known.seqId);
  const value = later.reduce(applyTransaction, known.value);
  if (seqId === document.seqId) remember(backend, document, value);
  return value;
}

/** `document` and `value` are as the transaction leaves them; `body` is the transaction in Transit. */
export function appendToLog(
  backend: Backend,
  document: DocumentRow,
  value: DocumentValue,
  receipt: Receipt,
  body: string,
): void {
  const { documentId, seqId } = document;
  backend.db.insert("transactions", { documentId, ...receipt, body });
  remember(backend, document, value);
  if (seqId % snapshotEvery !== 0 && body.length <= snapshotAfterLength) return;
  backend.db.afterCommit(() => dueForSnapshot(backend).set(documentId, { seqId, value }));
  scheduleJob(backend, takeSnapshot, { documentId, seqId });
}

/** The cache has moved on by the time that the job runs, and reading the version again would hold everybody up. */
const dueForSnapshot = perBackend(() => new Map<DocumentId, Version>());

export const takeSnapshot: Job<{ readonly documentId: DocumentId; readonly seqId: SeqId }> = {
  kind: "take-snapshot",
  async run(backend, { documentId, seqId }) {
    const due = dueForSnapshot(backend).get(documentId);
    const isAtHand = due?.seqId === seqId;
    if (isAtHand) dueForSnapshot(backend).delete(documentId);
    const body = await packSnapshot(isAtHand ? due.value : contentOf(backend, getDocument(backend, documentId), seqId));
    // Not for a document that has been purged meanwhile.
    backend.db.run(
      "INSERT OR REPLACE INTO snapshots SELECT documentId, seqId, ? FROM transactions WHERE documentId = ? AND seqId = ?",
      body,
      documentId,
      seqId,
    );
  },
};

export function dropLog(backend: Backend, documentId: DocumentId): void {
  backend.db.run("DELETE FROM transactions WHERE documentId = ?", documentId);
  backend.db.run("DELETE FROM snapshots WHERE documentId = ?", documentId);
  cacheOf(backend).delete(documentId);
}

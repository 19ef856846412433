// A document is its transactions, numbered without gaps. Snapshots and the cache only save reading them all.
import { deserialize, serialize } from "node:v8";
import { deflateSync, inflateSync } from "node:zlib";
import type { StoredTransaction } from "api/endpoints";
import type { SeqId } from "api/ids";
import { applyTransaction, plainDocument } from "app/entities/core";
import type { DocumentId, DocumentValue, Transaction } from "app/entities/types";
import { type Backend, perBackend } from "backend/context";
import { type DocumentRow, getDocument } from "backend/documents/documents";
import { type Job, scheduleJob } from "backend/jobs";
import { logFailure } from "backend/log";
import { read } from "lib/transit";

const snapshotEvery = 100;
/** Such as the first transaction of an imported deck. */
const snapshotAfterLength = 100_000;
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

function nearestSnapshot({ db }: Backend, documentId: DocumentId, seqId: SeqId): Version {
  const row = db.get<{ seqId: SeqId; body: Buffer }>(
    "SELECT seqId, body FROM snapshots WHERE documentId = ? AND seqId <= ? ORDER BY seqId DESC LIMIT 1",
    documentId,
    seqId,
  );
  try {
    if (row) return { seqId: row.seqId, value: deserialize(inflateSync(row.body)) };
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
  const snapshot = nearestSnapshot(backend, documentId, seqId);
  const later = transactionsAfter(backend, documentId, snapshot.seqId, seqId - snapshot.seqId);
  const value = later.reduce(applyTransaction, snapshot.value);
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
  if (seqId % snapshotEvery === 0 || body.length > snapshotAfterLength)
    scheduleJob(backend, takeSnapshot, { documentId, seqId });
}

/** After the push has been answered, and not in Transit: for a large document that would hold up everybody for a second. */
export const takeSnapshot: Job<{ readonly documentId: DocumentId; readonly seqId: SeqId }> = {
  kind: "take-snapshot",
  run(backend, { documentId, seqId }) {
    const body = deflateSync(serialize(plainDocument(contentOf(backend, getDocument(backend, documentId), seqId))), {
      level: 1,
    });
    backend.db.run(
      "INSERT OR REPLACE INTO snapshots (documentId, seqId, body) VALUES (?, ?, ?)",
      documentId,
      seqId,
      body,
    );
  },
};

export function dropLog(backend: Backend, documentId: DocumentId): void {
  backend.db.run("DELETE FROM transactions WHERE documentId = ?", documentId);
  backend.db.run("DELETE FROM snapshots WHERE documentId = ?", documentId);
  cacheOf(backend).delete(documentId);
}

import type { DocumentMeta, DocumentPermission, StoredTransaction } from "api/endpoints";
import type { DocumentManager } from "app/documents/manager";
import { applyTransaction } from "model/entities/apply";
import { withoutTakenBack } from "model/entities/taken-back";
import type { DocumentValue, Op, Transaction } from "model/types";
import type { DocumentConnector } from "sync/protocols";
import { vi } from "vitest";

export const documentId = "deck";

export const transaction = (...ops: readonly Op[]): Transaction => ({
  documentId,
  ops,
  meta: {},
  schemaVersion: 2,
  createdAt: 1,
});
export const addSlide = (value: string) =>
  transaction({ op: "insert-after", entity: documentId, attribute: "slides", value });
export const removeSlide = (value: string) =>
  transaction({ op: "delete-after", entity: documentId, attribute: "slides", value });
export const write = (entity: string, value: string) => transaction({ op: "set", entity, attribute: "body", value });
export const creation: Transaction = {
  ...transaction({ op: "set", entity: documentId, attribute: "kind", value: "document" }),
  meta: { initial: true },
};

/**
 * Without a root entity, or with one of another kind, the list is empty: `{ entities: {} }` gives
 * [].
 */
export function slidesIn({ entities }: DocumentValue): readonly string[] {
  const root = entities[documentId];
  return (root?.kind === "document" && root.slides) || [];
}
export const slidesOf = (manager: DocumentManager) => slidesIn(manager.document());

export const metaOf = (...permissions: DocumentPermission[]): DocumentMeta => ({
  permissions: new Set(permissions),
  title: "Deck",
  public: false,
});

/** One document's log, with the backend's rules for repeated pushes and for readers. */
export function fakeBackend(transactions: readonly Transaction[] = [creation]) {
  // A transaction's seqId is its index plus one. Nothing is taken out, so both `since` and the
  // log's length serve as versions.
  const log: StoredTransaction[] = [];
  const state = { meta: metaOf("document:read", "document:transaction-read"), pageSize: 100 };

  // Session and sequence together identify a push. A repeated one gets the version of the first
  // and leaves the log as it was. The default sequence is the log's length, so calls that leave
  // out the last two arguments never count as repeats.
  function accept(accepted: Transaction, sessionId = "somebody else", sequence = log.length): { version: number } {
    const known = log.find((stored) => stored.sessionId === sessionId && stored.sequence === sequence);
    // `push` on an array gives the new length, which equals the seqId just set: with two entries
    // stored, the third gets seqId 3 and 3 is returned.
    return {
      version: known?.seqId ?? log.push({ ...accepted, sessionId, sequence, seqId: log.length + 1, editorId: "e" }),
    };
  }
  for (const each of transactions) accept(each);

  const connector = {
    pull: vi.fn<DocumentConnector["pull"]>(async ({ since }) => {
      // `since` works as an index: 2 skips seqIds 1 and 2 and begins with 3. Without the right to
      // read transactions the answer is empty but still carries the meta.
      const rest = state.meta.permissions.has("document:transaction-read") ? log.slice(since) : [];
      return {
        documentDetails: rest.slice(0, state.pageSize),
        more: rest.length > state.pageSize,
        limit: state.pageSize,
        meta: state.meta,
      };
    }),
    pullSnapshot: vi.fn<DocumentConnector["pullSnapshot"]>(async () => ({
      version: log.length,
      data: log.reduce<DocumentValue>(applyTransaction, { entities: {} }),
      meta: state.meta,
    })),
    push: vi.fn<DocumentConnector["push"]>(async ({ following = [], ...first }) => {
      // What takes something back is settled over the whole batch before it is logged. The
      // versions come in the order of the batch: the first is the answer's own, the others go into
      // `following`.
      const [version = 0, ...rest] = withoutTakenBack([first, ...following]).map(
        ({ transaction, sessionId, sequence }) => accept(transaction, sessionId, sequence).version,
      );
      return { version, following: rest };
    }),
  };
  return { log, state, accept, connector };
}

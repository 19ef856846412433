// Two people's changes to one group can each be sound, and together not. The backend, which orders them, mends that.
import type { Backend } from "backend/context";
import type { Accepted } from "backend/documents/accept";
import { transactionsAfter } from "backend/documents/log";
import { logFailure } from "backend/log";
import { mendingOps, staleFrames, wasRegrouped } from "model/entities/structure";
import type { EntityId, SetOp, Transaction } from "model/types";

/** How far back a change is looked for that the sender hadn't seen. */
const maxUnseen = 300;

function regroupedBlocks(backend: Backend, { document, transaction, before }: Accepted): ReadonlyMap<EntityId, SetOp> {
  const stale = staleFrames(before, transaction.ops);
  if (stale.length === 0) return new Map();
  const last = document.seqId - 1;
  // Without the first, which can be a whole imported deck.
  const offset = Math.max(1, last - maxUnseen);
  const earlier = transactionsAfter(backend, document.documentId, offset, last - offset).toReversed();
  return new Map(stale.filter((op) => wasRegrouped(op, earlier)).map((op) => [op.entity, op]));
}

/** Nothing for nearly every transaction. */
export function mendingAfter(backend: Backend, accepted: Accepted): Transaction | undefined {
  const { transaction, before, after } = accepted;
  try {
    const ops = mendingOps(before, after, transaction.ops, regroupedBlocks(backend, accepted));
    const { documentId, schemaVersion, createdAt, meta } = transaction;
    const own = { mended: true, appVersion: meta.appVersion } as const;
    return ops.length > 0 ? { documentId, ops, schemaVersion, createdAt, meta: own } : undefined;
  } catch (error) {
    // A client can write anything into an entity; its change counts all the same.
    logFailure(`The slides of ${transaction.documentId} can't be checked`, error);
    return undefined;
  }
}

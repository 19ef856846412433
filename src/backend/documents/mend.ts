// Two people's changes to one group can each be sound, and together not. The backend, which orders them, mends that.
import type { StoredTransaction } from "api/endpoints";
import type { Backend } from "backend/context";
import type { Accepted } from "backend/documents/accept";
import type { DocumentRow } from "backend/documents/documents";
import { transactionsAfter } from "backend/documents/log";
import { logFailure } from "backend/log";
import { groupMendingOps } from "model/entities/group-races";
import { mendingOps, staleFrames, wasRegrouped } from "model/entities/structure";
import type { Op, Transaction } from "model/types";

/** How far back a change is looked for that the sender hadn't seen. */
const maxUnseen = 300;

/** What the sender can have missed, newest first. */
function unseenBefore(backend: Backend, { documentId, seqId }: DocumentRow): readonly StoredTransaction[] {
  const last = seqId - 1;
  // Without the first, which can be a whole imported deck.
  const offset = Math.max(1, last - maxUnseen);
  return transactionsAfter(backend, documentId, offset, last - offset).toReversed();
}

function opsAfter(backend: Backend, accepted: Accepted, sender: string): readonly Op[] {
  const { document, transaction, before, after } = accepted;
  const { ops } = transaction;
  const stale = staleFrames(before, ops);
  if (stale.length === 0) return mendingOps(before, after, ops, new Map());
  const earlier = unseenBefore(backend, document).map((one) => ({ ...one, isOwn: one.sessionId === sender }));
  const moves = groupMendingOps(before, after, ops, earlier);
  if (moves) return moves;
  const regrouped = stale.filter((op) => before[op.entity]?.kind === "block" && wasRegrouped(op, earlier));
  return mendingOps(before, after, ops, new Map(regrouped.map((op) => [op.entity, op])));
}

/** Nothing for nearly every transaction. `sender`: the session that it came from. */
export function mendingAfter(backend: Backend, accepted: Accepted, sender: string): Transaction | undefined {
  const { transaction } = accepted;
  try {
    const ops = opsAfter(backend, accepted, sender);
    const { documentId, schemaVersion, createdAt, meta } = transaction;
    const own = { mended: true, appVersion: meta.appVersion } as const;
    return ops.length > 0 ? { documentId, ops, schemaVersion, createdAt, meta: own } : undefined;
  } catch (error) {
    // A client can write anything into an entity; its change counts all the same.
    logFailure(`The slides of ${transaction.documentId} can't be checked`, error);
    return undefined;
  }
}

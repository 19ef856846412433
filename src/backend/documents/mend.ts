// Two people's changes to one group or table can each be sound, and together not. The backend, which orders them, mends
// that.
import type { Backend } from "backend/context";
import type { Accepted } from "backend/documents/accept";
import type { DocumentRow } from "backend/documents/documents";
import { transactionsAfter } from "backend/documents/log";
import { logFailure } from "backend/log";
import type { Earlier } from "model/entities/group-races";
import { lineMendingOps } from "model/entities/line-races";
import { placeMendingOps } from "model/entities/races";
import type { Op, Transaction } from "model/types";

/** How far back a change is looked for that the sender hadn't seen. */
const maxUnseen = 300;
/** Most senders have missed little. */
const pageLength = 20;

/** What is kept along with a change never stands against another. */
const isChange = ({ attribute }: Op) => attribute !== "ownRoom";

/** What the sender can have missed, newest first. */
function* unseenBefore(backend: Backend, { documentId, seqId }: DocumentRow, sender: string): Iterable<Earlier> {
  // Without the first, which can be a whole imported deck.
  const first = Math.max(1, seqId - 1 - maxUnseen);
  for (let last = seqId - 1; last > first; last -= pageLength) {
    const offset = Math.max(first, last - pageLength);
    const page = transactionsAfter(backend, documentId, offset, last - offset).toReversed();
    for (const one of page) yield { ...one, ops: one.ops.filter(isChange), isOwn: one.sessionId === sender };
  }
}

/** Nothing for nearly every transaction. `sender`: the session that it came from. */
export function mendingAfter(backend: Backend, accepted: Accepted, sender: string): Transaction | undefined {
  const { transaction, before, after } = accepted;
  try {
    const unseen = () => unseenBefore(backend, accepted.document, sender);
    const change = { ...transaction, ops: transaction.ops.filter(isChange) };
    const ops = [
      ...placeMendingOps(before, after, change, unseen),
      ...lineMendingOps(before, after, { ops: change.ops, sessionId: sender }, unseen),
    ];
    const { documentId, schemaVersion, createdAt, meta } = transaction;
    const own = { mended: true, appVersion: meta.appVersion } as const;
    return ops.length > 0 ? { documentId, ops, schemaVersion, createdAt, meta: own } : undefined;
  } catch (error) {
    // A client can write anything into an entity; its change counts all the same.
    logFailure(`The slides of ${transaction.documentId} can't be checked`, error);
    return undefined;
  }
}

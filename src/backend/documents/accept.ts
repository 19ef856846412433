/*
 * Turns a pushed transaction into the next state of a document. `store` first works out everything
 * that can be refused here, namely assignees, the ops themselves, the root and the size, and only
 * then writes the row and the log and tells the other features. `acceptTransaction` runs it once
 * for the push and, if mending yields a transaction, once more on the row that the first run
 * returned.
 */
import { randomUUID } from "node:crypto";
import type { PushedTransaction } from "api/endpoints";
import type { SeqId } from "api/ids";
import type { Backend } from "backend/context";
import { type Actor, actingEditor, type DocumentRow, updateDocument } from "backend/documents/documents";
import { followTransaction } from "backend/documents/listing";
import { appendToLog, contentOf } from "backend/documents/log";
import { mendingAfter } from "backend/documents/mend";
import { noteParticipant } from "backend/documents/participants";
import { may } from "backend/documents/rights";
import { tell } from "backend/happenings";
import { malformed, tooLarge } from "backend/refusal";
import { findEditor, findMember } from "backend/workspaces/members";
import { write } from "lib/codec/transit";
import { errorMessage } from "lib/error";
import { applyTransaction, plainDocument } from "model/entities/core";
import type { DocumentValue, EditorId, EntityMap, Op, Transaction } from "model/types";

const maxDocumentBytes = 100_000_000;

export interface Accepted {
  /** With the transaction in it. */
  readonly document: DocumentRow;
  readonly transaction: Transaction;
  readonly before: EntityMap;
  readonly after: EntityMap;
  readonly by: Actor;
}

/** Applies a transaction to the newest state and stores it, with all that follows from it. Checks no right. */
export function acceptTransaction(backend: Backend, current: DocumentRow, push: PushedTransaction, by: Actor): SeqId {
  const accepted = store(backend, current, push, by);
  const transaction = mendingAfter(backend, accepted, push.sessionId);
  // The mend builds on the updated row: from seqId 7 the push becomes 8 and the mend 9, while the
  // caller gets 8. A fresh session id keeps its sequence of 1 apart from the numbers of the
  // sender's session. What the mend leads to is not mended again.
  if (transaction) store(backend, accepted.document, { transaction, sessionId: randomUUID(), sequence: 1 }, by);
  return accepted.document.seqId;
}

function store(backend: Backend, current: DocumentRow, push: PushedTransaction, by: Actor): Accepted {
  const before = contentOf(backend, current);
  const transaction = withValidAssignees(backend, current, before.entities, push.transaction);
  const after = applied(before, transaction);
  // Only losing the root is refused. A document that has none yet passes, whether or not this
  // transaction brings it.
  if (isRoot(before, current) && !isRoot(after, current)) throw malformed("A presentation can't lose its root.");
  // Written from the filtered transaction, so the log holds the ops that were applied and not
  // those that were dropped.
  const body = write(transaction);
  const seqId = current.seqId + 1;
  // With 99,999,000 stored and a body of 2,000 the sum is over the limit, so the content is
  // measured; if that gives 60,000,000, it becomes the new `maxBytes` and later sums start from
  // there.
  const maxBytes = checkedSize(current.maxBytes + Buffer.byteLength(body), after);
  const document = updateDocument(backend, current, { seqId, maxBytes, updatedAt: by.at });
  const editorId = actingEditor(backend, document.workspaceId, by.person);
  appendToLog(backend, document, after, { seqId, editorId, sessionId: push.sessionId, sequence: push.sequence }, body);
  noteParticipant(backend, document.documentId, editorId, by.person);
  const accepted = { document, transaction, before: before.entities, after: after.entities, by };
  followTransaction(backend, accepted);
  tell(backend, "transaction-accepted", accepted);
  return accepted;
}

const isRoot = ({ entities }: DocumentValue, { documentId }: DocumentRow) => entities[documentId]?.kind === "document";

function applied(value: DocumentValue, transaction: Transaction): DocumentValue {
  try {
    return applyTransaction(value, transaction);
  } catch (error) {
    throw malformed(errorMessage(error));
  }
}

/** Adding up the transactions overrates a document; it is only measured when that sum is too much. */
function checkedSize(estimate: number, value: DocumentValue): number {
  if (estimate <= maxDocumentBytes) return estimate;
  const bytes = Buffer.byteLength(write(plainDocument(value)));
  if (bytes > maxDocumentBytes) throw tooLarge("The presentation would be larger than 100 MB.");
  return bytes;
}

/** A member, or a guest who works on the presentation, by the editor id that they have there. */
function isAssignable(backend: Backend, document: DocumentRow, editorId: EditorId): boolean {
  const editor = findEditor(backend, editorId);
  if (!editor) return false;
  const member = findMember(backend, document.workspaceId, editor.userId);
  // A member counts only under the editor id of this workspace; an id that the same person has
  // elsewhere is not accepted.
  if (member) return member.editorId === editorId;
  return editor.workspaceId === undefined && may(backend, document, editor.userId, "document:write");
}

/**
 * Assigning anybody from outside is refused; a copy or an undo that only carries such a name along loses the name, and
 * nothing else.
 */
function withValidAssignees(
  backend: Backend,
  document: DocumentRow,
  entities: EntityMap,
  transaction: Transaction,
): Transaction {
  // Taking an assignee away sets `undefined` and is always allowed.
  const assignsStranger = (op: Op) =>
    op.op === "set" &&
    op.attribute === "assignee" &&
    op.value !== undefined &&
    !isAssignable(backend, document, String(op.value));
  const invalid = new Set(transaction.ops.filter(assignsStranger));
  if (invalid.size === 0) return transaction;
  // `entities` is the state before the transaction, so a kind found there means that the slide
  // already existed. One such op refuses the whole push, unless it is an undo. If the entity is
  // new, as in a copy, only its assignee op is left out and the rest goes through.
  if (!transaction.meta.undo && [...invalid].some(({ entity }) => entities[entity]?.kind)) {
    throw malformed("Slides can only be assigned to people who work on the presentation.");
  }
  return { ...transaction, ops: transaction.ops.filter((op) => !invalid.has(op)) };
}

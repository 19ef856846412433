/*
 * Takes in transactions that a client pushes, one or several at a time, and answers with the
 * version each got. All are checked for form, then what later ones take back is dropped, and then
 * they are appended one by one in the order sent. A push is known by document, session and
 * sequence, so a client that got no answer can send it again and gets the same version. A first
 * transaction for an unknown document also creates it, in the sender's private space.
 */
import type { PushedTransaction } from "api/endpoints";
import type { SeqId } from "api/ids";
import { MAX_FOLLOWING } from "api/rules/documents";
import type { Backend } from "backend/context";
import { acceptTransaction } from "backend/documents/accept";
import { type DocumentRow, findDocument, makerOf, now, type Space } from "backend/documents/documents";
import { createDocument } from "backend/documents/lifecycle";
import { openDocument } from "backend/documents/rights";
import { type Caller, endpoint } from "backend/http/endpoint";
import { textual, uuid } from "backend/http/schemas";
import { derivedId } from "backend/objects/ids";
import { setObject } from "backend/objects/store";
import type { Person } from "backend/people/people";
import { conflict, forbidden, malformed, notFound } from "backend/refusal";
import { type Editor, findEditor, requireMember } from "backend/workspaces/members";
import { withoutTakenBack } from "model/entities/taken-back";
import { transactionSchema } from "model/specs/transaction";
import type { DocumentId, EditorId, Transaction } from "model/types";
import { z } from "zod";

export const maxPushBytes = 64 * 1024 * 1024;

/** The id of the dirent that the backend makes for a document that came without one. */
export const standInDirentId = (documentId: DocumentId) => derivedId("dirent", documentId);

function createInPrivateSpace(backend: Backend, documentId: DocumentId, editor: Editor): void {
  const maker = requireMember(editor);
  const space: Space = ["private-space", maker.editorId];
  const direntId = standInDirentId(documentId);
  // The row and the dirent belong together: createDocument leaves the dirent to its caller, and
  // the two must agree on direntId.
  createDocument(backend, { documentId, space, direntId }, maker, Date.now());
  setObject(backend, space, "dirent", direntId, { entryType: "document", documentId, name: "Untitled presentation" });
}

/** Everybody who pulls sees the others' sessions; pushing under one would make its owner's next change count as stored. */
function isOwnSession(backend: Backend, documentId: DocumentId, sessionId: string, person: Person): boolean {
  const sql = "SELECT editorId FROM transactions WHERE documentId = ? AND sessionId = ? LIMIT 1";
  const earlier = backend.db.get<{ editorId: EditorId }>(sql, documentId, sessionId);
  // A session that has written nothing here yet is free to use. The comparison is by person, not
  // by editor.
  return !earlier || findEditor(backend, earlier.editorId)?.userId === person.userId;
}

/**
 * Undefined when the push hasn't been stored yet.
 */
function versionGiven({ db }: Backend, { sessionId, sequence, transaction }: PushedTransaction): SeqId | undefined {
  const sql = "SELECT seqId FROM transactions WHERE documentId = ? AND sessionId = ? AND sequence = ?";
  return db.get<{ seqId: SeqId }>(sql, transaction.documentId, sessionId, sequence)?.seqId;
}

function checkOrder(backend: Backend, document: DocumentRow, { meta }: Transaction, person: Person): void {
  // A purged document is back at seqId 0 but still has deletedAt, so both are needed to tell that
  // an id has been used.
  if (document.seqId > 0 || document.deletedAt !== undefined) {
    if (meta.initial) throw conflict("A presentation with this id exists already.");
  } else if (!meta.initial) {
    throw notFound("This presentation's first transaction hasn't arrived.");
  } else if (makerOf(backend, document) !== person.userId) {
    throw forbidden("Only whoever has listed a presentation can give it its first content.");
  }
}

/**
 * z.custom without a check lets any value through; checkForm is what looks into the transaction.
 */
const pushed = z.object({
  sessionId: textual(z.string().min(1).max(200)),
  sequence: z.int(),
  transaction: z.custom<Transaction>(),
});

function checkForm({ transaction }: PushedTransaction): void {
  const complaint = transactionSchema.explain(transaction);
  if (complaint) throw malformed(`Not a valid transaction: ${complaint}`);
}

/** Others may have seen those that came before: what takes them back is a change. */
function withoutDetours(backend: Backend, pushes: readonly PushedTransaction[]): readonly PushedTransaction[] {
  const fresh = pushes.filter((push) => versionGiven(backend, push) === undefined);
  const standing = withoutTakenBack(fresh);
  // A push that is stored already isn't in fresh, so indexOf gives -1, standing[-1] is undefined
  // and the push stays as sent. With A stored and B and C new, B and C are replaced by standing[0]
  // and standing[1], and the answer still has three versions.
  return pushes.map((push) => standing[fresh.indexOf(push)] ?? push);
}

function append(backend: Backend, push: PushedTransaction, { person, editor }: Caller<{ editorId: EditorId }>): SeqId {
  const { documentId, meta } = push.transaction;
  const known = findDocument(backend, documentId);
  // Comes before the look for a repeat, so nobody learns a version through another person's
  // session.
  if (!isOwnSession(backend, documentId, push.sessionId, person)) throw forbidden("This session is not yours.");
  const repeated = versionGiven(backend, push);
  // A repeated initial transaction would fail here, as its document has content by now.
  if (known && repeated === undefined) checkOrder(backend, known, push.transaction, person);
  if (!known && meta.initial) createInPrivateSpace(backend, documentId, editor);
  // Reads the row anew, as it may just have been created, and each push must build on the seqId
  // that the one before it left.
  const { document, access } = openDocument(backend, documentId, person.userId);
  // Before the check for writing: whoever has lost that right since can still learn that an
  // earlier push was stored.
  if (repeated !== undefined) return repeated;
  if (!access.permissions.has("document:write")) throw conflict("You may no longer edit this presentation.");
  return acceptTransaction(backend, document, push, now(person));
}

export const pushTransaction = endpoint({
  path: "/push-transaction",
  maxBytes: maxPushBytes,
  params: pushed.extend({ editorId: uuid, following: z.array(pushed).max(MAX_FOLLOWING).optional() }),
  handle(backend, { following, ...first }, caller) {
    const pushes = [first, ...(following ?? [])];
    // All forms are checked before the first append, so a malformed push at the end stops those
    // before it too.
    for (const push of pushes) checkForm(push);
    // There is at least one push, so the 0 never reaches a client; it only satisfies the type.
    const [version = 0, ...rest] = withoutDetours(backend, pushes).map((push) => append(backend, push, caller));
    return { version, following: rest };
  },
});

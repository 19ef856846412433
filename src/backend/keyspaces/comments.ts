/*
 * Applies a pushed write of a comment: adding, editing, resolving or deleting it. writeComment
 * checks the right to comment and the length of the message, then hands new comments to addComment
 * and deals with stored ones itself. Message text passes through gated before it is stored, and a
 * write that isn't allowed returns without storing anything.
 */
import type { ObjectId } from "api/ids";
import { type Comment, isLive } from "api/objects";
import { findMentions, isTooLong, sanitizeMessage } from "api/rules/comments";
import type { Backend } from "backend/context";
import { type DocumentRow, getDocument } from "backend/documents/documents";
import { noteParticipant } from "backend/documents/participants";
import { may } from "backend/documents/rights";
import { overtaker, store, storeDeletion, type Write } from "backend/keyspaces/write";
import { noteChangedComment, noteNewComment } from "backend/notifications/activity";
import { findObject } from "backend/objects/store";
import { findEditor } from "backend/workspaces/members";
import { isUuid } from "lib/id";

export function writeComment(backend: Backend, write: Write<"comment">): void {
  const { keyspace, data, stored, by, overtakenBy } = write;
  const document = getDocument(backend, keyspace[1]);
  if (!may(backend, document, by.person.userId, "document:comment")) return;
  if (data && isTooLong(data.message)) return;
  if (!stored) {
    if (data && !overtakenBy) addComment(backend, document, write, data);
    return;
  }
  const isAuthor = isOwn(backend, write, stored.data);
  // Other people only ever resolve: that is no reason to lose what the author has typed meanwhile.
  if (overtakenBy && !(isAuthor && overtakenBy === "other-person")) return;
  if (!data) {
    if (isAuthor) storeDeletion(backend, write);
    return;
  }
  // For anyone but the author text is false, which spreads to nothing, so they change only
  // resolved. If the author edits while someone else resolves the thread, the new text is stored
  // and resolved stays true.
  const text = isAuthor && { ...gated(data.message), updatedAt: data.updatedAt };
  const changed = { ...stored.data, ...text, resolved: overtakenBy ? stored.data.resolved : data.resolved };
  store(backend, write, changed, stored.meta);
  noteChangedComment(backend, document, write.id, [stored.data, changed], by);
}

/**
 * Looks up the user behind the editor that the comment names, so nobody can write under another
 * person's editorId. Without an editorId, or with one that names no editor, the answer is false.
 */
function isOwn(backend: Backend, { by }: Write<"comment">, { editorId }: Partial<Comment>): boolean {
  return editorId !== undefined && findEditor(backend, editorId)?.userId === by.person.userId;
}

/** Who is mentioned is read from the text, whatever the writer lists. */
function gated(html: string): Pick<Comment, "message" | "mentions"> {
  const message = sanitizeMessage(html);
  const mentions = findMentions(message);
  return { message, mentions: mentions.length > 0 ? mentions : undefined };
}

function addComment(backend: Backend, document: DocumentRow, write: Write<"comment">, data: Comment): void {
  const { keyspace, id, by } = write;
  const commentAt = (objectId: string): Partial<Comment> | undefined => {
    const object = findObject(backend, keyspace, objectId)?.object;
    return object?.meta.type === "comment" && "message" in object.data ? object.data : undefined;
  };
  if (!isUuid(id) || data.documentId !== document.documentId || !isOwn(backend, write, data)) return;
  // A reply written while its thread's first comment was being deleted is kept.
  if (data.parentId !== undefined && !commentAt(data.parentId)) return;
  // A comment found here is a tombstone that kept its data. Its author may write it again, anyone
  // else is refused, and it isn't announced as new a second time.
  const deleted = commentAt(id);
  if (deleted && !isOwn(backend, write, deleted)) return;
  const comment = { ...data, ...gated(data.message) };
  // An editorId in the meta gives way to the one that isOwn has checked; a write without one stays
  // without.
  store(backend, write, comment, { ...write.meta, editorId: write.meta.editorId && data.editorId });
  if (data.parentId !== undefined) reopenOvertaken(backend, write, data.parentId);
  noteParticipant(backend, document.documentId, data.editorId, by.person);
  if (!deleted) noteNewComment(backend, document, id, comment, by);
}

/** Who has resolved the thread meanwhile doesn't know of the reply, which would be folded away unread. */
function reopenOvertaken(backend: Backend, write: Write<"comment">, threadId: ObjectId): void {
  const thread = findObject(backend, write.keyspace, threadId);
  if (!thread || !isLive(thread.object, "comment") || overtaker(thread, write) !== "other-person") return;
  const { data, meta } = thread.object;
  // Only resolved changes: the thread keeps its text and its meta, since the writer of the reply
  // need not be its author.
  if (data.resolved) store(backend, { ...write, id: threadId }, { ...data, resolved: false }, meta);
}

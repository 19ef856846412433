// Whom the things that people do in a document concern.
import type { ObjectId } from "api/ids";
import type { Comment, NotificationKind } from "api/objects";
import { messageText } from "api/rules/comments";
import type { Backend } from "backend/context";
import type { Accepted } from "backend/documents/accept";
import { type Actor, type DocumentRow, makerOf } from "backend/documents/documents";
import { contentOf } from "backend/documents/log";
import { type Concern, notify, type Occasion } from "backend/notifications/notify";
import { autoSubscribe, subscriptionsOf } from "backend/notifications/subscriptions";
import { allLiveData } from "backend/objects/store";
import { findEditor } from "backend/workspaces/members";
import type { EditorId } from "model/types";

/**
 * Counted in code points, because commentOccasion spreads the text into an array before measuring
 * it.
 */
const maxQuoteLength = 300;

/**
 * Missing editors and ones that findEditor doesn't know come out with an undefined userId. notify
 * skips those, so callers may pass optional editors as they are.
 */
function concerning(
  backend: Backend,
  kind: NotificationKind,
  editorIds: readonly (EditorId | undefined)[],
): readonly Concern[] {
  return editorIds.map((editorId) => ({ kind, userId: editorId && findEditor(backend, editorId)?.userId }));
}

/**
 * Unlike the concerns from concerning, these carry a reason, which ends up in the notification and
 * marks it as coming from a subscription.
 */
function followers(backend: Backend, kind: NotificationKind, { documentId }: DocumentRow): readonly Concern[] {
  return subscriptionsOf(backend, "documentId", documentId).map(({ userId, justification }) => ({
    userId,
    kind,
    reason: justification,
  }));
}

/** Slides that a transaction brings along, as copies do, or brings back, have been announced before. */
export function noteTransaction(backend: Backend, { document, transaction, before, after, by }: Accepted): void {
  // Comes before the check for undo, so an undo can make its author a follower too, though it
  // notifies nobody.
  autoSubscribe(backend, document, by.person.userId, document.seqId === 1 ? "document-create" : "document-edit");
  if (transaction.meta.undo) return;
  // Shared by all ops of the transaction, since the set inside notify lasts for one call only.
  // Somebody who is assigned ten slides at once hears of the first one alone.
  const told = new Set<string>();
  function tellOnce(slideId: string, concern: Concern): void {
    if (concern.userId === undefined || told.has(concern.userId)) return;
    told.add(concern.userId);
    notify(backend, { document, by, slideId }, [concern]);
  }
  for (const { entity: slideId, attribute } of transaction.ops) {
    if (attribute !== "assignee" && attribute !== "status") continue;
    // Compares the states around the whole transaction, not the values in the ops: an attribute
    // that is set and then set back counts as unchanged. A slide missing on either side is
    // skipped.
    const [was, is] = [before[slideId], after[slideId]];
    if (was?.kind !== "slide" || is?.kind !== "slide" || was[attribute] === is[attribute]) continue;
    if (attribute === "status") {
      // Only the step to "done" is told, and only to the maker of the document; other changes of
      // status pass silently.
      if (is.status === "done") tellOnce(slideId, { userId: makerOf(backend, document), kind: "marked-as-done" });
      continue;
    }
    // Taking an assignee away leaves this undefined, and tellOnce then does nothing.
    const userId = is.assignee && findEditor(backend, is.assignee)?.userId;
    // Stands outside tellOnce, so an assignee comes to follow even when they assigned themselves
    // or have already been told of another slide.
    if (userId) autoSubscribe(backend, document, userId, "slide-assignment");
    tellOnce(slideId, { userId, kind: "slide-assignment" });
  }
}

function commentOccasion(document: DocumentRow, id: ObjectId, comment: Comment, by: Actor): Occasion {
  // Spreading splits by code point, so the cut can't fall inside a surrogate pair. A text of 301
  // code points becomes its first 300 and an ellipsis; one of 300 stays whole.
  const text = [...messageText(comment.message)];
  const quote = text.length > maxQuoteLength ? `${text.slice(0, maxQuoteLength).join("")}…` : text.join("");
  // A reply is filed under the root of its thread, so that the link and the notification lead to
  // the thread.
  return { document, by, slideId: comment.slideId, commentId: comment.parentId ?? id, quote };
}

/**
 * Threads are one level deep here: the root and whatever names it as parent. A writer appears once
 * per comment, and notify drops the repeats.
 */
function threadWriters(backend: Backend, { documentId }: DocumentRow, rootId: ObjectId): readonly EditorId[] {
  return [...allLiveData(backend, ["document", documentId], "comment")]
    .filter(([id, { parentId }]) => id === rootId || parentId === rootId)
    .map(([, { editorId }]) => editorId);
}

export function noteNewComment(
  backend: Backend,
  document: DocumentRow,
  id: ObjectId,
  comment: Comment,
  by: Actor,
): void {
  const slide = contentOf(backend, document).entities[comment.slideId];
  const assignee = slide?.kind === "slide" ? slide.assignee : undefined;
  // The order is a ranking, as notify keeps the first kind for each person. A follower who is
  // mentioned in a reply gets "comment-mention", not "comment-reply" or "subscription-comments".
  notify(backend, commentOccasion(document, id, comment, by), [
    ...concerning(backend, "comment-mention", comment.mentions ?? []),
    ...(comment.parentId
      ? concerning(backend, "comment-reply", threadWriters(backend, document, comment.parentId))
      : concerning(backend, "comment-root", [assignee, document.createdBy])),
    ...followers(backend, "subscription-comments", document),
  ]);
  autoSubscribe(backend, document, by.person.userId, "comment");
}

export function noteChangedComment(
  backend: Backend,
  document: DocumentRow,
  id: ObjectId,
  [was, is]: readonly [Comment, Comment],
  by: Actor,
): void {
  // Those mentioned before the edit are left out, so correcting a comment doesn't notify them
  // again.
  const newlyMentioned = (is.mentions ?? []).filter((editorId) => !was.mentions?.includes(editorId));
  // Resolving tells the comment's author, and only on the change from open to resolved; reopening
  // tells nobody.
  notify(backend, commentOccasion(document, id, is, by), [
    ...concerning(backend, "comment-mention", newlyMentioned),
    ...concerning(backend, "comment-resolved", is.resolved && !was.resolved ? [is.editorId] : []),
  ]);
}

export function noteReaction(backend: Backend, occasion: Occasion): void {
  notify(backend, occasion, concerning(backend, "slide-reactions", [occasion.document.createdBy]));
}

/**
 * Takes the followers from the subscriptions table, so it has to run while their rows still exist.
 */
export function noteDeletion(backend: Backend, document: DocumentRow, by: Actor): void {
  const kind = document.movedTo === undefined ? "document-deleted" : "document-moved";
  notify(backend, { document, by }, followers(backend, kind, document));
}

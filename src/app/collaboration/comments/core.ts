import type { Html, ObjectId, Time } from "api/ids";
import type { Comment, Reaction, Reactions } from "api/objects";
import { findMentions, type ReactionType, sanitizeMessage } from "api/rules/comments";
import type { WithId } from "app/documents/objects/core";
import { groupBy } from "lib/collections";
import type { DocumentId, SlideId } from "model/types";

/** Replies: oldest first. */
export type CommentThread = WithId<Comment> & { readonly replies: readonly WithId<Comment>[] };

/** The field that a text was typed into: new thread, reply, or change of a comment. */
export type CommentField =
  | { readonly kind: "new"; readonly slideId: SlideId }
  | { readonly kind: "reply" | "edit"; readonly slideId: SlideId; readonly commentId: ObjectId };

export function fieldKey(documentId: DocumentId, field: CommentField): string {
  return [documentId, field.kind, field.kind === "new" ? field.slideId : field.commentId].join("/");
}

/** The message as it is stored, with whom it mentions. */
export function written(html: Html): Pick<Comment, "message" | "mentions"> {
  const message = sanitizeMessage(html);
  const mentions = findMentions(message);
  return { message, mentions: mentions.length > 0 ? mentions : undefined };
}

/** Not yet written. */
export function makeComment(
  comment: Pick<WithId<Comment>, "id" | "message" | "documentId" | "slideId" | "editorId" | "parentId">,
  now: Time,
): WithId<Comment> {
  return { ...comment, ...written(comment.message), createdAt: now, updatedAt: now };
}

/** What replies and notifications name. */
export const threadIdOf = ({ id, parentId }: WithId<Comment>): ObjectId => parentId ?? id;

/** Oldest first. Nobody deletes for another: where the first comment has gone, the oldest reply leads the thread. */
export function threadsOf(comments: readonly WithId<Comment>[]): readonly CommentThread[] {
  const isReply = (comment: Comment) => Number(comment.parentId !== undefined);
  const sorted = comments.toSorted((a, b) => isReply(a) - isReply(b) || a.createdAt - b.createdAt);
  return [...groupBy(sorted, threadIdOf).values()]
    .flatMap(([first, ...replies]) => (first ? [{ ...first, replies }] : []))
    .sort((a, b) => a.createdAt - b.createdAt);
}

/** Resolved threads don't count. */
export function countComments(threads: readonly CommentThread[]): number {
  return threads.reduce((count, { resolved, replies }) => (resolved ? count : count + 1 + replies.length), 0);
}

export function toggleReaction(reactions: Reactions, slideId: SlideId, type: ReactionType, own: Reaction): Reactions {
  const given = reactions[slideId]?.[type] ?? [];
  const ofOthers = given.filter(({ editorId }) => editorId !== own.editorId);
  const toggled = ofOthers.length < given.length ? ofOthers : [...given, own];
  return { ...reactions, [slideId]: { ...reactions[slideId], [type]: toggled } };
}

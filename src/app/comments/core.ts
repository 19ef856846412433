import type { ObjectId } from "api/ids";
import type { Comment } from "api/objects";
import type { SlideId } from "app/entities/types";
import type { WithId } from "app/objects/core";

export { findMentions, sanitizeMessage } from "app/comments/message";

/** Replies: oldest first. */
export type CommentThread = WithId<Comment> & { readonly replies: readonly WithId<Comment>[] };

/** The field that a text was typed into: new thread, reply, or change of a comment. */
export type CommentField =
  | { readonly kind: "new"; readonly slideId: SlideId }
  | { readonly kind: "reply" | "edit"; readonly slideId: SlideId; readonly commentId: ObjectId };

export type ReactionType = "thumbs-up" | "heart" | "clap" | "tada" | "laugh" | "surprised";

/** In the order shown, each with its emoji. Other types in a document are passed by. */
export const reactionTypes: ReadonlyMap<ReactionType, string> = new Map([
  ["thumbs-up", "👍"],
  ["heart", "❤️"],
  ["clap", "👏"],
  ["tada", "🎉"],
  ["laugh", "😂"],
  ["surprised", "😮"],
]);

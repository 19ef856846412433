import type { ObjectId } from "api/ids";
import type { Comment } from "api/objects";
import type { WithId } from "app/documents/objects/core";
import type { SlideId } from "model/types";

/** Replies: oldest first. */
export type CommentThread = WithId<Comment> & { readonly replies: readonly WithId<Comment>[] };

/** The field that a text was typed into: new thread, reply, or change of a comment. */
export type CommentField =
  | { readonly kind: "new"; readonly slideId: SlideId }
  | { readonly kind: "reply" | "edit"; readonly slideId: SlideId; readonly commentId: ObjectId };

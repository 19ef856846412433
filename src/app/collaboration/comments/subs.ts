/*
 * Derives what the comment views show from the current document's objects and from the comments'
 * own place in the app state. The threads of the whole document are the base: the list for one
 * slide, the count and the search for stranded replies start from them, so they agree on what is
 * shown. The others read permissions, editor ids or the comments' place directly.
 */
import type { ObjectId } from "api/ids";
import { type Comment, isLive, type Reactions } from "api/objects";
import { countComments, fieldKey, threadIdOf, threadsOf } from "app/collaboration/comments/core";
import { commentsPlace } from "app/collaboration/comments/db";
import { objectsOfKind } from "app/documents/objects/core";
import { groupBy } from "lib/collections";
import type { EditorId, SlideId } from "model/types";
import { type Read, regSub } from "store/subs";

declare module "store/registry" {
  interface Subs {
    "comments/read-only": [[], boolean];
    "comments/is-own": [[editorId: EditorId], boolean];
    /** From 1; a skipped slide has none. */
    "comments/slide-number": [[slideId: SlideId], number | undefined];
    /** Deleted threads of the slide to which a reply has been typed. */
    "comments/stranded-replies": [[slideId: SlideId], readonly ObjectId[]];
  }
}

/**
 * One shared object, so that a document without reactions gives the same reference at each run and
 * a comparison by identity sees no change.
 */
const NO_REACTIONS: Reactions = {};

const documentObjects = (read: Read) => read("objects/keyspace", ["document", read("document/current-id") ?? ""]);

// With a slide it reads itself without one and filters that list, so both forms keep the same
// order and leave out the same threads.
regSub("comments/threads", ({ read }, slideId) => {
  if (slideId) return read("comments/threads").filter((thread) => thread.slideId === slideId);
  const bySlide = groupBy(threadsOf(objectsOfKind(documentObjects(read), "comment")), (thread) => thread.slideId);
  // The slide ids set the order. With slides a and b and threads on b, c and a, the result is
  // those of a, then those of b; a thread whose slide isn't in the list drops out, and out of the
  // count too.
  return read("document/slide-ids").flatMap((id) => bySlide.get(id) ?? []);
});

regSub("comments/count", ({ read }, slideId) => countComments(read("comments/threads", slideId)));

// A presentation that the backend hasn't heard of yet has no meta, and is its maker's.
regSub("comments/read-only", ({ read }) => read("document/meta")?.permissions.has("document:comment") === false);

// Who has joined the workspace since has also written as its guest.
regSub(
  "comments/is-own",
  ({ read, select }, editorId) =>
    editorId === read("workspace/current-editor-id") || editorId === select((db) => db.session.personalEditorId),
);

// `indexOf` gives -1 for a slide without a number, and -1 + 1 is 0, which `||` turns into
// undefined. The first slide gives 0 + 1 = 1.
regSub("comments/slide-number", ({ read }, slideId) => read("slides/numbered-ids").indexOf(slideId) + 1 || undefined);

regSub("comments/reactions", ({ read }) => {
  const { reactions } = documentObjects(read);
  return reactions && isLive(reactions, "reactions") ? reactions.data : NO_REACTIONS;
});

regSub("comments/active-comment-id", ({ select }) => select((db) => commentsPlace.get(db).activeId));
regSub("comments/show-resolved", ({ select }) => select((db) => commentsPlace.get(db).showResolved ?? false));
regSub("comments/new-comment-active", ({ select }) => select((db) => commentsPlace.get(db).isWriting ?? false));

// The key has to be built from document and field just as the event that stores the text builds
// it, or typed text isn't found again.
regSub("comments/unsent-text", ({ select }, field) =>
  select((db) => commentsPlace.get(db).unsent?.[fieldKey(db.document?.id ?? "", field)]),
);

regSub("comments/stranded-replies", ({ read }, slideId) => {
  const shown = new Set(read("comments/threads", slideId).map(threadIdOf));
  return Object.entries(documentObjects(read)).flatMap(([commentId, { meta, data }]) => {
    const isGone = meta.type === "comment" && (data as Comment).slideId === slideId && !shown.has(commentId);
    // Not being shown isn't enough, as a thread can be left out for other reasons, so the deletion
    // mark is asked for too. The text is read last, only for those that passed. `flatMap` drops
    // the empty arrays.
    return isGone && meta.deletedAt && read("comments/unsent-text", { kind: "reply", slideId, commentId })
      ? commentId
      : [];
  });
});

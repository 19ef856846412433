/*
 * Handles what people do with comments in the open document: post, edit, resolve, delete, open and
 * react. The handlers read the state and return effects; changes to comments and reactions leave
 * as "objects/set" or "objects/delete-many" events for the document's keyspace, while what is
 * marked or being typed goes through commentsPlace. Two actions take two steps. Deleting opens a
 * dialog that carries "comments/delete-confirmed", and opening a given comment starts a sync that
 * answers with "comments/looked-up".
 */
import type { ObjectId } from "api/ids";
import { type Comment, isLive, type Keyspace, typeCodes } from "api/objects";
import { type CommentField, makeComment, threadIdOf, toggleReaction, written } from "app/collaboration/comments/core";
import { type CommentsState, commentsPlace } from "app/collaboration/comments/db";
import { t } from "app/collaboration/comments/texts";
import { keyspaceObjects, objectsOfKind, type WithId } from "app/documents/objects/core";
import { regEventDbIn } from "app/events";
import type { AppState } from "app/state";
import { typedUuid } from "lib/id";
import { findResource } from "lib/resource-proxy";
import { isBlankHtml } from "model/rich-html";
import type { DocumentId } from "model/types";
import { type EffectMap, regFx } from "store/effects";
import { type Context, dispatch, type EventOf, regEventFx } from "store/events";
import type { AppEvent } from "store/registry";

/**
 * Merged into the registry's types, so that these names and their arguments are checked wherever
 * they are dispatched.
 */
declare module "store/registry" {
  interface Events {
    "comments/delete-confirmed": [commentId: ObjectId];
    /** The comments are up to date: one that a link names is there now, or gone. */
    "comments/looked-up": [documentId: DocumentId, commentId: ObjectId];
  }
  interface Effects {
    "comments/look-up": readonly [documentId: DocumentId, commentId: ObjectId];
  }
}

const NOTICE_MS = 8000;
const regCommentsDb = regEventDbIn(commentsPlace);

const keyspaceOf = (db: AppState): Keyspace => ["document", db.document?.id ?? ""];
const commentsOf = (db: AppState) => objectsOfKind(keyspaceObjects(db, keyspaceOf(db)), "comment");
const track = (name: string, properties: object): EventOf<"analytics/track-event"> => [
  "analytics/track-event",
  name,
  { ...properties },
];
/**
 * Only builds the event that empties a field's unsent text; the caller has to dispatch it.
 */
const forget = (documentId: DocumentId, field: CommentField): EventOf<"comments/set-unsent-text"> => [
  "comments/set-unsent-text",
  documentId,
  field,
  "",
];

/**
 * Fields that changes doesn't name stay as they are: posting, for example, leaves showResolved
 * alone.
 */
function withComments(db: AppState, changes: CommentsState): AppState {
  return commentsPlace.set(db, { ...commentsPlace.get(db), ...changes });
}

/**
 * Editor and parent are also given beside the comment itself. For the first comment of a thread
 * the parentId key is left out, not set to undefined.
 */
function write(db: AppState, comment: WithId<Comment>): EventOf<"objects/set"> {
  const { id, editorId, parentId } = comment;
  return ["objects/set", keyspaceOf(db), ["comment", id, comment, { editorId, ...(parentId && { parentId }) }]];
}

/**
 * The id comes from the key that was looked up. An object that is absent, or isn't live as a
 * comment, gives undefined.
 */
function findComment(db: AppState, id: ObjectId): WithId<Comment> | undefined {
  const object = keyspaceObjects(db, keyspaceOf(db))[id];
  return object && isLive(object, "comment") ? { ...object.data, id } : undefined;
}

/**
 * Editing and deleting pass through here, so they do nothing to the comments of others. Resolving
 * uses findComment and is open to more than the comment's editor.
 */
function ownComment({ db, read }: Context, id: ObjectId): WithId<Comment> | undefined {
  const comment = findComment(db, id);
  return comment && read("comments/is-own", comment.editorId) ? comment : undefined;
}

regEventFx(
  "comments/post",
  ({ db, read }, { message, parentId, slideId = read("editor/current-slide-id") }, details) => {
    const [documentId, editorId] = [db.document?.id, read("workspace/current-editor-id")];
    if (!documentId || !editorId || !slideId || isBlankHtml(message)) return undefined;
    const id = typedUuid(typeCodes.comment);
    // makeComment sanitizes the message and finds the mentions in the result, so what is tracked
    // below agrees with what is stored.
    const comment = makeComment({ id, message, documentId, slideId, editorId, parentId }, db.sources.now());
    const { mentions } = comment;
    // A reply gives its parent's id and a new thread its own, so in both cases the right thread is
    // marked after posting.
    const threadId = threadIdOf(comment);
    const tracked = { commentType: parentId ? "reply" : "root", parentId: threadId, source: details?.source };
    const events: AppEvent[] = [
      write(db, comment),
      forget(documentId, parentId ? { kind: "reply", slideId, commentId: parentId } : { kind: "new", slideId }),
      track("comments/posted", { ...tracked, mentions: mentions !== undefined }),
    ];
    // A reply that mentions two people thus sends four events: the write, the emptied field,
    // "comments/posted" and this one with a count of 2.
    if (mentions) events.push(track("comments/mention-sent", { ...tracked, count: mentions.length }));
    return { db: withComments(db, { isWriting: false, activeId: threadId }), "dispatch-n": events };
  },
);

regEventFx("comments/edit", (context, id, message, details) => {
  const { db } = context;
  const comment = ownComment(context, id);
  if (!comment || isBlankHtml(message)) return undefined;
  // When the new text mentions nobody, written returns mentions as undefined, and spreading it
  // over the comment below clears the old ones.
  const text = written(message);
  // Compared after sanitizing: a text that comes out the same is not written, and updatedAt stays.
  if (text.message === comment.message) return undefined;
  return {
    dispatch: write(db, { ...comment, ...text, updatedAt: db.sources.now() }),
    "analytics/track": ["comments/edited", { ...details }],
  };
});

// Writes the comment with its updatedAt unchanged, since the text is the same.
regEventFx("comments/set-resolved", ({ db }, id, resolved) => {
  const comment = findComment(db, id);
  return (
    comment && {
      dispatch: write(db, { ...comment, resolved }),
      "analytics/track": [resolved ? "comments/resolved" : "comments/reopened", { parentId: threadIdOf(comment) }],
    }
  );
});

regEventFx("comments/delete", (context, id) => {
  if (!ownComment(context, id)) return undefined;
  // Replies by anybody count here, though the confirmed step deletes only one's own.
  const hasReplies = commentsOf(context.db).some(({ parentId }) => parentId === id);
  const props = {
    message: t("comments/delete-question"),
    comment: t(hasReplies ? "comments/delete-thread" : "comments/delete-final"),
    confirmLabel: t("comments/delete"),
    confirmClassName: "error",
  };
  return { dispatch: ["confirmation-dialog/open", { props, event: ["comments/delete-confirmed", id] }] };
});

regEventFx("comments/delete-confirmed", (context, id) => {
  const { db } = context;
  // Ownership is checked again for each comment, as the dialog may have been open for a while. If
  // a thread has one's own first comment, one's own reply and a reply by somebody else, two go and
  // the third stays; threadsOf then lets it lead the thread.
  const doomed = commentsOf(db).filter((one) => (one.id === id || one.parentId === id) && ownComment(context, one.id));
  return {
    dispatch: ["objects/delete-many", keyspaceOf(db), ...doomed.map((one) => ["comment", one.id] as const)],
    "dispatch-n": doomed.map((one) =>
      forget(one.documentId, { kind: "edit", slideId: one.slideId, commentId: one.id }),
    ),
    "analytics/track": ["comments/deleted", { count: doomed.length }],
  };
});

/** Nothing when no comment of its thread is here. */
function marking({ db, read }: Context, commentId: ObjectId): AppState | undefined {
  // An id that isn't found is tried as a thread's id: where the first comment was deleted, its
  // replies still carry that id as parentId.
  const threadId = findComment(db, commentId)?.parentId ?? commentId;
  const thread = read("comments/threads").find((one) => threadIdOf(one) === threadId);
  // A resolved thread also turns showResolved on. For others the setting is left as it is, not
  // turned off.
  return thread && withComments(db, { activeId: threadId, ...(thread.resolved && { showResolved: true }) });
}

regEventFx("comments/open", (context, commentId): EffectMap => {
  const { db, read } = context;
  const isEditing = read("page/context") === "editor" && !read("document/read-only");
  // The side panel needs an editor that can be written in and a window larger than a phone's;
  // otherwise the reader's comments open.
  const inPanel = isEditing && read("window/size-class") !== "phone";
  const show: AppEvent = inPanel ? ["option-panels/open", "comments"] : ["reader/set-comments-open", true];
  // With no comment to go to, this opens the field for a new thread.
  if (!commentId || !db.document) return { db: withComments(db, { isWriting: true }), dispatch: show };
  // Marks what is already here without waiting; the look-up runs in any case, and marking is tried
  // again when it is done.
  return { db: marking(context, commentId), dispatch: show, "comments/look-up": [db.document.id, commentId] };
});

// What this device has kept may be older than the link.
regFx("comments/look-up", ([documentId, commentId]) =>
  findResource(["object-manager", "document", documentId])
    ?.sync()
    .then(
      () => dispatch(["comments/looked-up", documentId, commentId]),
      // That nothing can be fetched is the sync's to tell.
      () => {},
    ),
);

regEventFx("comments/looked-up", (context, documentId, commentId) => {
  // Another document may have been opened while the sync ran, and the answer no longer concerns
  // it.
  if (context.db.document?.id !== documentId) return undefined;
  const db = marking(context, commentId);
  // Where its slide has gone, the page says that.
  if (db || findComment(context.db, commentId)) return { db };
  return { dispatch: ["alerts/show", { type: "error", message: t("comments/gone"), timeout: NOTICE_MS }] };
});

regEventFx("comments/toggle-reaction", ({ db, read }, type, slideId = read("editor/current-slide-id"), details) => {
  const editorId = read("workspace/current-editor-id");
  if (!editorId || !slideId) return undefined;
  const own = { editorId, name: read("user/current")?.name ?? "", createdAt: db.sources.now() };
  const reactions = toggleReaction(read("comments/reactions"), slideId, type, own);
  // Compares by identity: toggleReaction puts this very object into the list when it adds, and
  // leaves it out when it removes.
  const isAdded = reactions[slideId]?.[type]?.includes(own);
  return {
    dispatch: ["objects/set", keyspaceOf(db), ["reactions", "reactions", reactions]],
    "analytics/track": [isAdded ? "reactions/added" : "reactions/removed", { ...details, type, slideId }],
  };
});

regCommentsDb("comments/set-active-comment", (db, activeId) => ({ ...db, activeId }));
regCommentsDb("comments/toggle-show-resolved", (db) => ({ ...db, showResolved: !db.showResolved }));
// Focus in a reply or edit field sets this to false, since isWriting stands for the new thread's
// field alone.
regCommentsDb("comments/editor-focused", (db, kind) => ({ ...db, isWriting: kind === "new" }));
regCommentsDb("comments/editor-cancelled", (db) => ({ ...db, isWriting: false }));

// The three places where one writes: a new thread, a reply, and a change of one's own comment.
import type { Html, ObjectId } from "api/ids";
import type { Comment } from "api/objects";
import { t } from "app/collaboration/comments/texts";
import type { WithId } from "app/documents/objects/core";
import { CommentEditor } from "components/collaboration/comments/editor";
import type { SlideId } from "model/types";
import { useEffect, useLayoutEffect, useState } from "react";
import { dispatch } from "store/events";
import { readSub } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";

interface FieldProps {
  readonly inPlayer?: boolean;
  readonly focus?: boolean;
  /**
   * Without a parameter, so a caller learns that something was typed, not what.
   */
  readonly onChange?: () => void;
  readonly onClose?: () => void;
}

/**
 * An absent flag counts as the editor.
 */
const detailsFor = (inPlayer?: boolean) => ({ source: inPlayer ? "player-slide" : "editor" });

interface ReplyProps extends FieldProps {
  readonly threadId: ObjectId;
  readonly slideId: SlideId;
  readonly onSubmit?: () => void;
}

/**
 * The draft is filed under both slide and thread, so replies begun in two threads don't overwrite
 * each other.
 */
export const ReplyEditor: View<ReplyProps> = ({ threadId, slideId, onSubmit, ...props }) => (
  <CommentEditor
    {...props}
    field={{ kind: "reply", slideId, commentId: threadId }}
    label={t("comments/write-reply")}
    submitLabel={t("comments/reply")}
    onSubmit={(message) => {
      // Reached only with a message that isn't blank and met no obstacle in the editor; the caller
      // is told before the post is dispatched.
      onSubmit?.();
      dispatch(["comments/post", { message, parentId: threadId, slideId }, detailsFor(props.inPlayer)]);
    }}
  />
);

/**
 * An unsent draft of this comment takes precedence: the posted message fills the field only where
 * no draft is kept.
 */
export const EditCommentEditor: View<FieldProps & { comment: WithId<Comment> }> = ({ comment, ...props }) => (
  <CommentEditor
    {...props}
    field={{ kind: "edit", slideId: comment.slideId, commentId: comment.id }}
    initialText={comment.message}
    label={t("comments/edit-name")}
    submitLabel={t("comments/save")}
    onSubmit={(message) => dispatch(["comments/edit", comment.id, message, detailsFor(props.inPlayer)])}
  />
);

function rest(): void {
  // The editor calls `onClose` for each click outside it, even when no new comment is open.
  // Without this condition each of those clicks would dispatch a cancellation.
  if (readSub("comments/new-comment-active")) dispatch(["comments/editor-cancelled"]);
}

interface SlideField {
  /** The slide whose field stands here first. */
  readonly owner: SlideId;
  /**
   * Differs from `owner` once the field has been carried over from a deleted slide.
   */
  readonly shown: SlideId;
  /** The draft of the slide shown, where the field came with a text of its own. */
  readonly earlier?: Html;
}

/**
 * Where a colleague deletes the slide under somebody who writes, the field stays with its text and caret, and belongs to
 * the slide that shows next.
 */
function useSlideField(slideId: SlideId, isWriting: boolean): SlideField {
  const documentId = readSub("document/current-id") ?? "";
  const [field, setField] = useState<SlideField>({ owner: slideId, shown: slideId });
  const { owner, shown } = field;
  const text = readSub("comments/unsent-text", { kind: "new", slideId: shown });
  const draft = readSub("comments/unsent-text", { kind: "new", slideId });
  // Both must hold: somebody is writing, and the slide they wrote on is gone. Merely moving to
  // another slide leaves its draft where it is and starts that slide's own field.
  const goesOn = isWriting && !readSub("document/slide-ids").includes(shown);
  // Runs after each render and returns at once unless the slide has changed. Say "a" is deleted
  // with "<p>one</p>" in its field, and "b" shows next with the draft "<p>two</p>". The field
  // becomes owner "a", shown "b", earlier "<p>two</p>"; "<p>one</p><p>two</p>" is stored for "b",
  // and the draft of "a" is emptied. With no text stored for "a", the draft of "b" stays as it is.
  useLayoutEffect(() => {
    if (slideId === shown) return;
    setField(goesOn ? { owner, shown: slideId, earlier: draft } : { owner: slideId, shown: slideId });
    if (!goesOn || !text) return;
    dispatch(["comments/set-unsent-text", documentId, { kind: "new", slideId }, text + (draft ?? "")]);
    dispatch(["comments/set-unsent-text", documentId, { kind: "new", slideId: shown }, ""]);
  });
  // The effect has not yet run when the slide changes, so this render needs its own answer. After
  // a plain move it names the new owner at once, lest the old slide's editor be drawn for the new
  // slide; when the writing goes on, the old owner stays.
  return slideId === shown || goesOn ? field : { owner: slideId, shown: slideId };
}

interface StrandedProps {
  readonly threadId: ObjectId;
  readonly slideId: SlideId;
  readonly inPlayer?: boolean;
}

/**
 * Read once, when the reply first appears here. A later change of the active thread therefore
 * doesn't pull the focus into this field or out of it.
 */
const StrandedReply: View<StrandedProps> = (props) => {
  // Whoever is writing when the thread goes writes on here.
  const [isInUse] = useState(() => readSub("comments/active-comment-id") === props.threadId);
  return (
    <div className="comments-stranded">
      <p className="secondary">{t("comments/thread-gone")}</p>
      <ReplyEditor {...props} focus={isInUse} />
    </div>
  );
};

interface AddProps {
  readonly slideId: SlideId;
  readonly inPlayer?: boolean;
  readonly onChange?: (message: Html) => void;
}

/** Each slide has a field, and an unsent text, of its own. */
export const AddComment: View<AddProps> = ({ slideId, inPlayer, onChange }) => {
  const isActive = useSub("comments/new-comment-active");
  const stranded = useSub("comments/stranded-replies", slideId);
  const number = useSub("comments/slide-number", slideId);
  // `owner` serves as the editor's key: the same owner keeps the mounted editor with its caret, a
  // new one replaces it.
  const { owner, earlier } = useSlideField(slideId, isActive);
  // The effect returns `rest` as its cleanup, so an open new comment is ended when this view goes
  // away.
  useEffect(() => rest, []);
  return (
    <div className="comments-add">
      <CommentEditor
        key={owner}
        field={{ kind: "new", slideId }}
        earlier={earlier}
        label={number ? t("comments/on-slide", { number }) : t("comments/on-this-slide")}
        submitLabel={t("comments/post")}
        focus={isActive}
        resting={!isActive}
        inPlayer={inPlayer}
        onChange={onChange}
        onSubmit={(message) => dispatch(["comments/post", { message, slideId }, detailsFor(inPlayer)])}
        onClose={rest}
      />
      {stranded.map((threadId) => (
        <StrandedReply key={threadId} threadId={threadId} slideId={slideId} inPlayer={inPlayer} />
      ))}
    </div>
  );
};

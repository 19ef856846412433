/*
 * Renders one comment: avatar, author, time, tools, and a body that is either the message or an
 * editor in its place. The person, the ownership and any unsent edit come from the store, while
 * the choice to edit is local state that the menu turns on and the editor turns off. Deleting only
 * dispatches an event with the comment's id.
 */
import type { Time } from "api/ids";
import type { Comment } from "api/objects";
import { t } from "app/collaboration/comments/texts";
import { nameOf, type Person } from "app/collaboration/users/core";
import type { WithId } from "app/documents/objects/core";
import { EditCommentEditor } from "components/collaboration/comments/fields";
import { Message } from "components/collaboration/comments/message";
import { IconButton } from "components/kit/controls/button/views";
import { Avatar } from "components/kit/display/avatar/views";
import { SvgIcon } from "components/kit/icon/views";
import { Item, NamedPopover, Popover } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import { DAY, formatDate } from "lib/time";
import { useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";

/** "10:42", "Mon", "3 May": there is little room beside a name. */
function shortTime(time: Time): string {
  // `setHours` returns a number, so `today` is the timestamp of local midnight and can be compared
  // with `time` directly.
  const [then, today] = [new Date(time), new Date().setHours(0, 0, 0, 0)];
  if (time >= today) return then.toLocaleTimeString(undefined, { timeStyle: "short" });
  // Six days back, not seven, so that a weekday is never ambiguous: on Friday the 10th, a comment
  // from Saturday the 4th shows its weekday, and one from Friday the 3rd shows the date.
  return time >= today - 6 * DAY ? then.toLocaleDateString(undefined, { weekday: "short" }) : formatDate(time, "day");
}

/**
 * The popover works only for a retired person; for anyone else, or when the person is unknown, it
 * is disabled and just the name remains.
 */
const Author: View<{ name: string; person?: Person }> = ({ name, person }) => (
  <Popover
    arrow={false}
    disabled={!person?.retired}
    content={
      <>
        {t("comments/has-left", { name })}
        <br />
        {t("comments/has-left-text")}
      </>
    }
  >
    <span className={classes("comment-author", person?.retired && "retired")}>{name}</span>
  </Popover>
);

/**
 * The comment's id is part of the popover's name, which keeps the menus of several comments apart.
 */
const OwnMenu: View<{ comment: WithId<Comment>; onEdit: () => void }> = ({ comment: { id }, onEdit }) => (
  <NamedPopover
    name={`comment-menu/${id}`}
    align="right"
    minWidth={140}
    closeOnClick
    trigger={<IconButton name="dots" className="small" aria-label={t("comments/more")} />}
    content={
      <>
        <Item icon={<SvgIcon name="edit" />} title={t("comments/edit")} onClick={onEdit} />
        <Item
          className="action-delete"
          icon={<SvgIcon name="trash" />}
          title={t("comments/delete")}
          onClick={() => dispatch(["comments/delete", id])}
        />
      </>
    }
  />
);

interface CommentProps {
  readonly comment: WithId<Comment>;
  /**
   * Takes away the menu and the editor alike, even when there is unsent text.
   */
  readonly readOnly?: boolean;
  /**
   * Only passed on to the editor.
   */
  readonly inPlayer?: boolean;
  /** Before the menu. */
  readonly tools?: Children;
}

export const CommentView: View<CommentProps> = ({ comment, readOnly, inPlayer, tools }) => {
  const { id, editorId, slideId, createdAt, updatedAt } = comment;
  const person = useSub("users/by-editor-id", editorId);
  const self = useSub("user/current");
  const isOwn = useSub("comments/is-own", editorId);
  // Looked up by slide and comment. Text left from an earlier edit brings the editor back without
  // a click on the menu.
  const unsent = useSub("comments/unsent-text", { kind: "edit", slideId, commentId: id });
  // Also decides the focus: an editor opened from the menu takes it, one that appears because of
  // unsent text does not. Typing sets this too, so the editor stays open if the unsent text
  // becomes empty.
  const [editing, setEditing] = useState(false);
  // A guest's first comment is here before the document knows of them.
  const name = nameOf(person) ?? (isOwn ? self?.name : undefined) ?? t("comments/somebody");
  const mayChange = isOwn && !readOnly;
  // Equal times mean the comment was never changed and add nothing. The mark goes into the tooltip
  // of the time, not into the visible line.
  const edited = updatedAt > createdAt ? ` · ${t("comments/edited")}` : "";
  return (
    <div className="comment" data-test-id="comment">
      <Avatar className="tiny" aria-hidden name={name} picture={person?.picture} color={person?.color} />
      <div className="comment-head">
        <Author name={name} person={person} />
        <time className="comment-time" title={formatDate(createdAt, "date-time") + edited}>
          {shortTime(createdAt)}
        </time>
        <span className="comment-tools">
          {tools}
          {mayChange && <OwnMenu comment={comment} onEdit={() => setEditing(true)} />}
        </span>
      </div>
      {mayChange && (editing || unsent) ? (
        <EditCommentEditor
          comment={comment}
          inPlayer={inPlayer}
          focus={editing}
          onChange={() => setEditing(true)}
          onClose={() => setEditing(false)}
        />
      ) : (
        <Message message={comment.message} />
      )}
    </div>
  );
};

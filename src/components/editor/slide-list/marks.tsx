// What a slide in the list says beside its picture.
import type { PresentUser } from "app/collaboration/presence/core";
import { t } from "app/editor/slides/texts";
import { type SlideInfo, slideStatusIcon, slideStatusLabel } from "app/editor/subs";
import { Avatar } from "components/kit/display/avatar/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import type { SlideId, SlideStatus } from "model/types";
import { useSub } from "store/views";
import type { View } from "views";
import "./marks.css";

/**
 * The most items that UserDots puts side by side, the overflow badge included.
 */
const MAX_DOTS = 3;

/**
 * The status value itself becomes a class name, so renaming a status also changes what the
 * stylesheet has to select.
 */
export const StatusIcon: View<{ status: SlideStatus }> = ({ status }) => (
  <SvgIcon name={slideStatusIcon(status)} className={`slide-status ${status}`} />
);

/**
 * Serves both as the badge's title and as the row's description for screen readers. A status and a
 * name are joined by a dash; with only one of them, that one is told alone.
 */
export function statusText({ status, assignee }: Pick<SlideInfo, "status" | "assignee">): string | undefined {
  const name = assignee?.name;
  // A missing name gives undefined and an empty one the empty string; StatusBadge takes both as
  // nothing to show.
  if (status === "none") return name && t("slides/assigned-to", { name });
  const text = t("slides/status", { status: slideStatusLabel(status) });
  return name ? `${text} - ${name}` : text;
}

/**
 * The text decides whether there is a badge at all. A slide with an assignee but the status none
 * still gets one, with the avatar and without the icon.
 */
export const StatusBadge: View<Pick<SlideInfo, "status" | "assignee">> = ({ status, assignee }) => {
  const title = statusText({ status, assignee });
  if (!title) return null;
  return (
    <span className={classes("status-badge", assignee && "assignee", status)} title={title}>
      {assignee && (
        <Avatar
          className="slide-assignee-avatar tinier"
          name={assignee.name}
          picture={assignee.picture}
          color={assignee.color}
        />
      )}
      {status !== "none" && <StatusIcon status={status} />}
    </span>
  );
};

/**
 * An empty displayName gets the general word too, which ?? would not do.
 */
const nameOf = (user: PresentUser) => user.displayName || t("slides/somebody");

/** "+3" with their names. */
export const UsersOverflow: View<{ users: readonly PresentUser[] }> = ({ users }) => (
  <Tooltip placement="right" label={users.map((user) => <div key={user.clientId}>{nameOf(user)}</div>)}>
    <span className="users-overflow">+{users.length}</span>
  </Tooltip>
);

export const UserDots: View<{ slideId: SlideId }> = ({ slideId }) => {
  const users = useSub("slides/present-users", slideId);
  // One place is given up for the badge: 3 users are all shown, 4 become two avatars and +2, 5
  // become two and +3. The badge therefore never stands for a single user.
  const shown = users.length > MAX_DOTS ? users.slice(0, MAX_DOTS - 1) : users;
  return (
    <>
      {shown.map((user) => (
        <Tooltip key={user.clientId} placement="right" label={nameOf(user)}>
          <Avatar className="tinier user-dot" name={nameOf(user)} picture={user.picture} color={user.color} />
        </Tooltip>
      ))}
      {shown.length < users.length && <UsersOverflow users={users.slice(shown.length)} />}
    </>
  );
};

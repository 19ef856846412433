/*
 * Shows who is leading the presentation and offers the button that ends leading or following. The
 * pill gets the follow state from its parent and looks up the person in the store, while its
 * button only dispatches an event. Importing this module also registers the toast for following,
 * which has a stop button of its own.
 */
import type { FollowState } from "app/presenting/core";
import { t } from "app/presenting/texts";
import { ToastAlert } from "components/frame/alerts/pieces";
import { registerAlert } from "components/frame/alerts/registry";
import { IconButton } from "components/kit/controls/button/views";
import { Avatar } from "components/kit/display/avatar/views";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./status-pill.css";

// Runs once, when the module is first imported; the import must stay for this kind of alert to be
// drawn.
registerAlert("multipresenter/following", ({ alert }) => (
  <ToastAlert
    icon="eye"
    title={t("alerts/follow", alert)}
    actionLabel={t("follow/stop-following")}
    onAction={() => dispatch(["multipresenter/stop-following"])}
  />
));

/** Who leads, this person or the one whom they follow, and the way to end that. */
export const StatusPill: View<FollowState> = ({ leader, leading, followed }) => {
  const self = useSub("user/current");
  // A hook can't be skipped, so it is called even when nobody leads.
  const member = useSub("presence/user", leader ?? "");
  // Only while the followed person is the one who leads: if they differ, there is no pill. The
  // display name is put under `name`, so both kinds of person have the same shape.
  const other = member && followed === leader && { ...member, name: member.displayName };
  // Leading wins over following. An empty own name falls back to the email address, and while the
  // user isn't loaded the result is undefined and nothing is drawn.
  const person = leading ? self && { ...self, name: self.name || self.email, color: undefined } : other;
  if (!person) return null;
  return (
    <div className="player--multipresenter-status-pill" role="status">
      <span className="player--multipresenter-status-pill--avatar-wrapper" aria-hidden="true">
        <Avatar className="small" id={person.userId} name={person.name} picture={person.picture} color={person.color} />
      </span>
      <span className="label truncate">
        <b className="display-name">{leading ? t("follow/you") : person.name}</b>{" "}
        <span className="description">{t(leading ? "follow/are-leading" : "follow/is-leading")}</span>
      </span>
      <IconButton
        name="close"
        className="small player--multipresenter-status-pill--close-btn"
        aria-label={t(leading ? "follow/stop-leading" : "follow/stop-following")}
        onClick={() => dispatch(leading ? ["multipresenter/stop-leading"] : ["multipresenter/stop-following"])}
      />
    </div>
  );
};

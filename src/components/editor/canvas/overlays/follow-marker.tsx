import { t } from "components/editor/canvas/texts";
import { Avatar } from "components/kit/display/avatar/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { cssValue } from "lib/css";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Style, View } from "views";

/** Frame in the colour of the person followed, with their avatar: a click stops following. */
export const FollowMarker: View = () => {
  const followed = useSub("presence/followed-user");
  // Without a connection nobody is there, and they are still followed.
  const user = useSub("presence/user", followed?.clientId ?? "") ?? followed;
  if (!user) return null;
  const name = user.displayName || t("canvas/somebody");
  return (
    <div className="canvas-overlay follow-frame" style={{ "--lead-color": cssValue("color", user.color) } as Style}>
      <button type="button" className="follow-badge" onClick={() => dispatch(["presence/stop-following"])}>
        <Tooltip label={t("canvas/stop-following")} placement="left">
          <Avatar className="connected-users-item tiny" name={name} picture={user.picture} color={user.color} />
        </Tooltip>
        {name}
      </button>
    </div>
  );
};

import { t } from "app/services/l10n";
import { Avatar } from "components/kit/display/avatar/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import type { DocumentId } from "model/types";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

const MAX_AVATARS = 5;

/** The others who have the document open, each once however many windows they have, and oneself last. */
export const ConnectedUsers: View<{ documentId: DocumentId }> = ({ documentId }) => {
  const self = useSub("user/current");
  const windows = Object.values(useSub("presence/connected-users", documentId));
  const others = [...new Map(windows.map((user) => [user.userId, user])).values()].filter(
    ({ userId }) => userId !== self?.userId,
  );
  const rest = others.slice(MAX_AVATARS).map(({ displayName }) => displayName);
  return (
    <ul className="connected-users" aria-label={t("frame/people-here")}>
      {others.slice(0, MAX_AVATARS).map(({ userId, displayName, picture, color }) => (
        <Tooltip key={userId} label={displayName}>
          <li>
            <Avatar
              className="small bordered"
              testId="connected-user"
              name={displayName}
              picture={picture}
              color={color}
            />
          </li>
        </Tooltip>
      ))}
      {rest.length > 0 && (
        <Tooltip label={rest.join(", ")}>
          <li className="img-circle small bordered more">
            <span>+{rest.length}</span>
          </li>
        </Tooltip>
      )}
      {self && (
        <li>
          <Avatar className="small bordered own" name={self.name} picture={self.picture} />
        </li>
      )}
    </ul>
  );
};

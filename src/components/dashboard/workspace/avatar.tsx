/*
 * Draws a workspace's picture, name and color as a squared avatar, hidden from screen readers, so
 * the text beside it has to name the workspace.
 */
import type { ListedWorkspace } from "app/dashboard/workspace";
import { Avatar } from "components/kit/display/avatar/views";
import type { View } from "views";

export const WorkspaceAvatar: View<{ workspace: ListedWorkspace; size?: string }> = ({ workspace, size }) => (
  <Avatar
    className={["squared", size]}
    id={workspace.workspaceId}
    name={workspace.name}
    picture={workspace.picture}
    color={workspace.color}
    aria-hidden
  />
);

/*
 * Shows which workspace is open and leads to the others. One menu component serves both the
 * headline's arrow and the phone's button, while the rail lists the same workspaces as links. All
 * of them read the workspace list and the current id from the store, and switching is plain
 * navigation to a workspace's route, so nothing here changes the current workspace directly.
 */
import type { ListedWorkspace } from "app/dashboard/workspace";
import { workspaceRoute } from "app/frame/tabs/core";
import { t } from "app/services/l10n";
import { SyncStatusIndicator } from "components/documents/sync/views";
import { IconButton } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { Avatar } from "components/kit/display/avatar/views";
import { SvgIcon } from "components/kit/icon/views";
import { Item, NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { entry } from "lib/config";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";
import "./styles.css";

/** From the headline's arrow, so that its menu doesn't cut through the person's name. */
const BELOW_SECOND_LINE = 22;

const WorkspaceAvatar: View<{ workspace: ListedWorkspace; size?: string }> = ({ workspace, size }) => (
  <Avatar
    className={["squared", size]}
    id={workspace.workspaceId}
    name={workspace.name}
    picture={workspace.picture}
    color={workspace.color}
  />
);

/**
 * Marks the workspaces where the person is a guest, in the menu as well as in the rail's tooltips.
 */
const listedName = ({ name, guest }: ListedWorkspace) => (guest ? t("frame/as-guest", { name }) : name);

/**
 * Wraps whatever is passed as children into the trigger of the menu.
 */
const WorkspaceMenu: View<{ offsetY?: number; children: Children }> = ({ offsetY, children }) => {
  const workspaces = useSub("workspaces/list");
  const currentId = useSub("workspace/current-id");
  // Built on each render, even while the menu is closed. The subscription to the user sits inside
  // it, so this must not move behind a condition or an early return, or the order of hooks would
  // change.
  const content = (
    <>
      <div className="popover-title truncate">{useSub("user/current")?.email}</div>
      {workspaces.map((workspace) => (
        <Item
          key={workspace.workspaceId}
          icon={<WorkspaceAvatar workspace={workspace} size="tiny" />}
          title={listedName(workspace)}
          highlight={workspace.workspaceId === currentId}
          onClick={() => dispatch(["router/navigate", workspaceRoute(workspace)])}
        />
      ))}
      <Item
        icon={<SvgIcon name="plus" />}
        title={t("frame/new-workspace")}
        onClick={() => dispatch(["router/navigate", { name: "join-workspace" }])}
      />
      <div className="popover-separator" />
      <Item
        icon={<SvgIcon name="logout" />}
        title={t("frame/sign-out")}
        testId="sign-out"
        onClick={() => dispatch(["auth/logout"])}
      />
    </>
  );
  // The popover goes by a fixed name, whichever trigger it is given. Since closeOnClick is set,
  // the items only dispatch and don't close the menu themselves.
  return (
    <NamedPopover
      name="workspace/menu"
      closeOnClick
      width={264}
      offsetY={offsetY}
      trigger={children}
      content={content}
    />
  );
};

/**
 * Without a current workspace the app's name takes the place of the workspace's, and the sync
 * indicator is left out because it has no ids to watch. With one, it watches two keyspaces: the
 * workspace's shared one and the person's private one, which goes by editorId and not by
 * workspaceId.
 */
export const WorkspaceHeadline: View = () => {
  const workspace = useSub("workspace/current");
  return (
    <div className="title-bar-headline">
      <div className="title-bar-headline-primary">
        <div className="title-bar-headline-label truncate" data-test-id="workspace-name">
          {workspace?.name ?? entry("app_name")}
        </div>
        {workspace && (
          <SyncStatusIndicator
            keyspaces={[
              ["workspace", workspace.workspaceId],
              ["private-space", workspace.editorId],
            ]}
          />
        )}
        <WorkspaceMenu offsetY={BELOW_SECOND_LINE}>
          <IconButton
            name="arrow-down-small"
            className="small"
            testId="workspace-menu"
            aria-label={t("frame/workspace-menu")}
          />
        </WorkspaceMenu>
      </div>
      <div className="title-bar-headline-secondary truncate">{useSub("user/current")?.name}</div>
    </div>
  );
};

/**
 * Shows only a picture and an arrow, so the button needs its aria-label to have a name. No offset
 * is passed, as there is no second line of text to clear.
 */
export const PhoneWorkspaceSwitch: View = () => {
  const workspace = useSub("workspace/current");
  return (
    <WorkspaceMenu>
      <button
        type="button"
        className="phone-workspace"
        data-test-id="workspace-menu"
        aria-label={t("frame/workspace-menu")}
      >
        {workspace && <WorkspaceAvatar workspace={workspace} />}
        <SvgIcon name="arrow-down-small" />
      </button>
    </WorkspaceMenu>
  );
};

/** One picture for each workspace, down the window's left edge. */
export const WorkspaceRail: View = () => {
  // Compared with each workspace's id to mark the open one through aria-current, which also tells
  // screen readers where the person is.
  const currentId = useSub("workspace/current-id");
  // Each workspace is a real link, so it can be opened the ways a browser offers for links, unlike
  // the menu's items, which navigate by event. Guest workspaces carry a small badge. The plus at
  // the end leads to the same route as the menu's entry for a new workspace.
  return (
    <nav className="workspace-rail" aria-label={t("frame/workspaces")}>
      {useSub("workspaces/list").map((workspace) => (
        <Tooltip key={workspace.workspaceId} label={listedName(workspace)} placement="right">
          <Link
            className="workspace-rail-item"
            route={workspaceRoute(workspace)}
            aria-current={workspace.workspaceId === currentId}
          >
            <WorkspaceAvatar workspace={workspace} />
            {workspace.guest && (
              <span className="workspace-rail-guest">
                <SvgIcon name="user-filled-medium" />
              </span>
            )}
          </Link>
        </Tooltip>
      ))}
      <Tooltip label={t("frame/new-workspace")} placement="right">
        <Link
          className="workspace-rail-item new"
          route={{ name: "join-workspace" }}
          aria-label={t("frame/new-workspace")}
        >
          <SvgIcon name="plus-bold" />
        </Link>
      </Tooltip>
    </nav>
  );
};

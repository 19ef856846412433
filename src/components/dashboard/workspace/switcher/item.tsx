/*
 * Draws one workspace of the switcher as a tile that takes focus, and holds the switching step
 * that the phone list calls too. A click or Enter starts a navigation measurement, then dispatches
 * the tracking event and the navigation, in that order. Guest workspaces get more: a title of
 * their own, a badge, a mark, and a context menu for leaving.
 */
import type { ListedWorkspace } from "app/dashboard/workspace";
import { workspaceRoute } from "app/frame/tabs/core";
import { startNavigationMeasure } from "app/services/performance";
import { DESTROYS, menuItem } from "components/dashboard/menus";
import { t } from "components/dashboard/texts";
import { WorkspaceAvatar } from "components/dashboard/workspace/avatar";
import { showContextMenu } from "components/frame/context-menu/views";
import { CountBadge } from "components/kit/display/badge/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import type { Route } from "lib/router";
import type { MouseEvent } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Indexed by the tile's place: index 0 gives "1", index 9 gives "0", and from index 10 on the
 * lookup is undefined, so the tooltip gets no shortcut.
 */
const DIGITS = "1234567890";

/**
 * The caller passes the route because the place to land differs: tiles use the workspace's own
 * route, the phone list a sidebar.
 */
export function switchTo({ workspaceId }: ListedWorkspace, route: Route): void {
  dispatch(["analytics/track-event", "workspace/switched", { inputMethod: "mouse", workspaceId }]);
  dispatch(["router/navigate", route]);
}

export const WorkspaceItem: View<{ workspace: ListedWorkspace; index: number }> = ({ workspace, index }) => {
  const { workspaceId, guest, badgeCount } = workspace;
  const currentId = useSub("workspace/current-id");
  const title = guest ? t("switcher/as-guest", workspace) : workspace.name;

  function choose(): void {
    // Must come before the navigation is dispatched, so that the measure covers it. The id is the
    // one from the last render, hence still that of the workspace being left.
    startNavigationMeasure("dashboard", { trigger: "workspace-switcher", previousWorkspaceId: currentId });
    switchTo(workspace, workspaceRoute(workspace));
  }

  // Attached for guest workspaces only; elsewhere the handler is undefined and the browser's own
  // menu stays.
  function showMenu(event: MouseEvent): void {
    const label = t("workspace-menu/leave");
    showContextMenu(event, [
      menuItem(label, "leave-workspace", ["modal/open", "workspace/leave", { workspaceId }], DESTROYS),
    ]);
  }

  return (
    <div className="workspace-switcher-item-wrapper">
      <Tooltip label={title} shortcut={DIGITS[index]} placement="right">
        {/* biome-ignore lint/a11y/useSemanticElements: a native button can't be dragged, and Space lifts this one */}
        <div
          role="button"
          tabIndex={0}
          className="workspace-switcher-item"
          aria-label={t("switcher/open", { workspace_title: title })}
          aria-current={workspaceId === currentId}
          onClick={choose}
          onKeyDown={(event) => event.key === "Enter" && choose()}
          onContextMenu={guest ? showMenu : undefined}
        >
          <WorkspaceAvatar workspace={workspace} />
          {guest && <CountBadge danger count={badgeCount} className="workspace-switcher-badge" />}
          {guest && <i className="workspace-switcher-guest-workspace" />}
        </div>
      </Tooltip>
    </div>
  );
};

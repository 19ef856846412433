/*
 * Shows the current workspace as a button that opens a bottom sheet with a row for each workspace
 * and a cancel entry at the end. The store's list is turned into sheet items during render, and
 * picking one goes through the same switching step as the desktop tiles, but leads to a sidebar
 * route.
 */
import type { ListedWorkspace } from "app/dashboard/workspace";
import { t } from "components/dashboard/texts";
import { WorkspaceAvatar } from "components/dashboard/workspace/avatar";
import { switchTo } from "components/dashboard/workspace/switcher/item";
import { SvgIcon } from "components/kit/icon/views";
import { BottomSheet } from "components/kit/overlays/bottom-sheet/views";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Defined outside the component so that the ref keeps its identity: React calls it when the row
 * mounts, not at each render, and the sheet doesn't jump back while someone scrolls. On unmount it
 * gets null, which the optional call lets pass.
 */
const reveal = (row: HTMLElement | null) => row?.scrollIntoView({ block: "nearest" });

const WorkspaceRow: View<{ workspace: ListedWorkspace; current: boolean }> = ({ workspace, current }) => (
  <div ref={current ? reveal : undefined} className="workspace-switcher-row">
    <span className="workspace-switcher-item">
      <WorkspaceAvatar workspace={workspace} />
      {workspace.guest && <i className="workspace-switcher-guest-workspace" />}
    </span>
    <div className="workspace-switcher-details">
      <div className="workspace-switcher-name truncate">{workspace.name}</div>
      <div className="workspace-switcher-members">
        {workspace.guest ? t("switcher/guest") : t("switcher/members", { count: workspace.members })}
      </div>
    </div>
    {current && <SvgIcon name="checkmark-phone" className="action" />}
  </div>
);

/** For the title bar on phones. */
export const PhoneWorkspaceSwitch: View = () => {
  // May be empty: then no row has the checkmark and the button shows just its arrow.
  const current = useSub("workspace/current");
  const items = useSub("workspaces/list").map((workspace) => {
    const { workspaceId, guest } = workspace;
    return {
      className: "bottom-sheet-item-slim",
      label: <WorkspaceRow workspace={workspace} current={workspaceId === current?.workspaceId} />,
      // Guests have a sidebar route of their own; both routes take the same workspace id.
      onClick: () =>
        switchTo(workspace, { name: guest ? "guest-workspace-sidebar" : "sidebar", params: { workspaceId } }),
    };
  });
  // Its handler does nothing, so choosing it changes neither workspace nor route.
  const cancel = { className: "bottom-sheet-item-cancel", label: t("common/cancel"), onClick: () => {} };
  const button = (
    <button
      type="button"
      className="phone-workspace"
      data-test-id="workspace-switch-phone"
      aria-label={t("switcher/change")}
    >
      {current && <WorkspaceAvatar workspace={current} />}
      <SvgIcon name="arrow-down-small" />
    </button>
  );
  return <BottomSheet button={button} items={[...items, cancel]} />;
};

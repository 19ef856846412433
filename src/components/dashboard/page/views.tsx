import { t } from "app/services/l10n";
import { useLostDragEnd } from "components/dashboard/dragging";
import { useScrollMemory } from "components/dashboard/page/scroll";
import { SidebarContainer } from "components/dashboard/sidebar/views";
import { DashboardTitleBar } from "components/dashboard/title-bar/views";
import { WorkspaceSwitcher } from "components/dashboard/workspace/switcher/views";
import { useWindowTitle } from "components/frame/page/pieces";
import { buildPath } from "lib/router";
import { useEffect } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";
import "./styles.css";

/** A guest's workspace ends with the last thing that was shared from it. */
function useLeaveLostWorkspace(): void {
  const route = useSub("router/current-route");
  const currentId = useSub("workspace/current-id");
  const isLost = useSub("workspace/current") === undefined && currentId !== undefined;
  const isGuestPage = route?.name === "guest-workspace" || route?.name === "guest-workspace-sidebar";
  useEffect(() => {
    if (isLost && isGuestPage) dispatch(["router/navigate-replace", { name: "last-workspace" }]);
  }, [isLost, isGuestPage]);
}

/** What stands around every page of a workspace. On a phone the side bar is a page of its own. */
export const DashboardFrame: View<{ children: Children }> = ({ children }) => {
  const route = useSub("page/shown-route");
  const phone = useSub("window/size-class") === "phone";
  const sidebarAlone = phone && (route?.name === "sidebar" || route?.name === "guest-workspace-sidebar");
  // The details of a library item lie over its folder, which stays where it is.
  const page = route?.name === "library-details" ? ({ name: "library", params: route.params } as const) : route;
  const scrolling = useScrollMemory(page ? buildPath(page) : "");
  useWindowTitle(t("page/dashboard-title"));
  useLeaveLostWorkspace();
  useLostDragEnd();
  useEffect(() => () => dispatch(["document/stop-renaming"]), []);
  return (
    <div className="dashboard-frame">
      {!phone && <WorkspaceSwitcher />}
      <div className="dashboard-main">
        <DashboardTitleBar />
        <div className="dashboard-content">
          {(!phone || sidebarAlone) && <SidebarContainer />}
          {!sidebarAlone && (
            <main className="dashboard" data-keeps-focus {...scrolling}>
              {children}
            </main>
          )}
        </div>
      </div>
    </div>
  );
};

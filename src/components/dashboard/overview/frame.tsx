/*
 * Lays the title bar and, on desktop-sized windows, the rail of workspaces around a page's
 * content.
 */
import { WorkspaceRail } from "components/dashboard/overview/menu";
import { useWindowTitle } from "components/frame/page/pieces";
import { TitleBar } from "components/frame/title-bar/views";
import { useSub } from "store/views";
import type { Children, View } from "views";

/** What stands around every page of a workspace. */
export const WorkspaceFrame: View<{ children: Children }> = ({ children }) => {
  // Until the current workspace is known, the title hook is called with undefined.
  useWindowTitle(useSub("workspace/current")?.name);
  return (
    <div className="dashboard-frame">
      {useSub("window/size-class") === "desktop" && <WorkspaceRail />}
      <div className="dashboard-main">
        <TitleBar />
        <main className="dashboard">{children}</main>
      </div>
    </div>
  );
};

/*
 * Puts the side bar together: fixed entries on top, the folder trees of the spaces, a footer, and
 * the library panel that comes in over them with a transition. Phones and guests get a reduced
 * bar, without footer or library. The route decides which entry is active and whether the library
 * is open, and the bar remembers the last page on either side of that switch, so that each can
 * lead back to the other. That memory, like the collapse state handed to the trees, belongs to one
 * mounted bar and starts afresh with another workspace.
 */
import { t as placeText } from "app/dashboard/texts";
import type { ListedWorkspace } from "app/dashboard/workspace";
import { isAvailable } from "app/frame/available";
import { workspaceRoute } from "app/frame/tabs/core";
import { DESTROYS, menuItem } from "components/dashboard/menus";
import { Emoji } from "components/dashboard/place-icon";
import { CollapseContext } from "components/dashboard/sidebar/expansion";
import { LibraryButton, LibraryPanel } from "components/dashboard/sidebar/library";
import { DropRow, Row, RowLink, useSidebarRoute } from "components/dashboard/sidebar/rows";
import { SpaceSection } from "components/dashboard/sidebar/tree";
import { t } from "components/dashboard/texts";
import { NewPresentationButton } from "components/dashboard/title-bar/actions";
import { IconButton } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { useScrollState } from "components/kit/hooks/scroll-state";
import { SvgIcon } from "components/kit/icon/views";
import { Transition } from "components/kit/layout/transition/views";
import { classes } from "headless/attributes";
import { entry } from "lib/config";
import { type Route, routeParam } from "lib/router";
import type { WorkspaceId } from "model/types";
import { useEffect, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

type InWorkspace = { readonly workspaceId: WorkspaceId };

const TopItems: View<InWorkspace> = ({ workspaceId }) => {
  // Undefined on a phone, where no entry is marked as the page shown. The dashboard's icon is
  // still the active one then, through the `!shown` case below.
  const shown = useSidebarRoute()?.name;
  const params = { workspaceId };
  return (
    <div className="dashboard-sidebar-section">
      {useSub("dashboard/show-welcome", workspaceId) && (
        <Row testId="welcome-section" active={shown === "welcome"}>
          <RowLink route={{ name: "welcome", params }} active={shown === "welcome"} testId="welcome-screen-item">
            <Emoji emoji="👋" />
            <span className="name">{t("sidebar/welcome")}</span>
          </RowLink>
          <IconButton
            name="close"
            className="small"
            aria-label={t("sidebar/dismiss-welcome")}
            onClick={() => dispatch(["dashboard/dismiss-welcome"])}
          />
        </Row>
      )}
      <Row testId="dashboard-item" active={shown === "dashboard"}>
        <RowLink route={{ name: "dashboard", params }} active={shown === "dashboard"} testId="recent-presentations-btn">
          <SvgIcon name={shown === "dashboard" || !shown ? "dashboard-active" : "dashboard-inactive"} />
          <span className="name">{t("frame/all-presentations")}</span>
        </RowLink>
      </Row>
      {isAvailable("templates/new-presentation") && (
        <Row testId="templates-item">
          <button
            type="button"
            className="dashboard-sidebar-item"
            onClick={() => dispatch(["templates/new-presentation", undefined, { source: "templates-item" }])}
          >
            <SvgIcon name="templates" />
            <span className="name">{t("sidebar/templates")}</span>
            <SvgIcon name="arrow-next" />
          </button>
        </Row>
      )}
    </div>
  );
};

const TrashItem: View<InWorkspace> = ({ workspaceId }) => {
  const active = useSidebarRoute()?.name === "trash";
  const enabled = useSub("dashboard/trash-entries").length > 0;
  // Sent without ids, the event is the same one the trash page's button uses to empty the whole
  // trash. The entry is disabled when there is nothing to delete. The row is also a drop target,
  // under the space id "trash".
  return (
    <DropRow
      testId="trash-folder-item"
      active={active}
      target={{ type: "space", id: "trash" }}
      menu={() => [menuItem(placeText("trash/empty"), "trash", ["trash/delete-for-good"], { ...DESTROYS, enabled })]}
    >
      <RowLink route={{ name: "trash", params: { workspaceId } }} active={active}>
        <SvgIcon name="trash" />
        <span className="name">{placeText("trash/title")}</span>
      </RowLink>
    </DropRow>
  );
};

/**
 * The trash depends on its feature flag, and the download link is left out inside the desktop app.
 * The library button gets the folder visited last, which is undefined until one has been shown.
 */
const Footer: View<InWorkspace & { libraryFolder?: string }> = ({ workspaceId, libraryFolder }) => (
  <div className="dashboard-sidebar-footer" data-test-id="dashboard-sidebar-footer">
    <LibraryButton workspaceId={workspaceId} folder={libraryFolder} />
    {useSub("feature-flags/enabled", "trash") && <TrashItem workspaceId={workspaceId} />}
    {!entry("desktop-app") && (
      <Row>
        <Link className="dashboard-sidebar-item" href={entry("ostrel_download_uri")} target="_blank">
          <SvgIcon name="download" />
          <span className="name">{t("sidebar/download")}</span>
        </Link>
      </Row>
    )}
  </div>
);

/** The library's folder shown last, and the page outside the library shown last. */
function useVisited() {
  // Read straight from the store and not through useSidebarRoute, so the rule for phones isn't
  // applied here; the side bar checks the size itself before it uses the result.
  const route = useSub("page/shown-route");
  const folder = routeParam(route, "libraryFolderKey");
  const [visited, setVisited] = useState<{ readonly libraryFolder?: string; readonly outside?: Route }>({});
  useEffect(() => {
    // Keeps just name and params, so that options of the navigation that led there aren't sent
    // again on the way back.
    const outside = route && ({ name: route.name, params: route.params } as Route);
    // Each visit updates one side and keeps the other. Going from the dashboard to the library's
    // "fonts" and then to the trash gives first outside = dashboard, then libraryFolder = "fonts"
    // with outside unchanged, then outside = trash with "fonts" still remembered.
    setVisited((old) => (folder ? { ...old, libraryFolder: folder } : { ...old, outside }));
  }, [route, folder]);
  // Taken from the current route and not from the state, which the effect sets after the render;
  // the panel would otherwise open and close a render late.
  return { ...visited, inLibrary: folder !== undefined };
}

const Sidebar: View<{ workspace: ListedWorkspace }> = ({ workspace }) => {
  const { workspaceId, guest } = workspace;
  const phone = useSub("window/size-class") === "phone";
  const hasButton = useSub("feature-flags/enabled", "move-create-presentation-cta");
  // The pair of value and setter is itself the context's value, so the sections below share one
  // collapse state for as long as this bar is mounted.
  const collapsed = useState({});
  const { scrolled, onScroll } = useScrollState();
  const { inLibrary, libraryFolder, outside } = useVisited();
  // Guards the footer, the library panel and `inert` together. If `inert` ignored it, a phone or
  // guest on a library page would have a dead side bar with no panel in front of it.
  const isWhole = !phone && !guest;
  // While the library is open the part behind it is inert, so neither focus nor clicks reach it.
  // The Transition stays mounted around an empty child, which lets the panel animate both in and
  // out. The way back falls to the workspace's own route if no page outside the library has been
  // seen yet. Guests see the shared space alone, and no top items.
  return (
    <nav className={classes("dashboard-sidebar", phone && "size-class-phone")} aria-label={t("sidebar/label")}>
      <div className="dashboard-sidebar-with-footer" inert={isWhole && inLibrary}>
        {hasButton && (
          <div className="dashboard-sidebar-new-presentation">
            <NewPresentationButton source="sidebar" className="full" />
          </div>
        )}
        <div
          className={classes("dashboard-sidebar-body", hasButton && "new", hasButton && scrolled && "shadow-top")}
          onScroll={onScroll}
        >
          {!guest && <TopItems workspaceId={workspaceId} />}
          <CollapseContext value={collapsed}>
            {(guest ? (["shared"] as const) : (["workspace", "shared", "private"] as const)).map((space) => (
              <SpaceSection key={space} space={space} workspaceId={workspaceId} guest={guest} />
            ))}
          </CollapseContext>
        </div>
        {isWhole && <Footer workspaceId={workspaceId} libraryFolder={libraryFolder} />}
      </div>
      <Transition id="library-sidebar" animation="library-transition" timeout={200}>
        {isWhole && inLibrary && <LibraryPanel workspaceId={workspaceId} back={outside ?? workspaceRoute(workspace)} />}
      </Transition>
    </nav>
  );
};

/**
 * The key makes React mount a new bar when the workspace changes. Without it, the remembered
 * routes and collapse state of one workspace would carry over into the next. Nothing is drawn
 * while no workspace is current.
 */
export const SidebarContainer: View = () => {
  const workspace = useSub("workspace/current");
  return workspace && <Sidebar key={workspace.workspaceId} workspace={workspace} />;
};

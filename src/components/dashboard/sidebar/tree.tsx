/*
 * Draws one space of the side bar as a folding tree: a root row, then its folders, nested to any
 * depth. The section reads the space's folders from the store and passes them down; from there a
 * list of folders and a folder's row render each other, with the level growing by one per step.
 * Root and folder rows get their folded state and hover handler from useTreeExpansion, and compare
 * themselves with the route from useSidebarRoute to know whether they are the page shown.
 */
import type { FolderNode, SpaceKind, SpaceRoot } from "app/dashboard/core";
import { canTakeFolder } from "app/dashboard/folders/core";
import { ROOT_KINDS, spaceName, spaceOfRoute, spaceRoute } from "app/dashboard/places";
import { dragSource } from "components/dashboard/dragging";
import { FolderOptionsTrigger, folderMenu } from "components/dashboard/menus";
import { PlaceIcon } from "components/dashboard/place-icon";
import { useTreeExpansion } from "components/dashboard/sidebar/expansion";
import { DropRow, Row, RowLink, useSidebarRoute } from "components/dashboard/sidebar/rows";
import { t } from "components/dashboard/texts";
import { IconButton } from "components/kit/controls/button/views";
import { Spinner } from "components/kit/display/spinner/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import { routeParam } from "lib/router";
import type { WorkspaceId } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, Style, View } from "views";

const CONTEXT_MENU = { source: "sidebar", via: "context-menu" } as const;

interface ToggleProps {
  readonly name: string;
  readonly collapsed: boolean;
  readonly toggle: () => void;
  readonly className?: string;
  readonly children: Children;
}

/**
 * Preventing the default of mouse-down keeps the button from taking the focus when clicked; the
 * click itself still arrives.
 */
const Toggle: View<ToggleProps> = ({ name, collapsed, toggle, className, children }) => (
  <button
    type="button"
    className={classes("dashboard-sidebar-item-icon-button icon-button", className)}
    aria-label={t(collapsed ? "sidebar/expand" : "sidebar/collapse", { name })}
    aria-expanded={!collapsed}
    onMouseDown={(event) => event.preventDefault()}
    onClick={toggle}
  >
    <SvgIcon
      name="arrow-down-small"
      testId="folder-chevron"
      className={["folder-chevron", collapsed ? "folder-chevron-collapsed" : "folder-chevron-expanded"]}
    />
    {children}
  </button>
);

/**
 * A root comes as a plain string and a folder as a node. That decides where the new presentation
 * goes, and whether the plus button shows: for a root without a check, for a folder when its
 * access is "edit".
 */
const RowOptions: View<{ folder: FolderNode | SpaceRoot }> = ({ folder }) => {
  const where = typeof folder === "string" ? folder : folder.id;
  return (
    <div className="folder-options">
      {(typeof folder === "string" || folder.access === "edit") && (
        <Tooltip label={t("action/new-presentation")} placement="top">
          <IconButton
            name="plus-small"
            className="small"
            testId="folder-create-presentation"
            aria-label={t("action/new-presentation")}
            onClick={() => dispatch(["dashboard/create-presentation", where, { source: "sidebar", via: "click" }])}
          />
        </Tooltip>
      )}
      <FolderOptionsTrigger folder={folder} source="sidebar" small />
    </div>
  );
};

interface BranchProps {
  readonly workspaceId: WorkspaceId;
  /**
   * Depth below the root. The section starts at 1, so a child of a first-level folder is drawn at
   * 2 and a grandchild at 3; the number goes into the CSS variable and into the navigation's
   * folderLevel.
   */
  readonly level: number;
}

/**
 * The icon sits in the toggle if the folder has children and in the link if not, so it is drawn
 * exactly once. Dragging is on just for folders that canTakeFolder accepts, while the row is a
 * drop target in either case.
 */
const FolderRow: View<BranchProps & { folder: FolderNode }> = ({ folder, workspaceId, level }) => {
  const { id, displayName, children } = folder;
  const shownId = routeParam(useSidebarRoute(), "folderId");
  const active = shownId === id;
  // The store is asked for a path even with no folder shown, since a hook can't be called
  // conditionally.
  const holdsShown = useSub("dashboard/folder-path", shownId ?? "").some((above) => above.id === id);
  // onHover is taken out because it belongs to the drop row; the rest is spread into the toggle.
  // shownInside is set for rows on the path of the folder shown: with C shown inside B inside A,
  // both A and B get C's id, and an unrelated D gets undefined.
  const { onHover, ...expansion } = useTreeExpansion(id, {
    collapsedByDefault: true,
    shownInside: holdsShown ? shownId : undefined,
  });
  const icon = <PlaceIcon place={folder} active={active} />;
  return (
    <>
      <DropRow
        className="tree-item"
        style={{ "--level": level } as Style}
        testId={`dashboard-sidebar-tree-item-${displayName}`}
        active={active}
        target={{ type: "folder", id }}
        onHover={onHover}
        menu={() => folderMenu(folder, CONTEXT_MENU)}
        {...(canTakeFolder(folder) && dragSource({ type: "folder", id, source: "sidebar" }))}
      >
        {children.length > 0 && (
          <Toggle name={displayName} {...expansion}>
            {icon}
          </Toggle>
        )}
        <RowLink route={spaceRoute(workspaceId, folder.space, id)} active={active} folderLevel={level}>
          {children.length === 0 && icon}
          <span className="name" title={displayName}>
            {displayName}
          </span>
        </RowLink>
        <RowOptions folder={folder} />
      </DropRow>
      {!expansion.collapsed && <FolderTree folders={children} workspaceId={workspaceId} level={level + 1} />}
    </>
  );
};

/**
 * An empty list draws nothing, which ends the recursion and spares a leaf an empty container.
 * `branch` goes on unchanged, as the level is raised in the row and not here.
 */
const FolderTree: View<BranchProps & { folders: readonly FolderNode[] }> = ({ folders, ...branch }) =>
  folders.length > 0 && (
    <div className="dashboard-sidebar-item-children-container">
      {folders.map((folder) => (
        <FolderRow key={folder.id} folder={folder} {...branch} />
      ))}
    </div>
  );

/**
 * Level 1 lines this up with the folders whose place it takes. Being a plain row without a menu,
 * it is no drop target and has no folder actions.
 */
const NewFolderPlaceholder: View = () => (
  <Row className="tree-item placeholder-item" style={{ "--level": 1 } as Style}>
    <button
      type="button"
      className="dashboard-sidebar-item"
      data-test-id="create-workspace-folder-placeholder"
      onClick={() => dispatch(["dashboard/create-folder", "home", { source: "new-folder-placeholder", via: "click" }])}
    >
      <SvgIcon name="add-folder-outline-small" />
      <span className="name">{t("folder/create-subfolder")}</span>
    </button>
  </Row>
);

const ROOT_TEST_IDS = { workspace: "home-folder-item", shared: "shared-space-item", private: "private-space-item" };

/** A space's root with its folders. */
export const SpaceSection: View<{ space: SpaceKind; workspaceId: WorkspaceId; guest?: boolean }> = (props) => {
  const { space, workspaceId, guest } = props;
  const route = useSidebarRoute();
  // May be undefined, which is not the same as empty: the placeholder below needs a known length
  // of 0, so it doesn't appear while there is no list.
  const folders = useSub("dashboard/folder-tree", space);
  const isLoading = useSub("dashboard/list-status", space) === "loading";
  const shownId = routeParam(route, "folderId");
  const isShown = spaceOfRoute(route) === space;
  // The root is the page shown when the route lies in its space and names no folder; with a folder
  // named, that folder's row is the active one.
  const active = isShown && !shownId;
  // A root has no folder id, so its key is made from workspace and space. Unlike the folders, it
  // starts unfolded.
  const { onHover, ...expansion } = useTreeExpansion(`${workspaceId}-${space}-root`, {
    collapsedByDefault: false,
    shownInside: isShown ? shownId : undefined,
  });
  // The shared space gets no context menu and no options, so it has no root here; its icon and
  // drop target still use ROOT_KINDS.
  const root = space === "shared" ? undefined : ROOT_KINDS[space];
  // The workspace can be folded even without folders, as it then has the placeholder to hide. For
  // the private space 0 folders give 0 > 0, so the toggle is left out and the icon moves into the
  // link.
  const collapsible = space === "workspace" || (folders?.length ?? 0) > 0;
  const icon = <PlaceIcon place={ROOT_KINDS[space]} active={active} />;
  return (
    <div className="dashboard-sidebar-section" data-test-id={`${space}-folders-section`}>
      <DropRow
        className="root"
        testId={ROOT_TEST_IDS[space]}
        active={active}
        target={{ type: "space", id: ROOT_KINDS[space] }}
        onHover={onHover}
        menu={root && (() => folderMenu(root, CONTEXT_MENU))}
      >
        {collapsible && (
          <Toggle className="root-toggle" name={spaceName(space)} {...expansion}>
            {icon}
          </Toggle>
        )}
        <RowLink
          route={guest ? { name: "guest-workspace", params: { workspaceId } } : spaceRoute(workspaceId, space)}
          active={active}
          folderLevel={0}
        >
          {!collapsible && icon}
          <span className="dashboard-sidebar-section-title root">{spaceName(space)}</span>
        </RowLink>
        {root && <RowOptions folder={root} />}
      </DropRow>
      {!expansion.collapsed && <FolderTree folders={folders ?? []} workspaceId={workspaceId} level={1} />}
      {!expansion.collapsed && space === "workspace" && folders?.length === 0 && <NewFolderPlaceholder />}
      {space === "workspace" && !route && isLoading && <Spinner className="dashboard-folders-spinner-phone" />}
    </div>
  );
};

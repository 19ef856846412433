/*
 * Shows the column of workspaces with a marker at the current one and a button for joining
 * another. The column is first drawn by a plain list and replaced by the sortable one when its
 * module has loaded; both take the same props, so the switcher needn't know which is in use. The
 * sortable list reports drags back, which puts a class on the marker.
 */
import { t } from "components/dashboard/texts";
import { WorkspaceItem } from "components/dashboard/workspace/switcher/item";
import type { SortableWorkspacesProps } from "components/dashboard/workspace/switcher/sortable";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import { logger } from "lib/logging";
import { useEffect, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Style, View } from "views";
import "./styles.css";

const log = logger("components/dashboard/workspace/switcher");

/**
 * Ignores the drag callback, as nothing here can be dragged. It uses the same class and the same
 * tiles as the sortable list, so the exchange keeps their look.
 */
const PlainWorkspaces: View<SortableWorkspacesProps> = ({ workspaces }) => (
  <div className="workspace-switcher-items">
    {workspaces.map((workspace, index) => (
      <WorkspaceItem key={workspace.workspaceId} workspace={workspace} index={index} />
    ))}
  </div>
);

/**
 * Kept for the whole module, so a switcher mounted later starts with the sortable list at once.
 */
let sortable: View<SortableWorkspacesProps> | undefined;

/** What sorts them is large: it comes after the page shows, and only for several workspaces. */
function useWorkspaceList(count: number): View<SortableWorkspacesProps> {
  // Components are functions, and useState would call one passed directly as its initializer. The
  // wrapping function makes the component itself the state.
  const [List, setList] = useState(() => sortable ?? PlainWorkspaces);
  // Runs again when the count changes: going from one workspace to two starts the import. If
  // loading fails, the plain list stays and switching still works.
  useEffect(() => {
    if (count < 2) return;
    import("components/dashboard/workspace/switcher/sortable").then(
      ({ SortableWorkspaces }) => {
        sortable = SortableWorkspaces;
        // Wrapped for the same reason as the initial state: a bare function would be run as an
        // updater.
        setList(() => SortableWorkspaces);
      },
      (error) => log.warn("Sorting workspaces didn't load", error),
    );
  }, [count]);
  return List;
}

/** One picture for each workspace, down the window's left edge. */
export const WorkspaceSwitcher: View = () => {
  const workspaces = useSub("workspaces/list");
  const currentId = useSub("workspace/current-id");
  const [dragging, setDragging] = useState(false);
  const List = useWorkspaceList(workspaces.length);
  // Counted in the stored list, so after a drop the marker moves when the store has the new order.
  // It is -1 while the current workspace isn't listed, and then no marker is drawn.
  const index = workspaces.findIndex(({ workspaceId }) => workspaceId === currentId);
  return (
    <nav className="workspace-switcher" aria-label={t("switcher/label")}>
      {index >= 0 && (
        <i
          className={classes("workspace-switcher-current", dragging && "dragging")}
          style={{ "--index": index } as Style}
        />
      )}
      <List workspaces={workspaces} onDragging={setDragging} />
      <div className="workspace-switcher-item-wrapper">
        <Tooltip label={t("switcher/new")} placement="right">
          <button
            type="button"
            className="workspace-switcher-item"
            data-test-id="create-join-workspace-btn"
            aria-label={t("switcher/new")}
            onClick={() => dispatch(["router/navigate", { name: "join-workspace" }])}
          >
            <span className="workspace-switcher-item-new">
              <SvgIcon name="plus-bold" />
            </span>
          </button>
        </Tooltip>
      </div>
    </nav>
  );
};

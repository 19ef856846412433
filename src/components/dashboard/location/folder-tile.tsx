/*
 * Draws a nested folder as a tile that opens it, shows its number of presentations, and takes part
 * in drag and drop. The outer element carries the context menu and the drag handlers, while the
 * link inside handles navigation and shows when something is held over it. Clicks, drags and menus
 * share one source label, so their events name the same origin.
 */
import type { FolderNode } from "app/dashboard/core";
import { canTakeFolder } from "app/dashboard/folders/core";
import { spaceRoute } from "app/dashboard/places";
import { dragSource, useDropTarget } from "components/dashboard/dragging";
import { FolderOptionsTrigger, folderMenu } from "components/dashboard/menus";
import { PlaceIcon } from "components/dashboard/place-icon";
import { t } from "components/dashboard/texts";
import { showContextMenu } from "components/frame/context-menu/views";
import { Link } from "components/kit/controls/link/views";
import { SvgIcon } from "components/kit/icon/views";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Passed along with the events of this tile to say where they came from.
 */
const source = "nested-folder";

export const FolderTile: View<{ folder: FolderNode }> = ({ folder }) => {
  const { id, displayName, space } = folder;
  // The tile is a drop target in any case, while being dragged itself depends on canTakeFolder
  // below.
  const { isTarget, handlers } = useDropTarget({ type: "folder", id });
  const count = useSub("dashboard/folder-item-count", id);
  const phone = useSub("window/size-class") === "phone";
  // The link turns off its own dragging because browsers drag links by default, which would
  // compete with dragging the tile. The options button stands beside the link, not in it, so that
  // a click on it doesn't open the folder. A phone shows an arrow in place of that button.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the same menu has a button in the tile
    <div
      className="nested-folder"
      onContextMenu={(event) => showContextMenu(event, folderMenu(folder, { source, via: "context-menu" }))}
      {...handlers}
      {...(canTakeFolder(folder) && dragSource({ type: "folder", id, source }))}
    >
      <Link
        className={["nested-folder-link", isTarget && "drop-target"]}
        testId={`dashboard-child-folder-${displayName}`}
        route={spaceRoute(useSub("workspace/current-id") ?? "", space, id)}
        draggable={false}
        onClick={() => dispatch(["dashboard/open-folder", id, { source }])}
      >
        <PlaceIcon place={folder} active={isTarget} />
        <div className="nested-folder-details">
          <div className="nested-folder-title" title={displayName}>
            {displayName}
          </div>
          <div className="nested-folder-items">{t("count/presentations", { count })}</div>
        </div>
        {phone && <SvgIcon name="arrow-right-small" />}
      </Link>
      {!phone && (
        <div className="nested-folder-action">
          <FolderOptionsTrigger folder={folder} source={source} />
        </div>
      )}
    </div>
  );
};

/*
 * Draws the library's part of the side bar: the button that leads into it and the panel of its
 * folders. Both build their targets with libraryRoute, so the route decides what is open.
 * LibraryPanel reads the shown folder back from that route to mark its row, and keeps no state.
 */
import { libraryRoute } from "app/dashboard/library/core";
import { t as placeText } from "app/dashboard/texts";
import { DropRow, Row, RowLink } from "components/dashboard/sidebar/rows";
import { t } from "components/dashboard/texts";
import { SvgIcon } from "components/kit/icon/views";
import { type Route, routeParam } from "lib/router";
import type { WorkspaceId } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Each pair holds a folder's key and its icon. The key also goes into the route, the test id and
 * the text's key, and the icon needs a variant ending in "-filled": when fonts are shown, their
 * row draws "text-filled".
 */
const FOLDERS = [
  ["templates", "templates"],
  ["fonts", "text"],
  ["images", "image"],
  ["videos", "video"],
] as const;

/**
 * Without a folder the button leads to the templates. It is wrapped in a DropRow whose target is
 * the library as a space, not the folder that the link opens.
 */
export const LibraryButton: View<{ workspaceId: WorkspaceId; folder?: string }> = ({ workspaceId, folder }) => (
  <DropRow target={{ type: "space", id: "library" }}>
    <RowLink route={libraryRoute(workspaceId, folder ?? "templates")} testId="sidebar-library-btn">
      <SvgIcon name="library" />
      <span className="name">{placeText("library/title")}</span>
      <SvgIcon name="arrow-next" />
    </RowLink>
  </DropRow>
);

/** Lies over the side bar while a page of the library shows; `back`: the page from before. */
export const LibraryPanel: View<{ workspaceId: WorkspaceId; back: Route }> = ({ workspaceId, back }) => {
  // Read from the shown route, so the marked row follows any navigation, not just presses in this
  // panel. A value that matches none of the keys leaves every row unmarked.
  const shown = routeParam(useSub("page/shown-route"), "libraryFolderKey");
  return (
    <div className="dashboard-sidebar-body library-sidebar">
      <div className="dashboard-sidebar-section">
        <Row>
          <button
            type="button"
            className="dashboard-sidebar-item"
            data-test-id="library-close-btn"
            onClick={() => dispatch(["router/navigate", back])}
          >
            <SvgIcon name="arrow-back" />
            <span className="name">{t("sidebar/back")}</span>
          </button>
        </Row>
      </div>
      <div className="dashboard-sidebar-section">
        <h2 className="dashboard-sidebar-section-title">{placeText("library/title")}</h2>
        {FOLDERS.map(([key, icon]) => (
          <Row key={key} testId={`sidebar-${key}-btn`} active={key === shown}>
            <RowLink route={libraryRoute(workspaceId, key)} active={key === shown}>
              <SvgIcon name={key === shown ? `${icon}-filled` : icon} />
              <span className="name">{placeText(`library/${key}`)}</span>
            </RowLink>
          </Row>
        ))}
      </div>
    </div>
  );
};

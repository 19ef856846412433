/*
 * Shows the place that the route names: a space, a folder in it, or all presentations.
 * LocationContent derives space and folder from the route, reads their subfolders, entries and
 * list status from the store, and chooses between the sections, an empty state, a failure or a
 * loading grid. Which sections are collapsed is kept in the component's state, per place. A hook
 * beside it watches the shown folder and leads elsewhere when it disappears.
 */
import type { FolderNode, SpaceKind } from "app/dashboard/core";
import { FOLDER_KINDS, ROOT_KINDS, spaceOfRoute, spaceRoute } from "app/dashboard/places";
import { endMeasures } from "app/services/performance";
import { CardGrid } from "components/dashboard/cards/grid";
import { EmptyLocation, FailedList } from "components/dashboard/location/empty";
import { FolderTile } from "components/dashboard/location/folder-tile";
import { LocationHeader } from "components/dashboard/location/header";
import { t } from "components/dashboard/texts";
import { lazyView } from "components/frame/page/pieces";
import { Callout } from "components/kit/display/callout/views";
import { SvgIcon } from "components/kit/icon/views";
import { routeParam } from "lib/router";
import type { FolderId, WorkspaceId } from "model/types";
import { useEffect, useRef, useState } from "react";
import { dispatch } from "store/events";
import { readSub } from "store/subs";
import { useSub } from "store/views";
import type { Children, View } from "views";

/**
 * Loaded separately; until it arrives nothing stands in its place but the room that the page keeps
 * for it.
 */
const TemplatesTeaser = lazyView(
  async () => (await import("components/templates/teaser")).TemplatesTeaser,
  () => null,
);

type SectionType = "folders" | "presentations";

interface SectionProps {
  readonly type: SectionType;
  /**
   * Shown in the title only while the section is collapsed, in place of the section's name.
   */
  readonly count: number;
  /** Absent: it has no title, and can't be collapsed. */
  readonly collapse?: { readonly collapsed: boolean; readonly toggle: () => void };
  readonly children: Children;
}

/**
 * Collapsed content is unmounted, not just hidden, so state inside the cards is lost when the
 * section closes.
 */
const Section: View<SectionProps> = ({ type, count, collapse, children }) => (
  <section className="dashboard-section" aria-label={t(`section/${type}`)}>
    {collapse && (
      <button
        type="button"
        className={`dashboard-collapse-button dashboard-collapse-button-${type}`}
        aria-expanded={!collapse.collapsed}
        onClick={collapse.toggle}
      >
        <SvgIcon
          name="arrow-down-small"
          className={["dashboard-collapse-button-icon", collapse.collapsed && "collapsed"]}
        />
        <span>{collapse.collapsed ? t(`count/${type}`, { count }) : t(`section/${type}`)}</span>
      </button>
    )}
    {!collapse?.collapsed && children}
  </section>
);

/** When the folder shown is deleted or no longer shared, leads to the nearest place that is still there. */
function useLeaveWhenGone(workspaceId: WorkspaceId, folderId: FolderId | undefined, folder: FolderNode | undefined) {
  const above = useSub("dashboard/folder-path", folderId ?? "");
  const isCurrent = useSub("workspace/current-id") === workspaceId;
  // The folder and its path as of the last time it existed. Both are needed after it is gone, when
  // the store can no longer supply them.
  const seen = useRef<{ readonly folder: FolderNode; readonly above: readonly FolderNode[] }>(undefined);
  useEffect(() => {
    const last = seen.current;
    // Overwritten before the checks below, so a folder that vanishes is reported once: the next
    // run finds nothing remembered.
    seen.current = folder && { folder, above };
    // Stays put unless this very folder was seen before. A folder not loaded yet, a move to
    // another folder id or a change of workspace must not pass for a deletion.
    if (folder || !isCurrent || !last || last.folder.id !== folderId) return;
    // Searches from the end of the path for a folder that still exists. If A and B led to the
    // folder and B went too, A is found; if neither is left, the id is undefined and the route
    // leads to the space itself. readSub takes the current value without subscribing.
    const nearest = last.above.findLast(({ id }) => readSub("dashboard/folder", id));
    dispatch([
      "dashboard/folder-gone",
      last.folder.name.trim(),
      spaceRoute(workspaceId, last.folder.space, nearest?.id),
    ]);
  }, [workspaceId, folderId, folder, above, isCurrent]);
}

/**
 * Names the list to read: folder or root kind by space, or "dashboard" without a space.
 */
function kindOf(space: SpaceKind | undefined, folderId: FolderId | undefined) {
  return space ? (folderId ? FOLDER_KINDS : ROOT_KINDS)[space] : "dashboard";
}

/** The folders and presentations of the place that the route names. */
export const LocationContent: View = () => {
  const route = useSub("page/shown-route");
  const space = spaceOfRoute(route);
  const folderId = routeParam(route, "folderId");
  const workspaceId = routeParam(route, "workspaceId") ?? "";
  const folder = useSub("dashboard/folder", folderId ?? "");
  // The hook needs a space even where the route has none; the workspace tree it then returns is
  // not used below.
  const tree = useSub("dashboard/folder-tree", space ?? "workspace");
  const entries = useSub("dashboard/sorted-entries", kindOf(space, folderId), folderId);
  const status = useSub("dashboard/list-status", space ?? "all");
  const phone = useSub("window/size-class") === "phone";
  const [collapsed, setCollapsed] = useState<Readonly<Record<string, boolean>>>({});
  useLeaveWhenGone(workspaceId, folderId, folder);
  // Has no dependency list, so it runs after each render and acts once the list is no longer
  // loading.
  useEffect(() => {
    if (status !== "loading") endMeasures("dashboard-shown");
  });
  // Comes after the hooks, so useLeaveWhenGone still runs while nothing is rendered.
  if (folderId && !folder) return null;

  // Inside a folder these are its children, at the root of a space the top of its tree. The list
  // of all presentations has no folders.
  const folders = (space && (folder?.children ?? tree)) ?? [];
  // Serves as the key of the card grid, which starts afresh in another place, and as part of the
  // collapse ids.
  const place = folderId ?? `${workspaceId}-${space}`;
  function collapseOf(type: SectionType): SectionProps["collapse"] {
    // Titles and collapsing only make sense with two sections to tell apart. With one left, or on
    // a phone, a section collapsed earlier shows its content again, as undefined overrides the
    // stored flag.
    if (phone || folders.length === 0 || entries.length === 0) return undefined;
    const id = `${type}-${place}`;
    // Ids such as "folders-" plus the place keep the sections apart, and a place visited again
    // finds its choice for as long as this view stays mounted.
    return { collapsed: collapsed[id] ?? false, toggle: () => setCollapsed({ ...collapsed, [id]: !collapsed[id] }) };
  }

  const isEmpty = entries.length === 0 && folders.length === 0;
  // A failed load with something to show gets a callout above the partial list; the full failure
  // view is kept for an empty one. While loading, a CardGrid without entries stands in, wrapped as
  // a progress bar for screen readers.
  return (
    <>
      {route?.name === "dashboard" && !phone && (
        <div className="templates-teaser-room">
          <div>
            <TemplatesTeaser />
          </div>
        </div>
      )}
      <LocationHeader space={space} folder={folder} showSorting={space !== undefined && entries.length > 0} />
      {status === "failed" && !isEmpty && <Callout icon="offline">{t("list/partly-failed")}</Callout>}
      {folders.length > 0 && (
        <Section type="folders" count={folders.length} collapse={collapseOf("folders")}>
          <div className="folders-grid">
            {folders.map((child) => (
              <FolderTile key={child.id} folder={child} />
            ))}
          </div>
        </Section>
      )}
      {entries.length > 0 && (
        <Section type="presentations" count={entries.length} collapse={collapseOf("presentations")}>
          <CardGrid key={place} entries={entries} showsPlace={!space} />
        </Section>
      )}
      {isEmpty && status === "loaded" && <EmptyLocation space={space} folder={folder} />}
      {isEmpty && status === "failed" && <FailedList />}
      {isEmpty && status === "loading" && (
        <div role="progressbar" aria-label={t("list/loading")}>
          <CardGrid />
        </div>
      )}
    </>
  );
};

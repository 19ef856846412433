/*
 * Builds the bar above a dashboard list: title or breadcrumbs, extra controls, sorting and a
 * subtitle. DashboardHeader only lays out what it is given and falls back to the location's title
 * from the store. LocationHeader fills it for a space or folder and decides which controls and
 * subtitle apply. SortSelector is also usable by itself, as it reads and writes the sort key of
 * whichever list it is handed.
 */
import type { FolderNode, SortKey, SpaceKind } from "app/dashboard/core";
import { ROOT_KINDS, spaceRoute } from "app/dashboard/places";
import { FolderOptionsTrigger } from "components/dashboard/menus";
import { t } from "components/dashboard/texts";
import { lazyView } from "components/frame/page/pieces";
import { Button } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { useTextOverflow } from "components/kit/hooks/size";
import { SvgIcon } from "components/kit/icon/views";
import { Item, NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { useRef } from "react";
import { dispatch } from "store/events";
import type { Events } from "store/registry";
import { useSub } from "store/views";
import type { Children, View } from "views";
import "./styles.css";

interface HeaderProps {
  /** In place of the page's title. */
  readonly title?: Children;
  /**
   * Controls right after the title, on the left side.
   */
  readonly beside?: Children;
  /**
   * A false value leaves out the whole right side, so callers can pass a condition followed by the
   * element.
   */
  readonly right?: Children;
  readonly subtitle?: string;
}

/**
 * The tooltip repeats the title only when the heading is cut off, which is measured through the
 * ref.
 */
const PageTitle: View<{ className: string }> = ({ className }) => {
  const title = useSub("dashboard/location-title");
  const ref = useRef<HTMLHeadingElement>(null);
  return (
    <Tooltip label={title} disabled={!useTextOverflow(ref)}>
      <h1 ref={ref} className={`${className} dashbord-ellipsis-tooltip`} data-test-id="dashboard-title">
        {title}
      </h1>
    </Tooltip>
  );
};

/** Stands at the top of every list of the dashboard. */
export const DashboardHeader: View<HeaderProps> = ({ title, beside, right, subtitle }) => (
  <div className="dashboard-header">
    <div className="dashboard-header-container">
      <div className="dashboard-header-left">
        {title ?? <PageTitle className="dashboard-title" />}
        {beside}
      </div>
      {right && <div className="dashboard-header-right">{right}</div>}
    </div>
    {subtitle && <div className="dashboard-subtitle">{subtitle}</div>}
  </div>
);

/**
 * One step of the path, as a link with an arrow behind it. The name is trimmed for both the link
 * and the tooltip, so they read the same.
 */
const Crumb: View<{ folder: FolderNode }> = ({ folder: { id, space, name } }) => {
  const ref = useRef<HTMLAnchorElement>(null);
  const route = spaceRoute(useSub("workspace/current-id") ?? "", space, id);
  return (
    <div className="breadcrumbs-path-segment">
      <Tooltip label={name.trim()} disabled={!useTextOverflow(ref)}>
        <Link
          ref={ref}
          className="breadcrumbs-item dashbord-ellipsis-tooltip"
          route={route}
          onClick={() => dispatch(["dashboard/open-folder", id, { source: "breadcrumb" }])}
        >
          {name.trim()}
        </Link>
      </Tooltip>
      <SvgIcon name="arrow-right" size="small" />
    </div>
  );
};

/**
 * The folders of the path come first as links; the place being shown closes the row as plain
 * title, since it needs no link to itself.
 */
const Breadcrumbs: View<{ folder: FolderNode }> = ({ folder }) => (
  <div className="breadcrumbs-container">
    {useSub("dashboard/folder-path", folder.id).map((above) => (
      <Crumb key={above.id} folder={above} />
    ))}
    <div className="breadcrumbs-path-segment-title">
      <PageTitle className="breadcrumbs-title" />
    </div>
  </div>
);

/**
 * The choices for a list that doesn't bring its own. A caller narrows them when its items lack a
 * field, and the menu follows the order given here.
 */
const SORT_KEYS: readonly SortKey[] = ["updated-at", "created-at", "name"];

export const SortSelector: View<{ list: Events["dashboard/set-sort-key"][0]; options?: readonly SortKey[] }> = ({
  list,
  options = SORT_KEYS,
}) => {
  // The sort key is kept per list, so changing it for one leaves the others as they are.
  const selected = useSub("dashboard/sort-key", list);
  const content = options.map((key) => (
    <Item
      key={key}
      title={t(`sort/${key}`)}
      highlight={key === selected}
      onClick={() => dispatch(["dashboard/set-sort-key", list, key])}
    />
  ));
  // The button's text is the selected key, so what the button is for is told by the label before
  // it and by the aria description.
  const trigger = (
    <Button className="select" testId="sort-selector" aria-description={t("sort/label")}>
      {t(`sort/${selected}`)}
      <SvgIcon name="arrow-down" size="small" />
    </Button>
  );
  return (
    <div className="dashboard-sorting-selector">
      <p className="dashboard-sorting-label">{t("sort/label")}</p>
      <NamedPopover name="dashboard/sort-selector" align="right" closeOnClick trigger={trigger} content={content} />
    </div>
  );
};

/**
 * Only the top of a space and the folders directly in it have a subtitle; a nested folder shows
 * breadcrumbs instead. A folder at the top of the workspace gets the same line as the workspace
 * itself.
 */
function useSubtitle(space: SpaceKind | undefined, folder: FolderNode | undefined): string | undefined {
  const name = useSub("workspace/current")?.name ?? "";
  // The first member listed is taken as the one who shared the folder.
  const [owner] = useSub("shared-folder/members", folder?.id ?? "");
  if (!space || folder?.parent) return undefined;
  if (space === "workspace") return t("subtitle/workspace", { name });
  if (space === "private" && folder?.sharedWithOthers) return t("subtitle/private-shared");
  if (space === "private") return t("subtitle/private");
  // Only the shared space is left from here on: its root gets a general line, its folders name the
  // sharer.
  if (!folder) return t("subtitle/shared-space");
  // Covers both an empty member list and a member without a name.
  const sharer = owner?.name ?? t("subtitle/unnamed-sharer");
  return t(folder.access === "view" ? "subtitle/shared-folder-view" : "subtitle/shared-folder", { sharer });
}

/**
 * Loaded on first use, with nothing in its place until then, so the header doesn't wait for the
 * sharing code.
 */
const FolderSharing = lazyView(
  async () => (await import("components/sharing/folder/views")).FolderSharing,
  () => null,
);

/** Without a space: of all presentations. */
export const LocationHeader: View<{ space?: SpaceKind; folder?: FolderNode; showSorting: boolean }> = (props) => {
  const { space, folder, showSorting } = props;
  const phone = useSub("window/size-class") === "phone";
  // A folder brings its own menu, and the workspace and private roots use the entry for their
  // space. The shared root and the list of all presentations get none.
  const withMenu = folder ?? (space && space !== "shared" ? ROOT_KINDS[space] : undefined);
  // An undefined title makes DashboardHeader show the plain page title, so breadcrumbs appear only
  // in a nested folder. Sharing is offered outside the workspace space and not on a phone.
  return (
    <DashboardHeader
      title={folder?.parent ? <Breadcrumbs folder={folder} /> : undefined}
      beside={
        <>
          {folder && folder.space !== "workspace" && !phone && <FolderSharing folder={folder} />}
          {withMenu && <FolderOptionsTrigger folder={withMenu} source="header" />}
        </>
      }
      right={showSorting && <SortSelector list="presentations" />}
      subtitle={useSubtitle(space, folder)}
    />
  );
};

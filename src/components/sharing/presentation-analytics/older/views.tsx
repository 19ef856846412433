// The modal of workspaces without the flag "advanced-analytics-mvp": viewings, but no slides.
import { Tabs } from "components/kit/controls/tabs/views";
import { dateAtTime } from "components/sharing/format";
import { AnalyticsFrame } from "components/sharing/presentation-analytics/frame";
import { ManagedLinksTab } from "components/sharing/presentation-analytics/older/links";
import {
  ChartSection,
  HelpTooltip,
  openLinks,
  WhenLoaded,
} from "components/sharing/presentation-analytics/older/pieces";
import { ViewsTable } from "components/sharing/presentation-analytics/older/table";
import {
  CopyButton,
  MemberCell,
  Placeholder,
  Sidebar,
  StickyHeader,
  Table,
  usePeople,
} from "components/sharing/presentation-analytics/pieces";
import { copyPublicLink, NoLongerPublic, NoPublicVisits } from "components/sharing/presentation-analytics/public-link";
import { t } from "components/sharing/presentation-analytics/texts";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Reads the viewers straight from the state, without paging or a footer. The usePeople call inside
 * the markup is still a hook: it runs once per render, ahead of the map, and must not move into
 * the row callback or behind a condition.
 */
const ViewersTable: View = () => (
  <Table
    columns={[
      [t("column/viewer"), 70],
      [t("column/last-viewed"), 30],
    ]}
  >
    {usePeople(useSub("views-modal/state").viewers).map((viewer) => (
      <tr key={viewer.editorId}>
        <td>
          <MemberCell view={viewer} />
        </td>
        <td>{dateAtTime(viewer.lastViewedAt)}</td>
      </tr>
    ))}
  </Table>
);

const AllViewsTab: View = () => {
  // The total comes from the state and not from the rows loaded so far, so the tab's count doesn't
  // grow as more pages are fetched.
  const { total, viewers } = useSub("views-modal/state");
  const share = () => dispatch(["share-dialog/open", { via: "click", source: "internal-views" }]);
  // "views" has to stay first: with no viewers the list is cut by slice(0, 1), which keeps just
  // the first entry and so hides an empty viewers tab.
  const tabs = [
    { id: "views", label: t("count/views", { count: total }), content: <ViewsTable name="views" /> },
    { id: "viewers", label: t("count/viewers", { count: viewers.length }), content: <ViewersTable /> },
  ];
  const action = { label: t("views/share"), onClick: share };
  return (
    <>
      <StickyHeader title={t("views/category")} extra={<HelpTooltip text={t("views/help")} />} />
      <WhenLoaded
        list="views"
        empty={<Placeholder icon="eye" title={t("views/none")} text={t("views/none-text")} action={action} />}
      >
        <Tabs className="presentation-analytics-v2--tabs" tabs={viewers.length > 0 ? tabs : tabs.slice(0, 1)} />
      </WhenLoaded>
    </>
  );
};

/**
 * Leads to the share dialog's external tab; from here the document isn't made public directly.
 */
const makePublic = () => openLinks("public-views");

/**
 * The notice that the link is off stands inside the loaded branch, so it appears only above visits
 * that already exist. With no visits, the empty placeholder tells the public and the non-public
 * case apart itself.
 */
const PublicViewsTab: View = () => (
  <>
    <StickyHeader title={t("category/public-link")} extra={<HelpTooltip text={t("public/subtitle")} />} />
    <WhenLoaded list="publicViews" empty={<NoPublicVisits onMakePublic={makePublic} />}>
      <NoLongerPublic onMakePublic={makePublic} />
      <ChartSection source="public-views" stats>
        <CopyButton label={t("analytics/copy-link")} onClick={copyPublicLink} />
      </ChartSection>
      <ViewsTable name="publicViews" />
    </WhenLoaded>
  </>
);

/**
 * Keyed by the category held in the state, so a new category needs an entry here as well as in the
 * sidebar's list. The components are rendered without props and have to read what they need from
 * the state.
 */
const tabs = { workspace: AllViewsTab, "public-link": PublicViewsTab, "managed-link": ManagedLinksTab };

const Views: View = () => {
  const { category, linkId } = useSub("views-modal/state");
  const hasPublicLink = useSub("share/public-links-available");
  const Tab = tabs[category];
  // The eye has a separate active icon, chosen here; for the others the sidebar marks the
  // selection with a class alone.
  const categories = [
    { id: "workspace", label: t("views/category"), icon: category === "workspace" ? "eye-active" : "eye" },
    { id: "public-link", label: t("category/public-link"), icon: "globe" },
    { id: "managed-link", label: t("category/managed-link"), icon: "link" },
  ] as const;
  // The filter drops just the public link's entry when public links aren't available. The
  // content's key joins category and linkId, so switching from one managed link to another
  // remounts the tab too, and local state such as a point picked in a chart doesn't carry over.
  return (
    <>
      <Sidebar
        categories={categories.filter(({ id }) => hasPublicLink || id !== "public-link")}
        selected={category}
        onSelect={(chosen) => dispatch(["views-modal/select-category", chosen])}
      />
      <div key={`${category} ${linkId}`} className="presentation-analytics-v2--content">
        <Tab />
      </div>
    </>
  );
};

export const ViewsModal: View = () => (
  <AnalyticsFrame id="presentation-analytics" size={[900, 598]}>
    <Views />
  </AnalyticsFrame>
);

/*
 * Lists the people who viewed the presentation in two tabs, internal and public. One request
 * answers for both tabs with a first page and a total each; after that each tab pages through its
 * own list with loaders.moreViews. The list's key runs through everything: it picks the data, the
 * texts, the columns and the endpoint's list.
 */
import type { AnalyticsData, AnalyticsLoaders } from "app/sharing/presentation-analytics/loaders";
import { Tabs } from "components/kit/controls/tabs/views";
import { dateAtTime } from "components/sharing/format";
import { AsyncLoader, usePages } from "components/sharing/presentation-analytics/loader";
import type { PageProps } from "components/sharing/presentation-analytics/page-props";
import {
  DeviceCell,
  MemberCell,
  Placeholder,
  StickyHeader,
  Table,
  usePeople,
} from "components/sharing/presentation-analytics/pieces";
import { t } from "components/sharing/presentation-analytics/texts";
import type { View } from "views";

const Views: View<{ list: keyof AnalyticsData; data: AnalyticsData; loaders: AnalyticsLoaders }> = (props) => {
  const { list, data, loaders } = props;
  // The same key selects the first page and the list to continue, so a cursor is used with the
  // list it came from.
  const { entries, footer } = usePages(data[list], (cursor) => loaders.moreViews(list, cursor));
  // Runs before the early return below, as a hook must. The rows and the empty check both use its
  // result, not the raw entries.
  const views = usePeople(entries);
  if (views.length === 0) return <Placeholder icon="members" title={t(`members/no-${list}`)} />;
  // Decides the header column and the row cell together; changing one without the other would
  // shift the table. With devices the widths are 46, 30 and 24, which add up to 100.
  const hasDevices = list === "internal";
  return (
    <Table
      className={`presentation-analytics-v2--${hasDevices ? "workspace" : "visitors"}-table`}
      columns={[
        [t("column/viewer"), 46],
        [t("column/time"), 30],
        ...(hasDevices ? [[t("column/device"), 24] as const] : []),
      ]}
      footer={footer}
    >
      {views.map((view) => (
        <tr key={view.id}>
          <td>
            <MemberCell view={view} />
          </td>
          <td>{dateAtTime(view.viewedAt)}</td>
          {hasDevices && (
            <td>
              <DeviceCell view={view} />
            </td>
          )}
        </tr>
      ))}
    </Table>
  );
};

/**
 * The count on a tab is the list's total from the first answer, not the number of rows loaded so
 * far, so it can exceed what the table shows until more pages are fetched.
 */
export const MembersPage: View<PageProps> = ({ loaders }) => (
  <>
    <StickyHeader title={t("members/title")} subtitle={t("members/subtitle")} />
    <AsyncLoader load={loaders.views}>
      {(data) => (
        <Tabs
          className="presentation-analytics-v2--tabs"
          tabs={(["internal", "public"] as const).map((list) => ({
            id: list,
            label: (
              <>
                {t(`members/${list}`)}
                <span className="presentation-analytics-v2--tab--count">{data[list].total.toLocaleString()}</span>
              </>
            ),
            content: <Views list={list} data={data} loaders={loaders} />,
          }))}
        />
      )}
    </AsyncLoader>
  </>
);

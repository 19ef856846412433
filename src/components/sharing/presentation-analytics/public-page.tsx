/*
 * Shows the visits made through the public link, loaded by the page itself and kept in component
 * state. One first request brings both the chart and the first page of visits; if it has no
 * entries, a placeholder takes the place of the whole view. After that the two go separate ways: a
 * chosen timeframe reloads the chart alone, and further pages extend the table alone.
 */
import type { Timeframe, VisitsAnswer } from "api/endpoints";
import type { AnalyticsLoaders } from "app/sharing/presentation-analytics/loaders";
import { AsyncLoader, usePages } from "components/sharing/presentation-analytics/loader";
import type { PageProps } from "components/sharing/presentation-analytics/page-props";
import {
  CopyButton,
  StickyHeader,
  Table,
  TimeframeSelect,
  track,
  VisitorCell,
} from "components/sharing/presentation-analytics/pieces";
import { copyPublicLink, NoLongerPublic, NoPublicVisits } from "components/sharing/presentation-analytics/public-link";
import { t } from "components/sharing/presentation-analytics/texts";
import { VisitsChart } from "components/sharing/presentation-analytics/visits-chart";
import { useCallback, useState } from "react";
import { dispatch } from "store/events";
import type { View } from "views";

/**
 * Enables the link directly, without a detour through the share dialog.
 */
const makePublic = () => dispatch(["public-link/enable"]);

const Visits: View<{ first: VisitsAnswer; loaders: AnalyticsLoaders }> = ({ first, loaders }) => {
  // Undefined until the user picks something. Till then the select reads "all-time" and the chart
  // is drawn from the first answer, which saves a second request; picking "all-time" by hand does
  // send one.
  const [timeframe, setTimeframe] = useState<Timeframe>();
  // Changes identity with the timeframe and keeps it otherwise, so a plain re-render doesn't hand
  // AsyncLoader a new function.
  const loadChart = useCallback(() => loaders.visits({ timeframe }), [loaders, timeframe]);
  // Further pages are asked for by cursor alone: the timeframe doesn't narrow the table, and the
  // chart that comes with each answer is dropped.
  const { entries, footer } = usePages(first.visits, async (cursor) => (await loaders.visits({ cursor })).visits);
  const chartOf = ({ visitsChart }: VisitsAnswer) => <VisitsChart chart={visitsChart} select="hover" />;

  function choose(chosen: Timeframe): void {
    track("timeframe-changed", { source: "public-link-chart", timeframe: chosen });
    setTimeframe(chosen);
  }

  return (
    <>
      <p className="presentation-analytics-v2--header--subtitle">{t("public/subtitle")}</p>
      <NoLongerPublic onMakePublic={makePublic} />
      <div className="presentation-analytics-v2--top-buttons">
        <CopyButton label={t("analytics/copy-link")} onClick={copyPublicLink} />
        <TimeframeSelect value={timeframe ?? "all-time"} onChange={choose} />
      </div>
      <div className="chart-place">
        {timeframe ? <AsyncLoader load={loadChart}>{chartOf}</AsyncLoader> : chartOf(first)}
      </div>
      <Table
        className="presentation-analytics-v2--external-visits--table"
        columns={[
          [t("column/visitor"), 60],
          [t("column/place"), 40],
        ]}
        footer={footer}
      >
        {entries.map((visit) => (
          <tr key={visit.id}>
            <td>
              <VisitorCell visit={visit} />
            </td>
            <td>{visit.location}</td>
          </tr>
        ))}
      </Table>
    </>
  );
};

export const PublicPage: View<PageProps> = ({ loaders }) => {
  // Memoized so that AsyncLoader gets the same function until the loaders change. The empty query
  // asks for neither a timeframe nor a cursor.
  const load = useCallback(() => loaders.visits({}), [loaders]);
  return (
    <>
      <StickyHeader title={t("category/public-link")} />
      <AsyncLoader load={load}>
        {(first) =>
          first.visits.entries.length === 0 ? (
            <NoPublicVisits onMakePublic={makePublic} />
          ) : (
            <Visits first={first} loaders={loaders} />
          )
        }
      </AsyncLoader>
    </>
  );
};

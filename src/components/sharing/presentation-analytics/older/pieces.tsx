/*
 * Building blocks for modal tabs that draw on one shared state, "views-modal/state". Nothing here
 * fetches data itself: components subscribe to that state and dispatch events, and new data comes
 * back through the same subscription. The loading gate lets a tab's content through once its list
 * has a page, and the chart section renders its own spinner or error, so a slow chart doesn't hold
 * back the table beside it.
 */
import type { ViewsListName } from "app/sharing/presentation-analytics/core";
import { Link } from "components/kit/controls/link/views";
import { LoadingView } from "components/kit/display/spinner/views";
import { SvgIcon } from "components/kit/icon/views";
import { Popover } from "components/kit/overlays/popover/views";
import { LoadError } from "components/sharing/presentation-analytics/loader";
import { TimeframeSelect } from "components/sharing/presentation-analytics/pieces";
import { t } from "components/sharing/presentation-analytics/texts";
import { VisitsChart } from "components/sharing/presentation-analytics/visits-chart";
import { entry } from "lib/config";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";

export const openLinks = (source: string) => dispatch(["share-dialog/open", { tab: "external", via: "click", source }]);

export const HelpTooltip: View<{ text: string }> = ({ text }) => (
  <Popover
    interactive
    hideOnClick={false}
    maxWidth={216}
    content={
      <>
        {text}{" "}
        <Link className="views-help-link" href={entry("analytics-help-uri")} target="_blank">
          {t("analytics/learn-more")}
        </Link>
      </>
    }
  >
    <button type="button" className="share-info-hint views-tab-header-tooltip" aria-label={text}>
      <SvgIcon name="info" size="small" />
    </button>
  </Popover>
);

/** Its children once the list's first page is there. */
export const WhenLoaded: View<{ list: ViewsListName; empty: Children; children: Children }> = (props) => {
  // The computed key picks one list out of the state. It may be undefined, which counts as still
  // loading below.
  const { category, linkId, [props.list]: list } = useSub("views-modal/state");
  // Tested before the status, so a list that already has pages stays on screen even if its status
  // turns to "error" later.
  if (list?.pages) return list.entries.length === 0 ? props.empty : props.children;
  if (list?.status !== "error") return <LoadingView />;
  // Retrying shows the same category and link again instead of asking for this one list.
  return <LoadError onRetry={() => dispatch(["views-modal/show", { category, linkId }])} />;
};

/** The buttons are shown beside the choice of the period. */
export const ChartSection: View<{ source: string; stats?: boolean; children: Children }> = (props) => {
  const { source, stats, children } = props;
  // The chart is missing while it loads, the string "error" after a failure, and otherwise the
  // data to draw.
  const { chart, timeframe } = useSub("views-modal/state");
  // Also serves as the chart's retry, which chooses the current timeframe once more.
  const choose = (chosen: typeof timeframe) =>
    dispatch(["views-modal/set-timeframe", chosen, { via: "click", source }]);
  return (
    <>
      <div className="presentation-analytics-v2--top-buttons">
        {children}
        <TimeframeSelect value={timeframe} onChange={choose} />
      </div>
      <div className="chart-place">
        {!chart && <LoadingView />}
        {chart === "error" ? (
          <LoadError onRetry={() => choose(timeframe)} />
        ) : (
          chart && <VisitsChart chart={chart} select="click" stats={stats} />
        )}
      </div>
    </>
  );
};

/*
 * Offers the two states of the ChartMogul source: a form that sends an API key to connect, and a
 * panel that picks a metric once connected. Period and interval live in the popover's state in the
 * store, and a change of either goes through timeframe, which gets both. Choosing a metric
 * dispatches an event with the chart id, if there is one, so the same panel serves new charts and
 * new data for an old one.
 */
import type { ImportTarget } from "app/data/chart/data-import";
import {
  type Interval,
  type Period,
  periods,
  revenueMetrics,
  timeframe,
  usualPeriods,
} from "app/data/sources/chartmogul";
import { t } from "app/data/sources/texts";
import { ConnectedPanel, helpAddress, Metrics, SourcePanel } from "components/data/chart-popover/pieces";
import { Button } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { Select } from "components/kit/controls/list/views";
import { useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

export const ChartMogulConnectPanel: View = () => {
  // The typed key is kept in this component until submit, and is gone when the form unmounts.
  const [apiKey, setApiKey] = useState("");
  return (
    <SourcePanel source="chartmogul" description={`${t("sources/chartmogul-text")} ${t("sources/for-workspace")}`}>
      <form
        className="chart-mogul-creds-form"
        autoComplete="off"
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and load a page, with the named
          // field in its query.
          event.preventDefault();
          dispatch(["integrations/connect-chartmogul", { apiKey }]);
        }}
      >
        <input
          type="password"
          name="chart-mogul-api-key"
          className="input chart-mogul-cred"
          autoComplete="new-password"
          aria-label={t("sources/chartmogul-key")}
          placeholder={t("sources/chartmogul-key")}
          value={apiKey}
          onChange={({ target }) => setApiKey(target.value)}
        />
        <Button type="submit" className="action">
          {t("sources/chartmogul-button")}
        </Button>
      </form>
      <p className="source-note">
        {t("sources/chartmogul-help")}{" "}
        <Link href={helpAddress()} target="_blank">
          {t("sources/chartmogul-help-link")}
        </Link>
      </p>
    </SourcePanel>
  );
};

/**
 * The label of a period takes its number from the digits that begin its key. The metrics show
 * chart type icons when there is no chartId, as a new chart will get that type.
 */
export const ChartMogulPanel: View<ImportTarget> = ({ chartId }) => {
  const { period, interval } = useSub("chart-popover/state");
  // The third argument tells timeframe which of the two was just picked. Choosing an interval
  // passes the present period, the new interval and "interval", and the result is stored in one
  // update.
  const choose = (...choice: Parameters<typeof timeframe>) => dispatch(["chart-popover/update", timeframe(...choice)]);
  return (
    <ConnectedPanel
      title={t("sources/chartmogul")}
      onDisconnect={() => dispatch(["integrations/disconnect", "chartmogul"])}
    >
      <div className="source-choices">
        <Select
          name="chart-data/period"
          nested
          triggerTestId="chart-mogul-metric-selector-period"
          options={Object.keys(periods) as Period[]}
          selected={period}
          label={(one) => t("sources/last-months", { count: Number.parseInt(one, 10) })}
          optionProps={(one) => ({ className: "chart-mogul-period-item", testId: `chart-popover-${one}` })}
          onChange={(one) => choose(one, interval, "period")}
        />
        <Select
          name="chart-data/interval"
          nested
          triggerTestId="chart-mogul-metric-selector-interval"
          options={Object.keys(usualPeriods) as Interval[]}
          selected={interval}
          label={(one) => t(`sources/by-${one}`)}
          optionProps={(one) => ({ className: "chart-mogul-interval-item", testId: `chart-popover-${one}` })}
          onChange={(one) => choose(period, one, "interval")}
        />
      </div>
      <Metrics
        metrics={revenueMetrics}
        showsType={!chartId}
        testIdPrefix="chartmogul-add-chart"
        onChoose={(metric) => dispatch(["chartmogul/add-chart", metric, { chartId }])}
      />
    </ConnectedPanel>
  );
};

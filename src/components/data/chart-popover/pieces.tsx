/*
 * Supplies the parts that the source panels share: icons, the help address, a failure view, the
 * panel shown before a source is connected, the frame for a connected one and the buttons for its
 * metrics. SourcePanel reads refusals from the popover's state itself, so its callers need not
 * pass them. The connected frame and the metric buttons hold no state and report clicks through
 * the callbacks they are given.
 */
import type { ChartSource } from "app/data/chart/data-import";
import { t } from "app/data/sources/texts";
import { IconButton } from "components/kit/controls/button/views";
import { Callout } from "components/kit/display/callout/views";
import { LoadFailure } from "components/kit/display/hero/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { walkTiles } from "components/kit/layout/picker/views";
import { Item, NamedPopover } from "components/kit/overlays/popover/views";
import { entry } from "lib/config";
import { appendPath } from "lib/net/url";
import type { ChartType } from "model/types";
import { useSub } from "store/views";
import type { Children, View } from "views";

/**
 * The Record type asks for an icon for each ChartSource, so a new source does not compile until it
 * has one.
 */
export const sourceIcons: Readonly<Record<ChartSource, IconName>> = {
  charts: "bar-chart",
  csv: "import-csv",
  "google-sheets": "google-sheets",
  "google-analytics": "line-chart",
  chartmogul: "area-chart",
  "google-analytics-integration": "stack-bar-chart",
};

/**
 * A function, so the config is read when a link renders and not when the module loads.
 */
export const helpAddress = (): string => appendPath(entry("base_web_url"), "/help/data-sources");

export const Failed: View<{ onRetry: () => void }> = ({ onRetry }) => (
  <LoadFailure title={t("sources/failed")} onRetry={onRetry} />
);

/** What a source is for, and the way to start. */
export const SourcePanel: View<{ source: ChartSource; description: Children; children?: Children }> = (props) => {
  const { source, description, children } = props;
  // refused names a source, so its warning shows in that panel alone. lacksPermission is a plain
  // flag, which is why it is also tied to "google-analytics"; the workspace's integration does not
  // show it.
  const { refused, lacksPermission } = useSub("chart-popover/state");
  return (
    <div className="source-panel">
      <span className="source-logo">
        <SvgIcon name={sourceIcons[source]} />
      </span>
      <h3>{t(`sources/${source}`)}</h3>
      <p>{description}</p>
      {refused === source && <Callout variant="warning">{t("sources/refused")}</Callout>}
      {lacksPermission && source === "google-analytics" && (
        <Callout variant="warning">{t("sources/no-permission")}</Callout>
      )}
      {children}
    </div>
  );
};

/**
 * The caller decides what disconnecting means; the menu around it is the same for each source,
 * test id included.
 */
export const ConnectedPanel: View<{ title: string; onDisconnect: () => void; children: Children }> = (props) => (
  <div className="connected-source">
    <header>
      <h3>{props.title}</h3>
      <NamedPopover
        name="chart-data/connection"
        nested
        closeOnClick
        align="right"
        className="disconnect-analytics"
        trigger={<IconButton name="dots-vertical" testId="analytics-options" aria-label={t("sources/options")} />}
        content={
          <Item
            className="action-delete"
            icon={<SvgIcon name="close" />}
            title={t("sources/disconnect")}
            onClick={props.onDisconnect}
          />
        }
      />
    </header>
    {props.children}
  </div>
);

/**
 * Takes the text keys that start with "metric/" and strips that prefix, so a key "metric/x" gives
 * "x" and "sources/failed" gives never. Inferring Key first makes the inner condition run on each
 * member of the union; tested directly, the union would be judged as a whole.
 */
type MetricId = Parameters<typeof t>[0] extends infer Key ? (Key extends `metric/${infer Id}` ? Id : never) : never;

/**
 * Generic, so that onChoose gets the caller's own metric type back with its further fields, and
 * not just id and chartType. An id without a "metric/" text is a type error.
 */
export function Metrics<Metric extends { readonly id: MetricId; readonly chartType: ChartType }>(props: {
  metrics: readonly Metric[];
  /** A chart that only gets other data keeps its type. */
  showsType: boolean;
  testIdPrefix: string;
  onChoose: (metric: Metric) => void;
}) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys come from the buttons inside
    <div className="popover-add-chart" onKeyDown={walkTiles}>
      {props.metrics.map((metric) => (
        <button
          key={metric.id}
          type="button"
          className="popover-content-item"
          data-test-id={`${props.testIdPrefix}-${metric.id}`}
          onClick={() => props.onChoose(metric)}
        >
          {props.showsType && <SvgIcon name={`${metric.chartType}-chart`} />}
          {t(`metric/${metric.id as MetricId}`)}
        </button>
      ))}
    </div>
  );
}

import type { AuthorizationState, IntegrationId } from "api/integrations";
import type { ChartSource, FilledRows, ImportSource, ImportTarget } from "app/data/chart/data-import";
import type { BuiltChart } from "app/data/importer/visualizations";
import type { RevenueMetric } from "app/data/sources/chartmogul";
import type { ChartSources } from "app/data/sources/db";
import type { AnalyticsQuery } from "app/data/sources/google-analytics";
import type { HistoryEntry } from "app/documents/undo/types";
import type { ChartPart } from "app/editor/design-panel/core";
import type { ChartAttributes } from "model/chart/core";
import type { BlockId, ChartBlock, EntityMap, Op } from "model/types";

declare module "store/registry" {
  interface Events {
    /** On the canvas or in the panel; nothing: none. */
    "chart/select-part": [part?: ChartPart];
    /** For the selected chart. */
    "data-workbench/set-open": [open: boolean];
    /** With each letter. `goesOn`: it is not the first one, and belongs to the same step of undo. */
    "data-workbench/rename-series": [id: BlockId, series: number, name: string, goesOn: boolean];
    /** After a letter has been stored. `open`: the step that it goes on with. */
    "data-workbench/series-renamed": [open: HistoryEntry | undefined];

    /** `next`: the document that is about to show, in which a colleague's changes have come before these own ones. */
    "data-workbench/overtaken": [next: EntityMap, changes: readonly Op[]];

    "chart-popover/select-category": [source: ChartSource];
    /** Google's own file picker, then the importer. */
    "chart-popover/choose-google-sheets": [target?: ImportTarget];
    "chart-popover/choose-google-analytics": [target?: ImportTarget];
    /** A new chart with these attributes over those of `newChartBlock`. */
    "charts/insert-chart": [
      chart: Partial<ChartAttributes> & Pick<ChartBlock, "chartType">,
      options?: { readonly title?: string; readonly fromPreview?: boolean },
    ];
    /** Names and formats of columns that are gone go too. */
    "charts/replace-data": [chartId: BlockId, data: Pick<ChartBlock, "data"> & Partial<ChartAttributes>];

    "chart-popover/csv-file-chosen": [file: File, target: ImportTarget];
    "spreadsheet-importer/apply": [
      made: BuiltChart | { readonly values: FilledRows },
      origin: ImportTarget & Pick<ImportSource, "source">,
    ];
    "spreadsheet-importer/cancel": [source: ImportSource["source"]];

    /** Something has been chosen in the panel of a source, or a service has answered. */
    "chart-popover/update": [changes: Partial<ChartSources>];
    /** A chart of this metric, or its values for the target. */
    "google-analytics/query": [query: AnalyticsQuery & ImportTarget];
    "chartmogul/add-chart": [metric: RevenueMetric, target: ImportTarget];

    "integrations/set-connected": [integration: IntegrationId, connected: boolean];
    /** On the service's own page. */
    "integrations/authorize": [integration: "google-analytics-integration", target: ImportTarget];
    /** The person has said no there. */
    "integrations/refused": [source: AuthorizationState["source"]];
    /** Asks the backend once; the answer is "integrations/connected". */
    "integrations/check-connection": [integration: IntegrationId];
    "integrations/connect-chartmogul": [credentials: { readonly apiKey: string }];
    "integrations/disconnect": [integration: IntegrationId];
  }

  interface Effects {
    /** Draws these charts and stores their markup as `svgString`; any other change of a chart removes that. Registered beside Chart. */
    "charts/snapshot": readonly BlockId[];
    "chart-popover/read-file": { readonly file: File; readonly target: ImportTarget };
    /** Talks to a service; the work reports by events, and says its own failures. */
    "integrations/run": () => Promise<void>;
  }

  interface Subs {
    "chart/selected-part": [[], ChartPart | undefined];
    /** The chart whose data are edited; nothing: the workbench is closed. */
    "data-workbench/chart-id": [[], BlockId | undefined];
    "chart-popover/state": [[], ChartSources];
    /** Nothing: not known yet. */
    "integrations/connected": [[integration: IntegrationId], boolean | undefined];
  }

  interface Modals {
    /** To replace the data of a chart. */
    "chart-popover": ImportTarget;
    /** The spreadsheets that the token may read. */
    "google/picker": ImportTarget & { readonly token: string };
    "spreadsheet-importer": ImportSource & ImportTarget;
  }

  interface Popovers {
    /** Choices inside the workbench, the importer and the sources. */
    [menu: `chart-data/${string}`]: {};
  }
}

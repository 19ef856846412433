import type { IntegrationId } from "api/integrations";
import type { ChartSource, ImportSource, ImportTarget } from "app/data/chart/data-import";
import type { ChartPart } from "app/editor/design-panel/core";
import type { ChartAttributes } from "model/chart/core";
import type { BlockId, ChartBlock } from "model/types";

declare module "store/registry" {
  interface Events {
    /** On the canvas or in the panel; nothing: none. */
    "chart/select-part": [part?: ChartPart];
    /** For the selected chart. */
    "data-workbench/set-open": [open: boolean];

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

    /** Asks the backend once; the answer is "integrations/connected". */
    "integrations/check-connection": [integration: IntegrationId];
    "integrations/connect-chartmogul": [credentials: { readonly apiKey: string }];
    "integrations/disconnect": [integration: IntegrationId];
  }

  interface Effects {
    /** Draws these charts and stores their markup as `svgString`; any other change of a chart removes that. Registered beside Chart. */
    "charts/snapshot": readonly BlockId[];
  }

  interface Subs {
    "chart/selected-part": [[], ChartPart | undefined];
    /** The chart whose data are edited; nothing: the workbench is closed. */
    "data-workbench/chart-id": [[], BlockId | undefined];
    /** Nothing: not known yet. */
    "integrations/connected": [[integration: IntegrationId], boolean | undefined];
  }

  interface Modals {
    /** To replace the data of a chart. */
    "chart-popover": ImportTarget;
    "spreadsheet-importer": ImportSource & ImportTarget;
  }

  interface Popovers {
    /** Choices inside the workbench, the importer and the sources. */
    [menu: `chart-data/${string}`]: {};
  }
}

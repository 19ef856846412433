import type { BlockId } from "model/types";

export type FilledRows = readonly (readonly string[])[];

export interface Sheet {
  readonly name: string;
  readonly data: FilledRows;
}

/** What the importer opens. label: name of the file or spreadsheet. */
export type ImportSource =
  | { readonly source: "file"; readonly text: string; readonly label: string }
  | { readonly source: "clipboard"; readonly text: string }
  | {
      readonly source: "google-sheet";
      readonly label: string /** If it fails, the importer says so. */;
      readonly load: () => Promise<readonly Sheet[]>;
    };

/** The chart whose data are replaced; absent: a new block. */
export interface ImportTarget {
  readonly chartId?: BlockId;
}

/** Of the chart popover; "charts": new ones with sample data. */
export type ChartSource =
  "charts" | "csv" | "google-sheets" | "google-analytics" | "chartmogul" | "google-analytics-integration";

import type { Download, DownloadProgress, DownloadTask } from "app/import-export/downloads/core";
import type { PptxExport, PptxExportResult } from "app/import-export/pptx-exporter/core";
import type { TrackingDetails } from "app/services/analytics/tracking";

declare module "store/registry" {
  interface Events {
    /** Says that the export is at work, if it still is. */
    "pptx/export-lasts": [];
    /** Also when nothing could be written. */
    "pptx/export-finished": [result: PptxExportResult];
    /** Of the open document, by the backend. */
    "pdf/export": [tracking?: TrackingDetails];
    "downloads/set-state": [id: string, state: Download["state"], progress?: DownloadProgress];
    "downloads/set-filename": [id: string, filename: string];
    "downloads/cancel": [id: string];
    "downloads/retry": [id: string];
    "downloads/remove": [id: string];
  }

  interface Effects {
    /** Answers with "pptx/export-finished". */
    "pptx/write-file": PptxExport;
    "downloads/queue": DownloadTask;
    "downloads/abort": string;
  }

  interface Subs {
    /** Oldest first. */
    "downloads/all": [[], readonly Download[]];
  }

  interface Alerts {
    /** missing: elements that were left out, or have a note in their place. */
    "pptx/exported": { missing: number };
    "pptx/export-failed": {};
    "pdf/needs-account": {};
    /** Its id is the download's. */
    download: {};
  }
}

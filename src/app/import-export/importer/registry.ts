import type { ImporterState } from "app/import-export/importer/core";
import type { ImportResult, ImportRun } from "app/import-export/importer/run";
import type { Properties } from "app/services/analytics/core";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { Uuid } from "model/types";

declare module "store/registry" {
  interface Events {
    /** Makes a presentation of the file. Tells how it went in the modal, or by an alert when that is closed. */
    "importer/import-pptx": [file: File, tracking?: TrackingDetails];
    /** Ready for another file; a running import goes on. */
    "importer/reset": [];
    "importer/pptx-read": [runId: Uuid];
    /** The presentation exists. */
    "importer/pptx-imported": [run: ImportRun, result: ImportResult];
    "importer/failed": [run: ImportRun];
  }

  interface Effects {
    "importer/run": ImportRun;
    "importer/measure": Properties;
  }

  interface Subs {
    "importer/state": [[], ImporterState];
  }

  interface Modals {
    "pptx-importer": {};
  }
}

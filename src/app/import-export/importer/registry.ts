import type { ImporterState } from "app/import-export/importer/core";
import type { TrackingDetails } from "app/services/analytics/tracking";

declare module "store/registry" {
  interface Events {
    /** Makes a presentation of the file. Tells how it went in the modal, or by an alert when that is closed. */
    "importer/import-pptx": [file: File, tracking?: TrackingDetails];
    /** Ready for another file; a running import goes on. */
    "importer/reset": [];
  }

  interface Subs {
    "importer/state": [[], ImporterState];
  }

  interface Modals {
    "pptx-importer": {};
  }
}

/*
 * Types one event and three effects for making, opening and restoring presentations by merging
 * them into the store's registry. An effect's data is what its event handler has worked out, so
 * the effect need not look it up again.
 */
import type { Place } from "app/dashboard/core";
import type { DuplicateSource } from "app/documents/actions/fx";
import type { Opening } from "app/documents/opening/analytics";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { DocumentId, EditorId, WorkspaceId } from "model/types";

declare module "store/registry" {
  interface Events {
    /** Restores a backup file and opens it. On the desktop the person may pick one. */
    "documents/recover-backup": [file?: File];
  }

  interface Effects {
    "documents/opening": Opening;
    "documents/duplicate": {
      readonly source: DuplicateSource;
      readonly details?: TrackingDetails;
      /**
       * Called with the copy's id, and not at all if duplicating fails.
       */
      readonly onDone?: (copy: DocumentId) => void;
    };
    "documents/recover-backup": {
      readonly workspaceId: WorkspaceId;
      readonly editorId: EditorId;
      readonly to: Place;
      readonly file?: File;
    };
  }
}

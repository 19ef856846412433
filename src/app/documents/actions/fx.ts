import type { NewDocument } from "app/documents/opening";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { DocumentId } from "model/types";
import type { AppEvent } from "store/registry";

export { restoreBackup } from "app/documents/backups/restore";

export interface UseTemplate {
  readonly templateId: DocumentId;
  readonly tracking: TrackingDetails;
  /** Where to put it follows from this. */
  readonly origin?: "gallery" | "generator" | "new-presentation";
  readonly afterCreate?: readonly AppEvent[];
  /** Just made here, so its slide is taken from the state. */
  readonly localTemplate?: boolean;
  readonly fromSearch?: boolean;
  readonly name?: string;
  readonly documentType?: NewDocument["documentType"];
}

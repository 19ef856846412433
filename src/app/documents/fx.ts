import type { NewDocument } from "app/document/resources";
import type { DocumentId } from "app/entities/types";
import type { TrackingDetails } from "app/tracking/types";
import type { AppEvent } from "store/registry";

export { restoreBackup } from "app/documents/restore";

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

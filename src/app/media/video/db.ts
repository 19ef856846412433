import type { VideoRecord } from "api/uploads";
import type { VideoUpload } from "app/media/video/fx";
import type { DocumentId, EdgeRect, SlideId } from "model/types";

export interface SlideVideo extends VideoUpload {
  readonly documentId: DocumentId;
  readonly slideId: SlideId;
  readonly frame?: EdgeRect;
  readonly background?: boolean;
  /** Finished, and waiting for its presentation to be open. */
  readonly record?: VideoRecord;
}

declare module "app/state" {
  interface AppState {
    /** Absent: none. */
    readonly videoUploads?: readonly SlideVideo[];
  }
}

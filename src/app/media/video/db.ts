import type { VideoRecord } from "api/uploads";
import type { VideoUpload } from "app/media/video/fx";
import type { DocumentId, EdgeRect, EditorId, SlideId } from "model/types";

export interface SlideVideo extends VideoUpload {
  readonly documentId: DocumentId;
  readonly editorId: EditorId;
  readonly slideId: SlideId;
  readonly frame?: EdgeRect;
  readonly background?: boolean;
  /** Finished, and not on its slide yet. */
  readonly record?: VideoRecord;
}

declare module "app/state" {
  interface AppState {
    /** Absent: none. */
    readonly videoUploads?: readonly SlideVideo[];
  }
}

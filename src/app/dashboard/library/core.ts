import type { AssetId, ObjectId } from "api/ids";
import type { LibraryImage, LibraryVideo } from "api/objects";
import type { VideoRecord } from "api/uploads";
import type { DashboardEntry } from "app/dashboard/core";
import type { WithId } from "app/documents/objects/core";
import type { FontFamily } from "model/types";

/** In the routes "library" and "library-details". */
export type LibraryFolder = "templates" | "fonts" | "images" | "videos";

export interface LibraryItems {
  /** Elsewhere a template's id is its documentId. */
  template: DashboardEntry;
  font: FontFamily;
  image: WithId<LibraryImage>;
  video: WithId<LibraryVideo>;
}

/** unusable: unreadable, or not of the kind asked for. */
export type UploadStatus = "not-started" | "unusable" | "uploading" | "processing" | "failed" | "success" | "aborted";

/** A chosen file on its way into the library; the asset keeps the id. */
export interface LibraryUpload {
  readonly id: ObjectId;
  readonly file: File;
  readonly name: string;
  readonly contentType: string;
  readonly mediaKind: "image" | "video";
  readonly status: UploadStatus;
  /** 0..1 */
  readonly progress: number;
  readonly order: number;
  /** previewUrl: of the local file. */
  readonly image?: { readonly width: number; readonly height: number; readonly previewUrl: string };
}

export type UploadResult = { readonly assetId: AssetId; readonly url: string } | { readonly video: VideoRecord };

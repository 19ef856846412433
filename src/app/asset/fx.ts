import type { AssetId } from "api/ids";
import type { DocumentId, EditorId } from "app/entities/types";

export interface ImageInfo {
  readonly width: number;
  readonly height: number;
  /** Object URL, which the caller revokes. */
  readonly previewUrl: string;
}

export interface ImageUpload {
  readonly file: File;
  /** A new one unless given. */
  readonly assetId?: AssetId;
  /** Where the desktop keeps it: the document, or for the workspace's picture the editor. */
  readonly scope: DocumentId | EditorId;
  /** The caller tells of failures. */
  readonly silent?: boolean;
  /** The address without AssetUrlMetadata. */
  readonly bareUrl?: boolean;
}

export interface UploadedImage {
  readonly assetId: AssetId;
  /** May be stored at once; views show the file meanwhile. For what is no image a placeholder's. */
  readonly url: string;
  /** Rejects when the bytes did not arrive. On the desktop its own store is enough. */
  readonly sent: Promise<void>;
}

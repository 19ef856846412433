/*
 * Describes what goes into an upload and what comes out of it. The request carries its own asset
 * id; a video's progress is a union told apart by `status`, and its VideoRecord is there only on
 * success.
 */
import type { AssetId, PlaybackId } from "api/ids";

export interface UploadRequest {
  readonly assetId: AssetId;
  readonly type: string;
  readonly size: number;
  readonly filename: string;
  /**
   * When set, maxUploadBytes applies the video limit whatever `type` says.
   */
  readonly mediaKind?: "video";
}

export type VideoUploadStatus =
  | { readonly status: "pending" }
  | {
      readonly status: "success";
      readonly data: { readonly videoId: AssetId; readonly uploadId: AssetId };
      readonly result: VideoRecord;
    }
  | { readonly status: "error"; readonly error: string };

/** The video service's record of a finished video. */
export interface VideoRecord {
  readonly assetId: AssetId;
  readonly playbackId: PlaybackId;
  /** Seconds. */
  readonly duration: number;
  readonly aspectRatio: number;
  readonly width: number;
  readonly height: number;
  readonly frameRate: number;
}

export interface FontFace {
  readonly fontFamily: string;
  readonly url: string;
  readonly format: "woff2" | "woff" | "truetype" | "opentype";
  readonly styleName: string;
  readonly italic: boolean;
  readonly weight?: number;
}

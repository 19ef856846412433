import type { AssetId, PlaybackId } from "api/ids";

export interface UploadRequest {
  readonly assetId: AssetId;
  readonly type: string;
  readonly size: number;
  readonly filename: string;
  readonly mediaKind?: "video";
}

/** Answers of a signed address to its one PUT: 200 stored; 403 signature or time; 409 stored already (done); 413 more bytes than announced; 415 another type. The address without its query is the stored URL. */
export type PutStatus = 200 | 403 | 409 | 413 | 415;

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

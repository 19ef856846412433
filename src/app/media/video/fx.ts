import type { AssetId } from "api/ids";

/** A video on its way to a slide. */
export interface VideoUpload {
  readonly id: AssetId;
  readonly fileName: string;
  readonly status: "uploading" | "transcoding" | "ready";
}

import type { UploadedVariant } from "app/slides/fonts/core";

/** A family being put together; "fonts/confirm-upload" stores it. */
export interface FontUpload {
  readonly familyName: string;
  readonly files: readonly (UploadedVariant & { readonly key: string; readonly name?: string })[];
  readonly uploading: readonly { readonly key: string; readonly name: string }[];
  /** Names of files that are no fonts. */
  readonly rejected: readonly string[];
}

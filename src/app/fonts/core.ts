/** A face found in an uploaded file. */
export interface UploadedVariant {
  /** The family name in the file. */
  readonly familyOverride: string;
  readonly label: string;
  readonly style: "normal" | "italic";
  readonly weight: number;
  readonly url: string;
  readonly format: string;
}

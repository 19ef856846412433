/**
 * One paste as data: its files, its texts and the kind of source recognised.
 */
export interface PasteInfo {
  readonly files: readonly File[];
  /** By type, such as "text/html". */
  readonly texts: Readonly<Record<string, string>>;
  readonly source: "google-docs" | "own-content" | "figma" | "powerpoint" | "html-images" | "keynote" | "rtf" | "other";
}

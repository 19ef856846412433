import type { BlockId, DocumentId, EntityMap, FontFamily, SlideId } from "model/types";

/** What the exporter is given. */
export interface PptxExport {
  readonly documentId: DocumentId;
  readonly entities: EntityMap;
  /** Names the file too. */
  readonly title: string;
  /** Uploaded ones. */
  readonly fonts: readonly FontFamily[];
  /** By the flag "pptx-embedded-fonts". */
  readonly embedFonts: boolean;
}

export interface ExportError {
  readonly message: string;
  readonly slideId?: SlideId;
  readonly blockId?: BlockId;
  readonly cause?: unknown;
}

/** Blocks that failed are left out. written: there is a file. */
export interface PptxExportResult {
  readonly written: boolean;
  readonly errors: readonly ExportError[];
  /** How many elements have a note in their place. */
  readonly unsupported?: number;
}

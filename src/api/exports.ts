import type { EntityMap, SlideId } from "model/types";

export interface ExportSettings {
  readonly format: "pdf" | "png";
  /** Only this slide. */
  readonly slide?: SlideId;
  readonly settings?: { readonly quality?: "screen" | "print" };
  /** The application's negation of its option to leave skipped slides out. */
  readonly includeSkippedSlides: boolean;
  /** Sent by the client and passed by: the backend prints its own page. */
  readonly baseWebUrl: string;
  readonly background: true;
}

/** The URL holds its own right for ten minutes and needs no token. */
export type ExportStatus =
  | { readonly status: "pending" }
  | { readonly status: "success"; readonly result: { readonly url: string } }
  | { readonly status: "error"; readonly failure: string };

/** Transit in the page's element "preload-data"; startExportPage draws it. */
export interface PreloadData {
  readonly entities: EntityMap;
  readonly canvasWidth: 1920;
  readonly slideId: SlideId | null;
}

import type { ListType } from "app/text/editor/schema";
import type { BlockId, Edges, SlideId } from "model/types";

/** The block being written in (a table for its cell), or the slide whose notes are. */
export type TextEditorId = BlockId | SlideId;

export type TextEditorKind = "text-block" | "table-cell" | "speaker-notes";

export interface TextSelection {
  readonly kind: "cursor" | "range";
  readonly index: number;
  readonly length: number;
  readonly listTypes: readonly ListType[];
  /** Of a range: px, from the editor element's top-left corner. */
  readonly bounds?: Edges;
  /** The whole text is selected. */
  readonly all: boolean;
}

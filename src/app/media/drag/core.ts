import type { MediaItem } from "app/editor/operations/media";

/** A tile on its way from a picker to the slide. */
export type MediaDrag =
  | { readonly kind: "media"; readonly item: MediaItem }
  | { readonly kind: "sticker"; readonly category: string; readonly name: string };

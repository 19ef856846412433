import type { MediaItem } from "app/editor/operations/media";
import type { MediaSource } from "model/types";

export interface FoundMedia extends MediaItem {
  readonly thumbnailUrl: string;
  /** Name, or what it shows. */
  readonly description: string;
  /** Of icons. */
  readonly category?: string;
  /** Of videos, in seconds. */
  readonly duration?: number;
}

export interface MediaSearch {
  readonly source: MediaSource;
  /** As typed. */
  readonly query: string;
  readonly category?: string;
  /** Of this very source, query and category; absent before the first answer. */
  readonly results?: readonly FoundMedia[];
  readonly loading: boolean;
  /** Offered when nothing is found. */
  readonly nextSource: MediaSource;
}

import type { BlockId, ImageBlock, MediaSource } from "model/types";

/** What a picker, the library or a search hands over. */
export interface MediaItem {
  readonly id: string;
  readonly mediaSource: MediaSource;
  readonly url: string;
  readonly width: number;
  readonly height: number;
  /** For sources that want to know when their picture is used. */
  readonly reportValue?: string;
  readonly sourceMeta?: ImageBlock["sourceMeta"];
}

/** Where a medium goes; absent: into a new block. */
export interface MediaTarget {
  readonly blockIds?: readonly BlockId[];
  /** It becomes the current slide's background, in place of the one it has. */
  readonly background?: boolean;
}

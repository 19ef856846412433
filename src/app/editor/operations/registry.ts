import type { SlideChild } from "app/editor/operations/edit";
import type { LinkedPicture } from "app/editor/operations/picture-source";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { Point } from "lib/geometry";
import type { Block, BlockId, EmbedBlock, EntityId, EntityMap, FontFamily, SlideId } from "model/types";

/** A run of arrow keys that is shown and not yet stored. */
export interface Nudge {
  readonly slideId: SlideId;
  readonly ids: readonly EntityId[];
  /** Px of 1920 × 1080. */
  readonly way: Point;
}

export interface PendingEmbed {
  readonly slideId: SlideId;
  readonly block: EmbedBlock;
  /** That could be undone when it was added. */
  readonly stepsBefore: number;
}

declare module "app/editor/db" {
  interface EditorState {
    readonly nudge?: Nudge;
    /** Tidying is previewed for as long as this is the preview. */
    readonly tidyPreview?: EntityMap;
    /** Shown on their slides while their pages are asked; apart from `preview`, which every gesture and control empties. */
    readonly pendingEmbeds?: readonly PendingEmbed[];
  }
}

declare module "store/registry" {
  interface Events {
    /** "editor/edit-block" for the one block that is selected. */
    "editor/edit-selection": [tracking?: TrackingDetails, text?: string];
    /** The arrow keys have come to rest. */
    "editor/store-nudge": [];
    /** Those that were offered after a grouping. */
    "editor/create-detected-groups": [groups: readonly (readonly BlockId[])[]];
    /** Deleted by somebody else: with what was written in them since, they go where they lay. */
    "editor/bring-back": [blocks: readonly SlideChild[]];
  }

  interface Effects {
    /** Sends the event once the family can be measured with, or has taken too long. */
    "editor/await-font": { readonly family: FontFamily; readonly event: AppEvent };
    /** Sends "editor/store-nudge" when the time has come. */
    "editor/await-rest": true;
    "editor/resolve-embed": readonly [ids: readonly BlockId[], url: string];
    /** Looks for more like these blocks on the current slide, and offers to group them. */
    "editor/suggest-groups": readonly Block[];
    /** An address, or the markup of a vector image; says so when nothing comes of it. */
    "editor/load-picture": { readonly source: string; readonly event: (picture: File | LinkedPicture) => AppEvent };
  }

  interface Alerts {
    /** By somebody else, while it was worked on. */
    "blocks/taken-away": { readonly slideId: SlideId; readonly blocks: readonly SlideChild[] };
    /** It has left the library since it was offered. */
    "blocks/video-gone": {};
    "blocks/picture-failed": {};
  }
}

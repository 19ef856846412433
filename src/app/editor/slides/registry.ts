import type { Modifiers } from "app/editor/canvas/interaction";
import type { EditorId, SlideId, Transaction } from "model/types";

declare module "app/editor/db" {
  interface EditorState {
    /** The slide list is to bring it into view. */
    readonly scrollTarget?: SlideId;
  }
}

declare module "store/registry" {
  interface Events {
    /** In the slide list. */
    "slides/click": [slideId: SlideId, modifiers: Modifiers];
    /** Tells of the deletion that has just been made, with a way back. */
    "slides/offer-undo": [];
  }

  interface Subs {
    /** Those that have a number, in order. */
    "slides/numbered-ids": [[], readonly SlideId[]];
    /** The selected ones, else the current one. */
    "slides/target-ids": [[], ReadonlySet<SlideId>];
  }

  interface Alerts {
    "slides/deleted": { count: number; editorId: EditorId; operation: Transaction };
  }
}

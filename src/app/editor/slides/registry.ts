import type { PresentUser } from "app/collaboration/presence/core";
import type { Modifiers } from "app/editor/canvas/interaction";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { EntityMap, Op, SlideId } from "model/types";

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
    /** The slide picker where there is one, else an empty slide. */
    "slides/add": [tracking: TrackingDetails];
    /** From the menu of slides that need not be the selected ones; so is the next. */
    "slides/add-after": [slideIds: readonly SlideId[], tracking: TrackingDetails];
    "slides/paste-after": [slideIds: readonly SlideId[]];
    /** Somebody else has deleted the slide that was shown. */
    "slides/fall-back-to": [slideId: SlideId];
    "editor/lose-selection": [];
    /** Before others' changes show: says so when they take away what this person works on, or has changed meanwhile. */
    "editor/tell-losses": [next: EntityMap, changes: readonly Op[]];
    /** Tells of the deletion that has just been made, with a way back. */
    "slides/offer-undo": [];
  }

  interface Effects {
    /** Whoever was about to write means no shortcuts. */
    "editor/lose-field": true | undefined;
  }

  interface Subs {
    /** The others on it, each once. */
    "slides/present-users": [[slideId: SlideId], readonly PresentUser[]];
    /** The selected ones, else the current one. */
    "slides/target-ids": [[], ReadonlySet<SlideId>];
  }

  interface Alerts {
    /** By somebody else, with what this person was working on. */
    "slides/taken-away": { slideIds: readonly SlideId[] };
    "slides/deleted": { count: number /** Undo steps with the deletion. */; steps: number };
  }
}

import type { SlideChild } from "app/editor/operations/edit";
import type { AppState } from "app/state";
import type { EntityId, ResolvedSlide } from "model/types";

declare module "app/state" {
  interface AppState {
    /** The space around the canvas, in the window. Absent until it has been measured. */
    readonly editorArea?: {
      readonly width: number;
      readonly height: number;
      readonly top: number;
      readonly left: number;
    };
  }
}

declare module "store/registry" {
  interface Events {
    "editor/area-resized": [area: NonNullable<AppState["editorArea"]>];
    /** The document or the current slide is another: what is no longer there drops out of selection and gesture. */
    "editor/slide-changed": [];
  }

  interface Subs {
    /** The current slide with its previews, but as it was before a running gesture: whoever draws it whole rests meanwhile. */
    "editor/settled-slide": [[], ResolvedSlide | undefined];
    /** The same, with what a drag with Alt leaves behind. Its children take their own way, by "canvas/child". */
    "canvas/slide": [[], ResolvedSlide | undefined];
    /** A block or group of the current slide, not a member, with what gestures show: other people's too. */
    "canvas/child": [[id: EntityId], SlideChild | undefined];
    /** Of the wrapper of a block or group. */
    "canvas/wrapper-classes": [[id: EntityId], readonly string[]];
  }
}

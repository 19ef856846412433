import type { CanvasDrop } from "app/editor/canvas/drops";
import type { Handle } from "app/editor/canvas/interaction";
import type { SlideChild } from "app/editor/operations/edit";
import type { AppState } from "app/state";
import type { BlockId, EntityId, ResolvedSlide, SlideId } from "model/types";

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
    /** The others have had time to get the edit that a gesture ended with. */
    "interaction/handed-over": [slideId: SlideId];
    /** `imageId`: the image under the pointer. */
    "canvas/drop": [drop: CanvasDrop, imageId?: BlockId];
    /** A drag has rested over the image. */
    "editor/media-drop-target-held": [id: BlockId];
    /** The part of the slide that the window shows, px of the canvas: less than all when it is zoomed in. */
    "canvas/scrolled": [visibleRect: readonly [x: number, y: number, width: number, height: number]];
  }

  interface Subs {
    /** The current slide with its previews, but as it was before a running gesture: whoever draws it whole rests meanwhile. */
    "editor/settled-slide": [[], ResolvedSlide | undefined];
    /** What is selected on that slide, for controls that neither a gesture nor the words of a text concern. */
    "editor/settled-selection": [[], readonly SlideChild[]];
    /** The settled slide, with what a drag with Alt leaves behind. Its children take their own way, by "canvas/child". */
    "canvas/slide": [[], ResolvedSlide | undefined];
    /** A block or group of the current slide, not a member, with what gestures show: other people's too. */
    "canvas/child": [[id: EntityId], SlideChild | undefined];
    /** For outlines and handles: what a slider or a colour tries out changes a thing's place here, and not its looks. */
    "canvas/outlined": [[id: EntityId], SlideChild | undefined];
    /** The handle that is being dragged. */
    "canvas/active-handle": [[], Handle | undefined];
    /** The others can be told what happens on this slide. */
    "presence/slide-joined": [[slideId: SlideId], boolean];
    /** What the one selected thing can change places with. */
    "swap/candidate-ids": [[], ReadonlySet<EntityId>];
    /** Of the wrapper of a block or group. */
    "canvas/wrapper-classes": [[id: EntityId], readonly string[]];
  }
}

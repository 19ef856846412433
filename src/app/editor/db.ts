import type { Gesture, InteractionMode, Pointer } from "app/editor/canvas/interaction";
import type { Guide } from "app/editor/canvas/snapping";
import type { BlockId, CanvasRect, EntityId, EntityMap, GroupId, SlideId } from "model/types";

/** Ids in the order of selection. A member of a group stands in `blocks` when it was chosen on its own. */
export interface Selection {
  readonly blocks: readonly BlockId[];
  readonly groups: readonly GroupId[];
}

/** How far presses have brought an entity. "cells": the cells of a table are being selected. "editing": a text or cell is typed in, an image cropped, an embed takes the pointer. */
export type EntityActivity = "idle" | "active" | "cells" | "editing";

/** Of one open document. */
export interface EditorState {
  readonly currentSlideId?: SlideId;
  /** Chosen in the slide list, beside the current slide. */
  readonly selectedSlideIds: ReadonlySet<SlideId>;
  readonly selection: Selection;
  /** As it was when the running gesture began; undo brings it back. */
  readonly selectionBefore?: Selection;
  /** Absent: idle. */
  readonly activities: Readonly<Record<EntityId, EntityActivity>>;
  /** A press whose release may still change the selection. */
  readonly press: "idle" | "touched" | "active-and-touched";
  readonly mode: InteractionMode;
  readonly gesture?: RunningGesture;
  /** Drawn in place of the document's entities, or beside them, and stored nowhere: gestures, previews, embeds still loading. */
  readonly preview: EntityMap;
  readonly guides: readonly Guide[];
  /** The part of the canvas that is in view, in its pixels. */
  readonly visibleRect?: readonly [x: number, y: number, width: number, height: number];
}

/** Each step is computed from the document and the whole way since the press, never from the step before. */
export interface RunningGesture {
  readonly gesture: Gesture;
  readonly start: Pointer;
  readonly pointer: Pointer;
  /** Frame around several that are being resized. */
  readonly box?: CanvasRect;
}

/** Nothing chosen, and no gesture under way. */
export const restingEditor: EditorState = {
  selectedSlideIds: new Set(),
  selection: { blocks: [], groups: [] },
  activities: {},
  press: "idle",
  mode: "idle",
  preview: {},
  guides: [],
};

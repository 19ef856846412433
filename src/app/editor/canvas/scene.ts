// What every step of a gesture starts from: the slide as the document has it, and the whole way since the press.
import type { Pointer, SwapState } from "app/editor/canvas/interaction";
import type { Guide } from "app/editor/canvas/snapping";
import type { Selection } from "app/editor/db";
import { blocksIn, idsOf, isGroup, type SlideChild } from "app/editor/operations/edit";
import type { Room } from "app/editor/operations/text";
import { memoLimit } from "lib/collections/memo";
import { type Point, rectsBounds, rotatedBounds, unscalePoint } from "lib/geometry";
import { wholeSlide } from "model/slide-size";
import type { CanvasRect, EdgeRect, EntityId, ResolvedSlide } from "model/types";

export interface Scene {
  readonly slide: ResolvedSlide;
  /** As they lie on the slide. */
  readonly selected: readonly SlideChild[];
  /** Those of them that may be moved, sized and turned. */
  readonly movable: readonly SlideChild[];
  readonly start: Pointer;
  readonly pointer: Pointer;
  /** px, as is `canvasWidth`. */
  readonly delta: Point;
  readonly canvasWidth: number;
  readonly snaps: boolean;
  readonly makeRoom: (changed: readonly SlideChild[]) => Room;
}

export interface StepResult {
  /** As they lie on the slide. */
  readonly entities: readonly SlideChild[];
  readonly resting?: Room["resting"];
  readonly guides?: readonly Guide[];
  /** Around several that are resized. */
  readonly selectionBox?: CanvasRect;
  readonly selection?: Selection;
  readonly swap?: SwapState;
}

const SNAP_PX = 8;

export const snapDistance = ({ canvasWidth }: Scene): Point => unscalePoint([SNAP_PX, SNAP_PX], canvasWidth);

const knownBounds = new WeakMap<SlideChild, EdgeRect>();

/** Upright. */
export function boundsOf(child: SlideChild): EdgeRect {
  const known = knownBounds.get(child);
  if (known) return known;
  // A block without a frame is drawn nowhere, and is near to nothing.
  const bounds = child.frame ? rotatedBounds(child) : { xStart: NaN, xEnd: NaN, yStart: NaN, yEnd: NaN };
  knownBounds.set(child, bounds);
  return bounds;
}

export const boundsOfAll = (children: readonly SlideChild[]): EdgeRect =>
  rectsBounds(children.map(boundsOf)) ?? wholeSlide;

/** The gesture asks at each move, and always for the same. */
const targetsBeside = memoLimit((slide: ResolvedSlide) =>
  memoLimit((changed: string): readonly EdgeRect[] => {
    const ids = new Set<EntityId | undefined>([...changed.split(" "), slide.backgroundImage]);
    const isLeft = ({ id }: SlideChild) => !ids.has(id);
    const targets: EdgeRect[] = [];
    for (const child of slide.children) {
      if (!isLeft(child)) continue;
      if (!isGroup(child) || child.children.every(isLeft)) targets.push(boundsOf(child));
      else targets.push(...blocksIn([child]).filter(isLeft).map(boundsOf));
    }
    return targets;
  }),
);

/** Everything but the background and what is changed. A changed member's group moves with it: its other members stand in. */
export const snapTargets = (slide: ResolvedSlide, changed: readonly SlideChild[]): readonly EdgeRect[] =>
  targetsBeside(slide)(idsOf(changed).join(" "));

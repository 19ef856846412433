import { pairsOf } from "app/templates/diagnostics/rules";
import { overlaps, rotatedBounds } from "lib/geometry";
import type { Block, BlockId, Placed, ResolvedSlide, SlideId, TemplateAnnotation } from "model/types";

interface Found {
  readonly ids: ReadonlySet<BlockId>;
}

interface Pairs {
  readonly pairs: readonly (readonly [BlockId, BlockId])[];
}

/** Rule: what it finds. */
export interface DefectData {
  "empty-text": Found;
  "transparent-text-color": Found;
  /** -270 to 270 */
  "rotated-image": Found & { readonly degrees: number };
  "coords-start-end-flipped": Found & { readonly axis: "horizontal" | "vertical" };
  "stacked-blocks": Pairs & { readonly type: "image" | "text" };
  "block-overlaps-text": {
    readonly items: readonly { readonly blockId: BlockId; readonly textIds: ReadonlySet<BlockId> }[];
  };
  "image-filter": Found;
  "non-cropped-image-outside-canvas": Found;
  "enclosed-images": Pairs;
  /** Shape first. */
  "text-in-shape": Pairs;
  /** Almost where the same block is on another slide. */
  "inconsistent-positions": {
    readonly items: readonly {
      readonly otherSlide: SlideId;
      readonly matches: readonly { readonly entity: BlockId; readonly similarEntity: BlockId }[];
    }[];
  };
  "fully-outside-of-canvas": Found;
  "non-trimmed-text": Found;
}

export type TemplateDefect = {
  readonly [Rule in keyof DefectData]: {
    readonly rule: Rule;
    readonly data: DefectData[Rule] /** The slide as it should be, where that is clear. */;
    readonly fix?: ResolvedSlide;
  };
}[keyof DefectData];

export interface SlideDiagnosis {
  readonly slide: ResolvedSlide;
  readonly defects: readonly TemplateDefect[];
}

export type DefectRule = (slide: ResolvedSlide, annotation: TemplateAnnotation) => TemplateDefect | undefined;

/** Once for each way in which the slide is annotated; without any, nothing on it counts as decoration. */
export function diagnoseSlide(
  slide: ResolvedSlide,
  checks: readonly DefectRule[],
  annotations: Iterable<TemplateAnnotation> = [{}],
): SlideDiagnosis {
  return { slide, defects: [...annotations].flatMap((one) => checks.flatMap((check) => check(slide, one) ?? [])) };
}

/** Moved to where its mirror image would lie, itself not mirrored. */
export function mirrorPlace<Some extends Placed>(entity: Some, axis: "x" | "y"): Some {
  const { frame } = entity;
  const [start, end] = [`${axis}Start`, `${axis}End`] as const;
  return { ...entity, frame: { ...frame, [start]: 1 - frame[end], [end]: 1 - frame[start] } };
}

/** Pairs of blocks that overlap after a change and did not before. `pairs`: old id to new id. */
export function newOverlaps(
  before: readonly Block[],
  after: readonly Block[],
  pairs: ReadonlyMap<BlockId, BlockId>,
): ReadonlySet<ReadonlySet<BlockId>> {
  const overlapping = (blocks: readonly Block[]) =>
    pairsOf(blocks, (a, b) => overlaps(rotatedBounds(a), rotatedBounds(b)));
  const keyOf = (ids: readonly BlockId[]) => ids.toSorted().join();
  const known = new Set(overlapping(before).map((ids) => keyOf(ids.map((id) => pairs.get(id) ?? id))));
  return new Set(overlapping(after).flatMap((ids) => (known.has(keyOf(ids)) ? [] : [new Set(ids)])));
}

import type { BlockId, ResolvedSlide, SlideId, TemplateAnnotation } from "model/types";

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

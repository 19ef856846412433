import type { BlockId, BlockType, Grouping, ResolvedSlide, SlideId } from "model/types";
import type { TypeCounts } from "slide-design/blocks";
import type { FlatSlide } from "slide-design/slides";

/** In their order. */
export type StageName =
  "preprocess" | "match" | "enhance" | "inject" | "transfer" | "fill" | "postprocess" | "rank" | "vary";

/** In the order they ran; ms. */
export type StageTrace = readonly { readonly stage: StageName; readonly start: number; readonly end: number }[];

export type Mirroring = "mirror-x" | "mirror-y";

/** Which blocks may go where. */
export type Match =
  | { readonly type: "transition-steps-match"; readonly main: StepsMatch; readonly others?: StepsMatch }
  /** One item to one item; `steps`: what the rule that allowed it costs. */
  | {
      readonly type: "group-match";
      readonly from: Grouping;
      readonly to: Grouping;
      readonly steps: number;
      readonly rest: StepsMatch;
    };

export interface StepsMatch {
  readonly from: ReadonlySet<BlockId>;
  readonly to: ReadonlySet<BlockId>;
  readonly path: readonly TransitionStep[];
  /** Blocks that change their type on the way, and those that keep it. */
  readonly typeEditGroups: readonly TypeGroup[];
  readonly sameTypeGroups: readonly TypeGroup[];
  /** More mappings than can be tried, all groups multiplied: nothing is injected. */
  readonly tooManyPermutations: boolean;
}

export interface TypeGroup {
  readonly type: BlockType;
  readonly from: ReadonlySet<BlockId>;
  readonly to: ReadonlySet<BlockId>;
}

export type TransitionStep =
  | { readonly transition: "block-addition"; readonly type: BlockType }
  | { readonly transition: "block-type-edit"; readonly from: BlockType; readonly to: BlockType };

/** The source mirrored. */
export interface Variation {
  readonly type: "source-mirror-x" | "source-mirror-y";
  readonly score: number;
  readonly slide: FlatSlide;
  readonly excludedBy: readonly ("template-theme" | "busy" | "may-mirror" | "mirror-accepted")[];
}

export interface Suggestion {
  /** In the source's theme. */
  readonly slide: ResolvedSlide;
  /** Goes into usage tracking. */
  readonly info: SuggestionInfo;
}

export type SuggestionInfo = {
  /** From 0. */
  readonly position: number;
  readonly suggestionScore: number;
  readonly pairCount: number;
  readonly sourceTypeCounts: TypeCounts;
  readonly sourceStat1: number;
  readonly sourceStat2: number;
} & (
  | { readonly variant: Variation["type"] }
  | {
      readonly variant?: undefined;
      readonly templateSlideId: SlideId;
      readonly mirrored?: Mirroring;
      readonly matchType: Match["type"];
      readonly leftoverTypeCounts: TypeCounts;
      readonly groupSizeDifference: number;
      readonly effectCounts: { readonly images: number; readonly texts: number };
    }
);

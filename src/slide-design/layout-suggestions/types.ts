import type {
  Block,
  BlockId,
  BlockType,
  EdgeRect,
  FocalPoint,
  Grouping,
  ResolvedBlock,
  ResolvedSlide,
  ResolvedTheme,
  SlideId,
  TextAttributes,
  TextBlock,
} from "model/types";
import type { BlockKind, TypeCounts } from "slide-design/blocks";
import type { FlatSlide } from "slide-design/slides";

/** In their order. */
export type StageName =
  "preprocess" | "match" | "enhance" | "inject" | "transfer" | "fill" | "postprocess" | "rank" | "vary";

/** In the order they ran; ms. */
export type StageTrace = readonly { readonly stage: StageName; readonly start: number; readonly end: number }[];

/** The slide being edited with one of the template's; each stage adds its key when it has something to add. */
export interface PipelineItem {
  readonly source: SourceRecord;
  readonly target: TargetRecord;
  readonly matches?: readonly Match[];
  readonly injections?: readonly Injection[];
  readonly transfers?: readonly Transfer[];
  readonly fills?: readonly Fill[];
  readonly candidates?: readonly Candidate[];
  readonly scoredCandidates?: readonly ScoredCandidate[];
  /** The target is then the source itself. */
  readonly vary?: Variation;
}

/** A slide and the roles of its blocks. */
export interface SlideRecord {
  readonly slide: FlatSlide;
  readonly semantics: Semantics;
  /** Of each grouping, in reading order. */
  readonly items: ReadonlyMap<Grouping, readonly GroupItem[]>;
}

export interface Semantics {
  /** Neither header nor footer, nor a target's decoration. */
  readonly main: ReadonlySet<BlockId>;
  readonly decorative: ReadonlySet<BlockId>;
  readonly headers: ReadonlySet<BlockId>;
  readonly footer: ReadonlySet<BlockId>;
  readonly groups: ReadonlySet<Grouping>;
  /** The groups without their decoration. */
  readonly matchGroups: ReadonlySet<Grouping>;
  readonly bulletList: ReadonlySet<BlockId>;
}

export interface GroupItem {
  readonly ids: readonly BlockId[];
  readonly frame: EdgeRect;
  readonly kinds: readonly BlockKind[];
}

export interface SourceRecord extends SlideRecord {
  readonly semantics: Semantics & {
    /** The person's own pictures. */
    readonly userImages: ReadonlySet<BlockId>;
    /** Who found its groups. */
    readonly groupsFrom?: "annotations" | "group-detection";
  };
  /** Addresses of the pictures that may fill free places. */
  readonly images: readonly string[];
  /** Rewritten to fit templates with groups. */
  readonly variant?: "collection-from-paragraph-text-blocks" | "explode-bullet-point";
}

export type Mirroring = "mirror-x" | "mirror-y";

export interface TargetRecord extends SlideRecord {
  readonly slideType?: ReadonlySet<string>;
  /** Of a mirrored copy, which keeps the slide's id. */
  readonly provenance?: { readonly variant: Mirroring; readonly slideBefore: FlatSlide };
}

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
  /** A group has more mappings than can be tried: nothing is injected. */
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

export interface Pair {
  readonly from: BlockId;
  readonly to: BlockId;
}

/** Each block at most once on its side. */
export type Mapping = readonly Pair[];

/** Without a score it broke a rule. */
export interface JudgedMapping {
  readonly mapping: Mapping;
  readonly score?: number;
  readonly ruleScores: Readonly<Record<string, number>>;
}

export interface Injection {
  readonly match: Match;
  readonly mapping: Mapping;
  /** What the rules gave the mapping of the main blocks. */
  readonly score: number;
  /** Judged for the final choice, and for the type groups. */
  readonly alternatives?: { readonly full: readonly JudgedMapping[]; readonly partial: readonly JudgedMapping[] };
}

/** The target with the source's content in it. */
export interface Transfer {
  readonly injection: Injection;
  readonly slide: FlatSlide;
  readonly pairs: readonly TransferPair[];
}

export interface TransferPair {
  readonly source: ResolvedBlock;
  readonly target: ResolvedBlock;
  /** Absent: there is no place for it. */
  readonly placed?: ResolvedBlock;
  /** A picture to be framed anew. */
  readonly panImage: boolean;
}

export interface Fill {
  readonly transfer: Transfer;
  readonly slide: FlatSlide;
  /** Free places that took one of the source's pictures. */
  readonly imageFills: ReadonlySet<BlockId>;
}

export interface ImageResult {
  readonly blockId: BlockId;
  readonly imageRatio?: number;
  readonly focalPoint: FocalPoint;
}

/** A finished layout. */
export interface Candidate {
  readonly fill: Fill;
  readonly slide: FlatSlide;
  readonly images: readonly ImageResult[];
  readonly texts: readonly TextBlock[];
  readonly textFitting: TextFitting;
}

/** Empty `excludedBy`: it may be shown. */
export interface ScoredCandidate {
  readonly candidate: Candidate;
  readonly score: number;
  /** Decides among equal scores. */
  readonly suitability: number;
  readonly excludedBy: readonly ("same-layout-as-source" | "duplicate" | TextProblem["type"])[];
}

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

/** They measure in the page, so whoever starts a run hands them in. */
export interface TextFunctions {
  readonly resizeTextBlockFn: <Some extends Block>(
    block: Some,
    attributes: TextAttributes,
    options?: { readonly theme?: ResolvedTheme; readonly keepAnchor?: boolean },
  ) => Some;
  readonly reflowTextFn: (
    changed: readonly TextBlock[],
    texts: readonly TextBlock[],
    theme: ResolvedTheme,
  ) => readonly TextBlock[];
}

/** A picture's ratio, and the point that matters in a frame of that ratio; undefined: it can't be loaded. */
export type PictureFn = (
  url: string,
  frameRatio: number,
) => Promise<{ readonly imageRatio: number; readonly focalPoint: FocalPoint } | undefined>;

export interface PipelineOptions extends TextFunctions {
  readonly pictureFn: PictureFn;
  /** Awaited between small pieces of work, so that the page gets its turn. Rejecting ends the run. */
  readonly pause: () => Promise<void>;
}

/** Against the reference slide, where blocks may overlap already. */
export interface TextProblem {
  readonly type: "new-conflict" | "outside-slide" | "overflow";
  readonly blockIds: readonly BlockId[];
}

export interface TextFitting {
  readonly slide: FlatSlide;
  /** Still there. */
  readonly problems: readonly TextProblem[];
  readonly report: TextFitReport;
}

export interface TextFitReport {
  /** After each text had got the frame it needs. */
  readonly resizeProblems: readonly TextProblem[];
  readonly reflowPass: readonly ReflowStep[];
  /** The first font size without problems, else the last one tried. */
  readonly resizeAttempts: readonly (ResizeStep & { readonly failedAttempts: readonly ResizeStep[] })[];
}

export interface TextFitStep {
  readonly before: TextBlock;
  readonly after: TextBlock;
  readonly slideBefore: FlatSlide;
  readonly slideAfter: FlatSlide;
  readonly problems: readonly TextProblem[];
}

export interface ReflowStep extends TextFitStep {
  /** What moved, the text itself included. */
  readonly reflowedBlocks: readonly TextBlock[];
  /** All texts moved and all fit. */
  readonly fullSlide: boolean;
}

export interface ResizeStep extends TextFitStep {
  readonly fontSize: number;
}

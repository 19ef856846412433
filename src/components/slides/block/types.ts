import type { ClipPlayback, PlayerClip } from "components/slides/block/clip/types";
import type { SlideBackground } from "model/theme/core";
import type {
  BlockId,
  BlockType,
  DocumentId,
  GroupId,
  ResolvedBlock,
  ResolvedClipBlock,
  ResolvedGroup,
  ResolvedTheme,
  SlideId,
} from "model/types";
import type { MouseEvent, ReactElement } from "react";
import type { Children, View } from "views";

/** What a block carries while it is drawn; never stored. */
export interface Marks {
  /** Reacts to the pointer while presenting. */
  readonly interactive?: boolean;
  readonly highlightable?: boolean;
  /** Present on the blocks brought forward. */
  readonly highlight?: Highlight;
  readonly onClick?: (event: MouseEvent) => void;
  /** Laid out, not shown. */
  readonly preRender?: boolean;
}

export interface Highlight {
  readonly blockIds: ReadonlySet<BlockId | GroupId>;
  /** Text and shapes grow in place; images, tables, charts and groups come to the centre. */
  readonly mode: "zoom" | "zoom-center";
}

/** What a clip block shows in place of its poster: the first that is there. */
export interface ClipMarks {
  readonly live?: { readonly stream?: MediaStream };
  readonly player?: PlayerClip;
  readonly playback?: ClipPlayback;
}

export type DrawnBlock = (Exclude<ResolvedBlock, ResolvedClipBlock> & Marks) | (ResolvedClipBlock & Marks & ClipMarks);

export interface DrawnGroup extends Omit<ResolvedGroup, "children">, Marks {
  readonly children: readonly DrawnBlock[];
}

/** What a slide hands down to all its blocks. */
export interface DrawOptions {
  readonly documentId?: DocumentId;
  /** Light pictures in place of players and web pages. */
  readonly preview?: boolean;
  /** In the viewer or the player. */
  readonly presenting?: boolean;
  /** All slides stand on one page: slides get ids that "#slide-" links reach, and everything stands still. */
  readonly anchorIds?: boolean;
  /** The document's; links to other slides are drawn as plain content. */
  readonly slideIds?: readonly SlideId[];
  readonly onSlideLinkClick?: (slideId: SlideId) => void;
  /** Puts a button for it on the picture of a recording that isn't played here. */
  readonly onPlayClip?: () => void;
  readonly onError?: (error: unknown) => void;
  /** The slide is laid out behind another one: its videos and pages stand still. */
  readonly hidden?: boolean;
  /** Large images at once, without a small one before. */
  readonly progressiveOff?: boolean;
  /** 1; by which what keeps its size on screen is scaled back */
  readonly viewScale?: number;
  /** Draws the content of each block; RenderBlock when absent. */
  readonly renderBlock?: View<BlockViewProps>;
  /** Draws each block and group of the slide, but not members; ChildView when absent. */
  readonly renderChild?: View<ChildProps>;
  /** Puts these, which come sorted by id, into elements of its own. */
  readonly arrangeChildren?: (children: readonly ReactElement[]) => Children;
  /** The last word on the wrapper's props: how the canvas makes blocks editable. Called as it renders, so it may use hooks. */
  readonly blockPropsFn?: <Props extends object>(props: Props, entity: DrawnBlock | DrawnGroup) => Props;
  /** Boxes in place of content. */
  readonly dummyBlocks?: boolean;
}

export interface SlideContext extends DrawOptions {
  readonly slideId?: SlideId;
  /** px */
  readonly slideWidth: number;
  readonly theme: ResolvedTheme;
  readonly backgroundImage?: BlockId;
  readonly slideBackground?: SlideBackground;
  /** Texts and tables that lie where links and markers in the theme's accent would be lost. */
  readonly accentless?: readonly BlockId[];
}

export interface ChildProps extends SlideContext {
  readonly entity: DrawnBlock | DrawnGroup;
  readonly zIndex?: number;
}

export type DrawnBlocks = { readonly [Type in BlockType]: Extract<DrawnBlock, { readonly type: Type }> };

/** What the view of a block type gets. */
export interface BlockViewProps<Type extends BlockType = BlockType> extends SlideContext {
  /** Absent keys filled in by withDefaults; the frame stays in fractions. */
  readonly block: DrawnBlocks[Type];
  /** px of the slide drawn */
  readonly width: number;
  readonly height: number;
  /** slideWidth / 1920 */
  readonly scale: number;
  /** This block is the slide's background image. */
  readonly background: boolean;
}

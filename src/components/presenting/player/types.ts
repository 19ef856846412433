import type { Reactions } from "api/objects";
import type { ReactionType } from "api/rules/comments";
import type { Segment } from "app/media/clip/core";
import type { Highlight } from "components/slides/block/types";
import type { BlockType, DocumentId, EditorId, ResolvedSlide, SlideId } from "model/types";
import type { Ref, RefObject, View } from "views";

/** What moved the deck. */
export type NavigationSource =
  | "keyboard-next"
  | "keyboard-previous"
  | "keyboard-next-or-toggle"
  | "chrome-next"
  | "chrome-previous"
  | "clip-auto-nav"
  | "slideline";

export interface PlayerHandle {
  /** ms in the slide's part of the clip */
  seek(to: number | ((elapsed: number) => number)): void;
}

/** A value that is given stays as it is, and its callback reports what the person wants; a value that isn't given the player keeps itself. */
export interface PlayerProps {
  readonly documentId: DocumentId;
  /** In order, at least one. */
  readonly slides: readonly ResolvedSlide[];
  /** Goes there at the start and whenever it changes; else the player moves by itself. */
  readonly slideId?: SlideId;
  readonly onSlideChange?: (slideId: SlideId, source?: NavigationSource) => void;
  /** Of the recorded clip; true at first, but with `startsPlaying` */
  readonly paused?: boolean;
  readonly startsPlaying?: boolean;
  /** Somebody else turns the slides, so the end of a recording doesn't. */
  readonly led?: boolean;
  readonly onPausedChange?: (paused: boolean, input?: "keyboard" | "button") => void;
  readonly playbackRate?: number;
  readonly onPlaybackRateChange?: (rate: number) => void;
  /** true at first */
  readonly controlsVisible?: boolean;
  readonly onControlsVisibleChange?: (visible: boolean) => void;
  readonly fullscreen?: boolean;
  /** Without it the player's own element goes full screen. */
  readonly onFullscreenChange?: (fullscreen: boolean) => void;
  readonly onEscape?: () => void;
  /** A block was brought forward, or put back. */
  readonly onHighlightChange?: (
    highlight: Highlight | undefined,
    entity?: { readonly kind: "block" | "group"; readonly type?: BlockType },
  ) => void;
  /** ms of the clip's video */
  readonly onTimeUpdate?: (time: number) => void;

  /** Phones have controls of their own in full screen, with "mobile" always. */
  readonly chromeMode?: "default" | "mobile" | "none";
  /** They can't be hidden. */
  readonly controlsLocked?: boolean;
  readonly fullscreenDisabled?: boolean;
  /** On phones, offers to play the clip; true */
  readonly narrativeBanner?: boolean;
  readonly swipeDisabled?: boolean;
  /** px or a CSS length */
  readonly width?: number | string;
  readonly height?: number | string;
  readonly featureFlags?: { readonly focusEffect?: boolean; readonly autoGrouping?: boolean };
  readonly showLogo?: boolean;
  readonly logoUrl?: string;
  readonly logoVariant?: string;
  /** In the share panel. */
  readonly title?: string;

  // Each of these four adds its button.

  /** Link to the slide, else to the presentation. */
  readonly shareLinkFn?: (slideId?: SlideId) => string;
  readonly onOpenSpeakerView?: (slideId: SlideId) => void;
  readonly comments?: { readonly count: number; readonly panel: View; readonly onOpen?: () => void };
  readonly reactions?: {
    readonly reactions: Reactions;
    readonly onReactionToggle: (type: ReactionType) => void;
    readonly editorId: EditorId;
    readonly onOpen?: () => void;
  };
  readonly ref?: Ref<PlayerHandle>;
}

type Filled =
  | "slideId"
  | "onSlideChange"
  | "paused"
  | "onPausedChange"
  | "playbackRate"
  | "onPlaybackRateChange"
  | "controlsVisible"
  | "onControlsVisibleChange"
  | "fullscreen"
  | "onFullscreenChange"
  | "onEscape"
  | "onHighlightChange"
  | "chromeMode";

/** What the player hands to its parts: its props with every value filled in, and what can be done. */
export interface PlayerState extends Omit<PlayerProps, Filled | "ref">, Required<Pick<PlayerProps, Filled>> {
  /** From 0. */
  readonly index: number;
  /** The current slide's part of its clip. */
  readonly segment?: Segment;
  /** ms in that part */
  readonly elapsed: number;
  readonly highlight?: Highlight;
  /** Phone-size window. */
  readonly phone: boolean;
  readonly videoRef: RefObject<HTMLVideoElement>;
  /** These two do nothing at the ends of the deck. */
  readonly next: (source: NavigationSource) => void;
  readonly previous: (source: NavigationSource) => void;
  readonly seek: (elapsed: number) => void;
}

/*
 * Builds the player's popover buttons for reactions, comments and sharing, and the row of reaction
 * counters. The three panels go through `ChromePanel`, which renders a player button as the
 * popover's button and puts its children into the anchored panel. Counters and menu both read the
 * reactions of the current slide from their props. A click only reports the type to
 * `onReactionToggle`; nothing is counted here, so the display changes when new props arrive.
 */
import type { Reaction } from "api/objects";
import { type ReactionType, reactionTypes } from "api/rules/comments";
import { t } from "app/presenting/texts";
import { EmptyMeanwhile, lazyView } from "components/frame/page/pieces";
import { PlayerButton, type PlayerButtonProps } from "components/presenting/player/button";
import type { ShareProps } from "components/presenting/player/share-content";
import type { PlayerProps } from "components/presenting/player/types";
import { classes } from "headless/attributes";
import { Popover, PopoverAnchoredPanel, PopoverButton } from "headless/popover";
import type { SlideId } from "model/types";
import { useState } from "react";
import type { Children, ClassName, View } from "views";
import "components/kit/display/emoji.css";

/**
 * What isn't taken out by name in `ChromePanel`, that is label, icon and test id, goes on to the
 * button.
 */
interface PanelProps extends Pick<PlayerButtonProps, "label" | "icon" | "testId"> {
  readonly onOpen?: () => void;
  /** In the button. */
  readonly indicator?: Children;
  /**
   * For the panel, not for the button.
   */
  readonly className?: ClassName;
  readonly children: Children;
}

/**
 * Rendered by `PopoverButton`, so the look of an active button follows the `aria-expanded` it is
 * given and needs no state of its own.
 */
const Toggle: View<Omit<PlayerButtonProps, "label"> & { label?: string }> = ({ label = "", ...props }) => (
  <PlayerButton {...props} label={label} tooltip={label} active={props["aria-expanded"] === true} />
);

/** Stands over its button, clear of the timeline. */
const ChromePanel: View<PanelProps> = ({ onOpen, indicator, className, children, ...button }) => (
  <Popover className="player-panel-root" onOpened={onOpen}>
    <PopoverButton as={Toggle} {...button}>
      {indicator}
    </PopoverButton>
    <PopoverAnchoredPanel
      unmount
      position="top"
      strategy="adjust-xy"
      delta={38}
      overflowDelta={12}
      className={classes("player-panel popover drop-in-animation reverse", className)}
    >
      {children}
    </PopoverAnchoredPanel>
  </Popover>
);

type ReactionsProps = Required<PlayerProps>["reactions"] & { readonly slideId: SlideId };

/**
 * A slide or a type without an entry gives an empty list, so callers can count and search without
 * a check.
 */
const recordsOf = ({ reactions, slideId }: ReactionsProps, type: ReactionType) => reactions[slideId]?.[type] ?? [];
/**
 * Compares editor ids, since names need not be unique.
 */
const isOwn = (props: ReactionsProps, type: ReactionType) =>
  recordsOf(props, type).some(({ editorId }) => editorId === props.editorId);

const ReactionsTooltip: View<{ records: readonly Reaction[]; emoji: string }> = ({ records, emoji }) => (
  <p className="tooltip-reactions-text">
    {records.map(({ name }) => name).join(", ")}
    <br />
    <span className="tooltip-reactions-reacted-with">{t("player/reacted-with")}</span>{" "}
    <span className="tooltip-reactions-reaction-icon emoji">{emoji}</span>
  </p>
);

const ReactionCount: View<ReactionsProps & { type: ReactionType; emoji: string }> = ({ type, emoji, ...props }) => {
  const records = recordsOf(props, type);
  // The count at mounting; `useState` ignores later values. Mounted with 2, the emoji gets its
  // animation when a third reaction arrives, and loses the class when the count falls back to 2.
  // Reactions that were there from the start don't animate.
  const [firstCount] = useState(records.length);
  return (
    <PlayerButton
      label={`${type}-emoji`}
      variant={isOwn(props, type) ? "inverted" : undefined}
      aria-pressed={isOwn(props, type)}
      aria-description={records.map(({ name }) => name).join(", ")}
      tooltip={<ReactionsTooltip records={records} emoji={emoji} />}
      onClick={() => props.onReactionToggle(type)}
    >
      <span className={classes("player-v2-button-emoji emoji", records.length > firstCount && "animate-tada")}>
        {emoji}
      </span>
      <span className="player-v2-button-indicator">{records.length}</span>
    </PlayerButton>
  );
};

/**
 * The order is that of `reactionTypes`, not of the records, and a stored type that isn't among
 * them is left out. The slide's id in the key mounts new counters on each slide. Otherwise a move
 * from a slide with 1 clap to one with 3 would look like two new ones and animate.
 */
export const ReactionCounts: View<ReactionsProps> = (props) =>
  [...reactionTypes]
    .filter(([type]) => recordsOf(props, type).length > 0)
    .map(([type, emoji]) => <ReactionCount key={props.slideId + type} {...props} type={type} emoji={emoji} />);

/**
 * Offers every type, also those without a counter yet; this is where a slide's first reaction of a
 * type comes from.
 */
export const ReactionsMenu: View<ReactionsProps> = (props) => (
  <ChromePanel
    label={t("player/react")}
    icon="reaction-filled-player-medium"
    testId="player-action-open-reactions"
    className="player-v2-reaction-popover"
    onOpen={props.onOpen}
  >
    <div className="reaction-menu">
      {[...reactionTypes].map(([type, emoji]) => (
        <button
          key={type}
          type="button"
          className={classes("reaction-menu-item emoji", isOwn(props, type) && "own")}
          aria-pressed={isOwn(props, type)}
          onClick={() => props.onReactionToggle(type)}
        >
          {emoji}
        </button>
      ))}
    </div>
  </ChromePanel>
);

/**
 * `panel` is renamed because JSX takes a lower-case name for a DOM element. The indicator tests
 * `count > 0`, as a bare `count &&` would draw the 0.
 */
export const CommentsPanel: View<Required<PlayerProps>["comments"]> = ({ count, panel: Panel, onOpen }) => (
  <ChromePanel
    label={count > 0 ? t("player/comment-count", { count }) : t("player/comments")}
    icon="comment-filled-player-medium"
    testId="player-action-open-comments"
    className={["player-comments player-v2-comments", count === 0 && "mention-list-relative"]}
    indicator={count > 0 && <span className="player-v2-button-indicator">{count}</span>}
    onOpen={onOpen}
  >
    <Panel />
  </ChromePanel>
);

/** Fetched when it first opens. */
export const ShareContent = lazyView<ShareProps>(
  async () => (await import("components/presenting/player/share-content")).ShareContent,
  EmptyMeanwhile,
);

export const SharePanel: View<ShareProps> = (props) => (
  <ChromePanel
    label={t("player/share")}
    icon="arrow-share-filled-medium"
    testId="player-action-share"
    className="no-padding"
  >
    <ShareContent {...props} />
  </ChromePanel>
);

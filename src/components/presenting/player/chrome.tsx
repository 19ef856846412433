/*
 * Lays out the player's bar: the timeline on top, and below it the slide and clip controls on the
 * left and the rest on the right. The whole player state is passed down to the timeline and most
 * groups, and each takes what it needs. Nothing is kept here: a click calls a function from that
 * state, and the new values come back as props. Optional parts appear only when the state carries
 * their data.
 */
import { recordedTime } from "app/media/clip/core";
import { t } from "app/presenting/texts";
import { SvgIcon } from "components/kit/icon/views";
import { PlayerButton } from "components/presenting/player/button";
import { CommentsPanel, ReactionCounts, ReactionsMenu, SharePanel } from "components/presenting/player/panels";
import { Timeline } from "components/presenting/player/timeline";
import type { PlayerState } from "components/presenting/player/types";
import { classes } from "headless/attributes";
import { entry } from "lib/config";
import { formatDuration } from "lib/time";
import { useMemo } from "react";
import type { Style, View } from "views";

/**
 * In the order a click goes through them: after 2 comes 0.75, and past the end the lookup gives
 * undefined and falls back to 1. A rate that isn't in the list has index -1, so its next one is
 * the first, also 1.
 */
const SPEEDS = [1, 1.25, 1.5, 2, 0.75];
const CENTRED_LOGO = "new_logo_button_centered";

/**
 * `index` counts from 0 and the label from 1, so index 4 of 12 slides reads "5 / 12". The CSS
 * variable carries the number of digits in the total, here 2, not the total itself.
 */
const SlideControls: View<PlayerState> = ({ index, slides, next, previous }) => (
  <div className="player-v2-chrome-section">
    <PlayerButton
      label="previous"
      icon="arrow-previous-medium-filled-player"
      tooltip={t("player/previous")}
      shortcut="←"
      disabled={index === 0}
      onClick={() => previous("chrome-previous")}
    />
    {/* biome-ignore lint/a11y/useSemanticElements: it holds no fields */}
    <span
      role="group"
      aria-label="slide count"
      className="player-v2-chrome-controls-slide-count"
      data-test-id="player-slide-count"
      style={{ "--slide-count": String(slides.length).length } as Style}
    >
      <b>{index + 1}</b> / {slides.length}
    </span>
    <PlayerButton
      label="next"
      icon="arrow-next-medium-filled-player"
      tooltip={t("player/next")}
      shortcut="→"
      disabled={index === slides.length - 1}
      onClick={() => next("chrome-next")}
    />
  </div>
);

const ClipControls: View<PlayerState> = ({ slides, slideId, paused, playbackRate, elapsed, ...state }) => {
  // Added to `elapsed`, so that the clock counts through the deck and not from the start of this
  // slide. Both sums are memoized because `elapsed` changes all the time while a clip plays, and
  // they don't depend on it.
  const before = useMemo(() => recordedTime(slides, slideId), [slides, slideId]);
  const total = useMemo(() => recordedTime(slides), [slides]);
  // Names what a click will do, not the present state. The icon's name and the text's key are
  // built from it, so both must exist for either word.
  const action = paused ? "play" : "pause";
  return (
    <div className="player-v2-chrome-section">
      <PlayerButton
        label={action}
        icon={`${action}-medium-filled-player`}
        tooltip={t(`player/${action}`)}
        shortcut="Space"
        onClick={() => state.onPausedChange(!paused, "button")}
      />
      <PlayerButton
        label={`playback speed ${playbackRate}×`}
        tooltip={t("player/speed")}
        onClick={() => state.onPlaybackRateChange(SPEEDS[SPEEDS.indexOf(playbackRate) + 1] ?? 1)}
      >
        {playbackRate}×
      </PlayerButton>
      <span role="timer" aria-label="slide time" className={classes("player-v2-time", paused && "paused")}>
        {formatDuration(before + elapsed)} / {formatDuration(total)}
      </span>
    </div>
  );
};

/** A variant says the product's name beside its sign. */
const Logo: View<PlayerState> = ({ showLogo, logoUrl, logoVariant }) => {
  // Serves as the link's accessible name even where only the sign is visible. Without both
  // `showLogo` and `logoUrl` no link is drawn.
  const label = t("player/made-with", { name: entry("app_name") });
  return (
    showLogo &&
    logoUrl && (
      <a
        className="player-v2--button player-v2-logo"
        href={logoUrl}
        target="_blank"
        rel="noreferrer"
        aria-label={label}
      >
        <SvgIcon name="logo" />
        {logoVariant && label}
      </a>
    )
  );
};

/**
 * The speaker view opens at the slide shown now. Where one can be opened, the button that hides
 * the controls explains itself with another text.
 */
const ScreenControls: View<PlayerState> = ({ slideId, fullscreen, onOpenSpeakerView, ...state }) => (
  <>
    {!state.controlsLocked && (
      <PlayerButton
        label="hide controls"
        icon="player-controls-hide-medium-filled-player"
        tooltip={t(onOpenSpeakerView ? "player/hide-for-speaker-view" : "player/hide-controls")}
        onClick={() => state.onControlsVisibleChange(false)}
      />
    )}
    {onOpenSpeakerView && (
      <PlayerButton
        label="speaker view"
        icon="speaker-view-open-medium-filled-player"
        tooltip={t("player/speaker-view")}
        onClick={() => onOpenSpeakerView(slideId)}
      />
    )}
    {!state.fullscreenDisabled && (
      <PlayerButton
        label={fullscreen ? "exit fullscreen" : "enter fullscreen"}
        icon={fullscreen ? "full-screen-exit-medium-filled-player" : "full-screen-open-medium-filled-player"}
        tooltip={t(fullscreen ? "player/exit-full-screen" : "player/enter-full-screen")}
        shortcut={fullscreen ? "Esc" : undefined}
        onClick={() => state.onFullscreenChange(!fullscreen)}
      />
    )}
  </>
);

/** The controls, in a chin of their own: nothing lies on the slide. */
export const Chrome: View<PlayerState> = (state) => {
  const { slideId, reactions, comments, shareLinkFn, title } = state;
  // The logo stands either in the middle or last on the right, never in both places. Any other
  // variant, or none, puts it on the right.
  const centredLogo = state.logoVariant === CENTRED_LOGO;
  return (
    <div className="player-v2-chrome">
      <Timeline {...state} />
      <div className="player-v2-chrome-controls">
        <div className="player-v2-chrome-side">
          <SlideControls {...state} />
          {state.segment && <ClipControls {...state} />}
        </div>
        <div>{centredLogo && <Logo {...state} />}</div>
        <div className="player-v2-chrome-side right">
          <div className="player-v2-chrome-section">
            {reactions && <ReactionCounts {...reactions} slideId={slideId} />}
          </div>
          <div className="player-v2-chrome-section">
            {reactions && <ReactionsMenu {...reactions} slideId={slideId} />}
            {comments && <CommentsPanel {...comments} />}
            {shareLinkFn && <SharePanel title={title} slideId={slideId} shareLinkFn={shareLinkFn} />}
            <ScreenControls {...state} />
            {!centredLogo && <Logo {...state} />}
          </div>
        </div>
      </div>
    </div>
  );
};

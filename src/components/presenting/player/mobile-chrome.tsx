/*
 * Lays touch controls over the slide and, once they are gone, a banner that offers to play the
 * recording. The two take turns by `controlsVisible`, which the parent holds: the touch layer is
 * mounted only while it is true and asks for false when its countdown ends or its background is
 * tapped. That hands over to the banner, which runs a countdown of its own. Slide, pause and
 * visibility all arrive through `PlayerState` and change through its callbacks; only the touch and
 * the banner's expiry are kept here.
 */
import { t } from "app/presenting/texts";
import { lazyView } from "components/frame/page/pieces";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { PlayerButton } from "components/presenting/player/button";
import { useSwipeNavigation } from "components/presenting/player/hooks";
import type { PlayerState } from "components/presenting/player/types";
import { dropSecondHalf } from "headless/double-click";
import { useEventCallback } from "headless/refs";
import { Transition } from "headless/transition";
import { useWindow } from "headless/window";
import { formatDuration } from "lib/time";
import { useEffect, useState } from "react";
import type { View } from "views";
import "./mobile.css";

const LINGER_MS = 5000;

/** Calls back once it has run undisturbed for five seconds; another `restart` begins them anew. */
function useCountdown(running: boolean, restart: unknown, onEnd: () => void): void {
  const view = useWindow();
  // Callers pass a new closure with each rendering. As a dependency of the effect it would begin
  // the five seconds anew every time.
  const end = useEventCallback(onEnd);
  // biome-ignore lint/correctness/useExhaustiveDependencies: `restart` is only there to start it again
  useEffect(() => {
    if (!running) return;
    const timer = view.setTimeout(end, LINGER_MS);
    // Runs on unmounting and before each restart, so a timer begun for the previous slide can't
    // end the countdown of the next.
    return () => view.clearTimeout(timer);
  }, [running, restart, view, end]);
}

const LargeButton: View<{ label: string; icon: IconName; onClick: () => void }> = (props) => (
  <PlayerButton {...props} size="large" iconClassName="studio-large" />
);

const MobileSlideRow = lazyView(
  async () => (await import("components/presenting/player/slide-row")).MobileSlideRow,
  () => (
    <div className="player-v2--mobile-chrome--slide-row">
      <div className="player-v2--mobile-chrome--slide-row--inner" />
    </div>
  ),
);

const TouchLayer: View<PlayerState> = (state) => {
  const { slides, index, paused } = state;
  // True while a finger rests on the layer. It stops the countdown, and lifting the finger starts
  // a full five seconds, not the remainder.
  const [touched, setTouched] = useState(false);
  const hide = () => state.onControlsVisibleChange(false);
  // Shared by the button and the swipe, so both report the same source.
  const next = () => state.next("chrome-next");
  const previous = () => state.previous("chrome-previous");
  const { ref, progress } = useSwipeNavigation({ next, previous });
  useCountdown(!touched, index, hide);
  const view = useWindow();
  function leaveFullscreen(): void {
    // The second half of a double tap would open the page's menu.
    dropSecondHalf(view);
    state.onFullscreenChange(false);
  }
  // Lets the button on the side of the coming slide grow with the swipe, up to 1.25 times. A
  // finger 32 px to the left gives a progress of -0.4: the next button gets 0.4 and scales to 1.1,
  // the previous one gets -0.4, which is cut to 0 and stays at 1.
  const following = (share: number) => ({ transform: `scale(${1 + Math.max(0, share) / 4})` });

  // A touch that the browser takes over ends with a cancel and no touchend. Without that handler
  // `touched` would stay true and the controls would not leave by themselves.
  return (
    <div
      className="mobile-chrome-overlay"
      onTouchStart={() => setTouched(true)}
      onTouchEnd={() => setTouched(false)}
      onTouchCancel={() => setTouched(false)}
    >
      <div ref={ref} className="mobile-chrome-background" aria-hidden="true" onClick={hide} />
      <div className="mobile-chrome-controls">
        <div className="mobile-chrome-top mobile-chrome-interactive">
          <div className="mobile-chrome-top-controls-left" data-test-id="player-slide-count">
            {state.showLogo && <SvgIcon name="logo" className="mobile-ostrel-logo" />}
            {state.showLogo && <span className="mobile-metadata-divider" />}
            {index + 1} / {slides.length}
          </div>
          {state.fullscreen && <LargeButton label="close" icon="close" onClick={leaveFullscreen} />}
        </div>
        <div className="mobile-controls-middle">
          <div className="mobile-controls-navigate-slide" style={following(progress)}>
            {index > 0 && (
              <LargeButton label="previous" icon="arrow-previous-medium-filled-player" onClick={previous} />
            )}
          </div>
          <div>
            {state.segment && (
              <LargeButton
                label={paused ? "play" : "pause"}
                icon={paused ? "play" : "video-pause"}
                onClick={() => state.onPausedChange(!paused)}
              />
            )}
          </div>
          <div className="mobile-controls-navigate-slide" style={following(-progress)}>
            {index < slides.length - 1 && (
              <LargeButton label="next" icon="arrow-next-medium-filled-player" onClick={next} />
            )}
          </div>
        </div>
        <MobileSlideRow {...state} />
      </div>
    </div>
  );
};

/** Offers the recording for a while after the controls have gone, and again on each slide. */
const NarrativeBanner: View<PlayerState> = ({ controlsVisible, index, segment, paused, onPausedChange }) => {
  // The index of the slide on which the banner's time ran out; undefined while it may still show.
  const [overAt, setOverAt] = useState<number>();
  // Set while rendering, so React renders again before the outdated state is drawn. The test for
  // undefined keeps this from looping. With 3 stored, going to slide index 4 clears it, and the
  // banner gets its time again.
  if (overAt !== undefined && (controlsVisible || overAt !== index)) setOverAt(undefined);
  // Runs whenever the controls are hidden, even if there is no recording to offer.
  useCountdown(!controlsVisible, index, () => setOverAt(index));
  // The children are built even when `show` is false, hence the fallbacks for a missing segment.
  return (
    <Transition
      as="div"
      appear
      show={!controlsVisible && overAt === undefined && segment !== undefined && paused}
      visibility="none"
      className="fullscreen-narrative-banner-container"
      enter="transition ease-out duration-300"
      enterFrom="opacity-0 move-y-25"
      enterTo="opacity-100 move-y-0"
      leave="transition ease-in duration-200"
      leaveFrom="opacity-100"
      leaveTo="opacity-0"
    >
      <button type="button" className="fullscreen-narrative-banner" onClick={() => onPausedChange(false)}>
        <SvgIcon name="play" className="fullscreen-narrative-banner-icon" />
        <span className="fullscreen-narrative-banner-label">{t("player/play")}</span>
        <span className="fullscreen-narrative-banner-timestamp">{formatDuration(segment?.duration ?? 0)}</span>
      </button>
    </Transition>
  );
};

/** The phone's controls lie over the slide and leave by themselves. */
export const MobileChrome: View<PlayerState> = (state) => (
  <>
    {state.controlsVisible && <TouchLayer {...state} />}
    {state.narrativeBanner !== false && <NarrativeBanner {...state} />}
  </>
);

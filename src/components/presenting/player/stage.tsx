/*
 * Draws the current slide at the size that fits the player and handles touch on it. The stored
 * slide may first get automatic groups, is then prepared for the focus effect and the clip, and
 * goes to the layers with a backdrop. Swipes ask the player's state for the next or previous
 * slide, and taps show or hide the controls. The highlight lives in that state too; here it is
 * only read, and cleared when its block is gone.
 */
import { useFittedSize, useMouseIdle } from "components/kit/hooks";
import { SvgIcon } from "components/kit/icon/views";
import { SlideLayers } from "components/presenting/layers/views";
import { HighlightBackdrop } from "components/presenting/player/highlight";
import { useSwipeNavigation } from "components/presenting/player/hooks";
import { preparePlayerSlide } from "components/presenting/player/prepare";
import type { PlayerState } from "components/presenting/player/types";
import { classes } from "headless/attributes";
import { useEventCallback, useMergedRefs } from "headless/refs";
import { useWindow } from "headless/window";
import type { ResolvedSlide } from "model/types";
import { useCallback, useEffect, useMemo, useRef, useState } from "react";
import type { View } from "views";

const IDLE_MS = 3000;
const HINT_SIZE = 72;
/** px, until the stage is measured. */
const FIRST_WIDTH = 200;

/**
 * Progress runs below 0 on the way to the next slide and above 0 on the way back. The arrow sits
 * at the edge it points to and moves inwards as the swipe goes on.
 */
const SwipeHint: View<{ progress: number }> = ({ progress }) => {
  // Divided by the pinch zoom so that the arrow looks equally big at any zoom: at scale 2 it is 36
  // px, shown as 72.
  const size = HINT_SIZE / (useWindow().visualViewport?.scale ?? 1);
  // The root makes the arrow appear early: progress 0.25 gives 1.1 × 0.5 - 0.2 = 0.35, progress 1
  // gives 0.9. Below about 0.03 the result is negative, which CSS treats as 0.
  const style = {
    width: size,
    height: size,
    [progress > 0 ? "left" : "right"]: 20,
    opacity: 1.1 * Math.sqrt(Math.abs(progress)) - 0.2,
    transform: `translateY(-50%) translateX(${progress * size * 0.5}px)`,
  };
  return (
    <div className="player-v2--swipe-hint" style={style}>
      <SvgIcon name={progress > 0 ? "arrow-left" : "arrow-right"} style={{ transform: `scale(${size / 40})` }} />
    </div>
  );
};

/**
 * Only a type, so the module itself isn't loaded until the import() below runs.
 */
type Grouping = typeof import("components/presenting/player/auto-groups");

/**
 * Gives the slide back unchanged while disabled, while the module is loading and when loading
 * fails, so drawing never waits for it.
 */
function useAutoGroups(slide: ResolvedSlide | undefined, enabled: boolean): ResolvedSlide | undefined {
  const [grouping, setGrouping] = useState<Grouping>();
  useEffect(() => {
    // Without it, blocks come forward one by one.
    if (enabled) import("components/presenting/player/auto-groups").then(setGrouping, () => undefined);
  }, [enabled]);
  // Finding no groups counts as an empty list. The memo keeps the detection from running again
  // until the slide itself changes.
  return useMemo(
    () => (slide && enabled && grouping ? grouping.withAutoGroups(slide, grouping.detectGroups(slide) ?? []) : slide),
    [slide, enabled, grouping],
  );
}

function useDrawnSlide(state: PlayerState, stored: ResolvedSlide | undefined) {
  const { featureFlags, highlight, onHighlightChange, videoRef, paused, elapsed } = state;
  const focusEffect = featureFlags?.focusEffect ?? false;
  const slide = useAutoGroups(stored, focusEffect && featureFlags?.autoGrouping === true);
  // A boolean instead of the time itself: elapsed changes all through playback, but the memo below
  // only needs to run again when it leaves 0 or returns to it.
  const atStart = elapsed === 0;
  // A plain inline function would be new in every render and make the memo below useless.
  const onTogglePause = useEventCallback(() => state.onPausedChange(!paused, "button"));
  const drawn = useMemo(() => {
    const clip = { videoRef, paused, atStart, chromeless: focusEffect, onTogglePause };
    return slide && preparePlayerSlide(slide, { focusEffect, highlight, onHighlightChange, clip });
  }, [slide, focusEffect, highlight, onHighlightChange, videoRef, paused, atStart, onTogglePause]);
  // Undefined without a slide, which counts as nothing forward, so the effect clears the highlight
  // then too.
  const hasForward = drawn?.children.some((child) => child.highlight);
  useEffect(() => {
    // Somebody has deleted what was forward.
    if (highlight && !hasForward) onHighlightChange(undefined);
  }, [highlight, hasForward, onHighlightChange]);
  // A function that draws the layer, not the layer itself; it is handed on only with the focus
  // effect.
  const backdrop = useCallback(
    () => slide && <HighlightBackdrop slide={slide} highlight={highlight} onHighlightChange={onHighlightChange} />,
    [slide, highlight, onHighlightChange],
  );
  return { drawn, backgroundLayer: focusEffect ? backdrop : undefined };
}

/**
 * With both sizes or neither, the slide fits inside the box. With one, that one decides: a width
 * without a height gives "fit-width".
 */
function fitMode({ width, height }: PlayerState) {
  if ((width === undefined) === (height === undefined)) return "fit";
  return width === undefined ? "fit-height" : "fit-width";
}

/** The slide, fitted into the player, with the focus effect. With `touchLayer` a tap calls the phone's controls. */
export const Stage: View<PlayerState & { touchLayer: boolean }> = (state) => {
  const { documentId, slides, index, touchLayer } = state;
  const slide = slides[index];
  const element = useRef<HTMLDivElement>(null);
  const fitted = useFittedSize({ ratio: [16, 9], mode: fitMode(state) });
  const idle = useMouseIdle(element, { delay: IDLE_MS });
  const { progress, ...swipe } = useSwipeNavigation({
    next: () => state.next("chrome-next"),
    previous: () => state.previous("chrome-previous"),
    disabled: state.swipeDisabled,
  });
  // No arrow where the deck ends: on the last of 5 slides the index is 4, and 4 < 4 is false for a
  // swipe onwards. At rest, progress 0 fails both tests.
  const leadsOn = progress < 0 ? index < slides.length - 1 : progress > 0 && index > 0;

  // Some hooks are called within this JSX, so no early return may be put before it.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: for a finger; Escape brings the controls too
    <div
      ref={useMergedRefs<HTMLElement>(element, fitted.ref, swipe.ref)}
      className={classes("player-v2--stage", [
        state.height === undefined && "by-width",
        state.featureFlags?.focusEffect && "highlight-enabled",
        idle && "stage-idled",
        fitted.width === undefined && "unmeasured",
      ])}
      data-test-id="current-visible-slide"
      onClick={({ target, nativeEvent }) => {
        // A tablet may have no Escape to bring them back.
        const bringsBack = !state.controlsVisible && (nativeEvent as PointerEvent).pointerType === "touch";
        // With the touch layer a tap switches the controls either way; without it, a touch can
        // only bring hidden ones back. Taps inside an interactive block are left to that block.
        if ((touchLayer || bringsBack) && !(target as Element).closest(".block-interactive"))
          state.onControlsVisibleChange(!state.controlsVisible);
      }}
    >
      {leadsOn && <SwipeHint progress={progress} />}
      <SlideLayers
        {...useDrawnSlide(state, slide)}
        documentId={documentId}
        slides={slides}
        index={index}
        width={fitted.width || FIRST_WIDTH}
        currentKey={slide?.clip?.id}
        onSlideLinkClick={state.onSlideChange}
      />
    </div>
  );
};

/*
 * Draws the current slide with the live camera or a playing clip in the place of its clip block.
 * `staged` makes copies of the slides with that content, `useHighlight` prepares the current one
 * for pointing, and `SlideLayers` receives both. On the recorder screen the copies carry the
 * camera; on the others the current slide carries the playback. While the status is "starting", a
 * countdown lies on top and leads to `startRecording`.
 */
import { t } from "app/media/clip/texts";
import { usePlayedClip } from "components/media/clip/hooks";
import { isBlocked } from "components/media/clip/navigation";
import { useTakePlayback } from "components/media/clip/playback";
import { startRecording } from "components/media/clip/recorder";
import { type Screen, useStudio, useStudioState } from "components/media/clip/studio";
import { SlideLayers } from "components/presenting/layers/views";
import { HighlightBackdrop } from "components/presenting/player/highlight";
import { preparePlayerSlide } from "components/presenting/player/prepare";
import { usePresenter } from "components/presenting/studio/navigation";
import { SlideModule } from "components/presenting/studio/slide-modules";
import type { ClipMarks, Highlight } from "components/slides/block/types";
import { classes } from "headless/attributes";
import { SECOND } from "lib/time";
import { makeBlock } from "model/block/make";
import type { ResolvedBlock, ResolvedSlide } from "model/types";
import { useCallback, useEffect, useMemo, useState } from "react";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Has to run down to 1 without a gap: its length is the first count, and the digit equal to the
 * count is marked as current.
 */
const COUNTS = [3, 2, 1];
/** The same on every slide, so that the video element stays when the slide changes. */
const CAMERA_ID = "studio-camera";
/**
 * Goes onto slides that have no clip block of their own.
 */
const defaultCamera = makeBlock(CAMERA_ID, { type: "clip" });

/** With a place for the camera's picture, and without sound that would get into the recording. */
function staged(slide: ResolvedSlide, marks: ClipMarks): ResolvedSlide {
  // The slide's own clip and poster are emptied before `marks` is spread, so the camera or
  // playback takes their place. With empty marks the block stays as an empty place. Blocks of
  // other types pass unchanged, apart from videos, which are muted.
  const stage = (block: ResolvedBlock): ResolvedBlock => {
    if (block.type === "video") return { ...block, muted: true };
    return block.type === "clip"
      ? { ...block, id: CAMERA_ID, clip: undefined, posterFrame: undefined, ...marks }
      : block;
  };
  const hasCamera = slide.children.some((child) => child.kind === "block" && child.type === "clip");
  // The added block comes last among the children.
  const children = hasCamera ? slide.children : [...slide.children, defaultCamera];
  return {
    ...slide,
    children: children.map((child) =>
      child.kind === "group" ? { ...child, children: child.children.map(stage) } : stage(child),
    ),
  };
}

const Countdown: View = () => {
  const studio = useStudio();
  const [count, setCount] = useState(COUNTS.length);
  useEffect(() => {
    // Each count sets a timer of its own: 3 at once, 2 after one second, 1 after two, and the
    // recording starts after three. When a click starts it earlier or the countdown is stopped,
    // the view unmounts and the cleanup clears the timer, so no late start follows.
    const timer = setTimeout(() => (count > 1 ? setCount(count - 1) : startRecording(studio)), SECOND);
    return () => clearTimeout(timer);
  }, [studio, count]);
  return (
    <button
      type="button"
      className="recording-countdown"
      aria-label={t("studio/start-now")}
      onClick={() => startRecording(studio)}
    >
      {COUNTS.map((digit) => (
        <span key={digit} className={classes("recording-countdown--digit", digit === count && "current")}>
          {digit}
        </span>
      ))}
    </button>
  );
};

/** The presenter points at a block as in the player. */
function useHighlight(slide: ResolvedSlide) {
  const studio = useStudio();
  const focusEffect = useSub("feature-flags/enabled", "focus-effect");
  const highlight = useStudioState((state) => state.highlight);
  // Keeps its identity while the studio stays the same; otherwise the two memoized values below
  // would be made anew with every drawing.
  const onHighlightChange = useCallback((next?: Highlight) => studio.change({ highlight: next }), [studio]);
  // With the feature off the slide passes through untouched, and there is no backdrop either.
  const drawn = useMemo(
    () => (focusEffect ? preparePlayerSlide(slide, { focusEffect, highlight, onHighlightChange }) : slide),
    [slide, focusEffect, highlight, onHighlightChange],
  );
  const backdrop = useCallback(
    () => <HighlightBackdrop slide={slide} highlight={highlight} onHighlightChange={onHighlightChange} />,
    [slide, highlight, onHighlightChange],
  );
  return { drawn, backgroundLayer: focusEffect ? backdrop : undefined };
}

/** The slide with the camera's picture or the clip, its highlight and the countdown. */
export const StudioStage: View<{ screen: Screen }> = ({ screen }) => {
  const { documentId, slides, slide, index, goToSlide } = usePresenter();
  const status = useStudioState((state) => state.status);
  const { stream, loaded } = useStudioState((state) => state.media);
  // Used twice below: as a class for the look, and in the click handler, which then goes nowhere.
  // Links rest in a review, while the studio is blocked and while recording runs, but a paused
  // recording alone doesn't turn them off.
  const linksOff = useStudioState((state) => screen === "review" || isBlocked(state) || state.status === "started");
  const clip = usePlayedClip();
  // Without a clip there is no playback object, which is how the recorder screen comes to show the
  // camera even on a slide that has a clip.
  const playback = useTakePlayback(screen === "recorder" ? undefined : clip, slide.id);
  // The neighbours show the camera too, out of sight: going on to one draws nothing anew.
  const live = screen === "recorder" && (stream || !loaded);
  // While the devices are still loading, `live` holds without a stream. If loading ends without
  // one, the marks are empty. The copies depend on slides and stream but not on the index, so
  // changing slides reuses them.
  const layers = useMemo(
    () => slides.map((one) => staged(one, live ? { live: { stream } } : {})),
    [slides, live, stream],
  );
  // Only the current slide gets the playback, staged from the original slide; its neighbours keep
  // their copies without it. If `layers` has nothing at this index, the slide is drawn as it is.
  const current = useMemo(
    () => (playback ? staged(slide, { playback }) : (layers[index] ?? slide)),
    [slide, playback, layers, index],
  );
  const highlighting = useHighlight(current);

  return (
    <SlideModule module="current-slide">
      {(width) => (
        <div
          className={classes("recording-stage", `recording-${status}`, [
            linksOff && "slide-links-off",
            highlighting.backgroundLayer && "highlight-enabled transition-blocks",
          ])}
        >
          <SlideLayers
            {...highlighting}
            documentId={documentId}
            slides={layers}
            index={index}
            width={width}
            currentKey={playback?.clip.id}
            onSlideLinkClick={(slideId) => linksOff || goToSlide(slideId)}
          />
          {status === "starting" && <Countdown />}
        </div>
      )}
    </SlideModule>
  );
};

/*
 * Draws the deck as a line of dashes, one for each slide, as wide as its share of the playing
 * time. The current slide becomes a scrubber when it has a recording; the other dashes are buttons
 * that go to their slide. Both show a preview on hover, which the line holds back by a class until
 * the pointer has stayed a moment. The measured width of the line sets the size of the previews
 * and how close the dashes stand.
 */
import { recordedTime, slideSegment } from "app/media/clip/core";
import { t } from "app/presenting/texts";
import { useFittedSize } from "components/kit/hooks";
import type { PlayerState } from "components/presenting/player/types";
import { SlidePreview } from "components/slides/slide/views";
import { classes } from "headless/attributes";
import { FloatingContent } from "headless/floating";
import { HoverPopover } from "headless/hover-popover";
import { Scrubber, SliderThumb, SliderTrack } from "headless/slider";
import { useWindow } from "headless/window";
import { formatDuration } from "lib/time";
import type { ResolvedSlide } from "model/types";
import { memo, useEffect, useState } from "react";
import type { View } from "views";

/** ms that a slide without a clip counts for. */
const PLAIN_WEIGHT = 6000;
/** px for each slide, up to which the dashes touch. */
const DENSE = 24;
/**
 * How long the pointer must stay on the line before previews show.
 */
const HOVER_DELAY_MS = 200;
const placing = { delta: 8, overflowDelta: 8, strategy: "adjust-xy" } as const;

interface DashProps extends Pick<PlayerState, "documentId" | "slides"> {
  readonly slide: ResolvedSlide;
  /** px */
  readonly previewWidth?: number;
}

/**
 * Used as flex value, so only the ratio counts: a recording of 12000 ms gets a dash twice as wide
 * as a slide without one. With `||` a duration of 0 counts as plain too, else its dash would have
 * no share of the width.
 */
const weightOf = (slide: ResolvedSlide) => slideSegment(slide)?.duration || PLAIN_WEIGHT;

/**
 * No picture until the line is measured, and no time for a slide without a recording. The offset
 * is the place within the slide, 0 for all but the scrubbed one.
 */
const Preview: View<DashProps & { offset?: number }> = ({ documentId, slides, slide, previewWidth, offset = 0 }) => (
  <>
    {previewWidth && <SlidePreview slide={slide} width={previewWidth} documentId={documentId} preview disableClick />}
    {slideSegment(slide) && <time>{formatDuration(recordedTime(slides, slide.id) + offset)}</time>}
  </>
);

type PlainProps = DashProps &
  Pick<PlayerState, "onSlideChange"> & { number: number; selected: boolean; visited: boolean };

/**
 * Playback changes elapsed again and again, and that isn't among these props, so the memo spares
 * all these dashes. It works only while the props stay the same values, onSlideChange among them.
 */
const TimelineDash = memo(({ number, selected, visited, onSlideChange, ...dash }: PlainProps) => (
  <HoverPopover
    {...placing}
    as="button"
    // The arrows reach every slide; hundreds of tab stops would only stand before the controls.
    tabIndex={-1}
    className={classes("dash", selected && "selected")}
    style={{ flex: weightOf(dash.slide) }}
    aria-label={t("player/slide", { number })}
    onClick={() => onSlideChange(dash.slide.id, "slideline")}
  >
    <span className={classes("dash-line", visited && "visited")} />
    <FloatingContent className="dash-preview" unmount>
      <Preview {...dash} />
    </FloatingContent>
  </HoverPopover>
));

/**
 * The thumb follows the pointer while it hovers: 3000 ms on a slide of 12000 stands at 25%. The
 * preview's time uses `??`, so hovering at 0 shows the start and not the current position.
 */
const ScrubDash: View<DashProps & Pick<PlayerState, "elapsed" | "seek">> = ({ elapsed, seek, ...dash }) => (
  <Scrubber
    {...placing}
    className="dash selected"
    style={{ flex: weightOf(dash.slide) }}
    aria-label={t("player/position")}
    time={elapsed}
    step={100}
    duration={slideSegment(dash.slide)?.duration ?? 0}
    onChange={seek}
    // With the focus it would keep the arrows, which the presenter needs for the slides.
    onPointerUp={({ currentTarget }) => currentTarget.blur()}
  >
    {({ value, percent, hoverValue }) => (
      <>
        <SliderTrack className="dash-line scrub">
          <div className="dash-progress" style={{ width: `${percent}%` }} />
        </SliderTrack>
        {hoverValue === undefined ? (
          <SliderThumb className="dash-hover-thumb resting" />
        ) : (
          <div className="dash-hover-thumb" style={{ left: `${(hoverValue * 100) / weightOf(dash.slide)}%` }} />
        )}
        <FloatingContent className="dash-preview" unmount>
          <Preview {...dash} offset={hoverValue ?? value} />
        </FloatingContent>
      </>
    )}
  </Scrubber>
);

/** Whether the pointer has been there for a moment. */
function useDwelling() {
  const view = useWindow();
  const [hover, setHover] = useState<"none" | "entering" | "shown">("none");
  // Leaving before the 200 ms are over changes the state to "none", and the cleanup stops the
  // timer, so a pointer that only passes by opens nothing.
  useEffect(() => {
    if (hover !== "entering") return;
    const timer = view.setTimeout(() => setHover("shown"), HOVER_DELAY_MS);
    return () => view.clearTimeout(timer);
  }, [hover, view]);
  // These events fire for the line as a whole, not again for each dash, so moving along it keeps
  // the previews shown.
  const handlers = { onPointerEnter: () => setHover("entering"), onPointerLeave: () => setHover("none") };
  return [hover === "shown", handlers] as const;
}

export const Timeline: View<PlayerState> = ({ documentId, slides, index, segment, elapsed, seek, onSlideChange }) => {
  const { ref, width } = useFittedSize();
  const [showPreview, handlers] = useDwelling();
  // A line of 660 px gives previews of 200. Without a width this stays undefined, and the previews
  // leave the picture out.
  const shared = { documentId, slides, previewWidth: width && Math.round(width / 3.3) };
  // 25 slides on 600 px have 24 each and count as dense, 24 slides have 25 and don't. The current
  // slide counts as visited. It changes to another component when it becomes a scrubber, so its
  // dash is mounted anew then.
  return (
    <div
      {...handlers}
      ref={ref}
      className={classes("player-slideline-new player-slideline-v2-new", [
        width !== undefined && width / slides.length <= DENSE && "dense",
        !showPreview && "hide-preview",
      ])}
    >
      {slides.map((slide, place) =>
        place === index && segment ? (
          <ScrubDash key={`timeline-dash-${slide.id}`} {...shared} slide={slide} elapsed={elapsed} seek={seek} />
        ) : (
          <TimelineDash
            key={`hover-dash-${slide.id}`}
            {...shared}
            slide={slide}
            number={place + 1}
            selected={place === index}
            visited={place <= index}
            onSlideChange={onSlideChange}
          />
        ),
      )}
    </div>
  );
};

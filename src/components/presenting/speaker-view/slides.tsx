/*
 * Draws the deck as thumbnails in two arrangements: a row that scrolls to the current slide, and a
 * grid in a dialog. Both render the same Thumbnails list, which takes slides and index from
 * usePresenter and works out number and standing for each slide. A click calls goToSlide with the
 * name of the arrangement as its source; the new index comes back through the context and moves
 * the highlight and the row.
 */
import { t } from "app/presenting/texts";
import { Button, IconButton } from "components/kit/controls/button/views";
import { useEventCallback } from "components/kit/hooks";
import { SvgIcon } from "components/kit/icon/views";
import { type Presenter, usePresenter } from "components/presenting/studio/navigation";
import { SlideThumbnail } from "components/slides/slide/views";
import { classes } from "headless/attributes";
import { Dialog } from "headless/dialog";
import { useWindow } from "headless/window";
import { scrollHorizontally } from "lib/dom";
import type { ResolvedSlide, SlideId } from "model/types";
import { memo, useDeferredValue, useLayoutEffect, useRef, useState, type WheelEvent } from "react";
import type { Ref, Style, View } from "views";

const ROW_WIDTH = 160;
const ROW_SPACING = 12;
/**
 * From the left edge of one thumbnail to that of the next: 160 + 12 = 172 px. The row's width and
 * its scroll target both rest on it.
 */
const ROW_STEP = ROW_WIDTH + ROW_SPACING;
const GRID_WIDTH = 192;
const SCROLL_MS = 300;
/** As many as lie on each side of the current one. */
const IN_SIGHT = 6;

interface ThumbnailProps extends Pick<Presenter, "documentId"> {
  readonly slide: ResolvedSlide;
  readonly number: number;
  /**
   * Absent for the slides after the current one.
   */
  readonly standing?: "before" | "selected";
  readonly width: number;
  readonly scrollRoot: string;
  readonly drawnAhead?: boolean;
  readonly tabIndex?: number;
  readonly ref?: Ref<HTMLButtonElement>;
  readonly onPick: (slideId: SlideId) => void;
}

/**
 * Memoised, so that a turn of the slide redraws only the thumbnails whose props have changed. This
 * needs `onPick` and `slide` to keep their identity between renders.
 */
const Thumbnail = memo(({ number, standing, tabIndex, ref, onPick, ...picture }: ThumbnailProps) => (
  <button
    ref={ref}
    type="button"
    tabIndex={tabIndex}
    className={classes("slide-thumbnail", standing)}
    aria-label={t("player/slide", { number })}
    aria-current={standing === "selected"}
    onClick={() => onPick(picture.slide.id)}
  >
    <SlideThumbnail {...picture} delay={0} />
    <span className="slide-thumbnail-number">{number}</span>
  </button>
));

type ThumbnailsProps = Pick<ThumbnailProps, "width" | "scrollRoot" | "tabIndex" | "onPick"> & {
  readonly currentRef?: Ref<HTMLButtonElement>;
  /**
   * `place` counts from 0, unlike `number`.
   */
  readonly isDrawnAhead?: (place: number) => boolean;
};

const Thumbnails: View<ThumbnailsProps> = ({ currentRef, isDrawnAhead, ...props }) => {
  const { documentId, slides, index } = usePresenter();
  // SlideGrid and SlideRow pass a new function on each render. This wrapper goes to the memoised
  // thumbnails instead, and overrides the one in `props`.
  const onPick = useEventCallback(props.onPick);
  return slides.map((slide, place) => (
    <Thumbnail
      {...props}
      key={slide.id}
      ref={place === index ? currentRef : undefined}
      documentId={documentId}
      slide={slide}
      number={place + 1}
      drawnAhead={isDrawnAhead?.(place)}
      standing={place === index ? "selected" : place < index ? "before" : undefined}
      onPick={onPick}
    />
  ));
};

/**
 * Turns a mainly vertical wheel into sideways scrolling and leaves a mainly horizontal gesture to
 * the browser: deltaX 3 with deltaY 10 is converted, 10 with 3 is not.
 */
function turnWheel(event: WheelEvent): void {
  if (event.deltaX === 0 || Math.abs(event.deltaY) > Math.abs(event.deltaX))
    scrollHorizontally(event.currentTarget, event);
}

/** A jump is quicker than the thumbnails around its goal: those at both ends, where keys lead, are drawn before it. */
function useDrawnAhead(): (place: number) => boolean {
  const { slides, index } = usePresenter();
  // After a jump the first render still has the old goal, so the thumbnails around the new one
  // don't hold up the change of slide; a deferred render follows with the new goal.
  const goal = useDeferredValue<number | undefined>(index, undefined);
  if (goal === undefined) return () => false;
  // With 40 slides and goal 20, the places 0 to 6, 14 to 26 and 33 to 39 are drawn ahead.
  return (place) => [0, goal, slides.length - 1].some((middle) => Math.abs(place - middle) <= IN_SIGHT);
}

/** Keeps the current slide in the middle. */
export const SlideRow: View = () => {
  const { slides, index, goToSlide } = usePresenter();
  const isDrawnAhead = useDrawnAhead();
  const view = useWindow();
  const scroller = useRef<HTMLDivElement>(null);

  useLayoutEffect(() => {
    const row = scroller.current;
    if (!row) return;
    // Starts from where the row stands now, be it halfway through an earlier scroll or moved by
    // the wheel, so that it doesn't jump. Index 3 leads to 3 × 172 = 516 px.
    const [from, to, start] = [row.scrollLeft, index * ROW_STEP, view.performance.now()];
    // Frames come from the window that shows the row. The opening page, whose code this is, may be
    // hidden, and a hidden page gets no animation frames.
    let frame = view.requestAnimationFrame(function step() {
      // The cap at 1 makes the last frame land exactly on `to`.
      const share = Math.min(1, (view.performance.now() - start) / SCROLL_MS);
      // Fast at first, then slowing down: after half the time the row has gone 1 - 0.5³ = 87.5% of
      // the way.
      row.scrollLeft = from + (to - from) * (1 - (1 - share) ** 3);
      if (share < 1) frame = view.requestAnimationFrame(step);
    });
    // Otherwise a quick second turn would leave two scrolls writing to the same row.
    return () => view.cancelAnimationFrame(frame);
  }, [index, view]);

  // One step of extra width for each slide after the first: with 10 slides, a scroller as wide as
  // the window can go 9 × 172 = 1548 px, just the target of the last slide.
  const style: Style = { gap: ROW_SPACING, width: `calc(100vw + ${ROW_STEP * (slides.length - 1)}px)` };
  return (
    <div ref={scroller} className="slide-row" onWheel={turnWheel}>
      <div className="slide-row--inner" data-test-id="speaker-view-v2--module--slide-row" style={style}>
        <Thumbnails
          width={ROW_WIDTH}
          scrollRoot=".slide-row"
          isDrawnAhead={isDrawnAhead}
          tabIndex={-1}
          onPick={(id) => goToSlide(id, "slide-row")}
        />
      </div>
    </div>
  );
};

/** With its button. */
export const SlideGrid: View = () => {
  const { goToSlide } = usePresenter();
  const [open, setOpen] = useState(false);
  // The current slide's button in the grid: it gets the focus when the dialog opens and is then
  // scrolled to the middle.
  const current = useRef<HTMLButtonElement>(null);
  const close = () => setOpen(false);

  function pick(slideId: SlideId): void {
    goToSlide(slideId, "slide-grid");
    close();
  }

  return (
    <>
      <Button className={["transparent has-icon", open && "selected"]} onClick={() => setOpen(!open)}>
        <SvgIcon name="view-grid-default" />
        {t("speaker/all-slides")}
      </Button>
      <Dialog
        open={open}
        className="slide-grid"
        data-theme="pro"
        aria-label={t("speaker/all-slides")}
        defaultFocus={current}
        onClose={close}
        onOpened={() => current.current?.scrollIntoView({ block: "center" })}
      >
        <IconButton name="revoke" className="slide-grid-close-button" aria-label={t("common/close")} onClick={close} />
        <div className="slide-grid-container">
          <div className="slide-grid-slides">
            <Thumbnails width={GRID_WIDTH} scrollRoot=".slide-grid-container" currentRef={current} onPick={pick} />
          </div>
        </div>
      </Dialog>
    </>
  );
};

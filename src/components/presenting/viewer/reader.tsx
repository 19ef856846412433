/*
 * Lays out the reading view: the current slide, fitted to the room there is, and below it a footer
 * for sidebar, paging and comments. Clicks, keys, swipes and arrow buttons all go to the paging
 * module; the position isn't held here but comes in as `index`. Whether sidebar and comments are
 * open is kept in the store, where the buttons read it and dispatch the opposite.
 */
import { t } from "app/presenting/texts";
import { useAlertsHeight } from "components/frame/alerts/views";
import { IconButton } from "components/kit/controls/button/views";
import { CountBadge } from "components/kit/display/badge/views";
import { useFittedSize } from "components/kit/hooks";
import { SlideCounter, SlideLayers } from "components/presenting/layers/views";
import {
  goToSlide,
  next,
  pageByClick,
  playClip,
  previous,
  type ReaderProps,
  usePagingKeys,
  usePagingSwipes,
} from "components/presenting/viewer/paging";
import { useMergedRefs } from "headless/refs";
import type { MouseEvent } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * An icon button shows no text, so one label serves both as its tooltip and as the name a screen
 * reader says.
 */
const named = (label: string) => ({ title: label, "aria-label": label });

/**
 * While the comments are open, a press closes them on every kind of window. While they are closed,
 * it sends "comments/open", except on a phone: there it is ["reader/set-comments-open", true],
 * which only sets the flag.
 */
const CommentsButton: View<{ count: number }> = ({ count }) => {
  const open = useSub("viewer/comments-open");
  // With the caret in its field, as what is typed next would turn the slides. A phone's keyboard would cover the rest.
  const opensToWrite = useSub("window/size-class") !== "phone";
  return (
    <>
      <CountBadge count={count} max={9} className={["reader-comments-btn-badge", open && "colors-inverted"]} />
      <IconButton
        {...named(t("player/comments"))}
        name={open ? "comments-bubble-active" : "comments-bubble"}
        className={[open && "active"]}
        testId="reader-toggle-comments-btn"
        aria-pressed={open}
        onClick={() => dispatch(!open && opensToWrite ? ["comments/open"] : ["reader/set-comments-open", !open])}
      />
    </>
  );
};

const ReaderControls: View<ReaderProps> = ({ slides, index }) => {
  const sidebarOpen = useSub("viewer/sidebar-open");
  // Undefined and 0 differ: without a count the comments button is left out, with 0 it is there.
  // Its `div` is rendered either way, so the footer keeps three groups.
  const commentCount = useSub("viewer/comment-count");
  return (
    <footer ref={useAlertsHeight()} className="reader-controls">
      <div>
        <IconButton
          {...named(t("viewer/toggle-sidebar"))}
          name={sidebarOpen ? "sidebar-toggle-active" : "sidebar-toggle"}
          className={[sidebarOpen && "active"]}
          testId="reader-toggle-sidebar-btn"
          aria-pressed={sidebarOpen}
          onClick={() => dispatch(["viewer/set-sidebar-open", !sidebarOpen])}
        />
      </div>
      <div>
        <IconButton
          {...named(t("player/previous"))}
          name="arrow-left"
          className="slide-prev"
          testId="reader-slide-prev-btn"
          onClick={previous}
        />
        <SlideCounter index={index} total={slides.length} testId="reader-slide-current" />
        <IconButton
          {...named(t("player/next"))}
          name="arrow-right"
          className="slide-next"
          testId="reader-slide-next-btn"
          onClick={next}
        />
      </div>
      <div>{commentCount !== undefined && <CommentsButton count={commentCount} />}</div>
    </footer>
  );
};

/**
 * On a right click, which pages back. Without preventDefault the browser's own menu would open
 * over the slide as well.
 */
function goBack(event: MouseEvent): void {
  event.preventDefault();
  previous();
}

/** The slide with the neighbours laid out behind it, and the controls. */
export const Reader: View<ReaderProps> = (props) => {
  // The container is rendered even while `width` is missing or 0, because the ref for measuring
  // hangs on it; the slide waits until there is a width. The swipes need the same element, hence
  // the merged refs.
  const { ref, width } = useFittedSize({ ratio: [16, 9] });
  // On a tablet, or a phone held sideways.
  const swipes = usePagingSwipes(props);
  usePagingKeys(props.slides);
  return (
    <main className="reader">
      <div ref={useMergedRefs<HTMLElement>(ref, swipes.ref)} className="reader-slides">
        {width ? (
          // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: the arrows and the buttons below page too
          <div className="reader-slide" onClick={pageByClick} onContextMenu={goBack}>
            <SlideLayers {...props} width={width} onSlideLinkClick={goToSlide} onPlayClip={playClip} />
          </div>
        ) : null}
      </div>
      <ReaderControls {...props} />
    </main>
  );
};

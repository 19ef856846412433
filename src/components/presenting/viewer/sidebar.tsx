/*
 * Shows the slides as a column of thumbnails, rendering just the rows in view and a few around
 * them. The virtual list gives each row its offset, a click hands the slide's id to the paging
 * module, and a changed `index` scrolls the list to the current slide. Scroll positions are kept
 * outside the component, so they survive its unmounting.
 */
import { t } from "app/presenting/texts";
import { lazyView } from "components/frame/page/pieces";
import { useVirtualList } from "components/kit/hooks";
import { goToSlide, type ReaderProps } from "components/presenting/viewer/paging";
import { SlidePreview } from "components/slides/slide/views";
import { classes } from "headless/attributes";
import type { DocumentId } from "model/types";
import { useEffect, useRef } from "react";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * In px. The list is laid out from this number and not from the rendered rows, so the styles have
 * to agree with it: three rows take up 270.
 */
const ROW_HEIGHT = 90;
const THUMBNAIL_WIDTH = 128;

/**
 * Rendered for members only. Until its code has arrived, the row shows nothing in its place.
 */
const SlideMarks = lazyView(
  async () => (await import("components/presenting/viewer/slide-marks")).SlideMarks,
  () => null,
);

/** px, by document, for as long as the window lives. */
const savedScroll = new Map<DocumentId, number>();

/** Opens where it was last scrolled to, else at the current slide, and follows that from then on. */
export const ViewerSidebar: View<ReaderProps> = ({ documentId, slides, index }) => {
  const list = useVirtualList({ itemCount: slides.length, itemSize: ROW_HEIGHT, overscan: 2 });
  const { scrollTo, scrollToItem } = list;
  // Compared with false on purpose: without a current workspace `guest` is undefined, and that
  // must not pass for a member.
  const isMember = useSub("workspace/current")?.guest === false;
  // A ref keeps its first value, so what onScroll saves later on doesn't change where this mount
  // starts.
  const toRestore = useRef(savedScroll.get(documentId));
  useEffect(() => {
    // The first run goes to the saved offset, if there is one, and clears it; from then on each
    // new `index` scrolls to its slide. The check is for undefined because 0, the very top, is a
    // saved offset too.
    if (toRestore.current === undefined) scrollToItem({ index });
    else scrollTo(toRestore.current);
    toRestore.current = undefined;
  }, [index, scrollTo, scrollToItem]);

  return (
    <nav
      ref={list.outerRef}
      className="viewer-sidebar"
      aria-label={t("player/slides")}
      onScroll={({ currentTarget }) => savedScroll.set(documentId, currentTarget.scrollTop)}
    >
      <div ref={list.innerRef}>
        {list.items.map(({ index: place, start }) => {
          // A place without a slide gives undefined, and the row is then skipped.
          const slide = slides[place];
          return (
            slide && (
              <button
                key={slide.id}
                type="button"
                className={classes("viewer-sidebar-slide", place === index && "current")}
                style={{ top: start }}
                aria-label={t("player/slide", { number: place + 1 })}
                aria-current={place === index}
                onClick={() => goToSlide(slide.id)}
              >
                <span>{place + 1}</span>
                <SlidePreview slide={slide} width={THUMBNAIL_WIDTH} documentId={documentId} preview disableClick />
                {isMember && <SlideMarks slideId={slide.id} />}
              </button>
            )
          );
        })}
      </div>
    </nav>
  );
};

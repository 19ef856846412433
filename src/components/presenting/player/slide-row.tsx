/*
 * Draws the row of thumbnails from which a slide can be picked on a phone. The virtual list says
 * which places to draw and where each starts, and the row is scrolled to put the current slide in
 * the middle. A tap only calls onSlideChange; the new index comes back through the props and moves
 * the mark.
 */
import { t } from "app/presenting/texts";
import { useVirtualList } from "components/kit/hooks";
import { observeSize } from "components/kit/hooks/size";
import type { PlayerState } from "components/presenting/player/types";
import { SlidePreview } from "components/slides/slide/views";
import { classes } from "headless/attributes";
import { useElementEffect } from "headless/refs";
import { useCallback } from "react";
import type { View } from "views";

const THUMBNAIL_WIDTH = 120;
/**
 * px that the list counts for each slide, 10 more than the thumbnail's width.
 */
const ITEM_SIZE = 130;

export const MobileSlideRow: View<PlayerState> = ({ documentId, slides, index, onSlideChange }) => {
  const list = useVirtualList({ itemCount: slides.length, itemSize: ITEM_SIZE, horizontal: true, overscan: 5 });
  // Taken out of the list so that the callback below depends on scrollToItem alone and stays the
  // same function until that or the index changes.
  const { outerRef, scrollToItem } = list;
  // Again when the phone is turned: sideways all of them may have had room.
  useElementEffect(
    outerRef,
    useCallback(
      (row: HTMLElement) => observeSize(row, () => scrollToItem({ index, align: "center" })),
      [index, scrollToItem],
    ),
  );
  return (
    <div ref={outerRef} className="player-v2--mobile-chrome--slide-row">
      <div ref={list.innerRef} className="player-v2--mobile-chrome--slide-row--inner">
        {list.items.map(({ index: place, start }) => {
          // The place counts in the whole deck, not among the drawn items, so it can be compared
          // with the index. A place beyond the deck gives undefined and draws nothing.
          const slide = slides[place];
          return (
            slide && (
              <button
                key={slide.id}
                type="button"
                className={classes(
                  "player-v2--mobile-chrome--slide-row--slide",
                  place === index && "slide-row--slide-selected",
                )}
                style={{ left: start }}
                aria-label={t("player/slide", { number: place + 1 })}
                onClick={() => onSlideChange(slide.id)}
              >
                <SlidePreview slide={slide} width={THUMBNAIL_WIDTH} documentId={documentId} preview disableClick />
              </button>
            )
          );
        })}
      </div>
    </div>
  );
};

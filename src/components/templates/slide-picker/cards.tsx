/*
 * Draws slides as cards that are put into the document by a click or a drag. A click dispatches
 * the insertion here; a drag is left to cardDrag, which notes the pressed slide in the store, from
 * where the card learns that it is the one being dragged. The same list serves template slides and
 * layouts, told apart by the templateId, and LoadingCards has its shape without any slides.
 */
import type { PickedSlide } from "app/templates/slide-picker/core";
import { dragHandlerProps } from "components/kit/dragging/recognizer/dom";
import { Tooltip } from "components/kit/overlays/popover/views";
import { LazySlidePicture } from "components/templates/picture";
import { cardDrag } from "components/templates/slide-picker/drag";
import { leaveKeyboardNavigation, useScrollRoot } from "components/templates/slide-picker/frame";
import { t } from "components/templates/texts";
import { classes } from "headless/attributes";
import { isPointerClick } from "lib/dom";
import type { DocumentId, ResolvedSlide } from "model/types";
import { type MouseEvent, useRef } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const HINT = { distance: -38, delay: 90, appendTo: "parent", arrow: false } as const;

const SlideCard: View<PickedSlide & { title?: string }> = ({ title, ...picked }) => {
  const { slide, index, templateId } = picked;
  // Read through a function when a drag starts, since during the first draw the button doesn't
  // exist yet.
  const button = useRef<HTMLButtonElement>(null);
  const isDragged = useSub("slide-picker/state").pressedSlide?.slide.id === slide.id;
  // Only a first slide without children counts as the empty one. A blank slide further down gets a
  // numbered label and no hint.
  const isEmpty = index === 0 && slide.children.length === 0;

  // The event's detail is 0 for the keyboard and 1 for a first click, so both go on; the second
  // click of a double click has 2 and is dropped.
  function insert(event: MouseEvent): void {
    // The picker is still there for the second half of a double click.
    if (event.detail > 1) return;
    const tracking = { via: isPointerClick(event) ? "click" : "keyboard", source: "slide-picker" } as const;
    // The index is left undefined, as for a drop on the canvas: the slide goes after the current
    // one.
    dispatch(["slide-picker/insert-slide", picked, undefined, tracking]);
  }

  // Preventing the default of mousedown keeps a press from moving the focus to the card. Pointer
  // moves count only with a real distance, because a browser can also send one when the content
  // scrolls under a resting pointer, and that must not end keyboard navigation.
  return (
    <div className={classes("slide-card-item", isDragged && "dragging")}>
      <Tooltip {...HINT} label={t("slides/new-slide")} shortcut="Shift N" disabled={!isEmpty || isDragged}>
        <button
          ref={button}
          id={`card-${slide.id}`}
          type="button"
          className="slide-card"
          data-idx={index}
          data-test-id={slide.id}
          aria-label={title ?? (isEmpty ? t("slides/empty") : t("details/slide", { number: index }))}
          onMouseDown={(event) => event.preventDefault()}
          onPointerMove={({ movementX, movementY }) => (movementX || movementY) && leaveKeyboardNavigation()}
          {...dragHandlerProps(
            cardDrag(() => button.current, picked),
            { onClick: insert },
          )}
        >
          <LazySlidePicture slide={slide} scope={templateId} root={useScrollRoot()} />
        </button>
      </Tooltip>
      {title && (
        <label className="slide-card-title truncate" htmlFor={`card-${slide.id}`}>
          {title}
        </label>
      )}
    </div>
  );
};

/** Without a template they are layouts, and have names. */
export const SlideCardList: View<{ slides: readonly ResolvedSlide[]; templateId?: DocumentId }> = ({
  slides,
  templateId,
}) => (
  <div className="slide-card-list" data-test-id="droppable-slide-picker">
    {slides.map((slide, index) => (
      <SlideCard key={slide.id} {...{ slide, index, templateId }} title={templateId ? undefined : slide.layout?.name} />
    ))}
  </div>
);

/**
 * A fixed row of nine that never changes its order, so the place can serve as the key.
 */
const PLACES = Array.from({ length: 9 }, (_, place) => place);

export const LoadingCards: View = () => (
  <div className="slide-card-list" role="progressbar" aria-label={t("kit/loading")}>
    {PLACES.map((place) => (
      <div key={place} className="slide-card placeholder" />
    ))}
  </div>
);

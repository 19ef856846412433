/*
 * Plays through a template's slides: one large picture that cross-fades, two arrows, and a strip
 * of thumbnails. A single index in state decides which slide is large and which thumbnail is
 * selected. Arrows, thumbnails and keys all end in `show`, which moves the index, the focus and
 * the scroll position together and reports the view. Keys are caught on the document, so they work
 * wherever the focus is.
 */
import type { LoadedTemplate } from "app/templates/core";
import { IconButton } from "components/kit/controls/button/views";
import { Transition } from "components/kit/layout/transition/views";
import { LazySlidePicture, SlidePicture } from "components/templates/picture";
import { columnCount, steppedIndex } from "components/templates/steps";
import { t } from "components/templates/texts";
import { classes } from "headless/attributes";
import { listen } from "headless/listen";
import { useEventCallback } from "headless/refs";
import { useWindow } from "headless/window";
import { useEffect, useRef, useState } from "react";
import { dispatch } from "store/events";
import { readSub } from "store/subs";
import type { View } from "views";

const FADE_MS = 300;

/**
 * Tells whether a key press belongs to something else: a shortcut with a modifier, a handler that
 * came first, a form field, or an open popover.
 */
function isOthersKey({ altKey, ctrlKey, metaKey, shiftKey, defaultPrevented, target }: KeyboardEvent): boolean {
  // The target can be the document itself, which has no `matches`. The optional call then gives
  // undefined, which counts as not typing.
  const isTyping = (target as Element).matches?.("input, textarea, select, [contenteditable=true]");
  return (
    altKey || ctrlKey || metaKey || shiftKey || defaultPrevented || isTyping || readSub("popover/open") !== undefined
  );
}

/** All slides, one of them large. Give it the template's id as its key. */
export const GalleryPlayer: View<{ template: LoadedTemplate }> = ({ template: { id, name, slides } }) => {
  // Not reset when another template comes in, which is why the caller has to give a key that
  // remounts the player.
  const [index, setIndex] = useState(0);
  const strip = useRef<HTMLDivElement>(null);
  const { document } = useWindow();
  // Undefined for a template without slides; the large picture is then left out and both arrows
  // are disabled.
  const slide = slides[index];

  // Thumbnails are rendered in the order of `slides`, so the strip's child at `next` is that
  // slide's button. Focusing would make the browser jump to it at once, so that scroll is
  // prevented and the smooth one follows. Clicking the slide already shown reports a view again.
  function show(next: number): void {
    setIndex(next);
    const thumbnail = strip.current?.children[next] as HTMLElement | undefined;
    thumbnail?.focus({ preventScroll: true });
    thumbnail?.scrollIntoView({ block: "nearest", behavior: "smooth" });
    const viewed = { templateId: id, templateName: name, slideId: slides[next]?.id };
    dispatch(["analytics/track-event", "template/slide-viewed", viewed]);
  }

  const keydown = useEventCallback((event: KeyboardEvent) => {
    // Columns are measured at each key press, because the strip's layout can change with the
    // window.
    const next = steppedIndex(event.key, { index, count: slides.length, columns: columnCount(strip.current) });
    // A key that doesn't step goes on untouched. Only one that does is prevented, so that it
    // doesn't scroll the page as well.
    if (next === undefined || isOthersKey(event)) return;
    event.preventDefault();
    show(next);
  });
  // Before the window's shortcuts, which take some of these keys.
  useEffect(() => listen(document, { keydown }, { capture: true }), [document, keydown]);

  // `slides[to]` is undefined past either end, which disables the arrow there. With three slides,
  // the first gives "prev" the position -1 and the last gives "next" the position 3.
  const arrow = (side: "prev" | "next", to: number) => (
    <IconButton
      name={side === "prev" ? "arrow-rounded-large-left" : "arrow-rounded-large-right"}
      className={["gallery-player-nav", side]}
      testId={`gallery-player-nav-${side}`}
      aria-label={t(side === "prev" ? "details/previous" : "details/next")}
      disabled={!slides[to]}
      onClick={() => show(to)}
    />
  );
  return (
    <>
      <div className="gallery-player-slide">
        <Transition
          id={slide?.id ?? ""}
          animation="cross-fade"
          timeout={FADE_MS}
          className="slide-picture-room"
          testId="gallery-player-slide-preview"
        >
          {slide && <SlidePicture slide={slide} scope={id} />}
        </Transition>
        {arrow("prev", index - 1)}
        {arrow("next", index + 1)}
      </div>
      <div
        ref={strip}
        id="gallery-player-thumbs"
        className="gallery-player-thumbs"
        data-test-id="gallery-player-thumbs-slider"
      >
        {slides.map((one, position) => (
          <button
            key={one.id}
            type="button"
            className={classes(position === index && "selected")}
            data-test-id={`gallery-player-thumb-button-${position}`}
            aria-label={t("details/slide", { number: position + 1 })}
            aria-current={position === index}
            tabIndex={position === index ? 0 : -1}
            onClick={() => show(position)}
          >
            <LazySlidePicture slide={one} scope={id} root={strip} />
          </button>
        ))}
      </div>
    </>
  );
};

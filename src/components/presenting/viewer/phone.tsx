/*
 * Shows one slide at a time on a phone and lets the reader page by swipe, tap, key or button. All
 * of these lead to the same paging functions, which send the change to the store; the new index
 * then comes back through the props. During a swipe the slide layers move with the finger, and
 * more stiffly where no slide follows.
 */
import { t } from "app/presenting/texts";
import { useAlertsHeight } from "components/frame/alerts/views";
import { useFittedSize } from "components/kit/hooks";
import { SvgIcon } from "components/kit/icon/views";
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
import type { Children, View } from "views";

/** Past an end the slide follows the finger only a little. */
const RESISTANCE = 0.25;

const SwipePlayer: View<ReaderProps> = (props) => {
  const { slides, index } = props;
  // Nothing is drawn until a width is known, but the element stays mounted, since it is the one
  // measured and swiped.
  const fitted = useFittedSize({ ratio: [16, 9] });
  const { ref, distance } = usePagingSwipes(props);
  // A positive distance leads to the slide before, a negative one to the slide after. At index 0 a
  // distance of 80 looks up slides[-1], finds nothing and moves the slide by 80 * 0.25 = 20. At
  // rest the sign is 0, which finds the current slide.
  const leadsOn = slides[index - Math.sign(distance)] !== undefined;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: the arrows and the buttons below page too
    <div
      ref={useMergedRefs<HTMLElement>(fitted.ref, ref)}
      className="phone-slides swiper-container"
      data-test-id="current-visible-slide"
      onClick={pageByClick}
    >
      {fitted.width ? (
        <div className="phone-slides-content">
          <SlideLayers
            {...props}
            width={fitted.width}
            pagedBy={leadsOn ? distance : distance * RESISTANCE}
            onSlideLinkClick={goToSlide}
            onPlayClip={playClip}
          />
          <SlideCounter index={index} total={slides.length} testId="reader-slide-current" />
        </div>
      ) : null}
    </div>
  );
};

/**
 * At an end only the icon's class changes: with 5 slides the next icon gets it at index 4, as 4 +
 * 1 equals 5. The button has no disabled attribute and still sends its event.
 */
const ReaderPhoneControls: View<ReaderProps> = ({ slides, index }) => (
  <footer ref={useAlertsHeight()} className="reader-phone-controls">
    <button
      type="button"
      className="slide-prev"
      data-test-id="reader-slide-prev-btn"
      aria-label={t("player/previous")}
      onClick={previous}
    >
      <SvgIcon name="reader-back-phone" size="big" className={[index === 0 && "reader-controls-button-disabled"]} />
    </button>
    <button
      type="button"
      className="slide-next"
      data-test-id="reader-slide-next-btn"
      aria-label={t("player/next")}
      onClick={next}
    >
      <SvgIcon
        name="reader-next-phone"
        size="big"
        className={[index + 1 === slides.length && "reader-controls-button-disabled"]}
      />
    </button>
  </footer>
);

/**
 * The children stand between the slides and the controls. Keys are bound here, once for the whole
 * reader, because they are listened for on the document and not on an element that would need the
 * focus.
 */
export const PhoneReader: View<ReaderProps & { children?: Children }> = ({ children, ...props }) => {
  usePagingKeys(props.slides);
  return (
    <main className="reader">
      <SwipePlayer {...props} />
      {children}
      <ReaderPhoneControls {...props} />
    </main>
  );
};

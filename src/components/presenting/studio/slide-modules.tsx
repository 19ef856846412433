/*
 * Lays out the current and the next slide of the presenter's view. Both go through one frame,
 * which measures itself and hands the fitted width to a render function, so a preview is never
 * drawn without a width. The deck, the position in it and the navigation come from the shared
 * presenter state. The current slide is live and its links navigate, while the next one is a still
 * preview inside a button.
 */
import { moduleShare, type PresenterModule } from "app/presenting/speaker-view/core";
import { t } from "app/presenting/texts";
import { useFittedSize } from "components/kit/hooks";
import { useSlideIds } from "components/presenting/kept-slide";
import { usePresenter } from "components/presenting/studio/navigation";
import { type BlockViewProps, RenderBlock } from "components/slides/block/views";
import { SlidePreview } from "components/slides/slide/views";
import type { Children, View } from "views";

/** Takes its share of the row, and tells how wide a slide can be in it. */
export const SlideModule: View<{ module: PresenterModule; children: (width: number) => Children }> = ({
  module,
  children,
}) => {
  // The share depends on the whole presenter state, so the module is laid out again when that
  // changes. A share of 0.4 becomes a flex of 40.
  const presenter = usePresenter();
  // The width is falsy until there is a size to fit, and the content is left out until then. The
  // ref has to stay on the outer element, which is there from the first render.
  const { ref, width } = useFittedSize({ ratio: [16, 9] });
  return (
    <div
      ref={ref}
      className={`module slide-module ${module}-module`}
      data-test-id={`studio-v2--module--${module}`}
      style={{ flex: 100 * moduleShare(presenter, module) }}
    >
      {width ? (
        <div className="slide-module-content" style={{ width }}>
          {children(width)}
        </div>
      ) : null}
    </div>
  );
};

/** The sound comes from the audience's window. */
const SilentBlock: View<BlockViewProps> = ({ block, ...props }) => (
  <RenderBlock
    {...props}
    block={block.type === "video" ? { ...block, muted: true } : block}
    preview={block.type === "embed"}
  />
);

/**
 * Shows the slide as the audience has it, but with videos muted through a copy of the block, so
 * the stored block is untouched, and with embeds as previews. The key by slide id mounts the
 * preview anew for each slide, so nothing held inside it carries over to the next.
 */
export const CurrentSlideModule: View = () => {
  const { documentId, slides, slide, goToSlide } = usePresenter();
  const slideIds = useSlideIds(slides);
  return (
    <SlideModule module="current-slide">
      {(width) => (
        <>
          <SlidePreview
            key={slide.id}
            slide={slide}
            width={width}
            documentId={documentId}
            slideIds={slideIds}
            presenting
            renderBlock={SilentBlock}
            onSlideLinkClick={goToSlide}
          />
          <div className="module-label">
            <b>{t("speaker/now")}</b>
          </div>
        </>
      )}
    </SlideModule>
  );
};

/** A drawing, so that the text scales with the module. */
const NoNextSlide: View = () => (
  <div className="no-next-slide">
    <svg viewBox="0 0 230 85" role="img" aria-label={t("speaker/end")}>
      <foreignObject width="100%" height="100%">
        <p className="no-next-slide--text">{t("speaker/end")}</p>
      </foreignObject>
    </svg>
  </div>
);

/**
 * Past the last slide there is no button, just the closing text, so the click handler cannot run
 * there.
 */
export const NextSlideModule: View<{ onClick: () => void }> = ({ onClick }) => {
  const { documentId, slides, index } = usePresenter();
  // The index counts from 0 and the label from 1: at index 3 this is slides[4], labelled 5. At the
  // end it is undefined.
  const slide = slides[index + 1];
  return (
    <SlideModule module="next-slide">
      {(width) =>
        slide ? (
          <button type="button" onClick={onClick}>
            <SlidePreview key={slide.id} slide={slide} width={width} documentId={documentId} preview disableClick />
            <span className="module-label">
              {t("speaker/next")} <b>{index + 2}</b>
            </span>
          </button>
        ) : (
          <NoNextSlide />
        )
      }
    </SlideModule>
  );
};

import type { ObjectId } from "api/ids";
import { slideFonts } from "app/slides/fonts/core";
import { useVisibleInContainer } from "components/kit/hooks";
import { ExcerptPreview } from "components/slides/excerpt/views";
import { useSlideFonts } from "components/slides/font-picker/use-slide-fonts";
import { ScaledBox, splitOptions } from "components/slides/slide/scaled";
import { type DrawnSlide, Slide, type SlideOptions } from "components/slides/slide/slide";
import { SlideContainer } from "components/slides/slide/stored";
import { backgroundsToCss } from "lib/color";
import { slideBackground } from "model/theme/core";
import type { DocumentId, ResolvedSlide, SlideId } from "model/types";
import { useSub } from "store/views";
import type { Children, Style, View } from "views";

interface ThumbnailOptions extends SlideOptions {
  /** Selector of the scroll container. */
  readonly scrollRoot: string;
  /** ms that it must have been in view, so that quick scrolling draws nothing; 200 */
  readonly delay?: number;
  /** Wherever it lies: the next key may bring it into view. */
  readonly drawnAhead?: boolean;
}

interface Drawing {
  readonly draw: (options: SlideOptions) => Children;
  /** Until it is drawn. */
  readonly background?: Style;
}

const WhenInView: View<ThumbnailOptions & Drawing> = ({
  scrollRoot,
  delay,
  drawnAhead,
  draw,
  background,
  ...options
}) => {
  const [visible, ref] = useVisibleInContainer({ selector: scrollRoot, key: "slide-thumbnail", delay });
  const [{ style, ...box }, slide] = splitOptions({ preview: true, disableClick: true, ...options });
  const drawn = visible || drawnAhead;
  return (
    <ScaledBox {...box} style={drawn ? style : { ...background, ...style }} ref={ref}>
      {drawn && draw(slide)}
    </ScaledBox>
  );
};

/** What goes by in a quick scroll keeps its colour: empty boxes among the slides would flash. */
function plainBackground(slide: DrawnSlide): Style | undefined {
  const { color, gradient } = slideBackground(slide);
  return backgroundsToCss(color, gradient);
}

/** Drawn once it scrolls into view. */
export const SlideThumbnail: View<
  ThumbnailOptions & ({ slideId: SlideId; slide?: undefined } | { slide: DrawnSlide; slideId?: undefined })
> = ({ slide, slideId, ...thumbnail }) => (
  <WhenInView
    {...thumbnail}
    background={slide && plainBackground(slide)}
    draw={(options) =>
      slide ? <Slide {...options} slide={slide} /> : <SlideContainer {...options} slideId={slideId} />
    }
  />
);

const SlideWithFonts: View<SlideOptions & { slide: ResolvedSlide }> = (props) => {
  useSlideFonts(slideFonts(props.slide, useSub("fonts/workspace-families")));
  return <Slide {...props} />;
};

const FirstSlide: View<SlideOptions & { documentId: DocumentId; firstSlide?: ResolvedSlide; excerptId: ObjectId }> = ({
  firstSlide,
  excerptId,
  ...options
}) => {
  // What this window has just changed is newer than the excerpt.
  const atHand = useSub("document/local-first-slide", options.documentId) ?? firstSlide;
  const draw = (slide: ResolvedSlide) => <SlideWithFonts {...options} slide={slide} />;
  return atHand ? draw(atHand) : <ExcerptPreview excerptId={excerptId}>{draw}</ExcerptPreview>;
};

/** A presentation's first slide, on cards; drawn once it scrolls into view. */
export const PresentationThumbnail: View<
  ThumbnailOptions & { documentId: DocumentId; firstSlide?: ResolvedSlide; excerptId: ObjectId }
> = ({ firstSlide, excerptId, documentId, ...thumbnail }) => (
  <WhenInView
    {...thumbnail}
    draw={(options) => (
      <FirstSlide key={excerptId} {...options} excerptId={excerptId} documentId={documentId} firstSlide={firstSlide} />
    )}
  />
);

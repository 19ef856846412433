// Pictures of slides that belong to no open document.
import { slideFonts } from "app/slides/fonts/core";
import type { ListedTemplate } from "app/templates/core";
import { ErrorCard } from "components/kit/display/error-card/views";
import { useResizeObserver } from "components/kit/hooks/size";
import { Lazy } from "components/kit/layout/lazy/views";
import { ExcerptPreview } from "components/slides/excerpt/views";
import { useSlideFonts } from "components/slides/font-picker/use-slide-fonts";
import { SlidePreview } from "components/slides/slide/scaled";
import { t } from "components/templates/texts";
import { ErrorBoundary } from "headless/views";
import type { ResolvedSlide } from "model/types";
import { useSub } from "store/views";
import type { RefObject, View } from "views";
import "./styles.css";

interface PictureProps {
  readonly slide: ResolvedSlide;
  /** Keeps its style's rules apart from those of a style with the same id in the open document. Absent: it is that style. */
  readonly scope?: string;
}

const Drawn: View<PictureProps & { width: number }> = ({ slide, scope, width }) => {
  useSlideFonts(slideFonts(slide, useSub("fonts/workspace-families")));
  // Sharing the document's rules spares the browser working out the whole page's styles again.
  const openId = useSub("document/current-id");
  return (
    <SlidePreview slide={slide} documentId={scope ? `template-${scope}` : openId} width={width} preview disableClick />
  );
};

const keepForDebugging = (error: unknown) => void Reflect.set(window, "ostrel_slide_render_error", error);

/** As wide as its parent. */
export const SlidePicture: View<PictureProps> = (props) => {
  const [ref, size] = useResizeObserver();
  const failed = () => (
    <ErrorCard width={size?.[0]} bordered>
      {t("template/not-drawn")}
    </ErrorCard>
  );
  return (
    <div ref={ref} className="slide-picture" inert>
      <ErrorBoundary fallback={failed} onError={keepForDebugging}>
        {size && <Drawn {...props} width={size[0]} />}
      </ErrorBoundary>
    </div>
  );
};

/** Drawn once it comes into sight. */
export const LazySlidePicture: View<PictureProps & { root: RefObject }> = ({ root, ...props }) => (
  <Lazy className="slide-picture-room" root={root}>
    <SlidePicture {...props} />
  </Lazy>
);

export const FirstSlide: View<{ template: ListedTemplate }> = ({ template: { id, slides, entry } }) => {
  const draw = (slide: ResolvedSlide) => <SlidePicture slide={slide} scope={id} />;
  if (slides?.[0]) return draw(slides[0]);
  return entry?.excerptId && <ExcerptPreview excerptId={entry.excerptId}>{draw}</ExcerptPreview>;
};

// Pictures of slides that belong to no open document.
import type { ObjectId } from "api/ids";
import { slideFonts } from "app/slides/fonts/core";
import type { ListedTemplate } from "app/templates/core";
import { loadTemplate } from "app/templates/loading";
import { ErrorCard } from "components/kit/display/error-card/views";
import { useResizeObserver } from "components/kit/hooks/size";
import { Lazy } from "components/kit/layout/lazy/views";
import { ExcerptPreview } from "components/slides/excerpt/views";
import { useSlideFonts } from "components/slides/font-picker/use-slide-fonts";
import { SlidePreview } from "components/slides/slide/scaled";
import { t } from "components/templates/texts";
import { ErrorBoundary } from "headless/views";
import type { DocumentId, ResolvedSlide } from "model/types";
import { useEffect, useState } from "react";
import { useSub } from "store/views";
import type { Children, RefObject, View } from "views";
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

interface PublishedProps {
  readonly templateId: DocumentId;
  readonly excerptId: ObjectId;
  readonly children: (slide: ResolvedSlide) => Children;
}

/** The excerpt shows also what has been changed since the template was published. Then its slides are loaded, and drawn from the state. */
const PublishedSlide: View<PublishedProps> = ({ templateId, excerptId, children }) => {
  const published = useSub("templates/published", templateId);
  const excerpt = useSub("objects/object", ["workspace", useSub("workspace/current-id") ?? ""], excerptId);
  const isBehind = published && excerpt && "seqId" in excerpt && Number(excerpt.seqId) > published.seqId;
  const [failed, setFailed] = useState(false);
  useEffect(() => {
    if (isBehind) loadTemplate(templateId).catch(() => setFailed(true));
  }, [templateId, isBehind]);
  return (!isBehind || failed) && <ExcerptPreview excerptId={excerptId}>{children}</ExcerptPreview>;
};

export const FirstSlide: View<{ template: ListedTemplate }> = ({ template: { id, slides, entry } }) => {
  const draw = (slide: ResolvedSlide) => <SlidePicture slide={slide} scope={id} />;
  if (slides?.[0]) return draw(slides[0]);
  return (
    entry?.excerptId && <PublishedSlide {...{ templateId: id, excerptId: entry.excerptId }}>{draw}</PublishedSlide>
  );
};

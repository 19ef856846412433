import { isEnabled } from "app/services/dev-flags";
import { endMeasures } from "app/services/performance";
import { useSlideFonts } from "components/slides/font-picker/use-slide-fonts";
import { SlidePreview } from "components/slides/slide/scaled";
import { Slide, type SlideOptions } from "components/slides/slide/slide";
import { useWindow } from "headless/window";
import { documentEntity, resolveSlide } from "model/presentation/core";
import type { EntityMap, ResolvedSlide, SlideId } from "model/types";
import { memo, useEffect, useRef, useState } from "react";
import { useSub } from "store/views";
import type { View } from "views";

const THUMBNAIL_PACE_MS = 1000;

/** While somebody writes, a thumbnail shows the latest text once a second: drawing it costs as much as drawing the slide. */
function usePaced(slide: ResolvedSlide | undefined, paced: boolean | undefined): ResolvedSlide | undefined {
  const view = useWindow();
  const [shown, setShown] = useState(slide);
  const nextAt = useRef(0);
  useEffect(() => {
    if (!paced) return;
    function show(): void {
      nextAt.current = Date.now() + THUMBNAIL_PACE_MS;
      setShown(slide);
    }
    // Browsers read a delay below -2³¹ ms as one of days.
    const timer = view.setTimeout(show, Math.max(0, nextAt.current - Date.now()));
    return () => view.clearTimeout(timer);
  }, [view, slide, paced]);
  return paced && shown?.id === slide?.id ? shown : slide;
}

/** A slide of the open document by its id; the current one with what is not stored yet. */
export const SlideContainer: View<
  SlideOptions & {
    slideId: SlideId;
    /** Of the document shown besides the open one. */
    secondaryDocument?: boolean;
  }
> = memo(({ slideId, secondaryDocument, ...options }) => {
  const slide = usePaced(useSub(secondaryDocument ? "slide/secondary" : "slide/resolved", slideId), options.preview);
  const documentId = useSub(secondaryDocument ? "document/secondary-id" : "document/current-id");
  const presenting = useSub("document/viewer-mode");
  useSlideFonts(useSub("slide/uploaded-fonts", slideId));
  const shown = Boolean(slide && !secondaryDocument && !options.preview);
  useEffect(() => {
    if (shown) endMeasures("slide-shown");
  }, [shown]);
  if (!slide) return null;
  return (
    <Slide
      {...options}
      slide={slide}
      documentId={documentId}
      presenting={presenting}
      dummyBlocks={options.preview && isEnabled("dummy-blocks")}
      layerInspector={isEnabled("layer-inspector")}
    />
  );
});

/** All slides of a document under each other, or one, as exported pages. */
export const DocumentSlides: View<{ entities: EntityMap; width: number; slideId?: SlideId }> = ({
  entities,
  width,
  slideId,
}) => {
  useSlideFonts(Object.values(entities).filter((entity) => entity.kind === "font"));
  const { id: documentId, slides: slideIds = [] } = documentEntity(entities) ?? {};
  const slides = (slideId ? [slideId] : slideIds).flatMap((id) => resolveSlide(entities, id, slideIds) ?? []);
  return (
    <div className="document-slides">
      {slides.map((slide) => (
        <SlidePreview
          key={slide.id}
          slide={slide}
          width={width}
          documentId={documentId}
          slideIds={slideIds}
          preview
          anchorIds
          progressiveOff
        />
      ))}
    </div>
  );
};

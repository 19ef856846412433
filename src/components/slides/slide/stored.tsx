import { isEnabled } from "app/services/dev-flags";
import { endMeasures } from "app/services/performance";
import { useSlideFonts } from "components/slides/font-picker/use-slide-fonts";
import { SlidePreview } from "components/slides/slide/scaled";
import { Slide, type SlideOptions } from "components/slides/slide/slide";
import { documentEntity, resolveSlide } from "model/presentation/core";
import type { EntityMap, SlideId } from "model/types";
import { memo, useEffect } from "react";
import { useSub } from "store/views";
import type { View } from "views";

/** A slide of the open document by its id; the current one with what is not stored yet. */
export const SlideContainer: View<
  SlideOptions & {
    slideId: SlideId;
    /** Of the document shown besides the open one. */
    secondaryDocument?: boolean;
  }
> = memo(({ slideId, secondaryDocument, ...options }) => {
  const slide = useSub(secondaryDocument ? "slide/secondary" : "slide/resolved", slideId);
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

export { CanvasPrecisionWrapper, SlidePreview } from "components/slide/scaled";
export { type DrawnSlide, Slide, type SlideOptions } from "components/slide/slide";
export { DocumentSlides, SlideContainer, SlideStage } from "components/slide/stored";
export { PresentationThumbnail, SlideThumbnail } from "components/slide/thumbnails";

export { SlidePreview } from "components/slides/slide/scaled";
export { type DrawnSlide, Slide, type SlideOptions } from "components/slides/slide/slide";
export { DocumentSlides, SlideContainer } from "components/slides/slide/stored";
export { SlideThumbnail } from "components/slides/slide/thumbnails";

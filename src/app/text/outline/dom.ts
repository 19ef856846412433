import { fitToContent } from "app/editor/operations/dom";
import { isBlock } from "app/editor/operations/edit";
import { withReflow } from "app/editor/operations/text";
import type { ResolvedSlide } from "model/types";

/** Its texts in the room that they need, where the points make way for the headline; measures in the page. */
export function fittedSlide(slide: ResolvedSlide): ResolvedSlide {
  const texts = slide.children.filter(isBlock).map((block) => fitToContent(block, slide.theme));
  return { ...slide, children: withReflow(slide, texts) };
}

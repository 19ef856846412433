// The slide's background, as the design panel and the slide's bar both change it.
import { usePicture } from "components/editor/block-options/filter";
import { type SlideBackground, slideBackground } from "model/theme/core";
import type { BlockId, ResolvedBlock, ResolvedSlide } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * The value comes from the given slide, while preview and change go to the subscribed targets,
 * which need not be the same slides.
 */
export function useSlideFill(slide: ResolvedSlide) {
  const targets = useSub("design-panel/target-slides");
  return {
    value: slideBackground(slide),
    onPreview: (fill: SlideBackground) => dispatch(["slides/preview-background", targets, fill]),
    /** Nothing: the style's. */
    onChange: (fill?: SlideBackground) => dispatch(["slides/set-background", targets, fill]),
  };
}

/**
 * The slide holds only the id of its image, so the block is looked up among its direct children.
 * An id that matches no child, or a child of another kind, gives undefined, just as having no
 * image does.
 */
export function backgroundImageOf({ children, backgroundImage }: ResolvedSlide): ResolvedBlock | undefined {
  return children.find((child): child is ResolvedBlock => child.id === backgroundImage && child.kind === "block");
}

/**
 * Selects before it opens, because the design panel chooses its body by what is selected.
 */
export function editBackgroundImage(id: BlockId): void {
  dispatch(["editor/select", { blocks: [id] }]);
  dispatch(["option-panels/open", "design"]);
}

export const BackgroundImagePreview: View<{ block: ResolvedBlock; testId?: string }> = ({ block, testId }) => {
  // Without a picture the span is still drawn, empty.
  const picture = usePicture(block);
  return (
    <span className="background-image-preview" data-test-id={testId}>
      {picture && <img src={picture} alt="" draggable={false} />}
    </span>
  );
};

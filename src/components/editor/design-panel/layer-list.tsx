/*
 * Lists the layers of the settled slide as buttons, each with a miniature and a label. Pointing at
 * a row highlights its block through the store, and the row reads its own mark back from there. A
 * click clears the highlight and then selects the block.
 */
import { t } from "app/editor/design-panel/texts";
import { layersOf } from "app/editor/design-panel/values";
import { blockLabel } from "app/slides/block/label";
import { Section } from "components/editor/inspector/views";
import { SlidePreview } from "components/slides/slide/views";
import { classes } from "headless/attributes";
import { minX, minY, move, REFERENCE_HEIGHT, REFERENCE_WIDTH, rectHeight, rectWidth } from "lib/geometry";
import type { ResolvedBlock, ResolvedSlide } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const MINIATURE_WIDTH = 44;
/** Of the slide: a narrower block is drawn at the scale of one so wide. */
const NARROWEST = 0.01;

/**
 * Text goes by its text style; of the rest, the block that the slide names as its background image
 * is told apart from the others of its type.
 */
function labelOf(block: ResolvedBlock, slide: ResolvedSlide): string {
  if (block.type === "text") return blockLabel(block.textStyle);
  return block.id === slide.backgroundImage ? t("panel/background-image") : blockLabel(block.type);
}

/** The block alone in the corner of a slide, of which no more shows. */
const Miniature: View<{ block: ResolvedBlock; slide: ResolvedSlide }> = ({ block, slide }) => {
  const { frame } = block;
  // How wide the whole slide is drawn for the block to come out MINIATURE_WIDTH wide. A block of
  // half the slide's width needs 44 / 0.5 = 88. One of 0.001 counts as 0.01 and gives 4400 instead
  // of 44000, and a width of zero can't divide.
  const width = MINIATURE_WIDTH / Math.max(rectWidth(frame), NARROWEST);
  // Only the top left corner shows, so the frame moves to the origin and the rotation goes, which
  // would turn parts out of view. The copy leaves the slide's own block as it is.
  const cornered = { ...block, rotation: 0, frame: move(frame, [-minX(frame), -minY(frame)]) };
  // The frame's height is a share of the slide's height, which is the drawn width times the
  // reference ratio.
  const height = (rectHeight(frame) * width * REFERENCE_HEIGHT) / REFERENCE_WIDTH;
  return (
    <span className="layer-miniature" inert>
      <span style={{ width: MINIATURE_WIDTH, height, overflow: "hidden" }}>
        <SlidePreview
          slide={{ ...slide, children: [cornered], backgroundImage: undefined, showSlideNumber: false }}
          documentId={useSub("document/current-id")}
          width={width}
          preview
        />
      </span>
    </span>
  );
};

const LayerItem: View<{ block: ResolvedBlock; slide: ResolvedSlide }> = ({ block, slide }) => (
  <button
    type="button"
    className={classes("layer-item", useSub("layers/highlighted", block.id) && "highlight")}
    onClick={() => {
      // The list goes away under the pointer.
      dispatch(["layers/highlight"]);
      dispatch(["editor/select", { blocks: [block.id] }]);
    }}
    onPointerEnter={() => dispatch(["layers/highlight", block.id])}
    onPointerLeave={() => dispatch(["layers/highlight"])}
  >
    <Miniature block={block} slide={slide} />
    {labelOf(block, slide)}
  </button>
);

/**
 * Without a slide the section keeps its title and has no rows.
 */
export const Layers: View = () => {
  const slide = useSub("editor/settled-slide");
  return (
    <Section title={t("panel/layers")}>
      {slide && layersOf(slide).map((block) => <LayerItem key={block.id} block={block} slide={slide} />)}
    </Section>
  );
};

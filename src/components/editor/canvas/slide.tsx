import { isEnabled } from "app/services/dev-flags";
import { endMeasures } from "app/services/performance";
import { editableBlockProps } from "components/editor/canvas/block-props";
import { EditableBlock } from "components/slides/block/editable/views";
import { type ChildProps, ChildView } from "components/slides/block/views";
import { useSlideFonts } from "components/slides/font-picker/use-slide-fonts";
import { Slide } from "components/slides/slide/views";
import { classes } from "headless/attributes";
import { groupBy } from "lib/collections";
import { REFERENCE_WIDTH } from "lib/geometry";
import type { SlideId } from "model/types";
import { memo, type ReactElement, useEffect } from "react";
import { useSub } from "store/views";
import type { Children, Style, View } from "views";

/** Px; below it, text is drawn on layers of its own where a browser needs that. */
const SMALL_CANVAS = 600;

/** Follows a gesture by itself, while the slide around it rests. */
const LiveChild: View<ChildProps> = ({ entity, ...context }) => (
  <ChildView {...context} entity={useSub("canvas/child", entity.id) ?? entity} />
);

/**
 * When a block gets another size, the browser and React look at all that stand beside it in the page. So only those do
 * whose ids begin alike: no block ever changes its place, which would restart a video.
 */
function inShares(children: readonly ReactElement[]): Children {
  return [...groupBy(children, ({ key }) => key?.charAt(0))].map(([start, share]) => (
    <div key={start} className="slide-share">
      {share}
    </div>
  ));
}

const EditableSlide = memo(({ slideId }: { readonly slideId: SlideId }) => {
  const slide = useSub("canvas/slide");
  const documentId = useSub("document/current-id");
  useSlideFonts(useSub("slide/uploaded-fonts", slideId));
  const shown = slide !== undefined;
  useEffect(() => {
    if (shown) endMeasures("slide-shown");
  }, [shown]);
  if (!slide) return null;
  return (
    <Slide
      slide={slide}
      width={REFERENCE_WIDTH}
      documentId={documentId}
      renderChild={LiveChild}
      arrangeChildren={inShares}
      renderBlock={EditableBlock}
      blockPropsFn={editableBlockProps}
      renderingDisabled={isEnabled("no-slide-rendering")}
      skipThemeCss={isEnabled("no-theme-styles")}
      layerInspector={isEnabled("layer-inspector")}
    />
  );
});

/** The slide is laid out once, at its full size; another width changes one transform. */
export const ReadLayer: View<{ slideId: SlideId }> = ({ slideId }) => {
  const { width } = useSub("canvas/size");
  const inserting = useSub("canvas/mode") === "inserting";
  const scale = width / REFERENCE_WIDTH;
  return (
    <div className="slide-edge">
      <div
        id="read-layer"
        className={classes(inserting && "insert-text-mode", width < SMALL_CANVAS && "block-scaling")}
        style={{ "--inv-scale": 1 / scale, transform: `scale(${scale})` } as Style}
      >
        <EditableSlide slideId={slideId} />
      </div>
    </div>
  );
};

/*
 * Puts a button over a linked image that leads to its link. At most two images get one: the
 * selected one while the canvas rests, and the hovered one. The button's container reports the
 * pointer as it enters and leaves, so an image stays the hovered one while the pointer is on its
 * button.
 */
import { isSmall } from "components/editor/canvas/overlays/small";
import { outlineStyle, sizeOnScreen } from "components/editor/canvas/selection/geometry";
import { LinkTarget } from "components/slides/block/editable/link-target";
import { classes } from "headless/attributes";
import { readLink } from "model/links";
import type { BlockId } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const ImageLinkButton: View<{ id: BlockId }> = ({ id }) => {
  const block = useSub("canvas/outlined", id);
  const { width } = useSub("canvas/size");
  const rotater = useSub("editor/rotater-placement", id);
  const selected = useSub("editor/block-state", id) !== undefined;
  // A group, a block of another type or an image whose link reads as nothing ends up without a
  // button.
  const link = block?.kind === "block" && block.type === "image" ? readLink(block.link) : undefined;
  if (!block || !link) return null;
  const small = isSmall(sizeOnScreen(block, width));
  // An image of 100 by 80 px is small by its width. Selected, with the rotater at its top, it
  // hides the button; merely hovered, it keeps it.
  const hidden = small && selected && rotater?.y === "yStart";
  return (
    <div
      className="image-link-button-container"
      style={outlineStyle(block, width)}
      onPointerEnter={() => dispatch(["editor/hover-image", id])}
      onPointerLeave={() => dispatch(["editor/hover-image"])}
    >
      {small && (
        // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: it only counts clicks that miss the button
        <div
          className="image-link-button-bridge"
          onClick={() => dispatch(["analytics/track-event", "links/button-missed", { via: "click" }])}
        />
      )}
      <LinkTarget
        link={link}
        blockId={id}
        iconOnly={small}
        testId="image-link-button"
        className={classes(
          "image-link-button",
          link.kind === "slide" && "image-link-button-slide",
          small && "image-link-button-small",
          hidden && "hidden",
        )}
      />
    </div>
  );
};

/** For the selected image, and for the one under the pointer. */
export const ImageLinkButtons: View = () => {
  const [selectedId, ...others] = useSub("editor/selection").blocks;
  const resting = useSub("canvas/mode") === "idle";
  const editing = useSub("editor/editing-block") !== undefined;
  const hoveredId = useSub("editor/hovered-image");
  const hoverReady = useSub("canvas/unselected-block-ready");
  // Either entry may be false or undefined, and the map below then draws nothing for it. A second
  // selected block, an edit or a running gesture takes away the first entry but not the second.
  const ids = [resting && !editing && others.length === 0 && selectedId, hoverReady && hoveredId];
  return <div className="canvas-overlay">{ids.map((id) => id && <ImageLinkButton key={id} id={id} />)}</div>;
};

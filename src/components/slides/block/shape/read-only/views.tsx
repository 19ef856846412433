/*
 * Draws shapes where nothing is edited, with their text and, if the block stores one, their link.
 * The link adds a wrapper and a pressed state around the same drawing, and previews leave out the
 * ripple.
 */
import { contentId } from "components/slides/block/common";
import { LinkWrapper } from "components/slides/block/links";
import { Shape, TextInShape } from "components/slides/block/shape/common/views";
import { ReadOnlyText } from "components/slides/block/text/read-only/views";
import type { BlockViewProps } from "components/slides/block/types";
import { classes } from "headless/attributes";
import { canHoldText } from "model/block/core";
import { readLink } from "model/links";
import { bareShapeTextColor } from "model/theme/core";
import { useState } from "react";
import type { View } from "views";

const ShapeWithText: View<BlockViewProps<"shape"> & { ripple?: boolean }> = (props) => {
  const { body, shapeType } = props.block;
  return (
    <Shape {...props} id={contentId(props)}>
      {body && canHoldText(shapeType) && (
        <TextInShape block={props.block} color={bareShapeTextColor(props.theme, props.block)}>
          <ReadOnlyText {...props} />
        </TextInShape>
      )}
    </Shape>
  );
};

/**
 * The ripple's `animationend` bubbles up to this div and takes "active" away. Releasing the
 * pointer doesn't, so a short tap still plays to the end, and the next press can start it anew.
 */
const ShapeWithLink: View<BlockViewProps<"shape">> = (props) => {
  const [pressed, setPressed] = useState(false);
  return (
    <LinkWrapper {...props}>
      <div
        className={classes("block shape", pressed && "active")}
        onPointerDown={() => setPressed(true)}
        onAnimationEnd={() => setPressed(false)}
      >
        <ShapeWithText {...props} ripple={!props.preview} />
      </div>
    </LinkWrapper>
  );
};

/**
 * A link to a deleted slide can still be read, so it takes the first branch too, and `LinkWrapper`
 * then leaves out the anchor.
 */
export const ReadOnlyShape: View<BlockViewProps<"shape">> = (props) =>
  readLink(props.block.link) ? <ShapeWithLink {...props} /> : <ShapeWithText {...props} />;

/*
 * Puts together the parts that editable and read-only shapes share: the drawing, as a closed shape
 * or a line, and the text area laid over it. The caller decides what the text area holds and
 * passes it as a child. Mirroring and text fit are settled here, so both uses lay out their text
 * alike.
 */
import { LineSvg } from "components/slides/block/line/views";
import { ShapeSvg } from "components/slides/block/shape/common/shape";
import type { BlockViewProps } from "components/slides/block/types";
import { classes } from "headless/attributes";
import { toCss } from "lib/color";
import { cssValue } from "lib/css";
import { isFlippedX, isFlippedY } from "lib/geometry";
import { canHoldText } from "model/block/core";
import { textMargins } from "model/block/outline";
import type { Color, ShapeBlock } from "model/types";
import type { Children, View } from "views";
import "./styles.css";

interface ShapeProps extends BlockViewProps<"shape"> {
  readonly id?: string;
  /** Lines take clicks near them. */
  readonly clickable?: boolean;
  /** Answers a press, inside an element of the class "active". */
  readonly ripple?: boolean;
  readonly children?: Children;
}

/** The drawing of a shape or line, with its text area as children. */
export const Shape: View<ShapeProps> = ({ children, ...props }) => {
  const { shapeType } = props.block;
  // The size of the view is divided by the scale, so at 0 it would be infinite. Nothing is drawn
  // until there is a scale.
  if (!props.scale) return null;
  return (
    <div className="block shape" data-test-id={`${shapeType}-canvas`}>
      {canHoldText(shapeType) ? <ShapeSvg {...props} /> : <LineSvg {...props} />}
      {children}
    </div>
  );
};

/**
 * Values for `align-items`. A block without `verticalAlign` sets none and leaves it to the
 * stylesheet.
 */
const ALIGNMENTS = { top: "flex-start", center: "center", bottom: "flex-end" };

/**
 * One class at most: a frame mirrored both ways gets "flipped-both", not the other two together.
 * An unmirrored one gives false, which adds no class.
 */
function flipClass({ frame }: Pick<ShapeBlock, "frame">): string | false {
  if (isFlippedX(frame)) return isFlippedY(frame) ? "flipped-both" : "flipped-horizontally";
  return isFlippedY(frame) && "flipped-vertically";
}

/** The text area: upright in mirrored shapes, scaled by textFit. */
export const TextInShape: View<{ block: ShapeBlock; color?: Color; children: Children }> = ({
  block,
  color,
  children,
}) => {
  const { verticalAlign, textFit } = block;
  // Margins come as shares of the width: 0.1 and 0.25 become a left of 10% and a right of 25%.
  const [left, right] = textMargins(block).map((share) => `${100 * share}%`);
  return (
    <div
      className={classes("text-in-shape", flipClass(block))}
      data-test-id="text-in-shape"
      style={{
        left,
        right,
        color: toCss(color),
        alignItems: verticalAlign && ALIGNMENTS[verticalAlign],
        ...(textFit && { fontSize: cssValue("font-size", textFit), overflow: "hidden" }),
      }}
    >
      {children}
    </div>
  );
};

import { shadowStyle } from "components/slides/block/style";
import type { BlockViewProps } from "components/slides/block/types";
import type { Shadow } from "model/types";
import type { Children, Style, View } from "views";

/** Of a shape's drawing: whole px on the slide drawn, and the same in px of the reference slide. */
export function drawingSize({ width, height, scale }: BlockViewProps) {
  const pixels = { width: Math.round(Math.max(width, 1)), height: Math.round(Math.max(height, 1)) };
  return { pixels, view: { width: pixels.width / scale, height: pixels.height / scale } };
}

interface Props {
  readonly id?: string;
  readonly width: number;
  readonly height: number;
  readonly viewBox: readonly number[];
  readonly preserveAspectRatio?: "none";
  /** What is left out comes from the theme. */
  readonly paint: Pick<Style, "fill" | "stroke" | "strokeWidth" | "opacity">;
  readonly shadow?: Shadow;
  readonly scale: number;
  readonly children: Children;
}

/** The root of the drawings of lines and shapes. */
export const BlockSvg: View<Props> = ({ width, height, viewBox, paint, shadow, scale, ...rest }) => (
  <svg
    {...rest}
    className="shape-block-svg"
    xmlns="http://www.w3.org/2000/svg"
    version="2.0"
    aria-hidden="true"
    width={`${width}px`}
    height={`${height}px`}
    viewBox={viewBox.join(" ")}
    style={{
      overflow: "visible",
      ...paint,
      // The shadow's filter is drawn once on a layer of its own.
      transform: shadow?.enabled ? "translateZ(0)" : undefined,
      ...shadowStyle(shadow, "drop", scale),
    }}
  />
);

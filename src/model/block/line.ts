import { center, isFlippedX, isFlippedY, rectHeight, rectToUnits, rectWidth } from "lib/geometry";
import { pixelFrame } from "model/slide-size";
import type { BarLineKind, Block, ShapeBlock } from "model/types";

const BAR_KINDS = new Map<ShapeBlock["shapeType"], BarLineKind>([
  ["plain-line", "plain-line2"],
  ["arrow-line", "arrow-line2"],
  ["double-arrow-line", "double-arrow-line2"],
]);

/** A diagonal straight or arrow line as a bar line, which the editor can drag by its ends; other blocks unchanged. */
export function normalizeLine<Some extends Block>(block: Some): Some {
  const shapeType = block.type === "shape" ? BAR_KINDS.get(block.shapeType) : undefined;
  if (block.type !== "shape" || !shapeType) return block;
  const rect = rectToUnits(block.frame);
  // From the tail to the head, which lies at the top right until the frame is mirrored.
  const across = rectWidth(rect) * (isFlippedX(rect) ? -1 : 1);
  const down = rectHeight(rect) * (isFlippedY(rect) ? 1 : -1);
  const turnAround = shapeType !== "arrow-line2" && isFlippedX(rect) ? -1 : 1;
  const slope = (Math.atan2(down * turnAround, across * turnAround) * 180) / Math.PI;
  const length = Math.hypot(across, down);
  const thickness = block.borderWidth ?? 1;
  const [x, y] = center(rect);
  return {
    ...block,
    shapeType,
    frame: pixelFrame(x - length / 2, y - thickness / 2, length, thickness),
    rotation: (((slope + (block.rotation ?? 0)) % 360) + 360) % 360,
  };
}

export function linePath(
  kind: "curved-line" | "angled-line" | "comment-line",
  { width: w, height: h }: { readonly width: number; readonly height: number },
): string {
  switch (kind) {
    case "curved-line":
      return `M 0 ${h} Q 0 0 ${w} 0`;
    case "angled-line":
      return `M 0 ${h} L ${w / 2} ${h} L ${w / 2} 0 L ${w} 0`;
    case "comment-line":
      return `M ${w / 2} 12 Q 0 0 0 ${h / 2} Q 0 ${h} ${w / 2} ${h} Q ${w} ${h} ${w} ${h / 2} T ${w / 2} 3`;
  }
}

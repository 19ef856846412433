import { type Point, REFERENCE_HEIGHT, REFERENCE_WIDTH, rectHeight, rectWidth } from "lib/geometry";
import { scalePath } from "lib/svg-path";
import type { ShapeBlock } from "model/types";

interface Size {
  readonly width: number;
  readonly height: number;
}

function starPoints({ width, height }: Size): readonly Point[] {
  const step = Math.PI / 5;
  const radiusX = (step * width) / 2 / Math.sin(step) - width / 100;
  const radiusY = (step * height) / 2 / Math.sin(step);
  return Array.from({ length: 10 }, (_, index) => {
    const angle = index * step - step / 2;
    const reach = index % 2 === 0 ? 1 : 0.55;
    return [width / 2 + Math.cos(angle) * reach * radiusX, radiusY + Math.sin(angle) * reach * radiusY];
  });
}

/** The slanted parts of the wide shapes keep their angle, however long a shape is drawn. */
const slant = ({ width, height }: Size) => Math.min(height / 2, width / 3);

/**
 * How much of a shape's width is free before and behind its words. Where a shape begins later in its middle, they would
 * stand on the slide, in a colour that is meant for the shape.
 */
export function textMargins({
  shapeType,
  frame,
}: Pick<ShapeBlock, "shapeType" | "frame">): readonly [before: number, behind: number] {
  const usual = 0.1;
  const width = rectWidth(frame) * REFERENCE_WIDTH;
  const slanted = slant({ width, height: rectHeight(frame) * REFERENCE_HEIGHT }) / width;
  const margins: Partial<Record<ShapeBlock["shapeType"], readonly [number, number]>> = {
    "wide-shape-2": [Math.max(usual, slanted), usual],
    "wide-shape-3": [Math.max(usual, 0.65 * slanted), Math.max(usual, 0.65 * slanted)],
  };
  return margins[shapeType] ?? [usual, usual];
}

/** The corners of a figure, as "x y, x y". A kind that nobody knows fills its frame: without any it could not be seen. */
function corners(kind: ShapeBlock["shapeType"], size: Size): string {
  const { width: w, height: h } = size;
  const tip = slant(size);
  const middle = h / 2;
  const figures: Partial<Record<ShapeBlock["shapeType"], string>> = {
    triangle: `${w / 2} 0, ${w} ${h}, 0 ${h}`,
    "basic-polygon": `${w / 2} 0, ${w} ${middle}, ${w / 2} ${h}, 0 ${middle}`,
    "button-shape": `${w / 2} 0, ${w} ${middle}, ${w * 0.7} ${middle}, ${w * 0.7} ${h}, ${w * 0.3} ${h}, ${w * 0.3} ${middle}, 0 ${middle}`,
    "wide-shape-1": `0 0, ${w - tip} 0, ${w} ${middle}, ${w - tip} ${h}, 0 ${h}`,
    "wide-shape-2": `0 0, ${w - tip} 0, ${w} ${middle}, ${w - tip} ${h}, 0 ${h}, ${tip} ${middle}`,
    "wide-shape-3": `${tip} 0, ${w} 0, ${w - tip} ${h}, 0 ${h}`,
    "wide-shape-4": `${tip} 0, ${w - tip} 0, ${w} ${middle}, ${w - tip} ${h}, ${tip} ${h}, 0 ${middle}`,
  };
  return (Object.hasOwn(figures, kind) && figures[kind]) || `0 0, ${w} 0, ${w} ${h}, 0 ${h}`;
}

/** The attribute `points` of a polygon of this size. */
export function polygonPoints(kind: ShapeBlock["shapeType"], size: Size): string {
  if (kind !== "star") return corners(kind, size);
  return starPoints(size)
    .map((point) => point.join(" "))
    .join(", ");
}

/** Of a custom shape: the box that its path's coordinates refer to. */
export function pathViewBox({ viewBox }: ShapeBlock): NonNullable<ShapeBlock["viewBox"]> {
  return viewBox?.length === 4 && viewBox.every(Number.isFinite) ? viewBox : [0, 0, 100, 100];
}

/** The view box is stretched over the block; a path that is to keep its proportions is scaled against that. */
export function customPath(block: ShapeBlock, { width, height }: Size): string {
  const { path = "", pathOptions: { scaleWithHeight, scaleWithWidth } = {} } = block;
  const [, , boxWidth, boxHeight] = pathViewBox(block);
  if (scaleWithHeight && scaleWithWidth) return scalePath(path, [boxWidth / width, boxHeight / height]);
  if (scaleWithHeight) return scalePath(path, [height / width, 1]);
  return scaleWithWidth ? scalePath(path, [1, width / height]) : path;
}

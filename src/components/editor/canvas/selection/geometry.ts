import type { Handle } from "app/editor/canvas/interaction";
import { frameStyle } from "components/slides/block/style";
import { normalize, rectHeight, rectWidth, scaleRect } from "lib/geometry";
import type { Placed, ResolvedBlock } from "model/types";
import type { Style } from "views";

export type Size = readonly [width: number, height: number];

/** Over the thing, turned as it is, and never mirrored. */
export function outlineStyle({ frame, rotation }: Placed, canvasWidth: number): Style {
  return frameStyle({ frame: normalize(frame), rotation }, canvasWidth);
}

export function sizeOnScreen({ frame }: Placed, canvasWidth: number): Size {
  const rect = scaleRect(frame, canvasWidth);
  return [rectWidth(rect), rectHeight(rect)];
}

const CORNERS: readonly Handle[] = [
  { x: "xStart", y: "yStart" },
  { x: "xEnd", y: "yStart" },
  { x: "xEnd", y: "yEnd" },
  { x: "xStart", y: "yEnd" },
];
export const LEFT_AND_RIGHT: readonly Handle[] = [{ x: "xStart" }, { x: "xEnd" }];
export const ALL_HANDLES: readonly Handle[] = [...CORNERS, ...LEFT_AND_RIGHT, { y: "yStart" }, { y: "yEnd" }];

const WORDS = { xStart: "left", xEnd: "right", yStart: "top", yEnd: "bottom" };
const CLASSES = { xStart: "x-start", xEnd: "x-end", yStart: "y-start", yEnd: "y-end" };

const edgesOf = ({ x, y }: Handle) => [y, x].filter((edge) => edge !== undefined);

/** Such as "top-left". */
export const handleName = (handle: Handle): string =>
  edgesOf(handle)
    .map((edge) => WORDS[edge])
    .join("-");

export const handleClasses = (handle: Handle): readonly string[] => edgesOf(handle).map((edge) => CLASSES[edge]);

/** Of a handle as people see it. The one at the bottom right always shows. */
export function isHandleVisible([width, height]: Size, { x, y }: Handle): boolean {
  if (!x) return width >= 40;
  if (!y) return height >= 40;
  return (x === "xEnd" && y === "yEnd") || (width >= 20 && height >= 20);
}

/** So small that handles on its edge would leave nothing to take it by. */
export const isCompact = ([width, height]: Size): boolean => width < 30 && height < 30;

/** Only an even scaling leaves a slanted block's corners square, and a text's height is its own. */
export function handlesAround(blocks: readonly ResolvedBlock[]): readonly Handle[] {
  if (blocks.some(({ rotation = 0 }) => rotation % 90 !== 0)) return CORNERS;
  return blocks.some(({ type }) => type === "text") ? LEFT_AND_RIGHT : ALL_HANDLES;
}

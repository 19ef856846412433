/*
 * Gives a block a frame that fills a named part of the slide. The area is looked up as spans in
 * fractions of the slide, 0 to 1 on both axes; an absent span is filled in from the block's drawn
 * bounds. The result is a copy without rotation and rounding.
 */
import type { PlacementArea } from "app/editor/operations/arrange";
import { mirroredLike } from "app/editor/operations/layout";
import { without } from "lib/collections";
import { rotatedBounds } from "lib/geometry";
import type { Block, EdgeRect } from "model/types";

type Span = readonly [from: number, to: number];

const WHOLE: Span = [0, 1];
const [FIRST_HALF, SECOND_HALF]: readonly [Span, Span] = [
  [0, 0.5],
  [0.5, 1],
];
const third = (index: number): Span => [index / 3, (index + 1) / 3];

/** Without a span the block keeps its own. */
const AREAS: Readonly<Record<PlacementArea, { readonly x?: Span; readonly y?: Span }>> = {
  "left-half": { x: FIRST_HALF, y: WHOLE },
  "right-half": { x: SECOND_HALF, y: WHOLE },
  "top-half": { x: WHOLE, y: FIRST_HALF },
  "bottom-half": { x: WHOLE, y: SECOND_HALF },
  "top-third": { x: WHOLE, y: third(0) },
  "middle-third": { x: WHOLE, y: third(1) },
  "bottom-third": { x: WHOLE, y: third(2) },
  "left-third": { x: third(0), y: WHOLE },
  "center-third": { x: third(1), y: WHOLE },
  "right-third": { x: third(2), y: WHOLE },
  "topleft-quarter": { x: FIRST_HALF, y: FIRST_HALF },
  "topright-quarter": { x: SECOND_HALF, y: FIRST_HALF },
  "bottomleft-quarter": { x: FIRST_HALF, y: SECOND_HALF },
  "bottomright-quarter": { x: SECOND_HALF, y: SECOND_HALF },
  "full-width": { x: WHOLE },
  "full-height": { y: WHOLE },
};

/** Upright and with sharp corners, mirrored as before. A picture covers whatever frame it has. */
export function placeInArea<Some extends Block>(block: Some, area: PlacementArea): Some {
  // Read while the rotation is still there: with "full-width" a turned block keeps the height it
  // took up on the slide, not that of its unturned frame.
  const drawn = rotatedBounds(block);
  const { x = [drawn.xStart, drawn.xEnd], y = [drawn.yStart, drawn.yEnd] } = AREAS[area];
  const frame: EdgeRect = { xStart: x[0], xEnd: x[1], yStart: y[0], yEnd: y[1] };
  const dropped = ["rotation", "borderRadius", "autoResize", ...(block.type === "shape" ? ["cornerRadius"] : [])];
  const plain = dropped.reduce((rest, name) => without(rest, name as keyof Some), block);
  // The spans run from low to high, so any mirroring has to come from the old frame.
  return { ...plain, frame: mirroredLike(frame, block.frame) };
}

/*
 * Merges runs of adjacent vector drawings into single SVG pictures as large as the slide. Blocks
 * are gone through from first to last, and plain drawings wait until another kind of block or the
 * end comes; then they are written into one SVG, each with its own transform.
 */
import { svgUrl } from "app/import-export/importer/pptx/presets";
import type { ImportedBlock } from "app/import-export/importer/pptx/types";
import {
  center,
  isFlippedX,
  isFlippedY,
  REFERENCE_HEIGHT,
  REFERENCE_WIDTH,
  rectHeight,
  rectToUnits,
  rectWidth,
} from "lib/geometry";
import { makeBlock } from "model/block/make";
import { wholeSlide } from "model/slide-size";
import type { Block } from "model/types";

function placed({ frame, rotation = 0 }: Block, drawing: string): string {
  const rect = rectToUnits(frame);
  const [x, y] = center(rect);
  const flips = [isFlippedX(frame) ? -1 : 1, isFlippedY(frame) ? -1 : 1];
  const corner = [-rectWidth(rect) / 2, -rectHeight(rect) / 2];
  // Applied from right to left: the drawing's middle goes to the origin, is flipped and turned
  // there, and then moves to its place. A frame of 400 by 200 starts with a shift of -200,-100.
  return `<g transform="translate(${x} ${y}) rotate(${rotation}) scale(${flips}) translate(${corner})">${drawing}</g>`;
}

/**
 * A shadow or a link belongs to one block and would be lost in a joined picture.
 */
const isPlain = ({ block, drawing }: ImportedBlock) =>
  drawing !== undefined && block.type === "image" && !block.shadow && !block.link;

function joined(drawn: readonly ImportedBlock[]): readonly ImportedBlock[] {
  const [first] = drawn;
  if (!first || drawn.length === 1) return drawn;
  const content = drawn.map(({ block, drawing = "" }) => placed(block, drawing)).join("");
  const root = `xmlns="http://www.w3.org/2000/svg" width="${REFERENCE_WIDTH}" height="${REFERENCE_HEIGHT}"`;
  const url = svgUrl(`<svg ${root}>${content}</svg>`);
  return [{ block: makeBlock(first.block.id, { type: "image", frame: wholeSlide, url }) }];
}

/** Makes one picture of neighbouring drawings: a design may consist of hundreds, and every slide gets its own. */
export function joinDrawings(blocks: readonly ImportedBlock[]): readonly ImportedBlock[] {
  const result: ImportedBlock[] = [];
  let waiting: ImportedBlock[] = [];
  for (const imported of blocks) {
    if (isPlain(imported)) waiting.push(imported);
    else {
      // What waits must go first to keep the stacking: two drawings, a text and a drawing give
      // three blocks in that order.
      result.push(...joined(waiting), imported);
      waiting = [];
    }
  }
  return [...result, ...joined(waiting)];
}

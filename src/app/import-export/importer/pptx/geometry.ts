import type { Emu, ImportContext, Size } from "app/import-export/importer/pptx/types";
import { child, firstOf, flag, integer, type MaybeElement } from "app/import-export/importer/pptx/xml";
import { type Point, REFERENCE_HEIGHT, REFERENCE_WIDTH, rotateVector } from "lib/geometry";
import { clamp } from "lib/number";
import { BASE_FONT_SIZE } from "model/slide-size";
import type { EdgeRect, Placed } from "model/types";

/** Mirrored first, then turned about its centre. */
export interface Box {
  readonly center: Point;
  readonly size: Point;
  /** Degrees, clockwise. */
  readonly rotation: number;
  readonly flipH: boolean;
  readonly flipV: boolean;
}

export interface Transform extends Box {
  /** Of groups: the part of their members' space that fills the box. */
  readonly inner?: Pick<Box, "center" | "size">;
}

/** Measured from a box's top left corner, before it is mirrored and turned. */
export type Area = readonly [left: Emu, top: Emu, right: Emu, bottom: Emu];

export const EMU_PER_POINT = 12_700;
/** So many slides away from the slide, nobody would find a block again. */
const FARTHEST = 50;

function readRect(offset: MaybeElement, extent: MaybeElement): Transform["inner"] {
  const [x, y, cx, cy] = [integer(offset, "x"), integer(offset, "y"), integer(extent, "cx"), integer(extent, "cy")];
  if (x === undefined || y === undefined || cx === undefined || cy === undefined) return undefined;
  return { center: [x + cx / 2, y + cy / 2], size: [Math.abs(cx), Math.abs(cy)] };
}

/** The element's own; nothing when it doesn't say where it lies and how large it is. */
export function parseXfrm(element: Element): Transform | undefined {
  const xfrm = child(element, "xfrm") ?? child(element, "spPr", "xfrm") ?? child(element, "grpSpPr", "xfrm");
  const rect = readRect(child(xfrm, "off"), child(xfrm, "ext"));
  return (
    rect && {
      ...rect,
      rotation: (integer(xfrm, "rot") ?? 0) / 60_000,
      flipH: flag(xfrm, "flipH") ?? false,
      flipV: flag(xfrm, "flipV") ?? false,
      inner: readRect(child(xfrm, "chOff"), child(xfrm, "chExt")),
    }
  );
}

/** In the middle of the slide, and of this share of its size. */
export function centeredBox({ cx, cy }: Size, share: number): Box {
  return { center: [cx / 2, cy / 2], size: [share * cx, share * cy], rotation: 0, flipH: false, flipV: false };
}

/** The point that lies so far from the box's centre, once the box is mirrored and turned. */
export function pointOf({ center, rotation, flipH, flipV }: Box, [x, y]: Point): Point {
  const [across, down] = rotateVector([flipH ? -x : x, flipV ? -y : y], rotation);
  return [center[0] + across, center[1] + down];
}

/** A box that stands nearer to upright than to level has its width along the y axis. */
function scaledSize({ size: [width, height], rotation }: Box, [x, y]: Point): Point {
  return Math.round(rotation / 90) % 2 === 0 ? [width * x, height * y] : [width * y, height * x];
}

function outOfGroup(box: Box, group: Transform): Box {
  const { inner, size } = group;
  if (!inner) return box;
  const isFlat = [...size, ...inner.size].includes(0);
  if (isFlat) return box;
  const scale: Point = [size[0] / inner.size[0], size[1] / inner.size[1]];
  return {
    center: pointOf(group, [
      (box.center[0] - inner.center[0]) * scale[0],
      (box.center[1] - inner.center[1]) * scale[1],
    ]),
    size: scaledSize(box, scale),
    rotation: group.rotation + (group.flipH === group.flipV ? box.rotation : -box.rotation),
    flipH: box.flipH !== group.flipH,
    flipV: box.flipV !== group.flipV,
  };
}

/** Where an element lies on the slide: by its own transform or its placeholder's, through the groups around it. */
export function boxOf(element: Element, { groups, placeholder }: ImportContext): Box | undefined {
  const transform = firstOf([element, ...(placeholder?.elements ?? [])], parseXfrm);
  return transform && groups.reduceRight(outOfGroup, transform);
}

/** An area that leaves no room is of no use: the box stays as it is on that axis. */
export function partOf(box: Box, [left, top, right, bottom]: Area): Box {
  const [width, height] = box.size;
  const [x0, x1] = right > left ? [left, right] : [0, width];
  const [y0, y1] = bottom > top ? [top, bottom] : [0, height];
  return { ...box, center: pointOf(box, [(x0 + x1 - width) / 2, (y0 + y1 - height) / 2]), size: [x1 - x0, y1 - y0] };
}

/** For what can't be mirrored. A text in a box that is mirrored from top to bottom stands on its head. */
export function unmirrored(box: Box): Box {
  return { ...box, rotation: box.rotation + (box.flipV ? 180 : 0), flipH: false, flipV: false };
}

/** Px of the reference slide, over which the file's slide is stretched. */
export function pixelSize(box: Box, { cx, cy }: Size): Point {
  return scaledSize(box, [REFERENCE_WIDTH / cx, REFERENCE_HEIGHT / cy]);
}

/** Px of a length without a direction, by the scale that keeps a text inside its frame on a slide of any proportions. */
export function emuToPixels(length: Emu, { cx, cy }: Size): number {
  return length * Math.min(REFERENCE_WIDTH / cx, REFERENCE_HEIGHT / cy);
}

/** `size`: hundredths of a point. */
export function pointsToBaseSize(size: number, slideSize: Size): number {
  return emuToPixels((size / 100) * EMU_PER_POINT, slideSize) / BASE_FONT_SIZE;
}

export function frameBetween([xStart, yStart]: Point, [xEnd, yEnd]: Point): EdgeRect {
  const near = (value: number) => clamp(value, -FARTHEST, FARTHEST) || 0;
  return { xStart: near(xStart), xEnd: near(xEnd), yStart: near(yStart), yEnd: near(yEnd) };
}

export function shapeGeometry(box: Box, slideSize: Size): Pick<Placed, "frame" | "rotation"> {
  const [x, y] = [box.center[0] / slideSize.cx, box.center[1] / slideSize.cy];
  const [width, height] = pixelSize(box, slideSize);
  const across = (box.flipH ? -width : width) / REFERENCE_WIDTH / 2;
  const down = (box.flipV ? -height : height) / REFERENCE_HEIGHT / 2;
  const rotation = ((box.rotation % 360) + 360) % 360;
  return { frame: frameBetween([x - across, y - down], [x + across, y + down]), rotation: rotation || undefined };
}

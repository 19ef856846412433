// The frame over a picture that stands still, and the picture under a frame that does. Reckoned in px inside the frame.
import type { Handle } from "app/editor/canvas/interaction";
import type { Scene } from "app/editor/canvas/scene";
import { originOf, transformFrame, wayInside } from "app/editor/canvas/transform";
import { rectHeight, rectWidth, scaleRect } from "lib/geometry";
import { clamp } from "lib/number";
import { imageCropRect } from "model/block/image";
import type { ImageBlock } from "model/types";

type Drag = Pick<Scene, "delta" | "canvasWidth">;

/** On one axis. */
interface Crop {
  readonly picture: number;
  readonly frame: number;
  /** Of the picture, before the frame begins. */
  readonly hidden: number;
}

/**
 * In px. Less overhang than this counts as none, so rounding errors neither allow panning nor
 * become the divisor of a focal point.
 */
const NOTHING = 0.01;

/**
 * The frame is put at 0, so what the crop rectangle has left of it or above it comes out negative.
 * A picture 300 wide, drawn at -40 in a frame of 200, gives picture 300, frame 200, hidden 40.
 */
function cropOf(image: ImageBlock, canvasWidth: number): readonly [x: Crop, y: Crop] {
  const rect = scaleRect(image.frame, canvasWidth);
  const frame = { xStart: 0, xEnd: rectWidth(rect), yStart: 0, yEnd: rectHeight(rect) };
  const [left, top, width, height] = imageCropRect({ ...image, frame });
  return [
    { picture: width, frame: frame.xEnd, hidden: -left },
    { picture: height, frame: frame.yEnd, hidden: -top },
  ];
}

const hasRoom = ({ picture, frame }: Crop) => picture - frame > NOTHING;

function focused(image: ImageBlock, x: Crop, y: Crop): ImageBlock {
  const before = image.focalPoint ?? { x: 50, y: 50 };
  // The focal point is the hidden part's share of the whole overhang: 40 / (300 - 200) is 40 %.
  // Without overhang any value would look the same, so the earlier one stays.
  const percent = (crop: Crop, otherwise: number) =>
    hasRoom(crop) ? clamp((crop.hidden / (crop.picture - crop.frame)) * 100, 0, 100) : otherwise;
  return { ...image, focalPoint: { x: percent(x, before.x), y: percent(y, before.y) } };
}

/** Outwards as far as the picture reaches, inwards until one px is left. */
function withEdgeMoved(crop: Crop, edge: Handle["x" | "y"], way: number): Crop {
  const { picture, frame, hidden } = crop;
  if (!edge) return crop;
  if (edge.endsWith("End")) return { ...crop, frame: clamp(frame + way, 1, picture - hidden) };
  // Moving the start edge changes the frame and the hidden part by the same amount, so the picture
  // stands still: -60 with 40 hidden stops at -40, and a frame of 200 becomes 240.
  const moved = clamp(way, -hidden, frame - 1);
  return { picture, frame: frame - moved, hidden: hidden + moved };
}

export function resizeCrop(image: ImageBlock, handle: Handle, { delta, canvasWidth }: Drag): ImageBlock {
  const [across, down] = cropOf(image, canvasWidth);
  // The factors below divide by these sizes.
  if (across.frame === 0 || down.frame === 0) return image;
  const way = wayInside(image, delta);
  const [x, y] = [withEdgeMoved(across, handle.x, way[0]), withEdgeMoved(down, handle.y, way[1])];
  const { rotation = 0 } = image;
  const frame = transformFrame(image.frame, rotation, {
    origin: originOf(image.frame, handle, false),
    factors: [x.frame / across.frame, y.frame / down.frame],
    pivotRotation: rotation,
  });
  // The picture keeps its size in px, so its scale follows from the new frame: 300 × 200 in 240 ×
  // 100 gives min(1.25, 2) = 1.25.
  const scale = Math.max(1, Math.min(x.picture / x.frame, y.picture / y.frame));
  return { ...focused(image, x, y), frame, scale };
}

/** Some of the picture lies outside its frame. */
export function isPannable(image: ImageBlock, canvasWidth: number): boolean {
  return cropOf(image, canvasWidth).some(hasRoom);
}

export function panImage(image: ImageBlock, { delta, canvasWidth }: Drag): ImageBlock {
  const [x, y] = cropOf(image, canvasWidth);
  const way = wayInside(image, delta);
  // Dragging to the right uncovers what was hidden on the left, hence the minus. Going too far is
  // harmless, as the percentage is clamped to 0 to 100.
  return focused(image, { ...x, hidden: x.hidden - way[0] }, { ...y, hidden: y.hidden - way[1] });
}

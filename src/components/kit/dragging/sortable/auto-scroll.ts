import { clamp } from "lib/number";

const ZONE_SHARE = 0.2;
/** px a frame, at the very edge. */
const TOP_SPEED = 75;

/** All in px along the list; `pointer` and `start` from the near edge of what is in view. */
interface ScrollSituation {
  readonly viewport: number;
  readonly offset: number;
  readonly maxOffset: number;
  readonly pointer: number;
  /** Where the drag began. */
  readonly start: number;
}

/** Where a list scrolls in this frame while something is dragged near its edge; nothing when it stays. */
export function nextScrollOffset({ viewport, offset, maxOffset, pointer, start }: ScrollSituation): number | undefined {
  if (offset > maxOffset) return maxOffset;
  const forward = pointer > viewport / 2;
  const toEdge = (point: number) => (forward ? viewport - point : point);
  // A drag that begins near an edge scrolls only once the pointer is nearer still.
  const zone = Math.min(ZONE_SHARE * viewport, Math.max(toEdge(start), 1));
  if (toEdge(pointer) >= zone) return undefined;
  const speed = TOP_SPEED * (1 - Math.max(0, toEdge(pointer) / zone)) ** 3;
  const next = clamp(offset + (forward ? speed : -speed), 0, maxOffset);
  return next === offset ? undefined : next;
}

/** The least scrolling that shows the whole item. */
export function revealOffset(index: number, itemSize: number, offset: number, viewport: number): number {
  const start = index * itemSize;
  return start < offset ? start : Math.max(offset, start + itemSize - viewport);
}

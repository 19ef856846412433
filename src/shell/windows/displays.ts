import type { Display, Size, WindowBounds } from "host/types";
import { clamp } from "lib/number";

/** Less of a window than this, either way, is too little to find and drag. */
const LEAST_VISIBLE = 100;

function overlap(a: WindowBounds, b: WindowBounds): Size {
  return {
    width: Math.max(0, Math.min(a.x + a.width, b.x + b.width) - Math.max(a.x, b.x)),
    height: Math.max(0, Math.min(a.y + a.height, b.y + b.height) - Math.max(a.y, b.y)),
  };
}

/** The one that shows most of the window; the main one when none shows any. */
function displayOf(bounds: WindowBounds, displays: readonly Display[]): Display | undefined {
  const area = (display: Display) => {
    const { width, height } = overlap(bounds, display.bounds);
    return width * height;
  };
  return displays.toSorted((a, b) => area(b) - area(a))[0];
}

/** Bounds that lie on a display that is gone are moved into one that is there. */
export function onScreen(bounds: WindowBounds, displays: readonly Display[]): WindowBounds {
  const room = displayOf(bounds, displays)?.bounds;
  if (!room) return bounds;
  const visible = overlap(bounds, room);
  if (visible.width >= LEAST_VISIBLE && visible.height >= LEAST_VISIBLE) return bounds;
  const width = Math.min(bounds.width, room.width);
  const height = Math.min(bounds.height, room.height);
  return {
    x: clamp(bounds.x, room.x, room.x + room.width - width),
    y: clamp(bounds.y, room.y, room.y + room.height - height),
    width,
    height,
  };
}

/** Where a window of this size is centred on another display than that of `bounds`, or on the only one. */
export function centredElsewhere(size: Size, bounds: WindowBounds, displays: readonly Display[]) {
  const own = displayOf(bounds, displays);
  const room = (displays.find(({ id }) => id !== own?.id) ?? own)?.bounds ?? bounds;
  return {
    x: Math.round(room.x + (room.width - size.width) / 2),
    y: Math.round(room.y + (room.height - size.height) / 2),
  };
}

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

const area = ({ width, height }: Size) => width * height;
const shownBy = (display: Display, bounds: WindowBounds) => area(overlap(bounds, display.bounds));

/** The one that shows most of the window; the main one when none shows any. */
function displayOf(bounds: WindowBounds, displays: readonly Display[]): Display | undefined {
  return displays.toSorted((a, b) => shownBy(b, bounds) - shownBy(a, bounds))[0];
}

/** A window may be larger than its display only where the next ones show the rest of it. */
function hasRoom(bounds: WindowBounds, room: WindowBounds, displays: readonly Display[]): boolean {
  const fits = bounds.width <= room.width && bounds.height <= room.height;
  return fits || displays.reduce((sum, display) => sum + shownBy(display, bounds), 0) >= area(bounds);
}

/** Bounds of a display that is gone are moved into one that is there, and made as small as that. */
export function onScreen(bounds: WindowBounds, displays: readonly Display[]): WindowBounds {
  const room = displayOf(bounds, displays)?.bounds;
  if (!room) return bounds;
  const visible = overlap(bounds, room);
  const canBeFound = visible.width >= LEAST_VISIBLE && visible.height >= LEAST_VISIBLE;
  if (canBeFound && hasRoom(bounds, room, displays)) return bounds;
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

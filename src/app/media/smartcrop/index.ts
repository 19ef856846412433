import type { FocalPoint } from "model/types";

/** In px, or in fractions of the picture. */
export interface Crop {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/** Rounding leaves a crop that spans the picture a pixel or two of room, which says nothing. */
const NO_ROOM = 0.01;

/** Of a crop in fractions. */
export function focalPoint({ x, y, width, height }: Crop): FocalPoint {
  const percent = (start: number, room: number) => (room < NO_ROOM ? 50 : Math.min(100, (start / room) * 100));
  return { x: percent(x, 1 - width), y: percent(y, 1 - height) };
}

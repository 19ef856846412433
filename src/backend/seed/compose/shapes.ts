import { type Box, type Draft, type Extras, type Hex, rgb } from "backend/seed/compose/draft";
import { richText } from "backend/seed/compose/markup";
import type { Point } from "lib/geometry";
import { BASE_FONT_SIZE, pixelFrame } from "model/slide-size";
import type { ShapeKind } from "model/types";

type Shape = Draft<"shape">;

/** In place of a colour: the shape has the one that its slide's style gives it, and changes with the style. */
export const themed = undefined;
export type Paint = Hex | typeof themed;

export function shape(shapeType: ShapeKind, box: Box, fill: Paint, extras?: Extras<"shape">): Shape {
  return { type: "shape", shapeType, frame: pixelFrame(...box), fillColor: fill && rgb(fill), ...extras };
}

/** The share of the largest possible rounding that a radius in px is. */
export function rounding([, , width, height]: Box, radius: number): number {
  return Math.min(1, (2 * radius) / Math.min(Math.abs(width), Math.abs(height)));
}

export function rect(box: Box, fill: Paint, radius = 0): Shape {
  return shape("rectangle", box, fill, radius ? { cornerRadius: rounding(box, radius) } : {});
}

export function pill(box: Box, fill: Paint): Shape {
  return shape("rectangle", box, fill, { cornerRadius: 1 });
}

export function circle([x, y]: Point, radius: number, fill: Paint): Shape {
  return shape("ellipse", [x - radius, y - radius, 2 * radius, 2 * radius], fill);
}

/** The path is in px of the slide, and `box` lies around it. */
export function outline(box: Box, path: string, fill: Paint): Shape {
  return shape("custom-shape", box, fill, { path, viewBox: box });
}

/** The path is in a square of 100. */
export function emblem(box: Box, path: string, fill: Paint): Shape {
  return shape("custom-shape", box, fill, { path });
}

export function line([x1, y1]: Point, [x2, y2]: Point, color: Paint, width: number, extras?: Extras<"shape">): Shape {
  const length = Math.hypot(x2 - x1, y2 - y1);
  const degrees = (Math.atan2(y2 - y1, x2 - x1) * 180) / Math.PI;
  return {
    type: "shape",
    shapeType: "marker-line",
    frame: pixelFrame((x1 + x2 - length) / 2, (y1 + y2 - width) / 2, length, width),
    rotation: (degrees + 360) % 360,
    borderColor: color && rgb(color),
    ...extras,
  };
}

export function edged(plain: Shape, color: Hex, borderWidth: number): Shape {
  return { ...plain, border: true, borderColor: rgb(color), borderWidth };
}

/** With words inside it, bold unless `extras` says otherwise. */
export function labelled(plain: Shape, words: string, size: number, color: Paint, extras?: Extras<"shape">): Shape {
  const lettering = { fontSize: size / BASE_FONT_SIZE, fontWeight: 700, textColor: color && rgb(color) };
  return { ...plain, body: richText(words), ...lettering, textAlign: "center", verticalAlign: "center", ...extras };
}

import { type Colord, colord, extend } from "colord";
import a11y from "colord/plugins/a11y";
import names from "colord/plugins/names";
import { memoLimit } from "lib/collections/memo";

extend([names, a11y]);

/** r, g, b 0..255, a 0..1. The only stored form of a colour. */
export interface Color {
  readonly r: number;
  readonly g: number;
  readonly b: number;
  readonly a: number;
}

/** angle in degrees as in CSS: 0 to the top, 90 to the right. */
export interface Gradient {
  readonly start: Color;
  readonly stop: Color;
  readonly angle: number;
}

/** A text is any CSS notation; unreadable ones give nothing. */
export type ColorValue = Color | string | undefined;

/** Among a block's or a style's values of all kinds. */
export const isColor = (value: unknown): value is Color =>
  typeof value === "object" && value !== null && "r" in value && "a" in value;

export const WHITE: Color = { r: 255, g: 255, b: 255, a: 1 };
export const BLACK: Color = { r: 0, g: 0, b: 0, a: 1 };

const parse = memoLimit((color: ColorValue): Colord | undefined => {
  const parsed = color ? colord(color) : undefined;
  return parsed?.isValid() ? parsed : undefined;
}, 200);

export function toRgb(color: ColorValue): Color | undefined {
  return parse(color)?.toRgb();
}

/** "currentColor" stays. Written anew from the numbers, so nothing of a foreign text gets through. */
export function toCss(color: ColorValue): string | undefined {
  if (color === "currentColor") return color;
  const parsed = parse(color);
  return typeof color === "string" && color.startsWith("#") ? parsed?.toHex() : parsed?.toRgbString();
}

/** "#586ee0" */
export function toHex(color: ColorValue): string | undefined {
  return parse(color)?.alpha(1).toHex();
}

function linearGradient(start: ColorValue, stop: ColorValue, angle: number): string {
  return `linear-gradient(${Number(angle) || 0}deg,${toCss(start) ?? ""},${toCss(stop ?? start) ?? ""})`;
}

export function gradientToCss({ start, stop, angle }: Gradient): string {
  return linearGradient(start, stop, angle);
}

/** The gradient wins. */
export function backgroundsToCss(
  color: ColorValue,
  gradient?: Gradient,
): { readonly backgroundImage: string } | undefined {
  if (gradient) return { backgroundImage: gradientToCss(gradient) };
  return color ? { backgroundImage: linearGradient(color, color, 0) } : undefined;
}

export function setAlpha(color: ColorValue, alpha: number): Color | undefined {
  return parse(color)?.alpha(alpha).toRgb();
}

export function isTransparent(color: Color): boolean {
  return color.a === 0;
}

/** Words on it are read by its own colour rather than by what shines through. */
export function isSolid({ a = 1 }: Color): boolean {
  return a > 0.5;
}

/** By the contrast that normal text needs. */
export function isReadable(a: Color, b: Color): boolean {
  return colord(a).isReadable(b);
}

/** 1 to 21. */
export function contrast(a: Color, b: Color): number {
  return colord(a).contrast(b);
}

/** Below this contrast even large words can't be read. */
const FAINT = 2;

/** Whether words in it would be lost on the ground. */
export function isFaint(color: ColorValue, ground: Color): boolean {
  const own = parse(color);
  return own !== undefined && own.contrast(ground) < FAINT;
}

/** 0 to 255. */
export function getBrightness({ r, g, b }: Color): number {
  return (299 * r + 587 * g + 114 * b) / 1000;
}

/** For text on this colour. */
export function contrastColor(background: Color): Color {
  return colord(background).contrast(WHITE) >= colord(background).contrast(BLACK) ? WHITE : BLACK;
}

/** Of the ring that spreads on a press. */
export function rippleColor(color: ColorValue): string {
  return toHex(color) === "#ffffff" ? colord(WHITE).darken(0.1).toHex() : "#ffffff";
}

const TINTS = 8;

/** Eight tints, from the colour itself towards the end of the lightness scale that lies further away. */
export function lightnessRange(color: Color): readonly Color[] {
  const base = colord(color);
  const lightness = base.toHsl().l;
  const step = lightness > 60 ? -Math.floor(lightness / TINTS) : Math.floor((100 - lightness) / TINTS);
  return Array.from({ length: TINTS }, (_, index) => base.lighten((index * step) / 100).toRgb());
}

/** The colour, or as much lighter or darker as it needs for this contrast with the ground. */
export function shadeOn(ground: Color, color: Color, least: number): Color {
  if (contrast(color, ground) >= least) return color;
  const step = contrastColor(ground) === WHITE ? 0.1 : -0.1;
  const shades = Array.from({ length: 10 }, (_, index) => colord(color).lighten((index + 1) * step));
  return shades.find((shade) => shade.contrast(ground) >= least)?.toRgb() ?? color;
}

/** Round the colour wheel, in degrees. */
export function turnHue(color: Color, degrees: number): Color {
  return colord(color).rotate(degrees).toRgb();
}

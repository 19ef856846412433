/*
 * Turns the colour elements of a PPTX file into RGB colours with an opacity. A theme's slots are
 * read first, into a map that names them as slides do, and references to the theme are looked up
 * in it afterwards. Each colour starts from a base in one of several notations, and its child
 * elements then change it one after another, in light or in hue, saturation and lightness.
 * Channels run from 0 to 255 and stay unrounded until the end.
 */
import { FULL_TURN } from "app/import-export/importer/pptx/formulas";
import {
  attribute,
  child,
  children,
  firstOf,
  fraction,
  integer,
  type MaybeElement,
} from "app/import-export/importer/pptx/xml";
import { toRgb } from "lib/color";
import { clamp } from "lib/number";
import type { Color } from "model/types";

/** By the names that slides use: "accent1", "tx1", "bg1", "hlink". */
export type ThemeColors = ReadonlyMap<string, Color>;

/** Hue in 60000ths of a degree, saturation and lightness in percent. */
type Hsl = readonly [hue: number, saturation: number, lightness: number];
type Rgb = Pick<Color, "r" | "g" | "b">;

export const TRANSPARENT: Color = { r: 255, g: 255, b: 255, a: 0 };

const MAPPED = [
  "accent1",
  "accent2",
  "accent3",
  "accent4",
  "accent5",
  "accent6",
  "tx1",
  "tx2",
  "bg1",
  "bg2",
  "hlink",
  "folHlink",
];
const UNMAPPED = ["dk1", "dk2", "lt1", "lt2"];

/**
 * Hue 0, saturation 100 and lightness 50 give q = 1 and p = 0, and the three shifts then yield
 * 255, 0 and 0: red.
 */
function hslToRgb([hue, saturation, lightness]: Hsl): Rgb {
  const [s, l] = [clamp(saturation / 100, 0, 1), clamp(lightness / 100, 0, 1)];
  const q = l < 0.5 ? l * (1 + s) : l + s - l * s;
  const p = 2 * l - q;
  function channel(shift: number): number {
    // The second remainder brings negative hues into the range from 0 to 6, since an offset may
    // lead below zero or past a full turn.
    const n = ((((6 * hue) / FULL_TURN + shift) % 6) + 6) % 6;
    return 255 * (p + (q - p) * clamp(Math.min(n, 4 - n), 0, 1));
  }
  return { r: channel(2), g: channel(0), b: channel(-2) };
}

function rgbToHsl({ r, g, b }: Rgb): Hsl {
  const [max, min] = [Math.max(r, g, b), Math.min(r, g, b)];
  const [spread, lightness] = [max - min, (max + min) / 510];
  // Greys have no hue, and a spread of zero would be divided by below.
  if (spread === 0) return [0, 0, 100 * lightness];
  const saturation = spread / (lightness > 0.5 ? 510 - max - min : max + min);
  const sixths =
    max === r ? (g - b) / spread + (g < b ? 6 : 0) : max === g ? (b - r) / spread + 2 : (r - g) / spread + 4;
  return [(FULL_TURN * sixths) / 6, 100 * saturation, 100 * lightness];
}

const toLight = (channel: number) => (channel / 255) ** 2.2;
/**
 * Clamped before the power, as a negative base with a fractional exponent gives NaN.
 */
const fromLight = (light: number) => 255 * clamp(light, 0, 1) ** (1 / 2.2);

/** Tints and shades mix light, not the values that stand for it. */
function inLight({ r, g, b, a }: Color, change: (light: number) => number): Color {
  return { r: fromLight(change(toLight(r))), g: fromLight(change(toLight(g))), b: fromLight(change(toLight(b))), a };
}

/**
 * Opacity is kept. Saturation and lightness are clamped on the way back to RGB, so each modifier
 * starts from a colour that exists, and their order matters: lightness 40 with lumMod 0.75 and
 * lumOff 0.25 becomes 30, then 55.
 */
function inHsl(color: Color, change: (hsl: Hsl) => Hsl): Color {
  return { ...color, ...hslToRgb(change(rgbToHsl(color))) };
}

/**
 * Amounts are shares, where 1 stands for 100 percent. For a tint, 1 changes nothing and 0 gives
 * white: light of 0.2 with 0.4 becomes 1 - 0.8 * 0.4 = 0.68. A shade of 0 gives black.
 */
const MODIFIERS = new Map<string, (color: Color, amount: number) => Color>([
  ["alpha", (color, a) => ({ ...color, a })],
  ["alphaMod", (color, by) => ({ ...color, a: color.a * by })],
  ["alphaOff", (color, by) => ({ ...color, a: color.a + by })],
  ["tint", (color, by) => inLight(color, (light) => 1 - (1 - light) * by)],
  ["shade", (color, by) => inLight(color, (light) => light * by)],
  ["lumMod", (color, by) => inHsl(color, ([h, s, l]) => [h, s, l * by])],
  ["lumOff", (color, by) => inHsl(color, ([h, s, l]) => [h, s, l + 100 * by])],
  ["satMod", (color, by) => inHsl(color, ([h, s, l]) => [h, s * by, l])],
  ["satOff", (color, by) => inHsl(color, ([h, s, l]) => [h, s + 100 * by, l])],
  ["hueMod", (color, by) => inHsl(color, ([h, s, l]) => [h * by, s, l])],
  // Its amount is an angle, which was read as a percentage.
  ["hueOff", (color, by) => inHsl(color, ([h, s, l]) => [h + 100_000 * by, s, l])],
]);

const SHORT_WORDS: Readonly<Record<string, string>> = { dk: "dark", lt: "light", med: "medium" };

function baseColor(element: Element, colors: ThemeColors): Color | undefined {
  const value = attribute(element, "val") ?? "";
  const share = (name: string) => fraction(element, name) ?? 0;
  switch (element.localName) {
    case "srgbClr":
      return toRgb(`#${value}`);
    case "schemeClr":
      return colors.get(value);
    case "sysClr":
      return toRgb(`#${attribute(element, "lastClr")}`) ?? toRgb(value === "window" ? "white" : "black");
    case "prstClr":
      // Shortened names are spelled out as in CSS: dkBlue becomes darkblue. The capital after the
      // prefix is required, so that other names starting with the same letters stay whole.
      return toRgb(value.replace(/^(?:dk|lt|med)(?=[A-Z])/, (word) => SHORT_WORDS[word] ?? word).toLowerCase());
    case "scrgbClr":
      // These shares measure light, not channel values, and so need the curve.
      return { r: fromLight(share("r")), g: fromLight(share("g")), b: fromLight(share("b")), a: 1 };
    case "hslClr":
      return { ...hslToRgb([integer(element, "hue") ?? 0, 100 * share("sat"), 100 * share("lum")]), a: 1 };
    default:
      return undefined;
  }
}

/**
 * A modifier that is unknown or has no amount leaves the colour as it was.
 */
function modified(color: Color, modifier: Element): Color {
  const amount = fraction(modifier, "val");
  return amount === undefined ? color : (MODIFIERS.get(modifier.localName)?.(color, amount) ?? color);
}

/** The colour that an element such as solidFill holds, its modifiers worked in. */
export function readColor(parent: MaybeElement, colors: ThemeColors): Color | undefined {
  return firstOf(children(parent), (element) => {
    const base = baseColor(element, colors);
    if (!base) return undefined;
    // Applied in the order of the file. Opacity may leave its range between two modifiers and is
    // clamped only after the last.
    const { r, g, b, a } = children(element).reduce(modified, base);
    return { r: Math.round(r), g: Math.round(g), b: Math.round(b), a: clamp(a, 0, 1) };
  });
}

/** The colours of a theme, as a master's or a slide's colour map names them. */
export function themeColors(theme: MaybeElement, colorMap: MaybeElement): ThemeColors {
  const scheme = child(theme, "themeElements", "clrScheme");
  return new Map(
    [...MAPPED, ...UNMAPPED].flatMap((name) => {
      // The names dk1 to lt2 are slots themselves, while the others, such as tx1, depend on the
      // colour map. A name without a slot or colour is left out, so a reference to it finds
      // nothing.
      const slot = UNMAPPED.includes(name) ? name : attribute(colorMap, name);
      // The map is still being built, so a slot can't refer to another theme colour.
      const color = slot ? readColor(child(scheme, slot), new Map()) : undefined;
      return color ? [[name, color] as const] : [];
    }),
  );
}

export function rgba({ r, g, b, a }: Color): string {
  return `rgba(${r},${g},${b},${a})`;
}

import { backgroundsToCss, toCss, toRgb } from "lib/color";
import { expandTheme } from "model/theme/core";
import type { Block, Color, Gradient, Theme } from "model/types";

/** Each colour once, where it first occurs. */
export function distinctColors(colors: readonly Color[]): readonly Color[] {
  return [...new Map(colors.map((color) => [toCss(color), color])).values()];
}

/** For cards of styles and templates. */
export function themePreviewColors(theme: Theme): {
  readonly background: Readonly<Record<string, string | undefined>>;
  readonly text: Color;
  readonly accents: readonly Color[];
} {
  const { styles, bullet, link, backgroundColor, backgroundGradient } = expandTheme(theme);
  const candidates = [
    styles.paragraph,
    styles["headline-small"],
    styles["headline-medium"],
    styles.shape,
    bullet,
    link,
  ];
  return {
    background: { ...backgroundsToCss(backgroundColor, backgroundGradient) },
    text: styles["headline-big"].color,
    accents: distinctColors(candidates.flatMap(({ color }) => (typeof color === "object" ? color : []))).slice(0, 2),
  };
}

const COLOR_KEYS = new Set([
  "background",
  "backgroundColor",
  "borderColor",
  "categoryAxisColor",
  "category-labels/font-color",
  "fillColor",
  "overlayColor",
  "scaleAxisColor",
  "scale-labels/font-color",
  "textColor",
  "value-labels/font-color",
]);
const GRADIENT_KEYS = new Set(["backgroundGradient", "fillGradient"]);
/** In tags only: the words of a text may speak of colours too. */
const STYLE_COLOR = /<[^<>]*["';\s]color:\s*([^;"'<>]+)/g;

function colorsOf([key, value]: [string, unknown]): readonly (Color | undefined)[] {
  if (!value) return [];
  if (COLOR_KEYS.has(key)) return [value as Color];
  if (GRADIENT_KEYS.has(key)) return [(value as Gradient).start, (value as Gradient).stop];
  return key === "body" ? [...String(value).matchAll(STYLE_COLOR)].map(([, color]) => toRgb(color?.trim())) : [];
}

/** Every colour that a block has of its own, in its text too. */
export function blockColors(block: Block): readonly Color[] {
  return Object.entries(block)
    .flatMap(colorsOf)
    .filter((color) => color !== undefined);
}

import { over } from "lib/collections";
import type { Color, ResolvedTheme, TextStyle, TextStyleName, Theme } from "model/types";

/** Largest first. */
export const textStyles: readonly TextStyleName[] = [
  "headline-big",
  "headline-medium",
  "headline-small",
  "paragraph",
  "small-text",
];

export type ThemeBase = Pick<
  Theme,
  | "primaryColor"
  | "backgroundColor"
  | "backgroundGradient"
  | "fontFamily"
  | "textColor"
  | "baseSize"
  | "paragraphSpacing"
>;

/** Of the default theme; it fills the last gaps of the others. */
export const defaultBase = {
  primaryColor: { r: 147, g: 157, b: 168, a: 1 },
  backgroundColor: { r: 250, g: 250, b: 252, a: 1 },
  textColor: { r: 43, g: 42, b: 53, a: 1 },
  fontFamily: "Inter",
  baseSize: 1,
} satisfies ThemeBase;

/**
 * The base with what a theme sets over it. Another person's file can hold a number for a font or a word for a size;
 * working with those can throw, and here that would take the whole presentation along.
 */
function overTyped<Base extends object, Own extends object>(base: Base, own: Own | undefined): Base & Own {
  const fits = ([key, value]: readonly [string, unknown]) =>
    !(key in base) || typeof value === typeof base[key as keyof Base];
  return over(base, Object.fromEntries(Object.entries(own ?? {}).filter(fits)) as Own);
}

function completeBase<Base extends ThemeBase>(base: Base) {
  const backgroundColor = base.backgroundGradient?.start ?? defaultBase.backgroundColor;
  return overTyped({ ...defaultBase, backgroundColor }, base);
}

/** Link, bullet and all styles that follow from a theme's colours, font and size. */
export function buildTheme(base: ThemeBase): Pick<ResolvedTheme, "link" | "bullet" | "styles"> {
  const { primaryColor, backgroundColor, textColor, fontFamily, baseSize, paragraphSpacing = 0 } = completeBase(base);
  const text = (color: Color, size: number, fontWeight: number): Required<TextStyle> => ({
    fontFamily,
    color,
    fontSize: size * baseSize,
    fontWeight,
    fontStyle: "normal",
    letterSpacing: 0,
    lineHeight: 1.2,
    paragraphSpacing,
    textTransform: "none",
    textDecoration: "none",
  });
  return {
    link: { color: primaryColor },
    bullet: { color: primaryColor },
    styles: {
      "headline-big": text(primaryColor, 3, 700),
      "headline-medium": text(primaryColor, 2, 700),
      "headline-small": text(textColor, 1.5, 700),
      paragraph: text(textColor, 1, 400),
      "small-text": text(textColor, 0.7, 400),
      shape: { color: primaryColor, strokeColor: textColor, textColor },
      table: {
        fontFamily,
        fontSize: baseSize,
        color: textColor,
        backgroundColor,
        headerBackgroundColor: primaryColor,
        headerTextColor: backgroundColor,
        alternateRowBackgroundColor: { ...primaryColor, a: 0.1 },
        alternateRowTextColor: textColor,
        borderColor: primaryColor,
      },
      chart: {
        fontFamily,
        fontSize: 0.8 * baseSize,
        color: primaryColor,
        textColor,
        axisColor: textColor,
        strokeColor: primaryColor,
        palette: "varied",
      },
    },
  };
}

/** The ground that the theme's colours were made for. */
export const homeOf = ({ backgroundColor, backgroundGradient }: ResolvedTheme): Color =>
  backgroundGradient?.start ?? backgroundColor;

/** Views compare themes by identity, and many slides share one. */
const expanded = new WeakMap<Theme, ResolvedTheme>();

/** The theme with every gap filled: buildTheme, with what the theme sets itself on top. */
export function expandTheme(theme: Theme): ResolvedTheme {
  const known = expanded.get(theme);
  if (known) return known;
  const built = buildTheme(theme);
  const names = Object.keys(built.styles) as (keyof ResolvedTheme["styles"])[];
  const styles = Object.fromEntries(names.map((name) => [name, overTyped(built.styles[name], theme.styles?.[name])]));
  const result: ResolvedTheme = {
    ...completeBase(theme),
    link: over(built.link, theme.link),
    bullet: over(built.bullet, theme.bullet),
    styles: { ...built.styles, ...styles },
  };
  expanded.set(theme, result).set(result, result);
  return result;
}

// The colours and fonts of a theme: where they are used, and how one gives way to another.
import { nearestWeight } from "app/editor/operations/companions";
import type { Used } from "app/text/styles/core";
import { t } from "app/text/styles/texts";
import { isColor, toCss } from "lib/color";
import { isPlainObject } from "lib/equal";
import { fontCssName } from "model/text-style";
import { expandTheme, textStyles } from "model/theme/core";
import type { Color, FontFamily, FontFamilyName, Theme } from "model/types";

/**
 * Works on the expanded theme, so defaults count as used. A gradient hides the plain background
 * colour, which is then left out.
 */
function partsOf(theme: Theme): readonly (readonly [place: string, part: object])[] {
  const { styles, link, bullet, backgroundColor, backgroundGradient } = expandTheme(theme);
  return [
    ...[...textStyles, ...(["shape", "table", "chart"] as const)].map(
      (name) => [t(`place/${name}`), styles[name]] as const,
    ),
    [t("place/link"), link],
    [t("place/bullet"), bullet],
    [t("place/background"), backgroundGradient ?? { backgroundColor }],
  ];
}

/**
 * Values with the same key become one entry, in the order in which they are first met. The Set
 * lists a place once even if its part has the value twice.
 */
function used<Value>(theme: Theme, valuesOf: (part: object) => readonly Value[], keyOf: (value: Value) => unknown) {
  const found = new Map<unknown, Used<Value>>();
  for (const [place, part] of partsOf(theme)) {
    for (const value of valuesOf(part)) {
      found.set(keyOf(value), { value, places: [...new Set([...(found.get(keyOf(value))?.places ?? []), place])] });
    }
  }
  return [...found.values()];
}

export function usedColors(theme: Theme): readonly Used<Color>[] {
  // Keyed by CSS text, because a Map would take two equal colour objects for different ones. Only
  // a part's direct values are looked at.
  return used(theme, (part) => Object.values(part).filter(isColor), toCss);
}

export function usedFonts(theme: Theme): readonly Used<FontFamilyName>[] {
  const familyOf = ({ fontFamily }: { readonly fontFamily?: FontFamilyName }) => (fontFamily ? [fontFamily] : []);
  return used(theme, familyOf, String);
}

/** Also where it is only what the theme's gaps are filled with. */
export function replaceColor<Some extends Theme>(theme: Some, from: Color, to: Color): Some {
  // Walks the expanded theme beside the given one: `drawn` decides whether a colour matches, `own`
  // is what goes back where it doesn't. That keeps gaps as gaps. If only the default link colour
  // matches, a theme without a link gets one with just that colour.
  function replace(own: unknown, drawn: unknown): unknown {
    if (isColor(drawn)) return toCss(drawn) === toCss(from) ? to : own;
    if (!isPlainObject(drawn)) return own;
    const given = (own ?? {}) as Record<string, unknown>;
    const entries = Object.entries(drawn).map(([key, value]) => [key, replace(given[key], value)] as const);
    // Identity is enough here, since replace hands back `own` itself where nothing below it has
    // changed.
    const changed = entries.filter(([key, value]) => value !== given[key]);
    return changed.length > 0 ? { ...given, ...Object.fromEntries(changed) } : own;
  }
  return replace(theme, expandTheme(theme)) as Some;
}

/** Text styles take the nearest weight that the new family has. */
export function replaceFont<Some extends Theme>(theme: Some, from: FontFamilyName, to: FontFamily): Some {
  const drawn = expandTheme(theme);
  const fontFamily = fontCssName(to);
  // Gives false for a part in another family, and spreading false adds nothing. A part without a
  // weight doesn't get one.
  const changed = (part: { readonly fontFamily?: string; readonly fontWeight?: number; readonly color?: unknown }) =>
    part.fontFamily === from && {
      fontFamily,
      ...(part.fontWeight && { fontWeight: nearestWeight(to, part.fontWeight) }),
    };
  // Families are compared as drawn but spread over what the theme itself gives, so defaults of
  // other parts aren't copied in.
  return {
    ...theme,
    ...(drawn.fontFamily === from && { fontFamily }),
    link: { ...theme.link, ...changed(drawn.link) },
    bullet: { ...theme.bullet, ...changed(drawn.bullet) },
    styles: Object.fromEntries(
      Object.entries(drawn.styles).map(([name, part]) => [
        name,
        { ...theme.styles?.[name as keyof typeof drawn.styles], ...changed(part) },
      ]),
    ),
  };
}

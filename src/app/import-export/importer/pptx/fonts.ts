import { defaultFonts, webFontCatalogue } from "app/slides/fonts/catalogue";
import { fontCssName } from "model/text-style";
import type { FontFamily, FontFamilyName } from "model/types";

/** For a typeface that isn't here, one of its kind; where there is one, with the same widths. */
const STAND_INS: readonly (readonly [RegExp, FontFamilyName])[] = [
  [/mono|courier|consol|menlo|code|typewriter/, "Cousine"],
  [/narrow|condensed/, "Archivo Narrow"],
  [/^(?:calibri|carlito|candara|corbel|gill sans)/, "Source Sans Pro"],
  [/^(?:verdana|segoe|dejavu sans)/, "Open Sans"],
  [/^(?:century gothic|futura|avenir|tw cen)/, "Jost"],
  [/^impact/, "Anton"],
  [/^(?:georgia|palatino|book antiqua|bookman|century)/, "Gelasio"],
  [/^(?:cambria|caladea|constantia)/, "Source Serif Pro"],
  [/garamond/, "EB Garamond"],
  [/^times|roman|baskerville|(?<!sans[ -]?)serif/, "Tinos"],
];
/** Has the widths of Arial and Helvetica. */
const LAST_RESORT = "Arimo";
const FACE_NAME = / (?:thin|(?:extra|semi|demi) ?(?:light|bold)|light|regular|medium|bold|black|heavy)$/;

/** Always one that can be used. */
export function typefaceToFont(typeface: string, fonts: readonly FontFamily[]): FontFamilyName {
  const name = typeface.trim().toLowerCase();
  const families = [...fonts, ...defaultFonts, ...webFontCatalogue];
  const named = (wanted: string) => families.find(({ fontFamily }) => fontFamily.toLowerCase() === wanted);
  const family = named(name) ?? named(name.replace(FACE_NAME, ""));
  return family ? fontCssName(family) : (STAND_INS.find(([pattern]) => pattern.test(name))?.[1] ?? LAST_RESORT);
}

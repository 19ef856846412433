/*
 * Turns a palette into custom properties, each colour once as given and once as bare channels:
 * "#586EE0" also gives "88,110,224". A colour that can't be read is repeated as it is.
 */
import { toRgb } from "lib/color";

/** For each colour "--action" and "--action-rgb". */
export function colorsToCssVars(colors: Readonly<Record<string, string>>): Readonly<Record<`--${string}`, string>> {
  return Object.fromEntries(
    Object.entries(colors).flatMap(([name, color]) => {
      const rgb = toRgb(color);
      return [
        [`--${name}`, color],
        [`--${name}-rgb`, rgb ? [rgb.r, rgb.g, rgb.b].join(",") : color],
      ];
    }),
  );
}

import { isTransparent, toHex, toRgb } from "lib/color";
import type { Color } from "model/types";

/** "EE4B26" */
export function hexDigits(color: Color): string {
  return toHex(color)?.slice(1).toUpperCase() ?? "";
}

/** Four digits are a colour in CSS, but in a field they are six that were never finished. */
const WHOLE_HEX = /^(?:[\da-f]{3}|[\da-f]{6}|[\da-f]{8})$/;
const DIGITS_ONLY = /^[\da-f]*$/;
const NAMES_OPACITY = /^(?:[\da-f]{8}|transparent|\w+\((?:.*\/.*|(?:.*,){3}.*)\))$/;

/**
 * Hex digits, or any notation pasted from a style sheet; nothing for the rest. The opacity stays that of `current`
 * unless the text names one, or the new colour could not be seen with it.
 */
export function parseColor(text: string, current?: Color): Color | undefined {
  const plain = text
    .trim()
    .toLowerCase()
    .replace(/^#+|;$/g, "");
  if (DIGITS_ONLY.test(plain) && !WHOLE_HEX.test(plain)) return undefined;
  const color = toRgb(WHOLE_HEX.test(plain) ? `#${plain}` : plain);
  if (!color || !current || isTransparent(current) || NAMES_OPACITY.test(plain)) return color;
  return { ...color, a: current.a };
}

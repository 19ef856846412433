import { cssValue } from "lib/css";

export const TEXT_PROPERTIES = [
  "color",
  "font-family",
  "font-size",
  "letter-spacing",
  "font-style",
  "font-weight",
  "text-transform",
  "text-decoration",
] as const;

export type TextProperty = (typeof TEXT_PROPERTIES)[number];

/** The declarations of a style attribute that rich text may have, each value through the gate. */
export function readInlineStyle(style = ""): readonly (readonly [property: TextProperty, value: string])[] {
  return style.split(";").flatMap((declaration) => {
    const [name = "", text] = declaration.split(":").map((piece) => piece.trim());
    const property = TEXT_PROPERTIES.find((known) => known === name.toLowerCase());
    const value = property && cssValue(property, text);
    return property && value ? [[property, value] as const] : [];
  });
}

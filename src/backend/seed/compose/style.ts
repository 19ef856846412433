/*
 * Builds a deck's whole style from three colours and, at will, its fonts. `style` turns the
 * colours into `Color` values, then sets every text style from `typeScale`, in which sizes are px
 * until they are divided by `BASE_FONT_SIZE`. Headlines get the face; paragraphs and small text
 * get none of their own.
 */
import { seedId } from "backend/seed/cast";
import { type Hex, rgb } from "backend/seed/compose/draft";
import { daysAgo } from "backend/seed/time";
import { contrast } from "lib/color";
import { BASE_FONT_SIZE } from "model/slide-size";
import type { FontFamily, FontFamilyName, StyleEntity, TextStyle, TextStyleName } from "model/types";

/** The same in every style of the sample decks, so that a text's frame is known without its slide. */
export const typeScale: Readonly<Record<TextStyleName, { readonly size: number; readonly lineHeight: number }>> = {
  "headline-big": { size: 200, lineHeight: 1 },
  "headline-medium": { size: 120, lineHeight: 1 },
  "headline-small": { size: 60, lineHeight: 1.15 },
  paragraph: { size: 44, lineHeight: 1.3 },
  "small-text": { size: 34, lineHeight: 1.3 },
};

export type Face = Pick<TextStyle, "fontFamily" | "fontWeight" | "letterSpacing" | "textTransform">;

const outfit: Face = { fontFamily: "font-Outfit", fontWeight: 800, letterSpacing: -0.025 };

/**
 * A given `face` replaces Outfit as a whole: what it leaves out is not filled in from the default.
 */
interface Palette {
  readonly ground: Hex;
  readonly ink: Hex;
  readonly accent: Hex;
  /** Of headlines; Outfit */
  readonly face?: Face;
  /** Of everything else; Lato */
  readonly fontFamily?: FontFamilyName;
  /** Uploaded families among the two. */
  readonly fonts?: readonly FontFamily[];
}

export function style(name: string, palette: Palette): StyleEntity {
  const { face = outfit, fontFamily = "Lato", fonts } = palette;
  // `rgb` throws on a hex that it can't read, so a mistyped palette fails as soon as its module or
  // function runs.
  const [ground, ink, accent] = [rgb(palette.ground), rgb(palette.ink), rgb(palette.accent)];
  const textStyle = (textStyleName: TextStyleName, own?: Face): TextStyle => {
    const { size, lineHeight } = typeScale[textStyleName];
    return { ...own, color: ink, fontSize: size / BASE_FONT_SIZE, lineHeight };
  };
  // The id is built from the name alone, so each style needs a name of its own. Small headlines
  // have half the face's letter spacing, -0.0125 for Outfit. Words on shapes take the ground or
  // the ink, whichever contrasts more with the accent, and the ink when both are equal.
  return {
    id: seedId("style", name),
    kind: "style",
    name,
    createdAt: daysAgo(300),
    backgroundColor: ground,
    textColor: ink,
    primaryColor: accent,
    fontFamily,
    fonts,
    styles: {
      "headline-big": textStyle("headline-big", face),
      "headline-medium": textStyle("headline-medium", face),
      "headline-small": textStyle("headline-small", { ...face, letterSpacing: (face.letterSpacing ?? 0) / 2 }),
      paragraph: textStyle("paragraph"),
      "small-text": textStyle("small-text"),
      shape: { textColor: contrast(accent, ink) < contrast(accent, ground) ? ground : ink },
      table: {
        headerBackgroundColor: ink,
        alternateRowBackgroundColor: { ...ink, a: 0.07 },
        borderColor: { ...ink, a: 0.2 },
      },
    },
  };
}

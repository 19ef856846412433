// The two styles of a brand. Where its colour would swallow one of their fixed colours, black or white stands in.
import type { GeneratorLook } from "app/templates/generator/core";
import { contrastColor, getBrightness, isReadable, WHITE } from "lib/color";
import { expandTheme } from "model/theme/core";
import type { Color, ResolvedTheme, Theme } from "model/types";

/**
 * These two ids must differ, as withOwnStyles tells the styles apart by them when it hands out new
 * ones.
 */
const PRIMARY_ID = "7b1d6a52-3c0e-4f5b-9a47-5e2c8d90f1a1";
const ACCENT_ID = "c4e8f3b6-91a2-4d7c-8b35-0f6a7d21e9b2";
const BODY_FONT = "font-Nimbus Sans L";
const INK: Color = { r: 21, g: 21, b: 23, a: 1 };
const GREY: Color = { r: 79, g: 79, b: 80, a: 1 };
/** Brighter than this, a bar can't be told from a white slide. */
const PALE = 225;

/**
 * Keeps the wanted colour where it can be read: a white link on a white slide gives way to a dark
 * one, a deep blue link stays.
 */
const readable = (color: Color, ground: Color) => (isReadable(color, ground) ? color : contrastColor(ground));

function base({ family }: GeneratorLook) {
  // Without an uploaded font there is no fonts key at all, rather than one that holds undefined.
  return { baseSize: 1, fontFamily: BODY_FONT, ...(family && { fonts: [family] }) } satisfies Partial<Theme>;
}

/**
 * The slide is white, so the brand's colour is checked against white where it is used for links
 * and bullets. Where it is the ground, as in shapes, the text on it is chosen to suit. For the
 * chart its brightness decides: above 225 grey takes its place.
 */
export function primaryStyle(look: GeneratorLook): ResolvedTheme {
  const { color, font } = look;
  return expandTheme({
    ...base(look),
    id: PRIMARY_ID,
    name: "Brand: Primary",
    primaryColor: color,
    backgroundColor: WHITE,
    textColor: INK,
    link: { color: readable(color, WHITE) },
    bullet: { color: readable(color, WHITE) },
    styles: {
      "headline-big": {
        fontFamily: font,
        color: INK,
        fontSize: 5,
        fontWeight: 700,
        lineHeight: 1,
        letterSpacing: -0.04,
      },
      "headline-medium": { color: INK, fontWeight: 700, lineHeight: 1, letterSpacing: -0.03 },
      "headline-small": { color: GREY, fontSize: 1.2, fontWeight: 400, lineHeight: 1.2, letterSpacing: -0.01 },
      paragraph: { fontSize: 0.7, fontWeight: 400, lineHeight: 1.4, letterSpacing: 0 },
      "small-text": { color: GREY, fontSize: 0.5, fontWeight: 400, lineHeight: 1.4 },
      shape: { color, textColor: contrastColor(color) },
      table: { headerTextColor: readable(WHITE, color) },
      chart: getBrightness(color) > PALE ? { color: GREY, strokeColor: GREY } : {},
    },
  });
}

/**
 * Here the brand's colour is the ground, and what stands on it is chosen to suit. Shapes have the
 * same colour as the slide and show by their outline. The table brings a dark ground of its own,
 * so its text is checked against INK and not against the slide.
 */
export function accentStyle(look: GeneratorLook): ResolvedTheme {
  const { color: ground, font } = look;
  const color = contrastColor(ground);
  // White wherever it can be read, even where contrastColor would choose black for the text. On a
  // pale ground it turns dark as well.
  const light = readable(WHITE, ground);
  const headline = { fontFamily: font, color, fontWeight: 700, lineHeight: 1 };
  const text = { fontFamily: BODY_FONT, color, fontWeight: 400 };
  return expandTheme({
    ...base(look),
    id: ACCENT_ID,
    name: "Brand: Accent",
    primaryColor: light,
    backgroundColor: ground,
    textColor: color,
    link: { color },
    bullet: { color: readable(GREY, ground) },
    styles: {
      "headline-big": { ...headline, fontSize: 5, letterSpacing: -0.04 },
      "headline-medium": { ...headline, fontSize: 2, letterSpacing: -0.03 },
      "headline-small": { ...text, fontSize: 1.2, lineHeight: 1.2, letterSpacing: -0.01 },
      paragraph: { ...text, fontSize: 0.7, lineHeight: 1.4, letterSpacing: 0 },
      "small-text": { ...text, fontSize: 0.5, lineHeight: 1.4 },
      shape: { color: ground, textColor: color, strokeColor: light },
      table: {
        fontFamily: BODY_FONT,
        fontSize: 1,
        color: readable(color, INK),
        backgroundColor: INK,
        headerBackgroundColor: GREY,
        headerTextColor: WHITE,
        alternateRowBackgroundColor: { ...GREY, a: 0.1 },
        alternateRowTextColor: light,
        borderColor: GREY,
      },
      chart: {
        fontFamily: BODY_FONT,
        fontSize: 0.8,
        color: light,
        textColor: light,
        axisColor: light,
        strokeColor: readable(GREY, ground),
      },
    },
  });
}

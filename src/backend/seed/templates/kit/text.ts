import { type Box, type Draft, type Extras, type Hex, rgb } from "backend/seed/compose/draft";
import { richText } from "backend/seed/compose/markup";
import { labelled as labelledAsDrawn } from "backend/seed/compose/shapes";
import { BASE_FONT_SIZE, pixelFrame } from "model/slide-size";
import type { TextStyleName } from "model/types";

export interface Setting extends Extras<"text"> {
  /** px */
  readonly size?: number;
  readonly color?: Hex;
}

function setIn(textStyle: TextStyleName) {
  return (box: Box, words: string, { size, color, ...extras }: Setting = {}): Draft<"text"> => ({
    type: "text",
    textStyle,
    frame: pixelFrame(...box),
    body: richText(words),
    fontSize: size && size / BASE_FONT_SIZE,
    textColor: color && rgb(color),
    ...extras,
  });
}

export const display = setIn("headline-big");
export const headline = setIn("headline-medium");
export const subhead = setIn("headline-small");
export const body = setIn("paragraph");
export const small = setIn("small-text");

export const centred = { textAlign: "center" } as const;
export const flushRight = { textAlign: "right" } as const;
/** More words make it grow upwards, away from what stands under it. */
export const standing = { verticalAlign: "bottom" } as const;
export const midway = { verticalAlign: "center" } as const;
export const capitals = { textTransform: "uppercase", letterSpacing: 0.12, fontWeight: 700, size: 26 } as const;

/** A slide's headline in its usual place, with room for a second line. */
export function topic(words: string, setting?: Setting): Draft<"text"> {
  return headline([120, 110, 1680, 200], words, setting);
}

/** What stands at the foot of every slide. */
export function footnote(words: string, setting?: Setting): Draft<"text"> {
  return small([120, 1000, 800, 40], words, { size: 24, ...setting });
}

/** Longer words than ours are set smaller, until they find room. */
export const labelled: typeof labelledAsDrawn = (...[plain, words, size, color, extras]) =>
  labelledAsDrawn(plain, words, size, color, { ...extras, textFit: 1 });

/** A name on one line, and what there is to say about it. */
export function entry([left, top, width, height]: Box, name: string, words: string, setting?: Setting) {
  return [
    subhead([left, top, width, 72], name, setting),
    body([left, top + 72, width, height - 72], words, { size: 36, ...setting }),
  ];
}

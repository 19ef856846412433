import { type Draft, type Extras, type Hex, LEFT, RIGHT, rgb } from "backend/seed/compose/draft";
import { richText } from "backend/seed/compose/markup";
import { typeScale } from "backend/seed/compose/style";
import { REFERENCE_WIDTH } from "lib/geometry";
import { BASE_FONT_SIZE, pixelFrame } from "model/slide-size";
import type { TextStyleName } from "model/types";

/** Where the first line stands: `x` is its start, middle or end, as it is aligned. */
type Anchor = readonly [x: number, baseline: number];

export interface Lettering extends Extras<"text"> {
  /** px */
  readonly size?: number;
  readonly color?: Hex;
  /** Not given: a little more than the longest line is likely to need. */
  readonly width?: number;
}

/** How far the baseline lies below the middle of a line, in em. It hardly differs between the fonts in use. */
const BASELINE_DROP = 0.37;
const SHARE_BEFORE_ANCHOR = { left: 0, justify: 0, center: 0.5, right: 1 };

/** In em. The fonts can't be measured here, so it errs on the wide side, and most of all for a few letters. */
function likelyWidth(line: string): number {
  return line.replace(/<[^>]*>/g, "").length * 0.53 + 0.9;
}

/** Lines break only where the words say so: that is how the frame's height is known. */
function setIn(textStyle: TextStyleName) {
  return ([x, baseline]: Anchor, words: string, lettering: Lettering = {}): Draft<"text"> => {
    const { size: ownSize, color, width: ownWidth, ...extras } = lettering;
    const { lineHeight = typeScale[textStyle].lineHeight, paragraphSpacing = 0, textAlign = "left" } = extras;
    const size = ownSize ?? typeScale[textStyle].size;
    const lines = words.split("\n");
    const before = SHARE_BEFORE_ANCHOR[textAlign];
    // Longer words that somebody writes keep off the slide's edge, too.
    const end = textAlign === "left" && x >= LEFT - 6 && x < RIGHT ? RIGHT : REFERENCE_WIDTH;
    const room = Math.min(x / before, (end - x) / (1 - before));
    const width = ownWidth ?? Math.floor(Math.min(Math.max(...lines.map(likelyWidth)) * size, room));
    const top = Math.round(baseline - size * (lineHeight / 2 + BASELINE_DROP));
    const height = size * (lines.length * lineHeight + (lines.length - 1) * paragraphSpacing);
    return {
      type: "text",
      textStyle,
      frame: pixelFrame(x - width * before, top, width, height),
      body: richText(words),
      fontSize: ownSize && ownSize / BASE_FONT_SIZE,
      textColor: color && rgb(color),
      ...extras,
    };
  };
}

export const title = setIn("headline-big");
export const heading = setIn("headline-medium");
export const subheading = setIn("headline-small");
export const paragraph = setIn("paragraph");
export const caption = setIn("small-text");

/** A slide's one-line heading in its usual place, and what is said under it. Others may be longer, and have all the width. */
export function header(words: string, under?: string, width = RIGHT - LEFT): readonly Draft<"text">[] {
  // Large letters carry more space at their side.
  const top = heading([LEFT - 6, 204], words, { width });
  return under ? [top, paragraph([LEFT, 282], under, { size: 38, width })] : [top];
}

// Whoever gives a style another background, or its shapes and cells another fill, hasn't thought of all the words on it.
import { lostOn } from "app/text/styles/following";
import { homeOf, isSolid } from "app/text/styles/grounds";
import { contrast, contrastColor, toRgb } from "lib/color";
import { isEqual } from "lib/equal";
import { expandTheme, textStyles } from "model/theme/core";
import type { Color, ResolvedTheme, Theme } from "model/types";

type Part = keyof ResolvedTheme["styles"];

interface Written {
  readonly part: Part;
  readonly words: string;
  /** The part's own. */
  readonly ground?: string;
  /** The contrast that it needs, where it is no word. */
  readonly least?: number;
}

const WRITTEN: readonly Written[] = [
  ...textStyles.map((part) => ({ part, words: "color" })),
  { part: "shape", words: "textColor", ground: "color" },
  { part: "table", words: "color", ground: "backgroundColor" },
  { part: "table", words: "alternateRowTextColor", ground: "alternateRowBackgroundColor" },
  { part: "table", words: "headerTextColor", ground: "headerBackgroundColor" },
  { part: "chart", words: "textColor" },
  { part: "chart", words: "axisColor" },
  { part: "chart", words: "color", least: 2 },
  { part: "chart", words: "strokeColor", least: 2 },
];

interface Inked {
  readonly ink: Color;
  readonly ground: Color;
}

function inkedIn(theme: ResolvedTheme, { part, words, ground }: Written): Inked {
  const colors = theme.styles[part] as Readonly<Record<string, Color>>;
  const own = ground && colors[ground];
  return { ink: colors[words] ?? theme.textColor, ground: own && isSolid(own) ? own : homeOf(theme) };
}

/** The contrast below which a pale colour may not get paler. */
const PALE = 3;

/** A colour that was chosen along with the ground stays, also when it is pale. */
function isLost({ ink, ground }: Inked, before: Inked, least?: number): boolean {
  const isPaler = contrast(ink, ground) < Math.min(least ?? PALE, 0.9 * contrast(ink, before.ground));
  return isEqual(ink, before.ink) && (isPaler || lostOn(ground, before.ground, least)(ink));
}

/** The style with words that can be read on what they stand on. `before`: as it was. */
export function legible<Style extends Theme>(style: Style, before: Theme): Style {
  const old = expandTheme(before);
  const onSlide = (theme: ResolvedTheme, ink = theme.textColor): Inked => ({ ink, ground: homeOf(theme) });
  const now = onSlide(expandTheme(style));
  const color = contrastColor(now.ground);
  // Most other colours follow from it.
  let result = isLost(now, onSlide(old)) ? { ...style, textColor: color } : style;
  for (const part of ["link", "bullet"] as const) {
    const partOf = (theme: ResolvedTheme) => onSlide(theme, toRgb(theme[part].color));
    if (isLost(partOf(expandTheme(result)), partOf(old))) result = { ...result, [part]: { ...result[part], color } };
  }
  for (const place of WRITTEN) {
    const { part, words, least } = place;
    const inked = inkedIn(expandTheme(result), place);
    if (!isLost(inked, inkedIn(old, place), least)) continue;
    const own = { ...result.styles?.[part], [words]: contrastColor(inked.ground) };
    result = { ...result, styles: { ...result.styles, [part]: own } };
  }
  return result;
}

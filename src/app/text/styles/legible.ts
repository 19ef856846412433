// Whoever gives a style another background, or its shapes and cells another fill, hasn't thought of all the words on it.
import { lostOn } from "app/text/styles/following";
import { homeOf, isSolid } from "app/text/styles/grounds";
import { contrastColor, isFaint } from "lib/color";
import { isEqual } from "lib/equal";
import { expandTheme, textStyles } from "model/theme/core";
import type { Color, ResolvedTheme, Theme } from "model/types";

type Part = keyof ResolvedTheme["styles"];

interface Written {
  readonly part: Part;
  readonly words: string;
  /** The part's own. */
  readonly ground?: string;
}

const WRITTEN: readonly Written[] = [
  ...textStyles.map((part) => ({ part, words: "color" })),
  { part: "shape", words: "textColor", ground: "color" },
  { part: "table", words: "color", ground: "backgroundColor" },
  { part: "table", words: "alternateRowTextColor", ground: "alternateRowBackgroundColor" },
  { part: "table", words: "headerTextColor", ground: "headerBackgroundColor" },
  { part: "chart", words: "textColor" },
  { part: "chart", words: "axisColor" },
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

/** A colour that was chosen along with the ground stays, also when it is pale. */
const isLost = ({ ink, ground }: Inked, before: Inked | undefined) =>
  before ? isEqual(ink, before.ink) && lostOn(ground, before.ground)(ink) : isFaint(ink, ground);

/** The style with words that can be read on what they stand on. `before`: as it was; nothing for a new one. */
export function legible<Style extends Theme>(style: Style, before: Theme | undefined): Style {
  const old = before && expandTheme(before);
  const inkOf = (theme: ResolvedTheme): Inked => ({ ink: theme.textColor, ground: homeOf(theme) });
  const now = inkOf(expandTheme(style));
  // Most other colours follow from it.
  let result = isLost(now, old && inkOf(old)) ? { ...style, textColor: contrastColor(now.ground) } : style;
  for (const place of WRITTEN) {
    const { part, words } = place;
    const inked = inkedIn(expandTheme(result), place);
    if (!isLost(inked, old && inkedIn(old, place))) continue;
    const own = { ...result.styles?.[part], [words]: contrastColor(inked.ground) };
    result = { ...result, styles: { ...result.styles, [part]: own } };
  }
  return result;
}

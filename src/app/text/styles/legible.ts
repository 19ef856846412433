// Whoever gives a style another background, or its shapes and cells another fill, hasn't thought of all the words on it.
import { LEGIBLE, READABLE } from "app/text/styles/following";
import { contrast, contrastColor, isFaint, isSolid, toRgb } from "lib/color";
import { isEqual } from "lib/equal";
import { expandTheme, homeOf, textStyles } from "model/theme/core";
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
  /** The style's own, and not what follows from another colour. */
  readonly own?: unknown;
}

function inkedIn(style: Theme, { part, words, ground }: Written): Inked {
  const theme = expandTheme(style);
  const colors = theme.styles[part] as Readonly<Record<string, Color>>;
  const fill = ground && colors[ground];
  const own = (style.styles?.[part] as Readonly<Record<string, unknown>> | undefined)?.[words];
  return { own, ink: colors[words] ?? theme.textColor, ground: fill && isSolid(fill) ? fill : homeOf(theme) };
}

/** Of text, a link or the dots of a list. */
function inkedOnSlide(style: Theme, own: Color | "currentColor" | undefined, drawn = own): Inked {
  const theme = expandTheme(style);
  return { own, ink: toRgb(drawn) ?? theme.textColor, ground: homeOf(theme) };
}

/** A colour that was chosen along with the ground stays, also when it is pale. On quite another ground nobody has looked at it. */
function isLost(now: Inked, before: Inked, least?: number): boolean {
  const [clear, old] = [now, before].map(({ ink, ground }) => contrast(ink, ground)) as [number, number];
  const needed = least ?? (clear < old / 2 ? READABLE : LEGIBLE);
  const isUntried = clear < 0.9 * old || !isFaint(now.ground, before.ground);
  return isEqual(now.own, before.own) && clear < needed && isUntried;
}

/** The style with words that can be read on what they stand on. `before`: as it was. */
export function legible<Style extends Theme>(style: Style, before: Theme): Style {
  const now = inkedOnSlide(style, style.textColor);
  const color = contrastColor(now.ground);
  // Most other colours follow from it.
  let result = isLost(now, inkedOnSlide(before, before.textColor)) ? { ...style, textColor: color } : style;
  for (const part of ["link", "bullet"] as const) {
    const inkOf = (theme: Theme) => inkedOnSlide(theme, theme[part]?.color, expandTheme(theme)[part].color);
    if (isLost(inkOf(result), inkOf(before))) result = { ...result, [part]: { ...result[part], color } };
  }
  for (const place of WRITTEN) {
    const { part, words, least } = place;
    const inked = inkedIn(result, place);
    if (!isLost(inked, inkedIn(before, place), least)) continue;
    const own = { ...result.styles?.[part], [words]: contrastColor(inked.ground) };
    result = { ...result, styles: { ...result.styles, [part]: own } };
  }
  return result;
}

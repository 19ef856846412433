// Which colours follow when what they lie on, or its style, changes.
import { inkOn, isGiven, type Styled } from "app/text/styles/grounds";
import { contrast, isFaint } from "lib/color";
import type { Color } from "model/types";

/** Where the ground is one colour. */
export interface Place extends Styled {
  readonly ground?: Color;
}

export type IsLost = (color: Color | undefined) => boolean;

/** The contrast that large words need, and the one that all do. */
export const [LEGIBLE, READABLE] = [3, 4.5];

/** Nobody minds less than that where it was little anyway. */
const FAINT = 2;

/**
 * Whether it can't be seen well any more. What was clear before and has paled needs as much as words that the style colours:
 * both would stand on the same card. `least`: the contrast that it needs.
 */
export function lostOn(ground: Color, old: Color | undefined, least?: number): IsLost {
  return (color) => {
    if (!color) return false;
    const [now, before] = [contrast(color, ground), old && contrast(color, old)];
    const needed = least ?? (before && now < before / 2 ? READABLE : LEGIBLE);
    const isPaleAsBefore = before !== undefined && before < (least ?? LEGIBLE) && now >= Math.min(before, FAINT);
    return now < needed && !isPaleAsBefore;
  };
}

/** Whoever moves something, or recolours what is below it, sees whether a colour of their own choice suits. */
export const lostNowhere: typeof lostOn = () => () => false;

export function following(was: Place | undefined, { usual, ground }: Required<Place>, isLost: IsLost) {
  // Where nobody minded that the style's colour can hardly be read, it stays until it is lost.
  const wasReadable = was?.ground && !inkOn(was.ground, was);
  return (color: Color | undefined): boolean =>
    color ? (was !== undefined && isGiven(color, was.theme)) || isLost(color) : wasReadable || isFaint(usual, ground);
}

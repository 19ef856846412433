// Which colours follow when what they lie on, or its style, changes.
import { inkOn, isGiven, type Styled } from "app/text/styles/grounds";
import { contrast, isFaint } from "lib/color";
import type { Color } from "model/types";

/** Where the ground is one colour. */
export interface Place extends Styled {
  readonly ground?: Color;
}

export type IsLost = (color: Color | undefined) => boolean;

/** Below this contrast words are hard to read, also large ones. */
const HARD_TO_READ = 3;

/** Whether it can't be seen well any more. `least`: the contrast that it needs. */
export function lostOn(ground: Color, old: Color | undefined, least = HARD_TO_READ): IsLost {
  const isLow = (color: Color, one: Color) => contrast(color, one) < least;
  return (color) => color !== undefined && isLow(color, ground) && !(old && isLow(color, old));
}

/** Whoever moves something, or recolours what is below it, sees whether a colour of their own choice suits. */
export const lostNowhere: typeof lostOn = () => () => false;

export function following(was: Place | undefined, { usual, ground }: Required<Place>, isLost: IsLost) {
  // Where nobody minded that the style's colour can hardly be read, it stays until it is lost.
  const wasReadable = was?.ground && !inkOn(was.ground, was);
  return (color: Color | undefined): boolean =>
    color ? (was !== undefined && isGiven(color, was.theme)) || isLost(color) : wasReadable || isFaint(usual, ground);
}

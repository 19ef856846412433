// Larger letters keep more room below a headline than smaller ones. What stands in a row goes down as one all the same.
import { isBeside } from "app/editor/operations/columns";
import { isText, type SlideChild } from "app/editor/operations/edit";
import { distanceFrom, TINY } from "app/editor/operations/making-way";
import { moved } from "app/editor/operations/placing";
import type { Room } from "app/editor/operations/text";
import { indexBy } from "lib/collections";
import type { ResolvedSlide, TextBlock } from "model/types";

/** Of the slide. Farther apart, they have made way for something else. */
const NEAR = 0.02;

/** The texts of the room, those in a row equally far from where they rest. */
export function inEvenRows(slide: ResolvedSlide, { placed, resting = [] }: Room): readonly SlideChild[] {
  const rests = indexBy(resting, ({ id }) => id);
  const now = indexBy(placed, ({ id }) => id);
  const lowered = slide.children.filter(isText).flatMap((child) => {
    const [rest, text] = [rests[child.id], (now[child.id] as TextBlock | undefined) ?? child];
    const way = rest ? distanceFrom(rest, text) : 0;
    return rest && way > TINY ? { rest, text, way } : [];
  });
  const evened = lowered.flatMap(({ rest, text, way }) => {
    const row = lowered.filter((one) => isBeside(one.rest, rest) && Math.abs(one.way - way) < NEAR);
    const least = Math.min(way, ...row.map((one) => one.way));
    return way - least > TINY ? moved(text, [0, least - way]) : [];
  });
  return evened.length > 0 ? [...placed.filter(({ id }) => !evened.some((text) => text.id === id)), ...evened] : placed;
}

// Pictures that are added together share the room below the headline: none hides another, and all look alike.
import { REFERENCE_HEIGHT, rotatedBounds } from "lib/geometry";
import { pixelFrame } from "model/slide-size";
import type { EdgeRect, ResolvedSlide } from "model/types";

const [LEFT, RIGHT, TOP, BOTTOM] = [100, 1820, 110, 970];
const GAP = 30;
const LOWEST_HEADLINE = 0.35;
const MOST_IN_ROW = 3;

/** One for each picture; none for a single one, or where something else stands in that room. */
export function pictureCells(count: number, { children, backgroundImage }: ResolvedSlide): readonly EdgeRect[] {
  const ends = children.filter(({ id }) => id !== backgroundImage).map((child) => rotatedBounds(child).yEnd);
  if (count < 2 || ends.some((end) => end > LOWEST_HEADLINE)) return [];
  const top = Math.max(TOP, ...ends.map((end) => end * REFERENCE_HEIGHT + GAP));
  const rows = count > MOST_IN_ROW ? 2 : 1;
  const columns = Math.ceil(count / rows);
  const [width, height] = [(RIGHT - LEFT + GAP) / columns, (BOTTOM - top + GAP) / rows];
  return Array.from({ length: count }, (_, index) => {
    const row = Math.floor(index / columns);
    const missing = columns - Math.min(columns, count - row * columns);
    const left = LEFT + ((index % columns) + missing / 2) * width;
    return pixelFrame(left, top + row * height, width - GAP, height - GAP);
  });
}

// Words beside each other, as those below the names of a team, are read as one row: all get the letters of the smallest.
import { makesWay, sharesColumns } from "app/editor/operations/columns";
import { fitToContent } from "app/editor/operations/dom";
import { blocksIn, isText, type SlideChild } from "app/editor/operations/edit";
import { fontSizeOf } from "app/editor/operations/formats";
import { isSetSmaller, ownSize } from "app/editor/operations/letter-sizes";
import { isAlike } from "app/editor/operations/making-way";
import { restingPlace } from "app/editor/operations/resting";
import { connected, indexBy } from "lib/collections";
import type { EdgeRect, ResolvedSlide, TextBlock } from "model/types";

/** Of the slide. A longer name pushes the words below it farther down than those beside them. */
const ROW = 0.15;
/** A text that needs still smaller letters gets them alone. */
const READABLE = 0.5;

const isInRow = (a: EdgeRect, b: EdgeRect) => Math.abs(a.yStart - b.yStart) < ROW;

/** Those that are smaller get their letters back together, also when one has been pushed far below the others. */
export const isMate = (a: TextBlock, b: TextBlock) =>
  isAlike(a, b) &&
  ownSize(a) === ownSize(b) &&
  !sharesColumns(a, b) &&
  (isInRow(a.frame, b.frame) || ([a, b].every(isSetSmaller) && isInRow(restingPlace(a), restingPlace(b))));

/** `placed`: in the letters that each has room for. `inItsPlace` finds those of one that hasn't changed. */
export function evenBeside<Child extends SlideChild>(
  { children, theme }: ResolvedSlide,
  placed: readonly (Child | TextBlock)[],
  inItsPlace: (text: TextBlock) => TextBlock,
): readonly (Child | TextBlock)[] {
  const now = indexBy(placed.filter(isText), ({ id }) => id);
  const isSmaller = (text: TextBlock) => isSetSmaller(text) || (now[text.id] ?? text).fontSize !== text.fontSize;
  const texts = blocksIn(children).filter(isText);
  // Most keys change nothing for the others.
  if (!texts.some(isSmaller)) return placed;

  const rows = connected(texts.filter(makesWay), isMate).filter(
    (row) => row.length > 1 && row.some(({ id }) => now[id]) && row.some(isSmaller),
  );
  const evened = rows.flatMap((row) => {
    const fitting = row.map((text) => now[text.id] ?? (isSetSmaller(text) ? inItsPlace(text) : text));
    const [least] = fitting.toSorted((a, b) => fontSizeOf(a, theme) - fontSizeOf(b, theme));
    const fontSize = least && Math.max(fontSizeOf(least, theme), READABLE);
    return fitting.flatMap((text, index) => {
      if (fontSize && fontSizeOf(text, theme) > fontSize)
        return fitToContent({ ...text, fontSize, lineHeight: least.lineHeight }, theme);
      return now[text.id] || text.fontSize !== row[index]?.fontSize ? text : [];
    });
  });
  return [...placed.filter(({ id }) => !evened.some((text) => text.id === id)), ...evened];
}

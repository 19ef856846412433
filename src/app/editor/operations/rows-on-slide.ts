// Rows of words that would leave the slide go up together into the free room above them, and the badges beside them go with
// them. Only where that doesn't do they close up.
import { isBesideWords } from "app/editor/operations/beside-words";
import { nowIn } from "app/editor/operations/body-below";
import { FOOT, measured } from "app/editor/operations/closing-up";
import { makesWay, type Standing, sharesColumns } from "app/editor/operations/columns";
import { isText, type SlideChild } from "app/editor/operations/edit";
import { ownSize } from "app/editor/operations/letter-sizes";
import { distanceFrom, FOOTER_TOP, isSame, TINY } from "app/editor/operations/making-way";
import { liesOn, type Mark, marksOn } from "app/editor/operations/marks-beside";
import { moved } from "app/editor/operations/placing";
import { connected } from "lib/collections";
import { center, maxY, minY, move, rectHeight } from "lib/geometry";
import type { EdgeRect, ResolvedSlide, TextBlock } from "model/types";

/** Of the slide: what they keep from what is above and below them. */
const [MARGIN, FOOTER_MARGIN] = [0.04, 0.02];
/** Like a picture that fills the slide, or a coloured half of it. */
const FILLING = 0.8;
/** Of what is empty between them. Rather less of it than words over a footer. */
const LEAST_SHARE = 0.35;

export interface Rows {
  readonly texts: readonly TextBlock[];
  readonly marks: readonly Mark[];
  /** Where they end by themselves. */
  readonly end: number;
  /** What stands above them. */
  readonly above: readonly SlideChild[];
  /** Where the slide's footer begins in their columns. */
  readonly foot: number;
}

type PlaceOf = (text: TextBlock) => Standing;

/** The next row's counterpart. */
const isMate = (a: TextBlock, b: TextBlock) =>
  a.textStyle === b.textStyle &&
  ownSize(a) === ownSize(b) &&
  isSame(a.frame.xStart, b.frame.xStart) &&
  !isSame(a.frame.yStart, b.frame.yStart);

const middleOf = ({ frame }: Standing) => center(frame)[1];

const isInRow = (a: Standing, b: Standing) => isSame(minY(a.frame), minY(b.frame)) || isSame(middleOf(a), middleOf(b));

/** Around the words and their marks. */
const framesOf = (
  { texts, marks }: Pick<Rows, "texts" | "marks">,
  placeOf: PlaceOf,
  from: PlaceOf = (text) => text,
) => [
  ...texts.map((text) => placeOf(text).frame),
  ...marks.map(({ card, text }) => move(card.frame, [0, distanceFrom(from(text), placeOf(text))])),
];

const startOf = (frames: readonly EdgeRect[]) => Math.min(...frames.map(minY));
const endOf = (frames: readonly EdgeRect[]) => Math.max(...frames.map(maxY));

/** Those with nothing but marks among them. What somebody puts elsewhere by hand is meant to lie there. */
export function rowsOn(
  slide: ResolvedSlide,
  changed: readonly SlideChild[] = [],
  resting: readonly Standing[] = [],
): readonly Rows[] {
  const [atRest, put] = [nowIn(resting), nowIn(changed)];
  const isFooter = (child: SlideChild) => minY(isText(child) ? atRest(child).frame : child.frame) >= FOOTER_TOP;
  const free = slide.children
    .filter(isText)
    .filter((text) => makesWay(text) && !text.rotation && !isFooter(text) && isSame(distanceFrom(text, put(text)), 0));
  const repeated = free.filter((text) => free.some((other) => isMate(text, other)));
  if (repeated.length === 0) return [];

  const allMarks = marksOn(slide);
  // In the same columns, or in columns whose rows are at the same heights.
  const belong = (a: TextBlock, b: TextBlock) => sharesColumns(a, b) || isInRow(atRest(a), atRest(b));
  return connected(repeated, belong).flatMap((set) => {
    const top = startOf(set.map(({ frame }) => frame));
    const isInColumns = (child: SlideChild) => set.some((text) => sharesColumns(text, child));
    const texts = free.filter((text) => set.includes(text) || (minY(text.frame) > top && isInColumns(text)));
    const marks = allMarks.filter(({ text }) => texts.includes(text));
    const isOwn = (child: SlideChild) =>
      texts.some(({ id }) => id === child.id) || marks.some((mark) => mark.card === child || liesOn(child, mark));
    const columns = [...texts, ...marks.map(({ card }) => card)];
    const others = slide.children.filter(
      (child) =>
        child.id !== slide.backgroundImage &&
        rectHeight(child.frame) < FILLING &&
        !isOwn(child) &&
        columns.some((one) => sharesColumns(one, child)),
    );
    const isBelow = (footer: SlideChild) =>
      !isText(footer) || columns.some((one) => !isBesideWords(one, footer, slide.theme));
    const footers = others.filter((child) => isFooter(child) && isBelow(child));
    const above = others.filter((child) => !isFooter(child));
    if (above.some(({ frame }) => maxY(frame) > top + TINY)) return [];
    const end = endOf(framesOf({ texts, marks }, atRest));
    return { texts, marks, end, above, foot: Math.min(1, ...footers.map(({ frame }) => minY(frame))) };
  });
}

/** How far up they may begin. */
const highest = ({ above }: Rows, now = nowIn([])) => Math.max(0, ...above.map((one) => maxY(now(one).frame))) + MARGIN;

/** How far the rows may go up in which the text stands. */
export function roomAbove(text: TextBlock, slide: ResolvedSlide): number {
  const rows = rowsOn(slide).find(({ texts }) => texts.some(({ id }) => id === text.id));
  return rows ? Math.max(0, startOf(framesOf(rows, (one) => one)) - highest(rows)) : 0;
}

/** `placed`: what was changed, and the texts that make way for it. */
export function withRowsOnSlide(
  rows: Rows,
  changed: readonly SlideChild[],
  placed: readonly SlideChild[],
): readonly SlideChild[] {
  const [now, put] = [nowIn(placed), nowIn(changed)];
  const frames = framesOf(rows, now, put);
  const [start, end] = [startOf(frames), endOf(frames)];
  const lowest = Math.max(rows.end, Math.min(rows.foot - FOOTER_MARGIN, FOOT));
  if (end < lowest + TINY) return placed;

  const top = Math.max(lowest - (end - start), Math.min(start, highest(rows, now)));
  const partsAbove = measured(start, frames);
  const [solid, empty] = partsAbove(end);
  const shareTo = (foot: number) => Math.max(0, (foot - top - solid) / Math.max(empty, TINY));
  const share = Math.min(1, Math.max(shareTo(lowest), Math.min(LEAST_SHARE, shareTo(1))));
  const raised = rows.texts.map(now).map((text) => {
    const [solidAbove, emptyAbove] = partsAbove(minY(text.frame));
    return moved(text, [0, top + solidAbove + emptyAbove * share - minY(text.frame)]);
  });
  return [...placed.filter(({ id }) => !raised.some((text) => text.id === id)), ...raised];
}

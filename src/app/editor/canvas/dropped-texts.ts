// New texts are as wide as the slide. Once they are put beside each other, what is written next would run off the slide,
// or into the text beside it.
import { fitToContent } from "app/editor/operations/dom";
import { isBlock, type SlideChild } from "app/editor/operations/edit";
import { headlinePlace } from "app/editor/operations/new-places";
import { textSize } from "app/slides/block/dom";
import { minX, overlaps, REFERENCE_WIDTH, rectWidth } from "lib/geometry";
import { isLocked } from "model/block/core";
import type { ResolvedSlide, ResolvedTheme, TextBlock } from "model/types";

/** In less, words would break that are yet to be written. */
const LEAST_WIDTH = 0.1;
const COLUMN_GAP = 40 / REFERENCE_WIDTH;

function endingAt(text: SlideChild, xEnd: number): TextBlock | undefined {
  if (text.kind !== "block" || text.type !== "text" || text.rotation || text.autoResize) return undefined;
  const { frame, textAlign = "left" } = text;
  const isNarrower = xEnd < frame.xEnd && xEnd - frame.xStart >= LEAST_WIDTH;
  return textAlign === "left" && isNarrower ? { ...text, frame: { ...frame, xEnd } } : undefined;
}

/** One that is put further to the right ends at the slide's margin. */
export function withinMargin(before: SlideChild | undefined, dropped: SlideChild, theme: ResolvedTheme): SlideChild {
  const isPushedOut = before !== undefined && before.frame.xEnd <= 1 && dropped.frame.xEnd > 1;
  const narrower = isPushedOut && endingAt(dropped, headlinePlace.xEnd);
  return narrower ? fitToContent(narrower, theme) : dropped;
}

function breaksNoLine(text: TextBlock, theme: ResolvedTheme): boolean {
  const [unbroken] = textSize({ ...text, autoResize: true }, theme);
  return unbroken <= rectWidth(text.frame) * REFERENCE_WIDTH;
}

/** The texts that end before one that was put beside them. */
export function madeColumns({ children, theme }: ResolvedSlide, dropped: readonly SlideChild[]): readonly SlideChild[] {
  const isText = (child: SlideChild) => isBlock(child) && child.type === "text";
  return children
    .filter((child) => isText(child) && !isLocked(child) && !dropped.some(({ id }) => id === child.id))
    .flatMap((text) => {
      const isNew = ({ id, frame }: SlideChild) =>
        overlaps(frame, text.frame) && !children.some((one) => one.id === id && overlaps(one.frame, text.frame));
      const beside = dropped.filter((one) => isText(one) && isNew(one)).map(({ frame }) => minX(frame));
      const narrower = endingAt(text, Math.min(...beside) - COLUMN_GAP);
      return narrower && breaksNoLine(narrower, theme) ? narrower : [];
    });
}

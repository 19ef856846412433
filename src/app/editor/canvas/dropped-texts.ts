import type { SlideChild } from "app/editor/operations/edit";
import { headlinePlace } from "app/editor/operations/new-places";
import { textSize } from "app/slides/block/dom";
import { REFERENCE_WIDTH } from "lib/geometry";
import type { ResolvedTheme } from "model/types";

/** In less, words would break that are yet to be written. */
const LEAST_WIDTH = 0.1;

/**
 * New texts are as wide as the slide. One that is put further to the right ends at the slide's margin, if its words do:
 * what is written next would run off the slide.
 */
export function withinMargin(before: SlideChild | undefined, dropped: SlideChild, theme: ResolvedTheme): SlideChild {
  if (dropped.kind !== "block" || dropped.type !== "text" || dropped.rotation || dropped.autoResize) return dropped;
  const { frame, textAlign = "left" } = dropped;
  const width = headlinePlace.xEnd - frame.xStart;
  const isPushedOut = before !== undefined && before.frame.xEnd <= 1 && frame.xEnd > 1;
  if (!isPushedOut || textAlign !== "left" || width < LEAST_WIDTH) return dropped;
  const [unbroken] = textSize({ ...dropped, autoResize: true }, theme);
  return unbroken <= width * REFERENCE_WIDTH ? { ...dropped, frame: { ...frame, xEnd: headlinePlace.xEnd } } : dropped;
}

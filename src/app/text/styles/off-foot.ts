import { sharesColumns } from "app/editor/operations/columns";
import { isText, type SlideChild } from "app/editor/operations/edit";
import { moved } from "app/editor/operations/placing";
import { overlaps, rectHeight } from "lib/geometry";
import { isLocked } from "model/block/core";
import type { ResolvedSlide, TextBlock } from "model/types";

/** Of the slide, as are the others. */
const [TOP, FOOT] = [0.03, 0.97];
/** What is farther from a text stands by itself. */
const NEAR = 0.06;
const FILLING = 0.9;

/** With the texts that stand at them, from the lowest one upwards. */
function stackOn(low: readonly TextBlock[], texts: readonly TextBlock[]): readonly TextBlock[] {
  const stack = [...low];
  for (const text of texts.toSorted((a, b) => b.frame.yEnd - a.frame.yEnd)) {
    const isNear = stack.some((one) => sharesColumns(one, text) && one.frame.yStart - text.frame.yEnd < NEAR);
    if (isNear && !stack.includes(text)) stack.push(text);
  }
  return stack;
}

/**
 * In a style with larger letters a title at the slide's foot would leave it. It goes up then, with all that stands at it,
 * as far as there is room. `placed`: what has other room than on the slide.
 */
export function raisedOffFoot(slide: ResolvedSlide, placed: readonly SlideChild[]): readonly SlideChild[] {
  const before = slide.children.filter(isText).filter((text) => !text.rotation && !isLocked(text));
  const now = new Map(placed.filter(isText).map((text) => [text.id, text]));
  const texts = before.map((text) => now.get(text.id) ?? text);
  const low = texts.filter(({ frame }, index) => frame.yEnd > 1 && (before[index]?.frame.yEnd ?? 0) <= 1);
  const stack = stackOn(low, texts);
  const others = slide.children.filter(
    ({ id, frame }) =>
      id !== slide.backgroundImage && rectHeight(frame) < FILLING && !stack.some((one) => one.id === id),
  );
  const isOnSomething = before.some(
    ({ id, frame }) => stack.some((one) => one.id === id) && others.some((other) => overlaps(other.frame, frame)),
  );
  const top = Math.min(...stack.map(({ frame }) => frame.yStart));
  const above = others.filter((other) => other.frame.yStart < top && stack.some((text) => sharesColumns(other, text)));
  const room = top - Math.max(TOP, ...above.map(({ frame }) => frame.yEnd + TOP));
  const way = Math.min(room, Math.max(...stack.map(({ frame }) => frame.yEnd)) - FOOT);
  if (low.length === 0 || isOnSomething || way <= 0) return placed;
  const raised = stack.map((text) => moved(text, [0, -way]));
  return [...placed.filter(({ id }) => !raised.some((text) => text.id === id)), ...raised];
}

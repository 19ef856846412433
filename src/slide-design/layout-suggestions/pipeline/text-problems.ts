// What can be wrong with a text that has got other words than its place was made for.
import { maxY, minY, overlaps, rectHeight, rectWidth, rotatedBounds } from "lib/geometry";
import type { Block, BlockId, TextBlock } from "model/types";
import { fontSizeOf, isText } from "slide-design/blocks";
import { holds, inset } from "slide-design/frames";
import type { TextProblem } from "slide-design/layout-suggestions/types";
import type { FlatSlide } from "slide-design/slides";

/** Kept free above and below, unless the design itself goes further. */
const EDGE = 0.07;
/** The most of the slide's height that a headline may grow to. */
const TALLEST_HEADLINE = { "headline-big": 0.46, "headline-medium": 0.4 } as Readonly<Record<string, number>>;
/** Frames that meet by a pixel or two don't cover each other's letters. */
const TOUCH = 0.002;

export interface Reference {
  /** The same blocks in a layout that is right. */
  readonly referenceSlide: FlatSlide;
  /** The width of a text's longest word at font size 1. */
  readonly wordWidths: ReadonlyMap<BlockId, number>;
}

const meet = (text: Block, other: Block) => overlaps(inset(rotatedBounds(text), TOUCH), rotatedBounds(other));

function problemsOf(
  text: TextBlock,
  slide: FlatSlide,
  { referenceSlide, wordWidths }: Reference,
): readonly TextProblem[] {
  const modelOf = ({ id }: Block) => referenceSlide.children.find((block) => block.id === id);
  const model = modelOf(text) ?? text;
  const others = slide.children.filter(({ id }) => id !== text.id && id !== slide.backgroundImage);
  const metBefore = (other: Block) => !isText(other) && meet(model, modelOf(other) ?? other);
  const conflicts = others.filter((other) => meet(text, other) && !metBefore(other));

  const isOutside =
    minY(text.frame) < Math.min(EDGE, minY(model.frame)) - TOUCH ||
    maxY(text.frame) > Math.max(1 - EDGE, maxY(model.frame)) + 4 * TOUCH;
  const leavesCard = others.some(
    (card) => !isText(card) && holds(card.frame, model.frame) && !holds(card.frame, text.frame),
  );
  const breaksWord = (wordWidths.get(text.id) ?? 0) * fontSizeOf(text, slide.theme) > rectWidth(text.frame);
  const isTooTall =
    rectHeight(text.frame) > Math.max(TALLEST_HEADLINE[text.textStyle] ?? 1, rectHeight(model.frame) * 1.05);
  return [
    ...conflicts.map(({ id }) => ({ type: "new-conflict", blockIds: [text.id, id] }) as const),
    ...(isOutside ? [{ type: "outside-slide", blockIds: [text.id] } as const] : []),
    ...(leavesCard || breaksWord || isTooTall ? [{ type: "overflow", blockIds: [text.id] } as const] : []),
  ];
}

/** Of these texts, as they lie on the slide. */
export function textProblems(slide: FlatSlide, texts: readonly Block[], reference: Reference): readonly TextProblem[] {
  return slide.children
    .filter(isText)
    .filter((text) => texts.some(({ id }) => id === text.id))
    .flatMap((text) => problemsOf(text, slide, reference));
}

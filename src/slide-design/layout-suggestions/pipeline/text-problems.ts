// What can be wrong with a text that has got other words than its place was made for.
import { maxX, maxY, minX, minY, overlaps, rectHeight, rectWidth, rotatedBounds } from "lib/geometry";
import type { Block, BlockId, TextBlock } from "model/types";
import { fontSizeOf, isFreeOutline, isText } from "slide-design/blocks";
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
  /** Blocks that belong together, such as a card and its words. */
  readonly columns?: readonly ReadonlySet<BlockId>[];
}

const meet = (text: Block, other: Block) => overlaps(inset(rotatedBounds(text), TOUCH), rotatedBounds(other));

/** Fraction of the slide. */
function sharedArea(text: Block, other: Block): number {
  const [a, b] = [rotatedBounds(text), rotatedBounds(other)];
  const shared = (start: number, end: number) => Math.max(0, end - start);
  return (
    shared(Math.max(minX(a), minX(b)), Math.min(maxX(a), maxX(b))) *
    shared(Math.max(minY(a), minY(b)), Math.min(maxY(a), maxY(b)))
  );
}

function problemsOf(
  text: TextBlock,
  slide: FlatSlide,
  { referenceSlide, wordWidths, columns = [] }: Reference,
): readonly TextProblem[] {
  const modelOf = ({ id }: Block) => referenceSlide.children.find((block) => block.id === id);
  const model = modelOf(text) ?? text;
  const others = slide.children.filter(({ id }) => id !== text.id && id !== slide.backgroundImage);
  // On a card a text may grow; into the frame of an ornament it reaches no further than the design does.
  const isCard = (other: Block) =>
    holds(other.frame, text.frame) &&
    (!isFreeOutline(other) || columns.some((ids) => ids.has(text.id) && ids.has(other.id)));
  const metBefore = (other: Block) =>
    !isText(other) &&
    meet(model, modelOf(other) ?? other) &&
    (isCard(other) || sharedArea(text, other) <= sharedArea(model, modelOf(other) ?? other) * 1.1);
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

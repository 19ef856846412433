// Words that would find no room in their own size are set smaller. They get it back where there is room for them.
import { blocksIn } from "app/editor/operations/edit";
import { textAttributesOf } from "app/editor/operations/formats";
import { indexBy } from "lib/collections";
import { ownBefore } from "lib/own-before";
import type { Block, ResolvedSlide, ResolvedTheme, TableBlock, TextBlock } from "model/types";

type Sized = TextBlock | TableBlock;

type Letters = Pick<TextBlock, "fontSize" | "lineHeight">;

const lettersOf = ({ fontSize, lineHeight }: Letters): Letters => ({ fontSize, lineHeight });

const known = ownBefore<Letters>();

function ownLetters(block: Sized): Letters {
  const smaller = known.find(block.id, (given) => given.fontSize === block.fontSize);
  if (!smaller) return lettersOf(block);
  // Somebody may have chosen another distance of the lines since.
  return smaller.given.lineHeight === block.lineHeight ? smaller.own : { ...smaller.own, lineHeight: block.lineHeight };
}

export const ownSize = (block: Sized): number | undefined => ownLetters(block).fontSize;

export const isSetSmaller = (block: Sized): boolean => ownSize(block) !== block.fontSize;

export const inOwnLetters = <Some extends Sized>(block: Some): Some => ({ ...block, ...ownLetters(block) });

export const rememberSize = (before: Sized, after: Sized): void =>
  known.remember(before.id, ownLetters(before), lettersOf(after));

/** Of its own letters. Smaller ones couldn't be read. */
const SIZES = [1, 0.95, 0.9, 0.85, 0.8, 0.75, 0.7, 0.65, 0.6];

/** In its own letters, and in smaller ones. */
export function inSmallerLetters<Some extends Sized>(
  block: Some,
  theme: ResolvedTheme,
  leastShare = 0,
): readonly Some[] {
  const own = inOwnLetters(block);
  const { fontSize = 1 } = textAttributesOf(own, theme);
  const shares = SIZES.filter((share) => share >= leastShare);
  return shares.map((share) => (share === 1 ? own : { ...own, fontSize: fontSize * share }));
}

/** `changed`: blocks of the slide that have been set in other sizes, to have room. */
export function rememberSizes(slide: ResolvedSlide, changed: readonly Block[]): void {
  const old = indexBy(blocksIn(slide.children), ({ id }) => id);
  for (const text of changed) {
    const was = old[text.id];
    const hasSize = (block: Block | undefined) => block?.type === "text" || block?.type === "table";
    const isSized = hasSize(text) && hasSize(was) && text.fontSize !== was.fontSize;
    if (isSized) rememberSize(was, text);
  }
}

// Words that would find no room in their own size are set smaller. They get it back where there is room for them.
import { blocksIn } from "app/editor/operations/edit";
import { textAttributesOf } from "app/editor/operations/formats";
import { indexBy } from "lib/collections";
import { ownBefore } from "lib/own-before";
import type { Block, ResolvedSlide, ResolvedTheme, TableBlock, TextBlock } from "model/types";

type Sized = TextBlock | TableBlock;

const known = ownBefore<TextBlock["fontSize"]>();

export function ownSize({ id, fontSize }: Sized): number | undefined {
  const smaller = known.find(id, (size) => size === fontSize);
  return smaller ? smaller.own : fontSize;
}

export const rememberSize = (before: Sized, given: number | undefined): void =>
  known.remember(before.id, ownSize(before), given);

/** Of its own letters. Smaller ones couldn't be read. */
const SIZES = [1, 0.95, 0.9, 0.85, 0.8, 0.75, 0.7, 0.65, 0.6];

/** In its own letters, and in smaller ones. */
export function inSmallerLetters<Some extends Sized>(
  block: Some,
  theme: ResolvedTheme,
  leastShare = 0,
): readonly Some[] {
  const own = { ...block, fontSize: ownSize(block) };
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
    if (isSized) rememberSize(was, text.fontSize);
  }
}

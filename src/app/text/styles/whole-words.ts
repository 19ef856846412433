// A style's wider letters would break a single word, such as a figure over the whole slide. It is set smaller instead.
import { blocksIn } from "app/editor/operations/edit";
import { textAttributesOf } from "app/editor/operations/formats";
import { longestWord } from "app/slides/block/dom";
import { indexBy } from "lib/collections";
import { rectWidth } from "lib/geometry";
import { ownBefore } from "lib/own-before";
import type { Block, ResolvedBlock, ResolvedSlide, ResolvedTheme, TextBlock } from "model/types";
import { wordsOf } from "slide-design/blocks";

const known = ownBefore<TextBlock["fontSize"]>();

function ownSize({ id, fontSize }: TextBlock): number | undefined {
  const smaller = known.find(id, (size) => size === fontSize);
  return smaller ? smaller.own : fontSize;
}

export function withWholeWord(before: ResolvedTheme, after: ResolvedTheme): (block: ResolvedBlock) => ResolvedBlock {
  return (block) => {
    if (block.type !== "text" || block.autoResize || /\s/.test(wordsOf(block))) return block;
    const text = { ...block, fontSize: ownSize(block) };
    const [room, needed] = [rectWidth(text.frame), longestWord(text, after)];
    if (needed <= room || longestWord(block, before) > room) return text;
    const { fontSize = 1 } = textAttributesOf(text, after);
    // A little less than fits: widths are rounded.
    return { ...text, fontSize: Math.floor((99 * fontSize * room) / needed) / 100 };
  };
}

/** So that they are as large as before in a style with narrower letters. */
export function rememberSizes(slide: ResolvedSlide, changed: readonly Block[]): void {
  const old = indexBy(blocksIn(slide.children), ({ id }) => id);
  for (const text of changed) {
    const was = old[text.id];
    const isSized = text.type === "text" && was?.type === "text" && text.fontSize !== was.fontSize;
    if (isSized) known.remember(text.id, ownSize(was), text.fontSize);
  }
}

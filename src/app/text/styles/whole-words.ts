// A style's wider letters would break a single word, such as a figure over the whole slide, and larger ones push a table's
// last rows off it. These are set smaller instead.
import { refitTable } from "app/data/table/own-sizes";
import { FAR_EDGE } from "app/data/table/resize";
import { blocksIn } from "app/editor/operations/edit";
import { textAttributesOf } from "app/editor/operations/formats";
import { inSmallerLetters, ownSize, rememberSize } from "app/editor/operations/letter-sizes";
import { longestWord } from "app/slides/block/dom";
import { indexBy } from "lib/collections";
import { rectWidth } from "lib/geometry";
import type { Block, ResolvedBlock, ResolvedSlide, ResolvedTheme, TableBlock } from "model/types";
import { wordsOf } from "slide-design/blocks";

function withAllRows(block: TableBlock, before: ResolvedTheme, after: ResolvedTheme): TableBlock {
  const lowest = Math.max(FAR_EDGE, block.frame.yEnd);
  const fits = (sized: TableBlock) =>
    refitTable(block, sized, { theme: after, themeBefore: before }).frame.yEnd < lowest + 1e-6;
  return inSmallerLetters(block, after).find(fits) ?? { ...block, fontSize: ownSize(block) };
}

export function withWholeWord(before: ResolvedTheme, after: ResolvedTheme): (block: ResolvedBlock) => ResolvedBlock {
  return (block) => {
    if (block.type === "table") return withAllRows(block, before, after);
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
    const hasSize = (block: Block | undefined) => block?.type === "text" || block?.type === "table";
    const isSized = hasSize(text) && hasSize(was) && text.fontSize !== was.fontSize;
    if (isSized) rememberSize(was, text.fontSize);
  }
}

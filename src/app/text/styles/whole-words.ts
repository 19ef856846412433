// A style's wider letters would break a single word, such as a figure over the whole slide, and larger ones push a table's
// last rows off it. These are set smaller instead.
import { refitTable } from "app/data/table/own-sizes";
import { FAR_EDGE } from "app/data/table/resize";
import { isBroken, withWholeWord } from "app/editor/operations/in-its-place";
import { inSmallerLetters, ownSize } from "app/editor/operations/letter-sizes";
import type { ResolvedBlock, ResolvedTheme, TableBlock } from "model/types";
import { wordsOf } from "slide-design/blocks";

function withAllRows(block: TableBlock, before: ResolvedTheme, after: ResolvedTheme): TableBlock {
  const lowest = Math.max(FAR_EDGE, block.frame.yEnd);
  const fits = (sized: TableBlock) =>
    refitTable(block, sized, { theme: after, themeBefore: before }).frame.yEnd < lowest + 1e-6;
  return inSmallerLetters(block, after).find(fits) ?? { ...block, fontSize: ownSize(block) };
}

export function withWholeContent(before: ResolvedTheme, after: ResolvedTheme): (block: ResolvedBlock) => ResolvedBlock {
  return (block) => {
    if (block.type === "table") return withAllRows(block, before, after);
    if (block.type !== "text" || block.autoResize || /\s/.test(wordsOf(block))) return block;
    const text = { ...block, fontSize: ownSize(block) };
    return isBroken(text, after) && !isBroken(block, before) ? withWholeWord(text, after) : text;
  };
}

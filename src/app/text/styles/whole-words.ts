// A style's wider letters would break a single word, such as a figure over the whole slide. It is set smaller instead.
import { editorState, updateEditor } from "app/editor/db";
import { blocksIn } from "app/editor/operations/edit";
import { textAttributesOf } from "app/editor/operations/formats";
import { longestWord } from "app/slides/block/dom";
import type { AppState } from "app/state";
import { indexBy } from "lib/collections";
import { rectWidth } from "lib/geometry";
import type { Block, ResolvedBlock, ResolvedSlide, ResolvedTheme, TextBlock } from "model/types";
import { wordsOf } from "slide-design/blocks";

/** The size that it had before it was set smaller, unless somebody has sized it since. */
function ownSize(state: AppState, { id, fontSize }: TextBlock): number | undefined {
  const known = editorState(state)?.smallerWords?.[id];
  return known && known.now === fontSize ? known.before : fontSize;
}

export function withWholeWord(
  state: AppState,
  before: ResolvedTheme,
  after: ResolvedTheme,
): (block: ResolvedBlock) => ResolvedBlock {
  return (block) => {
    if (block.type !== "text" || block.autoResize || /\s/.test(wordsOf(block))) return block;
    const text = { ...block, fontSize: ownSize(state, block) };
    const [room, needed] = [rectWidth(text.frame), longestWord(text, after)];
    if (needed <= room || longestWord(block, before) > room) return text;
    const { fontSize = 1 } = textAttributesOf(text, after);
    // A little less than fits: widths are rounded.
    return { ...text, fontSize: Math.floor((99 * fontSize * room) / needed) / 100 };
  };
}

/** So that they are as large as before in a style with narrower letters. */
export function rememberSizes(state: AppState, slide: ResolvedSlide, changed: readonly Block[]): AppState {
  const old = indexBy(blocksIn(slide.children), ({ id }) => id);
  const sized = changed.flatMap((text) => {
    const was = old[text.id];
    if (text.type !== "text" || was?.type !== "text" || text.fontSize === was.fontSize) return [];
    return [[text.id, { before: ownSize(state, was), now: text.fontSize }] as const];
  });
  if (sized.length === 0) return state;
  return updateEditor(state, { smallerWords: { ...editorState(state)?.smallerWords, ...Object.fromEntries(sized) } });
}

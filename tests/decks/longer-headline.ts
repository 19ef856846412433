import { isStanding } from "app/editor/operations/columns";
import { drawnOn } from "app/editor/operations/dividing";
import { isBlock } from "app/editor/operations/edit";
import { reflowTextBlocks } from "app/editor/operations/text";
import { fitted } from "backend/seed/templates/kit/measure";
import { type EdgeRect, maxX, maxY, minX, minY, overlaps } from "lib/geometry";
import { allBlocks } from "model/entities/groups";
import { textStyles } from "model/theme/core";
import type { Block, ResolvedSlide, RichTextHtml, TextBlock } from "model/types";
import { isText, wordsOf } from "slide-design/blocks";

const MARGIN = 0.035;
const LONGEST_FIGURE = 8;

/** A touch is no overlap: lines leave some room within their frame. */
const TOUCH = 0.002;

function headlineOf({ children }: ResolvedSlide): TextBlock | undefined {
  const headlines = children
    .filter(isBlock)
    .filter(isText)
    .filter((text) => text.textStyle.startsWith("headline") && wordsOf(text).length > LONGEST_FIGURE);
  const rank = ({ textStyle }: TextBlock) => textStyles.indexOf(textStyle);
  return headlines.sort((a, b) => rank(a) - rank(b) || minY(a.frame) - minY(b.frame))[0];
}

function meets(a: EdgeRect, b: EdgeRect): boolean {
  return overlaps({ ...a, yStart: minY(a) + TOUCH, yEnd: maxY(a) - TOUCH }, b);
}

function holds(a: EdgeRect, b: EdgeRect): boolean {
  return minX(a) <= minX(b) && minY(a) <= minY(b) && maxX(a) >= maxX(b) && maxY(a) >= maxY(b);
}

/** Two blocks may lie upon each other by design. They may not come to, and a card must go on holding its text. */
function isPressed(text: Block, other: Block, before: ReadonlyMap<string, Block>): boolean {
  const [textFrame, otherFrame] = [text, other].map(({ id, frame }) => before.get(id)?.frame ?? frame);
  if (!textFrame || !otherFrame) return false;
  if (holds(otherFrame, textFrame)) return !holds(other.frame, text.frame);
  return !meets(textFrame, otherFrame) && meets(text.frame, other.frame);
}

/**
 * What goes wrong when the headline's words come twice. As in the editor, it grows away from its anchor, and the texts
 * stacked with it make way.
 */
export function faultsOfLongerHeadline(slide: ResolvedSlide): readonly string[] {
  const headline = headlineOf(slide);
  if (!headline) return [];
  const body = headline.body?.replace(/<\/p>$/, ` ${wordsOf(headline)}</p>`) as RichTextHtml;
  const longer = { ...headline, ...fitted({ ...headline, body }, slide.theme) };
  const changed = reflowTextBlocks([longer], slide.children.filter(isStanding), slide.theme, { drawn: drawnOn(slide) });
  const blocks = allBlocks(slide);
  const before = new Map(blocks.map((block) => [block.id, block]));
  const after = blocks.map((block) => changed.find(({ id }) => id === block.id) ?? block);
  return changed.flatMap((text) => {
    const met = after.filter((other) => other.id !== text.id && isPressed(text, other, before));
    const leaves = minY(text.frame) < MARGIN || maxY(text.frame) > 1 - MARGIN / 2;
    return [...(leaves ? ["the slide's edge"] : []), ...met.map((other) => wordsOf(other) || other.type)].map(
      (what) => `"${wordsOf(text)}" runs into ${what}`,
    );
  });
}

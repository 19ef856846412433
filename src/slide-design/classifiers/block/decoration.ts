// Tells ornament from content by a block's looks alone.
import { normalizedArea } from "lib/geometry";
import { isLine } from "model/block/core";
import type { Block, BlockType } from "model/types";
import { wordsOf } from "slide-design/blocks";
import { holds } from "slide-design/frames";
import type { FlatSlide } from "slide-design/slides";

/**
 * `result` is true exactly when `matches` has an entry; `data` also holds the rules that were
 * tried and didn't fire.
 */
export interface BlockCheck {
  readonly result: boolean;
  /** The rules that fired. */
  readonly matches: readonly string[];
  /** What was looked at, for inspection. */
  readonly data: unknown;
}

interface Question {
  readonly block: Block;
  readonly slide: FlatSlide;
}

/**
 * An arrow may come from the kind of shape or from a marker at either end. Such a line isn't
 * counted as a mere rule.
 */
function points(block: Block): boolean {
  if (block.type !== "shape") return false;
  const markers = [block.markerStart, block.markerEnd];
  return block.shapeType.includes("arrow") || markers.some((marker) => marker?.startsWith("arrow"));
}

/** By reason, whether it applies. */
const heuristics: {
  readonly [Type in BlockType]?: (question: Question) => Readonly<Partial<Record<string, boolean>>>;
} = {
  text: ({ block }) => ({ "quotation-mark": /^["“”„«»]$/.test(wordsOf(block)) }),
  image: ({ block, slide }) => ({ background: block.id === slide.backgroundImage }),
  shape: ({ block, slide }) => {
    // Words or a link make the shape content, whatever its looks, so no rule is tried.
    if (wordsOf(block) || block.link) return {};
    // Later children are taken to lie above earlier ones. For a block that isn't among them the
    // index is -1, and the whole list is searched.
    const above = slide.children.slice(slide.children.findIndex(({ id }) => id === block.id) + 1);
    return {
      rule: isLine(block) && !points(block),
      card: above.some(({ type, frame }) => type !== "shape" && holds(block.frame, frame)),
      backdrop: normalizedArea(block.frame) > 0.9,
    };
  },
};

/**
 * A type without rules, or one whose rules all fail, gives a negative result with no matches.
 */
export function blockTypeHeuristics(question: Question): BlockCheck {
  const data = heuristics[question.block.type]?.(question) ?? {};
  const matches = Object.keys(data).filter((reason) => data[reason]);
  return { result: matches.length > 0, matches, data };
}

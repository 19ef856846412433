import { allBlocks } from "model/entities/groups";
import { slideBackground } from "model/theme/core";
import type { BlockId, Color, ResolvedBlock, ResolvedSlide } from "model/types";

/** With its groups taken apart: every child is a block, as it lies on the slide. */
export interface FlatSlide extends ResolvedSlide {
  readonly children: readonly ResolvedBlock[];
}

export function flattenSlide(slide: ResolvedSlide): FlatSlide {
  return { ...slide, children: allBlocks(slide) };
}

/** What other colours have to tell from; of a gradient where it starts. */
export function groundOf(slide: ResolvedSlide): Color {
  const { color, gradient } = slideBackground(slide);
  return color ?? gradient.start;
}

export function blocksOf(slide: FlatSlide, ids: ReadonlySet<BlockId>): readonly ResolvedBlock[] {
  return slide.children.filter(({ id }) => ids.has(id));
}

export function idsWhere(slide: FlatSlide, test: (block: ResolvedBlock) => boolean): ReadonlySet<BlockId> {
  return new Set(slide.children.filter(test).map(({ id }) => id));
}

/** Each in the place of the block that has its id. */
export function withBlocks(slide: FlatSlide, blocks: readonly ResolvedBlock[]): FlatSlide {
  return { ...slide, children: slide.children.map((old) => blocks.find(({ id }) => id === old.id) ?? old) };
}

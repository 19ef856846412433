import type { ResolvedBlock, ResolvedSlide } from "model/types";

/** With its groups taken apart: every child is a block, as it lies on the slide. */
export interface FlatSlide extends ResolvedSlide {
  readonly children: readonly ResolvedBlock[];
}

export { BlockFallback } from "components/slides/block/fallback";
export { RenderBlock } from "components/slides/block/render";
export type * from "components/slides/block/types";
export { blockViewProps, ChildView, StackedChildren } from "components/slides/block/wrapper";

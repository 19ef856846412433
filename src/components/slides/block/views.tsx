export { blockElementId } from "components/slides/block/common";
export { BlockFallback } from "components/slides/block/fallback";
export { RenderBlock } from "components/slides/block/render";
export type * from "components/slides/block/types";
export { BlockView, blockViewProps, ChildView, GroupView, StackedChildren } from "components/slides/block/wrapper";

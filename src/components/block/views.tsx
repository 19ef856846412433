export { blockElementId } from "components/block/common";
export { BlockFallback } from "components/block/fallback";
export { RenderBlock } from "components/block/render";
export type * from "components/block/types";
export { BlockView, blockViewProps, GroupView, StackedChildren } from "components/block/wrapper";

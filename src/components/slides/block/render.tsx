/*
 * Draws any block by looking up its type in one of two tables, chosen by `preview`. The lookup and
 * the view run inside an error boundary, so what they throw while rendering ends in the fallback
 * for this one block.
 */
import { checkProps } from "app/services/specs/check-props";
import { DrawBoundary } from "components/slides/block/boundary";
import { contentId } from "components/slides/block/common";
import { BlockFallback } from "components/slides/block/fallback";
import { previewViews, readOnlyViews } from "components/slides/block/registry";
import type { BlockViewProps } from "components/slides/block/types";
import { boundedBlock } from "model/block/bounds";
import { useMemo } from "react";
import type { View } from "views";

const ViewOfType: View<BlockViewProps> = (props) => {
  void checkProps("blockView", props);
  const views = props.preview ? previewViews : readOnlyViews;
  // Memoised so that the view gets the same object while the stored block is the same.
  const block = useMemo(() => boundedBlock(props.block), [props.block]);
  const { type } = block;
  // An own key is asked for, since a type such as "constructor" would otherwise find what objects
  // inherit.
  if (!Object.hasOwn(views, type)) throw new Error(`Blocks of the type "${type}" have no view`);
  const TypeView = views[type] as View<BlockViewProps>;
  return <TypeView {...props} block={block} />;
};

/** The content alone, by the read-only or preview view of its type; the fallback when that fails. */
export const RenderBlock: View<BlockViewProps> = (props) => {
  const { block, onError } = props;
  const fallback = <BlockFallback type={block.type} id={contentId(props)} />;
  // A block without a type goes straight to the fallback, with no error thrown.
  if (!block.type) return fallback;
  return (
    <DrawBoundary subject={block} fallback={fallback} onError={onError}>
      <ViewOfType {...props} />
    </DrawBoundary>
  );
};

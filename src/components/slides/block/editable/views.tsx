/*
 * Draws one block on the canvas by looking its type up in a table of views. EditableBlock prepares
 * the fallback, turns away types the table doesn't list, and puts everything else inside an error
 * boundary. Within that boundary TimedBlock runs the timing hook and chooses between the preview
 * table and the editable one. Text and tables are also wrapped in a link popover tied to the
 * block's id.
 */
import { EditableTable } from "components/data/lazy";
import { DrawBoundary } from "components/slides/block/boundary";
import { EditableClip } from "components/slides/block/clip/editable/views";
import { contentId } from "components/slides/block/common";
import { LinkPopover } from "components/slides/block/editable/link-popover";
import { useRenderTiming } from "components/slides/block/editable/timing";
import { EditableEmbed } from "components/slides/block/embed/editable/views";
import { BlockFallback } from "components/slides/block/fallback";
import { EditableImage } from "components/slides/block/image/views";
import { type BlockViews, previewViews, readOnlyViews } from "components/slides/block/registry";
import { EditableShape } from "components/slides/block/shape/editable/views";
import { EditableText } from "components/slides/block/text/editable/views";
import type { BlockViewProps } from "components/slides/block/types";
import { EditableVideo } from "components/slides/block/video/views";
import type { View } from "views";

const TextWithLinks: View<BlockViewProps<"text">> = (props) => (
  <LinkPopover blockId={props.block.id}>
    <EditableText {...props} />
  </LinkPopover>
);

const TableWithLinks: View<BlockViewProps<"table">> = (props) => (
  <LinkPopover blockId={props.block.id}>
    <EditableTable {...props} />
  </LinkPopover>
);

/** A type without a view of its own here is drawn as for readers. */
const editableViews: BlockViews = {
  ...readOnlyViews,
  text: TextWithLinks,
  table: TableWithLinks,
  shape: EditableShape,
  image: EditableImage,
  video: EditableVideo,
  clip: EditableClip,
  embed: EditableEmbed,
};

/**
 * A component of its own, so that the hook and the type's view run below DrawBoundary; called
 * directly in EditableBlock, an error in the hook would escape the boundary.
 */
const TimedBlock: View<BlockViewProps> = (props) => {
  useRenderTiming(props.block);
  // The cast is needed because the lookup yields a union of views, each with props for its own
  // block type, which TypeScript won't let one general set of props satisfy.
  const TypeView = (props.preview ? previewViews : editableViews)[props.block.type] as View<BlockViewProps>;
  return <TypeView {...props} />;
};

/** The content of a block on the canvas: the editable view of its type, timed and guarded. */
export const EditableBlock: View<BlockViewProps> = (props) => {
  const { block, onError } = props;
  const fallback = <BlockFallback type={block.type} id={contentId(props)} />;
  // Own keys only: a plain lookup would also find names inherited from Object.prototype, such as
  // "constructor", and try to render them.
  if (!Object.hasOwn(editableViews, block.type)) return fallback;
  return (
    <DrawBoundary subject={block} fallback={fallback} onError={onError}>
      <TimedBlock {...props} />
    </DrawBoundary>
  );
};

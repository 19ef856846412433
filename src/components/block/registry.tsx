/*
 * Maps block types to the components that draw them, with one complete table for each setting:
 * previews, reading and editing. The tables share the views that don't differ and override the
 * rest by spreading, where the later entry wins.
 */
import type { BlockType } from "app/entities/types";
import { Chart } from "components/block/chart/views";
import { ClipPreview, ReadOnlyClip } from "components/block/clip/read-only/views";
import { EmbedPreview } from "components/block/embed/preview/views";
import { ReadOnlyEmbed } from "components/block/embed/read-only/views";
import { EditableImage, ReadOnlyImage } from "components/block/image/views";
import { ReadOnlyShape } from "components/block/shape/read-only/views";
import { Sticker } from "components/block/sticker/views";
import { ReadOnlyTable } from "components/block/table/read-only/views";
import { ReadOnlyText } from "components/block/text/read-only/views";
import type { BlockViewProps } from "components/block/types";
import { EditableVideo, ReadOnlyVideo, VideoPreview } from "components/block/video/views";
import type { View } from "views";

/**
 * Each type is tied to a view of its own props, so a table that omits a type, or gives it another
 * type's view, doesn't compile.
 */
export type BlockViews = { readonly [Type in BlockType]: View<BlockViewProps<Type>> };

/**
 * `satisfies` checks the entries but keeps the exact keys. Annotated as `Partial<BlockViews>`,
 * these would all count as optional, and the complete tables built from them would no longer
 * type-check.
 */
const commonViews = {
  text: ReadOnlyText,
  shape: ReadOnlyShape,
  image: ReadOnlyImage,
  sticker: Sticker,
  table: ReadOnlyTable,
  chart: Chart,
} satisfies Partial<BlockViews>;

/** Thumbnails and other small pictures. */
export const previewViews: BlockViews = { ...commonViews, video: VideoPreview, clip: ClipPreview, embed: EmbedPreview };

/** Player, viewer, exports. */
export const readOnlyViews: BlockViews = {
  ...commonViews,
  video: ReadOnlyVideo,
  clip: ReadOnlyClip,
  embed: ReadOnlyEmbed,
};

/** Canvas. A type without a view of its own there is drawn as for readers. */
export const editableViews: BlockViews = { ...readOnlyViews, image: EditableImage, video: EditableVideo };

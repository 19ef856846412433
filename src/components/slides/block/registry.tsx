/*
 * Maps each block type to the component that draws it, in one table for small pictures and one for
 * full read-only display. Both share the views that serve either purpose and differ in video, clip
 * and embed.
 */
import { Chart } from "components/slides/block/chart/views";
import { ClipPreview, ReadOnlyClip } from "components/slides/block/clip/read-only/views";
import { EmbedPreview } from "components/slides/block/embed/preview/views";
import { ReadOnlyEmbed } from "components/slides/block/embed/read-only/views";
import { ReadOnlyImage } from "components/slides/block/image/views";
import { ReadOnlyShape } from "components/slides/block/shape/read-only/views";
import { Sticker } from "components/slides/block/sticker/views";
import { ReadOnlyTable } from "components/slides/block/table/read-only/views";
import { ReadOnlyText } from "components/slides/block/text/read-only/views";
import type { BlockViewProps } from "components/slides/block/types";
import { ReadOnlyVideo, VideoPreview } from "components/slides/block/video/views";
import type { BlockType } from "model/types";
import type { View } from "views";

/**
 * Each type is tied to a view that takes its own props, so a type added to `BlockType` doesn't
 * compile until both tables have a view for it.
 */
export type BlockViews = { readonly [Type in BlockType]: View<BlockViewProps<Type>> };

/**
 * With `satisfies` the keys stay known as present. Annotated as `Partial`, they could be
 * undefined, and the spreads below wouldn't make up a full `BlockViews`.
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

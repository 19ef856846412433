import type { PanelId, SelectionContext } from "app/editor/design-panel/core";
import { FilterSection } from "components/editor/block-options/filter";
import {
  BackgroundImageSection,
  CropSection,
  EffectsSection,
  ExitCropSection,
  ReplaceImageSection,
  ReplaceStickerSection,
} from "components/editor/block-options/image";
import { EmbedAddressSection, EmbedZoomSection, LinkSection } from "components/editor/block-options/link";
import { OpacitySection, ShadowSection } from "components/editor/block-options/look";
import { PlaybackSection } from "components/editor/block-options/playback";
import { RecordingSection } from "components/editor/block-options/recording";
import {
  BorderSection,
  CornersSection,
  FillSection,
  LineSection,
  ShrinkTextSection,
} from "components/editor/block-options/shape";
import { TextAlignSection, TextSection } from "components/editor/block-options/text";
import { TextStyleSection } from "components/editor/block-options/text-style";
import type { View } from "views";

/** Draws each section that blockPanels names; those of tables and charts come with their own scripts. */
export const panelViews: { readonly [Id in PanelId]?: View<SelectionContext> } = {
  "text-style": TextStyleSection,
  text: TextSection,
  "text-align": TextAlignSection,
  "shrink-text": ShrinkTextSection,
  fill: FillSection,
  border: BorderSection,
  line: LineSection,
  corners: CornersSection,
  "replace-image": ReplaceImageSection,
  "background-image": BackgroundImageSection,
  crop: CropSection,
  "exit-crop": ExitCropSection,
  filter: FilterSection,
  effects: EffectsSection,
  link: LinkSection,
  playback: PlaybackSection,
  "replace-sticker": ReplaceStickerSection,
  recording: RecordingSection,
  "embed-address": EmbedAddressSection,
  "embed-zoom": EmbedZoomSection,
  opacity: OpacitySection,
  shadow: ShadowSection,
};

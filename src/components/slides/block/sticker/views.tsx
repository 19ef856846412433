/*
 * Draws a sticker as the background image of a box, with a shadow that follows its outline. The
 * address is built from the category and name, once both are recognised.
 */
import { isKnownSticker, stickerUrl } from "app/slides/block/sticker/core";
import { contentId } from "components/slides/block/common";
import { BlockFallback } from "components/slides/block/fallback";
import { shadowStyle } from "components/slides/block/style";
import type { BlockViewProps } from "components/slides/block/types";
import { cssValue } from "lib/css";
import type { View } from "views";
import "./styles.css";

export const Sticker: View<BlockViewProps<"sticker">> = (props) => {
  const { block, scale, preview, anchorIds } = props;
  const { stickerCategory, stickerName } = block;
  if (!isKnownSticker(stickerCategory, stickerName)) return <BlockFallback type="sticker" />;
  // Slides that stand together on one page, which `anchorIds` tells, ask for the same preview
  // picture as thumbnails.
  const url = stickerUrl(stickerCategory, stickerName, { preview: preview || anchorIds });
  return (
    <div
      id={contentId(props)}
      className="block sticker"
      style={{ backgroundImage: cssValue("url", url), ...shadowStyle(block.shadow, "drop", scale) }}
    />
  );
};

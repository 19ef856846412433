/*
 * Shows an embedded page to readers, or a preview card where the page can't or shouldn't be
 * loaded. ReadOnlyEmbed decides between the two, and EmbedPlayer sizes the web view and hands its
 * frame to the player code under the block's id. If the web view falls back, the same card appears
 * with a note that loading failed.
 */
import { t } from "app/services/l10n";
import { attachEmbedPlayer } from "app/slides/embed/player";
import { contentId } from "components/slides/block/common";
import { EmbedPreview } from "components/slides/block/embed/preview/views";
import { shadowStyle } from "components/slides/block/style";
import type { BlockViewProps } from "components/slides/block/types";
import { Webview } from "components/slides/webview/views";
import { atPresentPort } from "lib/media/asset";
import { clamp } from "lib/number";
import { limits } from "model/presets";
import type { View } from "views";

export { EmbedPlaceholder } from "components/slides/block/embed/placeholder";

const EmbedPlayer: View<BlockViewProps<"embed">> = (props) => {
  const { block, scale, viewScale = 1 } = props;
  // The block's own zoom is clamped before the slide's scale is applied, so the limits hold
  // whatever size the slide is shown at. The view's scale is divided out again.
  const zoom = (clamp(block.zoom ?? 1, limits.embedZoom.min, limits.embedZoom.max) * scale) / viewScale;
  // The frame is laid out larger or smaller by the inverse of the zoom, so that it fills the block
  // after the transform. At a zoom of 0.5 it is 200% wide and high, and scaling by 0.5 brings it
  // back to 100%.
  const size = `${100 / zoom}%`;
  return (
    <div id={contentId(props)} className="block embed" style={shadowStyle(block.shadow, "box", scale)}>
      <Webview
        url={atPresentPort(block.url)}
        title={block.title}
        style={{ width: size, height: size, transform: `scale(${zoom})`, transformOrigin: "top left" }}
        fallback={<EmbedPreview {...props} note={t("embed/load-failed")} />}
        onFrame={(frame) => attachEmbedPlayer(block.id, frame)}
      />
    </div>
  );
};

/** The page is loaded anew when its slide goes behind another one or comes back: that stops what it plays. */
export const ReadOnlyEmbed: View<BlockViewProps<"embed">> = (props) => {
  const { block, anchorIds, hidden } = props;
  // This comes before the framing check, so an embed without an address gets the placeholder and
  // no failure note.
  if (anchorIds || !block.url?.trim()) return <EmbedPreview {...props} />;
  if (block.forbidsFraming) return <EmbedPreview {...props} note={t("embed/load-failed")} />;
  // A change of hidden changes the key, and React then discards the old frame and mounts a new
  // one.
  return <EmbedPlayer key={`${block.id}${hidden}`} {...props} />;
};

/*
 * Draws a card for an embed from the data stored in its block, without opening the page. A
 * thumbnail is preferred, and the card with icon, title and host doubles as its fallback, so a
 * picture that fails to load still leaves something readable. Blocks without an address go to the
 * placeholder.
 */
import { cachedUrl } from "app/slides/media/sources";
import { SvgIcon } from "components/kit/icon/views";
import { EmbedPlaceholder } from "components/slides/block/embed/placeholder";
import { CoverImage } from "components/slides/block/media";
import type { BlockViewProps } from "components/slides/block/types";
import { mediaAddress } from "lib/media";
import { parseUrl } from "lib/net/url";
import type { Children, View } from "views";

const genericIcon = <SvgIcon name="embed" />;

/** What is known of the page, without loading it: its picture, else its icon, title and host. */
export const EmbedPreview: View<BlockViewProps<"embed"> & { note?: Children }> = ({
  block,
  documentId,
  preview,
  note,
}) => {
  if (!block.url?.trim()) return <EmbedPlaceholder block={block} preview={preview} />;
  // A note rules out the thumbnail, because the picture would take the place of the card and the
  // note is written only there.
  const thumbnail = note ? undefined : mediaAddress(block.thumbnails?.[0]?.href);
  const icon = mediaAddress(block.iconUrl);
  const host = parseUrl(block.url)?.hostname.replace(/^www\./, "");
  const card = (
    <div className="wrapper">
      {icon ? (
        <CoverImage className="embed-icon" src={cachedUrl(icon, documentId)} fallback={genericIcon} />
      ) : (
        genericIcon
      )}
      <div className="embed-title">{block.title || host}</div>
      <div className="embed-note">{note ?? (block.title && host)}</div>
    </div>
  );
  return (
    <div className="block embed-placeholder embed-preview">
      {thumbnail ? (
        <CoverImage className="embed-thumbnail" src={cachedUrl(thumbnail, documentId)} fallback={card} />
      ) : (
        card
      )}
    </div>
  );
};

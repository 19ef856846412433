/*
 * Draws the library's cards for images and videos. MediaCard builds the frame, with the link to
 * the details, the name, a line of facts and the menu, and picks the picture by the kind of media.
 * An image's address is worked out at once, while a video's still needs a signed one that is
 * resolved first, and Picture draws nothing until it has an address.
 */
import type { LibraryItems } from "app/dashboard/library/core";
import { signedStreamUrl } from "app/slides/media/videos";
import {
  AssetName,
  DetailsLink,
  dateLine,
  dotted,
  LibraryOptionsMenu,
  typeLabel,
} from "components/dashboard/library/pieces";
import { Card } from "components/kit/display/card/views";
import { ImageWithLoadingClass } from "components/kit/display/image/views";
import { SvgIcon } from "components/kit/icon/views";
import { useResolved } from "components/slides/block/use-resolved";
import { mediaAddress } from "lib/media";
import { assetUrl, type ImagePreset } from "lib/media/image-cdn";
import { setQueryParams } from "lib/net/url";
import { formatDuration, SECOND } from "lib/time";
import type { View } from "views";

export type MediaAsset = LibraryItems["image" | "video"];

/**
 * The width asked of the video service in the still's query.
 */
const STILL_WIDTH = 700;

/** Any member may have written the address. */
export function imageSource({ url }: LibraryItems["image"], preset: ImagePreset): string | undefined {
  // When `mediaAddress` gives nothing, neither does this: the card then stays without a picture,
  // and the details show a failure.
  const address = mediaAddress(url);
  return address && assetUrl(address, preset);
}

/**
 * The ratio reserves the picture's space before it has loaded, so the card doesn't change its
 * height.
 */
const Picture: View<{ asset: MediaAsset; src?: string }> = ({ asset, src }) =>
  src && (
    <ImageWithLoadingClass
      src={src}
      alt={asset.name}
      style={{ aspectRatio: `${asset.width} / ${asset.height}` }}
      className="card-preview card-preview--loaded"
      loadingClassName="card-preview card-preview--loading"
      delay={100}
      timeout={3000}
      draggable={false}
    />
  );

const VideoThumbnail: View<{ video: LibraryItems["video"] }> = ({ video }) => {
  const { playbackId } = video;
  // `still` is empty until the signed address is there. The play sign doesn't wait for it.
  const { value: still } = useResolved(playbackId, () => signedStreamUrl({ type: "thumbnail", playbackId }));
  return (
    <>
      <Picture asset={video} src={still && setQueryParams(still, { width: STILL_WIDTH })} />
      <span className="library-play-sign">
        <SvgIcon name="play" />
      </span>
    </>
  );
};

/** `distant`: far from what is in sight, it fetches nothing. */
export const MediaCard: View<{ asset: MediaAsset; distant: boolean }> = ({ asset, distant }) => {
  // The kind also spells the route's folder: "image" leads to "images" and "video" to "videos".
  const { id, name, mediaKind } = asset;
  const isVideo = mediaKind === "video";
  // This only creates the element. VideoThumbnail asks for its address when it is rendered, which
  // doesn't happen for a distant card.
  const picture = isVideo ? (
    <VideoThumbnail video={asset} />
  ) : (
    <Picture asset={asset} src={imageSource(asset, "card")} />
  );
  // A duration of 0 gives false, which `dotted` leaves out.
  const duration = isVideo && asset.duration > 0 && formatDuration(asset.duration * SECOND);
  return (
    <Card
      testId={`${mediaKind}-card`}
      preview={
        <DetailsLink folder={`${mediaKind}s`} id={id} name={name}>
          {!distant && picture}
        </DetailsLink>
      }
      title={<AssetName id={id} name={name} context="card" className="card-name" />}
      subtitle={dotted(typeLabel(asset.contentType), duration, dateLine(asset.createdAt))}
      actions={<LibraryOptionsMenu id={id} context="card" renames />}
    />
  );
};

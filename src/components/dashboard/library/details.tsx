/*
 * Shows one library item in a modal: a large image, a video player, or samples of a font's
 * variants. AssetDetailsModal tells fonts from media by the `fontFamily` key and picks the title,
 * width and preview accordingly. A preview that fails calls `onRetry`, and MediaPreview answers by
 * mounting a new one in its place. While a confirmation dialog is up, the modal is closed but its
 * component stays mounted.
 */
import { itemName, type LibraryItems } from "app/dashboard/library/core";
import { FontVariantsPreview, fontLine } from "components/dashboard/library/fonts/card";
import { imageSource, type MediaAsset } from "components/dashboard/library/media-card";
import { AssetName, dateLine, dotted, LibraryOptionsMenu, typeLabel } from "components/dashboard/library/pieces";
import { t } from "components/dashboard/library/texts";
import { lazyView } from "components/frame/page/pieces";
import { LoadFailure } from "components/kit/display/hero/views";
import { ImageWithPlaceholder } from "components/kit/display/image/views";
import { LoadingView } from "components/kit/display/spinner/views";
import { Modal } from "components/kit/overlays/modal/views";
import { useState } from "react";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * The import sits inside the function, so the player's code isn't loaded along with this module.
 */
const VideoPlayer = lazyView(async () => (await import("components/dashboard/library/video-player")).VideoPlayer);

const ImagePreview: View<{ image: LibraryItems["image"]; onRetry: () => void }> = ({ image, onRetry }) => {
  // Nothing here sets it back to false. Only a new mount does, which MediaPreview brings about by
  // changing the key.
  const [failed, setFailed] = useState(false);
  const src = imageSource(image, "L");
  // An image without a usable address ends here too, before any request is made.
  if (failed || !src) return <LoadFailure description={t("library/image-failed")} onRetry={onRetry} />;
  return (
    <ImageWithPlaceholder
      className="library-asset-details-modal-image-preview"
      src={src}
      alt={image.name}
      style={{ maxWidth: image.width }}
      placeholder={<LoadingView />}
      onError={() => setFailed(true)}
    />
  );
};

const MediaPreview: View<{ asset: MediaAsset }> = ({ asset }) => {
  const [attempt, setAttempt] = useState(0);
  // The count is the preview's key. Going from 0 to 1 makes React drop the failed preview with its
  // state and mount a fresh one, which loads again.
  const retry = () => setAttempt(attempt + 1);
  return asset.mediaKind === "image" ? (
    <ImagePreview key={attempt} image={asset} onRetry={retry} />
  ) : (
    <VideoPlayer key={attempt} video={asset} onRetry={retry} />
  );
};

/**
 * A date or type that is missing drops out in `dotted`. The spaces within the size don't break, so
 * "1920 x 1080 px" stays on one line.
 */
const mediaLine = ({ createdAt, contentType, width, height }: MediaAsset) =>
  dotted(dateLine(createdAt), typeLabel(contentType), `${width}\u00a0x\u00a0${height}\u00a0px`);

export const AssetDetailsModal: View<{ item: MediaAsset | LibraryItems["font"]; onClose: () => void }> = (props) => {
  const { item } = props;
  // Narrows the union as well: the branches below rely on it to read font or media fields.
  const isFont = "fontFamily" in item;
  // It gives way to the question whether to delete.
  const isAsking = useSub("confirmation-dialog/state") !== undefined;
  const title = (
    <>
      {isFont ? (
        item.fontFamily
      ) : (
        <AssetName
          id={item.id}
          name={item.name}
          context="modal"
          className="library-asset-details-modal-title-bar-title"
        />
      )}
      <div className="library-asset-details-line">{isFont ? fontLine(item) : mediaLine(item)}</div>
    </>
  );
  // The preview is keyed by the item's id, so that another item starts with its attempts at 0
  // instead of taking over those of the last one.
  return (
    <Modal
      open={!isAsking}
      dim="medium"
      autoFocus
      width={isFont ? 1000 : 1600}
      testId="asset-details-modal"
      aria-label={itemName(item)}
      title={title}
      titleClassName="library-asset-details-modal-title-bar"
      headerExtra={<LibraryOptionsMenu id={item.id} context="modal" renames={!isFont} />}
      onClose={props.onClose}
    >
      <div className={`library-asset-details-modal-asset-preview--${isFont ? "font" : item.mediaKind}`}>
        {isFont ? <FontVariantsPreview family={item} /> : <MediaPreview key={item.id} asset={item} />}
      </div>
    </Modal>
  );
};

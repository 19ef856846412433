/*
 * Wraps the image view for reading, with its link, and for editing, with a smooth change of
 * picture. When the address changes, EditableImage draws the old picture and loads the new one
 * hidden on top, under a spinner. Loading or failing ends the exchange by making the current block
 * the shown one.
 */
import { Spinner } from "components/kit/display/spinner/views";
import { ImageBlockView } from "components/slides/block/image/image-block";
import { LinkWrapper } from "components/slides/block/links";
import type { BlockViewProps } from "components/slides/block/types";
import { useState } from "react";
import { useSub } from "store/views";
import type { View } from "views";

export { ImageContent } from "components/slides/block/image/image-block";

export const ReadOnlyImage: View<BlockViewProps<"image">> = (props) => (
  <LinkWrapper {...props}>
    <ImageBlockView {...props} />
  </LinkWrapper>
);

/** An image that is replaced keeps its old picture until the new one has loaded, or has failed. */
export const EditableImage: View<BlockViewProps<"image">> = (props) => {
  const { block, onError } = props;
  // The last block whose picture was accepted; it lags behind the props only during a replacement.
  const [shown, setShown] = useState(block);
  // A different id means another block, not a new picture, so it is taken over at once.
  const replacing = shown.id === block.id && shown.url !== block.url && block.url !== "";
  // Setting state while rendering makes React render again before its children; the comparison
  // with block keeps that from looping.
  if (!replacing && shown !== block) setShown(block);
  const dropTarget = useSub("editor/media-drop-target");
  const done = () => setShown(block);
  // These belong to the old picture and must stay with it. Everything else comes from the current
  // block, so moving or styling it during the wait affects the old picture too.
  const { url, imageRatio, focalPoint, scale, createdAt } = shown;
  return (
    <>
      {replacing && <ImageBlockView {...props} block={{ ...block, url, imageRatio, focalPoint, scale, createdAt }} />}
      <ImageBlockView
        {...props}
        hide={replacing}
        testId={replacing ? "replaced-image" : undefined}
        dropTarget={dropTarget?.id === block.id && dropTarget.held}
        onLoad={done}
        onError={(error) => {
          // Ends the replacement before reporting the error, so the old picture and the spinner
          // don't stay for good.
          done();
          onError?.(error);
        }}
      />
      {replacing && <Spinner className="white image-replacing" />}
    </>
  );
};

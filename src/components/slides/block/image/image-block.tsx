import { mediaChanges } from "app/slides/media/changes";
import { devicePresets, displaySources, imageOptions, imageUrl, wholeUrls } from "app/slides/media/sources";
import { isKnownAsStored } from "app/slides/media/uploads";
import { contentId } from "components/slides/block/common";
import { GifVideo, Picture } from "components/slides/block/image/picture";
import { ColorOverlay, MediaPlaceholder } from "components/slides/block/media";
import { blurOverscan, filterStyle, roundingStyle, shadowStyle } from "components/slides/block/style";
import type { BlockViewProps } from "components/slides/block/types";
import { classes } from "headless/attributes";
import { cssValue, px } from "lib/css";
import { isVectorImage } from "lib/media";
import type { ImagePreset } from "lib/media/image-cdn";
import { sum } from "lib/number";
import { imageCropRect } from "model/block/image";
import { useSyncExternalStore } from "react";
import type { Style, View } from "views";
import "./styles.css";

type Props = BlockViewProps<"image">;

const PLACEHOLDER_TINTS = 12;

function presetOf({ block, preview, anchorIds }: Props): ImagePreset {
  if (anchorIds) return "L-still";
  return preview ? "S" : devicePresets(block.url).full;
}

/** The view is drawn again when a better picture has come, and for no other picture's sake. */
function useSources(props: Props) {
  const { block, progressiveOff } = props;
  const options = imageOptions(block, props);
  const read = () => displaySources(block, presetOf(props), { ...options, progressiveOff });
  const snapshot = () => `${read()?.displayUrl} ${isKnownAsStored(block.url)}`;
  useSyncExternalStore(mediaChanges.watch, snapshot, snapshot);
  const sources = read();
  return sources && { sources, options, spareUrls: wholeUrls(block, sources.url, props) };
}

/** Where the whole picture lies, from the frame's top-left corner. */
function placement({ block, width, height }: Props): Style {
  const [x, y, ...size] = imageCropRect({ ...block, frame: { xStart: 0, xEnd: width, yStart: 0, yEnd: height } });
  return { width: size[0], height: size[1], transform: `translate(${px(x)}, ${px(y)})` };
}

/** Else the filter is worked out again for the whole slide whenever something moves above it. */
function onOwnLayer(style: Style): Style {
  return style.filter ? { ...style, transform: `${style.transform ?? ""} translateZ(0)` } : style;
}

interface Loading {
  readonly testId?: string;
  readonly onLoad?: () => void;
}

const BlockPicture: View<Props & Loading & { uncropped?: boolean }> = ({ uncropped, testId, onLoad, ...props }) => {
  const { block, background, preview, onError } = props;
  const found = useSources(props);
  const id = contentId(props);
  if (!found) {
    const tint = sum([...String(block.id)].map((letter) => letter.charCodeAt(0))) % PLACEHOLDER_TINTS;
    return <MediaPlaceholder icon="image" id={id} testId={testId} className={`block image placeholder-${tint}`} />;
  }
  const { sources, options, spareUrls } = found;
  // A background would otherwise show the bare slide until it has loaded.
  const underlay = background && !preview && !sources.pending && !isVectorImage(block.url);
  const ownStyle = (original: boolean): Style => ({
    ...(original || !options.cropRect ? placement(props) : {}),
    ...filterStyle(uncropped ? block : { filter: block.filter }, props.scale),
    // A document can know other proportions than the file has: the picture is then meant to be stretched.
    objectFit: block.imageRatio ? "fill" : "cover",
    objectPosition: `${Number(block.focalPoint?.x)}% ${Number(block.focalPoint?.y)}%`,
    ...(underlay && { backgroundImage: cssValue("url", imageUrl(sources.url, "S", options)), backgroundSize: "cover" }),
  });
  const style = (original: boolean) => (background ? onOwnLayer(ownStyle(original)) : ownStyle(original));
  const picture = { sources, spareUrls, style, fillColor: block.fillColor, id, testId, onLoad, onError };
  if (sources.videoUrl) return <GifVideo key={sources.videoUrl} {...picture} videoUrl={sources.videoUrl} />;
  // A picture that failed while it was still on its way gets another try once it is stored.
  return <Picture key={`${block.url} ${isKnownAsStored(block.url)}`} {...picture} />;
};

/** The picture in its frame: cropped, filtered, rounded, tinted and shadowed. */
export const ImageBlockView: View<Props & Loading & { hide?: boolean; dropTarget?: boolean }> = ({
  hide,
  dropTarget,
  ...props
}) => {
  const { block, width, height, scale, background, preview } = props;
  const rounding = background ? {} : roundingStyle(block.borderRadius, px(Math.min(width, height)));
  const shadow = background ? {} : shadowStyle(block.shadow, "drop", scale);
  return (
    <div className={classes("outer-image-wrapper", hide && "hide")} style={{ ...rounding, ...shadow }}>
      <div
        key={String(block.shadow?.enabled)}
        className="image-wrapper"
        style={{ ...rounding, ...blurOverscan(block.blur), ...filterStyle({ blur: block.blur }, scale) }}
      >
        <BlockPicture {...props} />
        <ColorOverlay overlayColor={block.overlayColor} overlayOpacity={block.overlayOpacity} />
      </div>
      {dropTarget && !background && !preview && <div className="drop-target drop-to-replace" style={rounding} />}
    </div>
  );
};

/** The picture without its frame, for cropping. */
export const ImageContent: View<Props> = (props) => {
  const { overlayColor, overlayOpacity, opacity } = props.block;
  return (
    <div className="image-content" style={{ opacity }}>
      <BlockPicture {...props} presenting={false} testId="image-content" uncropped />
      <ColorOverlay overlayColor={overlayColor} overlayOpacity={overlayOpacity} style={placement(props)} />
    </div>
  );
};

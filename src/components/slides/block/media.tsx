/*
 * Draws the layers that media blocks are built from: a tint, a placeholder with an icon, and an
 * image that gives way to a fallback. The tint and the placeholder depend on their props alone.
 * The image remembers a failed address, and its load tracker follows the same address until the
 * picture has loaded or failed.
 */
import { useLoadTracker } from "app/slides/media/load-tracker";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { attributes } from "headless/attributes";
import { toCss } from "lib/color";
import { defaultOverlay } from "model/presets";
import type { MediaAttributes } from "model/types";
import { useState } from "react";
import type { Attributes, Children, Style, View } from "views";
import "./media.css";

/** The layer of colour over images, videos and clips. */
export const ColorOverlay: View<Pick<MediaAttributes, "overlayColor" | "overlayOpacity"> & { style?: Style }> = ({
  overlayColor,
  overlayOpacity = defaultOverlay.overlayOpacity,
  style,
}) =>
  overlayColor && (
    <div
      className="color-overlay"
      style={{ ...style, backgroundColor: toCss(overlayColor), opacity: overlayOpacity }}
    />
  );

/** Where a picture or video isn't there, or not yet. */
export const MediaPlaceholder: View<Attributes<HTMLDivElement> & { icon: IconName }> = ({
  icon,
  children,
  ...rest
}) => (
  <div {...attributes({ testId: "media-placeholder", ...rest }, "media-placeholder")}>
    <SvgIcon name={icon} />
    {children}
  </div>
);

/** A picture that fills its box, or the fallback when it can't be loaded. */
export const CoverImage: View<{ src: string; className: string; style?: Style; fallback?: Children }> = ({
  fallback,
  ...image
}) => {
  // The failed address is kept instead of a flag, so a new `src` needs no reset: after "a.png"
  // fails and "b.png" comes in, the comparison is false and the image is tried again.
  const [failedSrc, setFailedSrc] = useState<string>();
  const failed = failedSrc === image.src;
  // Must stay above the early return, as hooks have to run in the same order at each render. A
  // failure isn't settled by a call: the next render hands the tracker undefined.
  const settle = useLoadTracker(failed ? undefined : image.src);
  if (failed) return fallback;
  return (
    <img
      {...attributes(image, "cover-image")}
      alt=""
      draggable={false}
      referrerPolicy="no-referrer"
      onLoad={settle}
      onError={() => setFailedSrc(image.src)}
    />
  );
};

import { isEnabled } from "app/services/dev-flags";
import { useLoadTracker } from "app/slides/media/load-tracker";
import type { DisplaySources } from "app/slides/media/sources";
import { MediaPlaceholder } from "components/slides/block/media";
import { toCss } from "lib/color";
import { cssValue } from "lib/css";
import { isRecolorable } from "model/block/image";
import type { Color } from "model/types";
import { useEffect, useState } from "react";
import { watchSub } from "store/subs";
import type { Style, View } from "views";

export interface PictureProps {
  readonly sources: DisplaySources;
  /** The whole picture, tried in this order when the sized one fails. */
  readonly spareUrls: readonly string[];
  /** original: the whole picture is drawn, not what the CDN made of it */
  readonly style: (original: boolean) => Style;
  readonly fillColor?: Color;
  readonly id?: string;
  readonly testId?: string;
  readonly onLoad?: () => void;
  readonly onError?: (error: unknown) => void;
}

/** A sized picture that fails gives way to a spare one, and the last to a placeholder, until the network is back. */
export const Picture: View<PictureProps> = ({ sources, spareUrls, style, fillColor, id, testId, onLoad, onError }) => {
  const [failedUrls, setFailedUrls] = useState<readonly string[]>([]);
  useEffect(
    () => (failedUrls.length > 0 ? watchSub("page/reconnections", [], () => setFailedUrls([])) : undefined),
    [failedUrls],
  );
  const disabled = isEnabled("images-disabled");
  const candidates = new Set([sources.displayUrl, ...(sources.pending ? [] : spareUrls)]);
  const [url, next] = disabled ? [] : [...candidates].filter((one) => one && !failedUrls.includes(one));
  const settle = useLoadTracker(url);
  if (!url) return <MediaPlaceholder icon="image" id={id} className={disabled ? "images-disabled" : undefined} />;

  const placed = style(spareUrls.includes(url) || url === sources.localUrl);
  const recolored = fillColor && isRecolorable(sources);
  function fail(): void {
    if (!next) onError?.(new Error(`Url ${url} couldn't be loaded`));
    if (url) setFailedUrls([...failedUrls, url]);
  }
  return (
    <>
      {recolored && (
        <div
          className="block image image-color-mask"
          style={{
            ...placed,
            backgroundImage: undefined,
            maskImage: cssValue("url", url),
            backgroundColor: toCss(fillColor),
          }}
        />
      )}
      {/* Behind a mask it only tells whether the picture loads. */}
      <img
        id={id}
        className="block image"
        data-test-id={testId}
        data-cdn-url={sources.cdnUrl}
        src={url}
        alt=""
        draggable={false}
        referrerPolicy="no-referrer"
        style={recolored ? { display: "none" } : placed}
        onLoad={() => {
          settle();
          onLoad?.();
        }}
        onError={fail}
      />
    </>
  );
};

/** An animated GIF as the much smaller video; the GIF itself where that doesn't play. */
export const GifVideo: View<PictureProps & { videoUrl: string }> = ({ videoUrl, ...picture }) => {
  const [failed, setFailed] = useState(false);
  const { sources, style, id, testId, onLoad } = picture;
  const settle = useLoadTracker(failed ? undefined : videoUrl);
  if (failed) return <Picture {...picture} sources={{ ...sources, displayUrl: undefined }} />;
  return (
    <video
      id={id}
      className="block image"
      data-test-id={testId}
      src={videoUrl}
      style={style(true)}
      playsInline
      muted
      loop
      autoPlay
      onCanPlay={() => {
        settle();
        onLoad?.();
      }}
      onError={() => setFailed(true)}
    />
  );
};

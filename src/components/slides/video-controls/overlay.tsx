import { t } from "app/services/l10n";
import { SvgIcon } from "components/kit/icon/views";
import { mirrorTransform } from "components/slides/block/style";
import { type StripProps, VideoControlsStrip } from "components/slides/video-controls/views";
import { pauseVideo, playVideo } from "components/slides/video-player/views";
import { classes } from "headless/attributes";
import { useWindow } from "headless/window";
import { maxY, minY } from "lib/geometry";
import { isMobileDevice } from "lib/navigator";
import type { Placed } from "model/types";
import { type PointerEvent, type SyntheticEvent, useEffect, useRef, useState } from "react";
import type { Style, View } from "views";

const HIDE_AFTER = 1000;

function useAutoHide() {
  const { setTimeout, clearTimeout } = useWindow();
  const [hidden, setHidden] = useState(true);
  const timer = useRef<number>(undefined);
  useEffect(() => () => clearTimeout(timer.current), [clearTimeout]);
  function show(): void {
    clearTimeout(timer.current);
    setHidden(false);
  }
  function showBriefly(): void {
    show();
    timer.current = setTimeout(() => setHidden(true), HIDE_AFTER);
  }
  return { hidden, show, showBriefly };
}

interface Props extends StripProps {
  readonly block: Placed;
  readonly viewScale?: number;
  /** On the canvas a click selects the video. */
  readonly clickToPlay: boolean;
  readonly ready: boolean;
  readonly showPlayButton: boolean;
}

const stopPropagation = (event: SyntheticEvent) => event.stopPropagation();

/** What lies over a video block: the large button before it plays, the strip while the pointer moves. */
export const VideoControls: View<Props> = ({ block, viewScale, clickToPlay, ready, showPlayButton, ...strip }) => {
  const { videoId, playing } = strip;
  const { hidden, show, showBriefly } = useAutoHide();
  const touch = isMobileDevice();
  const largeButton = showPlayButton || (touch && !playing);
  const start = () => playVideo(videoId, { userInitiated: true });
  // Under the slide's edge nobody would reach the strip.
  const atTop = maxY(block.frame) > 1.001 && minY(block.frame) >= 0;
  /** A right press goes on to the block: its menu opens only once it is selected. So does one on the large button on the canvas, where people take hold of a video. */
  function keepPress(event: PointerEvent): void {
    const others = clickToPlay ? ".video-surface" : ".video-surface, .video-controls-play-button";
    if (event.button === 0 && !(event.target as Element).closest(others)) event.stopPropagation();
  }
  const upright: Style = { transform: mirrorTransform(block), ...(viewScale && { "--inv-scale": 1 / viewScale }) };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: it only keeps presses from the slide
    <div
      className="video-controls"
      style={upright}
      onClick={clickToPlay ? stopPropagation : undefined}
      onPointerDown={keepPress}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: the buttons do the same for the keyboard */}
      <div
        className="video-surface"
        onPointerMove={largeButton ? undefined : showBriefly}
        onClick={clickToPlay ? () => (playing ? pauseVideo(videoId) : start()) : undefined}
      />
      {largeButton && ready && !playing && (
        <button
          type="button"
          className={classes("video-controls-play-button", touch && "mobile-device")}
          data-test-id="video-play-button"
          aria-label={t("video/play")}
          style={{ rotate: `${-(block.rotation ?? 0)}deg` }}
          onClick={start}
        >
          <SvgIcon name="play" size="big" className="white" />
        </button>
      )}
      {!largeButton && !touch && (
        <div className={classes("video-controls-edge", atTop && "top")}>
          <VideoControlsStrip {...strip} hidden={hidden} onPointerEnter={show} onPointerLeave={showBriefly} />
        </div>
      )}
    </div>
  );
};

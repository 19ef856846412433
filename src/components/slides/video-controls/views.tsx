/*
 * Draws the control strip of a video and turns presses on it into calls that reach the mounted
 * elements of that video id. It keeps no state of its own: duration, position and playing come in
 * as props, and what is shown changes only when the owner passes new ones. The buttons go straight
 * to the player functions, while a drag on the bar also tells the owner where it is. Positions are
 * seconds everywhere except inside the slider, which counts finer steps.
 */
import { t } from "app/services/l10n";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { pauseVideo, playVideo, seekVideo } from "components/slides/video-player/views";
import { classes } from "headless/attributes";
import { Slider, SliderThumb, SliderTrack } from "headless/slider";
import { formatDuration, SECOND } from "lib/time";
import type { BlockId } from "model/types";
import type { View } from "views";
import "./styles.css";

/** Of the seek bar, in a second. */
const STEPS = 10_000;
/** Seconds. */
const JUMP = 5;

const ControlButton: View<{ icon: IconName; label: string; testId: string; onClick: () => void }> = ({
  icon,
  label,
  testId,
  onClick,
}) => (
  <button type="button" className="video-control-button" data-test-id={testId} aria-label={label} onClick={onClick}>
    <SvgIcon name={icon} className="white" />
  </button>
);

export interface StripProps {
  readonly videoId: BlockId;
  /** Seconds. */
  readonly duration: number;
  /**
   * Seconds, like the duration. Both jumps are reckoned from this value and not from the video
   * element, so it has to be kept up to date.
   */
  readonly position: number;
  readonly playing: boolean;
  /**
   * The slider calls this when a drag starts and onSeekEnd when it ends, with onSeek for the
   * changes of value.
   */
  readonly onSeekStart: () => void;
  readonly onSeek: (position: number) => void;
  readonly onSeekEnd: () => void;
  /**
   * Only adds a class; the strip stays mounted and goes on rendering.
   */
  readonly hidden?: boolean;
  readonly onPointerEnter?: () => void;
  readonly onPointerLeave?: () => void;
}

/**
 * A video of 12.5 s gives the slider a maximum of 125,000, and 3.2 s stands at 32,000. While the
 * duration is still 0 the maximum is 1, so the range is never empty.
 */
const SeekBar: View<StripProps> = ({ videoId, duration, position, onSeekStart, onSeek, onSeekEnd }) => (
  <div className="video-controls-progressbar">
    <Slider
      className="video-controls-seek-bar-slider"
      max={Math.max(1, STEPS * duration)}
      value={STEPS * position}
      onStart={onSeekStart}
      onEnd={onSeekEnd}
      onChange={(value) => {
        // At its very end the video would be over, and start again when the drag ends.
        seekVideo(videoId, Math.max(0, Math.min(value / STEPS, duration - 1)));
        // The owner hears the position without the limit: at the end of a 12.5 s video it gets
        // 12.5 while the video is set to 11.5. For a clip shorter than a second the limit is below
        // zero, and the outer Math.max makes it 0.
        onSeek(value / STEPS);
      }}
    >
      {({ percent }) => (
        <SliderTrack className="video-seek-track" style={{ "--played": `${percent}%` }}>
          <SliderThumb
            className="video-seek-thumb"
            aria-label={t("video/position")}
            aria-valuetext={formatDuration(position * SECOND)}
          />
        </SliderTrack>
      )}
    </Slider>
  </div>
);

/** Seek bar, times, 5 s back, play or pause, 5 s on. */
export const VideoControlsStrip: View<StripProps> = (props) => {
  // Jumps stay within the video: 5 s back from 3 gives 0, and 5 s on from 58 of 60 gives 60, the
  // very end, which the bar itself does not seek to.
  const { videoId, duration, position, playing, hidden, onPointerEnter, onPointerLeave } = props;
  return (
    <div
      className={classes("video-controls-strip", hidden && "hide")}
      onPointerEnter={onPointerEnter}
      onPointerLeave={onPointerLeave}
    >
      <SeekBar {...props} />
      <div className="video-control-times">
        <span className="video-control-current-time" data-test-id="video-current-time">
          {formatDuration(position * SECOND)}
        </span>
        <span className="video-control-total-time" data-test-id="video-total-time">
          {formatDuration(duration * SECOND)}
        </span>
      </div>
      <div className="video-control-buttons">
        <ControlButton
          icon="video-5-rewind"
          label={t("video/rewind")}
          testId="video-seek-rewind"
          onClick={() => seekVideo(videoId, Math.max(0, position - JUMP))}
        />
        <ControlButton
          icon={playing ? "video-pause" : "video-play"}
          label={t(playing ? "video/pause" : "video/play")}
          testId="video-play-button"
          onClick={() => (playing ? pauseVideo(videoId) : playVideo(videoId, { userInitiated: true }))}
        />
        <ControlButton
          icon="video-5-skip"
          label={t("video/skip")}
          testId="video-seek-skip"
          onClick={() => seekVideo(videoId, Math.min(duration, position + JUMP))}
        />
      </div>
    </div>
  );
};

/*
 * Draws the play button, the position slider and the times for the current slide's part of a clip.
 * The studio state holds the time of the whole video, while the bar counts from the start of the
 * part, so `start` is subtracted on reading and added again when the slider seeks. Times are in
 * milliseconds.
 */
import { t } from "app/media/clip/texts";
import { StudioButton } from "components/media/clip/button";
import { usePlayedClip } from "components/media/clip/hooks";
import { partOf, seek, togglePlayback } from "components/media/clip/playback";
import { useStudio, useStudioState } from "components/media/clip/studio";
import { usePresenter } from "components/presenting/studio/navigation";
import { classes } from "headless/attributes";
import { Slider, SliderThumb, SliderTrack } from "headless/slider";
import { clamp } from "lib/number";
import { formatDuration } from "lib/time";
import type { View } from "views";

/** Of the slide's part of the clip. */
export const PlaybackBar: View = () => {
  const studio = useStudio();
  // Without a clip the duration is 0, which is why the width of the progress line divides by
  // `duration || 1`.
  const { start, duration } = partOf(usePlayedClip(), usePresenter().slide.id);
  const playing = useStudioState((state) => state.playing);
  // For a part from 12000 that lasts 5000, a time of 13500 gives 1500. A video that flows into the
  // slide at 11800 gives 0 instead of -200.
  const position = clamp(useStudioState((state) => state.time) - start, 0, duration);
  return (
    <div className="playback-bar">
      <StudioButton
        iconOnly
        icon={playing ? "pause-record" : "play"}
        label={t(playing ? "studio/pause" : "studio/play")}
        shortcut="Space"
        onClick={() => togglePlayback(studio, "button")}
      />
      <Slider
        className="playback-slider"
        aria-label={t("studio/position")}
        aria-valuetext={formatDuration(position)}
        min={0}
        max={duration}
        step={100}
        value={position}
        onChange={(value) => seek(studio, start + value)}
      >
        <SliderTrack className="playback-slider--line">
          <div className="playback-slider--progress" style={{ width: `${(position * 100) / (duration || 1)}%` }} />
        </SliderTrack>
        <SliderThumb className="playback-slider--thumb" />
      </Slider>
      <span className={classes("playback-time", !playing && "time__paused")}>
        {formatDuration(position)} / {formatDuration(duration)}
      </span>
    </div>
  );
};

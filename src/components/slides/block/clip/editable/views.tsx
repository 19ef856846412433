/*
 * Lets a clip be played inside the editor, limited to the part of the recording that belongs to
 * the current slide. The address is resolved from the clip's camera and attached to the video
 * element, whose state then comes back through the media hook. Reaching the end of the part, or of
 * the recording, pauses and seeks to the start, which brings the poster back. A block without a
 * clip shows the empty placeholder in the same frame.
 */
import { clipSegment } from "app/media/clip/core";
import { clipVideoUrl } from "app/media/clip/fx";
import { t } from "app/services/l10n";
import { withFreshToken } from "app/slides/media/sources";
import { useMediaElement } from "components/kit/hooks";
import { SvgIcon } from "components/kit/icon/views";
import { ClipFrame, EmptyClip, usePosterUrl } from "components/slides/block/clip/read-only/views";
import { CoverImage } from "components/slides/block/media";
import type { BlockViewProps } from "components/slides/block/types";
import { useResolved } from "components/slides/block/use-resolved";
import { attachStream } from "lib/media/dom";
import { SECOND } from "lib/time";
import type { BlockId, ClipEntity, SlideId } from "model/types";
import { useCallback, useEffect, useRef } from "react";
import { dispatch } from "store/events";
import type { View } from "views";
import "./styles.css";

interface PlayerProps {
  readonly clip: ClipEntity;
  readonly blockId: BlockId;
  readonly slideId: SlideId;
  readonly posterUrl?: string;
}

/** Plays this slide's part of the recording, and then stands at its start again. */
const ClipPlayer: View<PlayerProps> = ({ clip, blockId, slideId, posterUrl }) => {
  const ref = useRef<HTMLVideoElement>(null);
  // A slide without a segment of its own plays the whole recording.
  const segment = clipSegment(clip, slideId) ?? { start: 0, duration: clip.camera.duration };
  // The element counts in seconds: a segment that starts at 2 * SECOND and lasts 3 * SECOND runs
  // from 2 to 5.
  const [start, end] = [segment.start / SECOND, (segment.start + segment.duration) / SECOND];
  const { state, update, seek } = useMediaElement(ref, { startTime: start });
  const source = useResolved(clip.camera, () => clipVideoUrl(clip)).value;
  // The cleanup that attachStream returns runs before another source is attached and when the view
  // goes.
  useEffect(() => (ref.current && source ? attachStream(ref.current, source, withFreshToken) : undefined), [source]);
  const reset = useCallback(() => {
    update({ paused: true });
    seek(start);
  }, [update, seek, start]);
  // Kept as a boolean so that the effect runs when the end is crossed, not at every time update.
  // The seek in reset makes it false again, ready for the next round.
  const isOver = state.currentTime >= end;
  useEffect(() => {
    if (isOver) reset();
  }, [isOver, reset]);
  // The event is named after the state before the change: a paused clip is reported as played.
  function toggle(): void {
    update({ paused: !state.paused });
    dispatch(["analytics/track-event", state.paused ? "clip/played" : "clip/paused", { clipId: clip.id }]);
  }
  // The poster allows for a millisecond past the start, since a seek may not land on the exact
  // fraction. The video's own end also calls reset, because a recording can stop just short of the
  // computed end.
  return (
    <div className="clip-video editable-clip">
      {/* biome-ignore lint/a11y/useMediaCaption: a recording has no captions */}
      <video ref={ref} id={`camera://${blockId}`} playsInline onEnded={reset} />
      {posterUrl && state.currentTime <= start + 0.001 && <CoverImage className="clip-poster" src={posterUrl} />}
      <div className="clip-controls">
        <button
          type="button"
          className="clip-video-button"
          aria-label={t(state.paused ? "video/play" : "video/pause")}
          onClick={toggle}
        >
          <SvgIcon name={state.paused ? "play-medium-filled" : "pause-medium-outline"} className="white" />
        </button>
      </div>
    </div>
  );
};

export const EditableClip: View<BlockViewProps<"clip">> = (props) => {
  const { block, slideId = "", scale } = props;
  // Called ahead of the choice below, as a hook has to run on every render, with or without a
  // clip.
  const posterUrl = usePosterUrl(props);
  return (
    <ClipFrame {...block} scale={scale} backdrop={Boolean(block.clip)}>
      {block.clip ? (
        <ClipPlayer clip={block.clip} blockId={block.id} slideId={slideId} posterUrl={posterUrl} />
      ) : (
        <EmptyClip />
      )}
    </ClipFrame>
  );
};

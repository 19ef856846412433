/*
 * Draws a video block either as a still poster or as a player with controls. Both resolve the
 * block's sources to a URL asynchronously and draw inside the same wrapper. In the player, element
 * callbacks and seek gestures are reported to one reducer, whose state decides between video and
 * poster and feeds the controls. Commands go the other way, by block id, through `playVideo` and
 * `pauseVideo`.
 */
import { videoUrl } from "app/slides/media/sources";
import { contentId } from "components/slides/block/common";
import { ColorOverlay, CoverImage, MediaPlaceholder } from "components/slides/block/media";
import { blurOverscan, filterStyle, roundingStyle, shadowStyle } from "components/slides/block/style";
import type { BlockViewProps } from "components/slides/block/types";
import { useResolved } from "components/slides/block/use-resolved";
import { initialPlayerState, nextPlayerState } from "components/slides/block/video/player-state";
import { VideoControls } from "components/slides/video-controls/overlay";
import { Html5Video, pauseVideo, playVideo } from "components/slides/video-player/views";
import { px } from "lib/css";
import { useReducer } from "react";
import type { Children, View } from "views";
import "./styles.css";

type Props = BlockViewProps<"video">;

const VideoWrapper: View<Props & { children: Children }> = ({ block, width, height, scale, background, children }) => {
  const framing = {
    ...roundingStyle(block.borderRadius, px(Math.min(width, height))),
    ...shadowStyle(block.shadow, "box", scale),
  };
  // As the slide's background the block gets no rounding or shadow. The filters sit on the inner
  // picture alone, so a blur leaves the colour overlay as it is.
  return (
    <div className="video-wrapper" style={background ? undefined : framing}>
      <div className="video-picture" style={{ ...filterStyle(block, scale), ...blurOverscan(block.blur) }}>
        {children}
      </div>
      <ColorOverlay overlayColor={block.overlayColor} overlayOpacity={block.overlayOpacity} />
    </div>
  );
};

const placeholder = <MediaPlaceholder icon="video" />;

const Poster: View<{ url?: string }> = ({ url }) =>
  url ? <CoverImage className="preview-video" src={url} fallback={placeholder} /> : placeholder;

export const VideoPreview: View<Props> = (props) => {
  const { sources } = props.block;
  // The kind has to be part of the question: `useResolved` asks again only when the question
  // changes, and would otherwise keep the other poster.
  const kind = props.anchorIds ? "still-poster" : "poster";
  const poster = useResolved([sources, kind], () => videoUrl(sources, kind)).value;
  return (
    <VideoWrapper {...props}>
      <Poster url={poster} />
    </VideoWrapper>
  );
};

const VideoPlayer: View<Props & { clickToPlay: boolean; inactive?: boolean }> = ({
  clickToPlay,
  inactive,
  ...props
}) => {
  const { block, width, height, viewScale, background } = props;
  const { id, sources, autoplay } = block;
  const src = useResolved(sources, () => videoUrl(sources)).value;
  // With autoplay no poster is asked for, and the placeholder stands until the source arrives.
  // `autoplay` is in the question so that switching it off fetches the poster.
  const poster = useResolved([sources, autoplay], () => (autoplay ? undefined : videoUrl(sources, "poster"))).value;
  const [state, report] = useReducer(nextPlayerState, initialPlayerState);
  return (
    <div id={contentId(props)} className="block video">
      <VideoWrapper {...props}>
        {(!src || state.failed) && <Poster url={poster} />}
        {src && !state.failed && (
          <Html5Video
            videoId={id}
            src={src}
            poster={poster}
            width={width}
            height={height}
            loop={block.loop}
            muted={block.muted}
            autoplay={autoplay && !inactive}
            active={!inactive}
            onError={() => report(["error"])}
            onPause={() => report(["pause"])}
            onPlay={() => report(["play"])}
            onEnded={() => report(["ended"])}
            onCanPlayThrough={() => report(["ready"])}
            onTimeUpdate={(position) => report(["time", position])}
            onDurationChange={(duration) => report(["duration", duration])}
          />
        )}
      </VideoWrapper>
      {!state.failed && !background && !(autoplay && block.chromeless) && (
        <VideoControls
          {...state}
          videoId={id}
          block={block}
          viewScale={viewScale}
          clickToPlay={clickToPlay}
          playing={state.playing || state.wasPlaying}
          onSeek={(position) => report(["seek", position])}
          onSeekStart={() => {
            // Reported before the pause, because the reducer copies `playing` into `wasPlaying`
            // here. Were a pause handled first, the copy would be false and the video would not
            // resume after the seek.
            report(["seek-start"]);
            pauseVideo(id);
          }}
          onSeekEnd={() => {
            // `wasPlaying` outlasts the end of the seek and is cleared by the play event. The
            // controls get `playing || wasPlaying`, so they don't switch to paused in between.
            if (state.wasPlaying) playVideo(id, { userInitiated: true });
            report(["seek-end"]);
          }}
        />
      )}
    </div>
  );
};

/**
 * Used as the React key: other sources mount a new player, so the position or failure of the old
 * video doesn't carry over.
 */
const sourceKey = ({ block }: Props) => JSON.stringify(block.sources);

export const ReadOnlyVideo: View<Props> = (props) =>
  props.anchorIds ? (
    <VideoPreview {...props} />
  ) : (
    <VideoPlayer key={sourceKey(props)} {...props} clickToPlay inactive={props.hidden} />
  );

/** On the canvas nothing starts by itself, and a click on the picture selects. */
export const EditableVideo: View<Props> = (props) => (
  <VideoPlayer key={sourceKey(props)} {...props} clickToPlay={false} inactive />
);

/*
 * Shows a clip block where it can't be edited: as a still preview, or as whatever moving picture
 * its block currently carries. A poster address is resolved first and serves both as the still
 * picture and as the cover of a player. With nothing to move, the poster takes its place, and the
 * placeholder stands in when there is no poster. The same frame goes round each of these, and the
 * editable clip reuses it along with the poster hook.
 */
import { clipPosterUrl } from "app/media/clip/fx";
import { Spinner } from "components/kit/display/spinner/views";
import { LiveCamera, PresentationClip, RecordedClip, ToggleOverlay } from "components/slides/block/clip/players";
import { ColorOverlay, CoverImage, MediaPlaceholder } from "components/slides/block/media";
import { blurOverscan, filterStyle, roundingStyle, shadowStyle } from "components/slides/block/style";
import type { BlockViewProps } from "components/slides/block/types";
import { useResolved } from "components/slides/block/use-resolved";
import { classes } from "headless/attributes";
import type { MediaAttributes, Shadow } from "model/types";
import type { Children, View } from "views";
import "./styles.css";

type Props = BlockViewProps<"clip">;

/** Rounding, filter and shadow around whatever a clip block shows. */
export const ClipFrame: View<
  MediaAttributes & {
    shadow?: Shadow;
    /** Drawn px for each of the reference slide, 1 */
    scale?: number;
    /** Dark under a picture that is still coming; true */
    backdrop?: boolean;
    children: Children;
  }
> = ({ shadow, scale = 1, backdrop = true, children, ...media }) => (
  <div className="block clip">
    <div
      className={classes("clip-frame", backdrop && "with-backdrop")}
      style={{ ...roundingStyle(media.borderRadius, "100cqmin"), ...shadowStyle(shadow, "box", scale) }}
    >
      <div className="clip-picture" style={{ ...filterStyle(media, scale), ...blurOverscan(media.blur) }}>
        {children}
      </div>
      <ColorOverlay overlayColor={media.overlayColor} overlayOpacity={media.overlayOpacity} />
    </div>
  </div>
);

/** A clip block without a recording. */
export const EmptyClip: View = () => <MediaPlaceholder icon="recording-block-outline-medium" testId="empty-clip" />;

/**
 * The list names what the address depends on, so a change of clip, poster or slide resolves it
 * anew. Undefined while there is no clip.
 */
export function usePosterUrl({ block: { clip, posterFrame: poster }, slideId }: Props): string | undefined {
  return useResolved([clip, poster, slideId], () => clip && clipPosterUrl(clip, { poster, slideId })).value;
}

/**
 * The placeholder serves twice: without an address, and as the fallback handed to the image.
 */
const Poster: View<{ url?: string }> = ({ url }) =>
  url ? <CoverImage className="clip-poster" src={url} fallback={<EmptyClip />} /> : <EmptyClip />;

export const ClipPreview: View<Props> = (props) => (
  <ClipFrame {...props.block} scale={props.scale} backdrop={false}>
    <Poster url={usePosterUrl(props)} />
  </ClipFrame>
);

/**
 * The order is the precedence: a camera stream beats a presentation player, which beats a
 * playback. A live block whose stream hasn't come, and that has neither of the others, shows a
 * spinner. With none of these the result is empty and the caller falls back to the poster.
 */
function movingPicture({ live, player, playback, clip, posterFrame }: Props["block"], posterUrl?: string): Children {
  if (live?.stream) return <LiveCamera stream={live.stream} />;
  if (player && clip) return <PresentationClip {...player} clip={clip} posterUrl={posterUrl} />;
  if (playback) return <RecordedClip {...playback} poster={posterFrame} posterUrl={posterUrl} />;
  return live && <Spinner className="white loading-indicator" />;
}

export const ReadOnlyClip: View<Props> = (props) => {
  const posterUrl = usePosterUrl(props);
  // A block with anchorIds stays a still picture, even if it carries a stream or a player.
  const moving = props.anchorIds ? undefined : movingPicture(props.block, posterUrl);
  // The play button appears over a still picture alone, and just when there is a clip and a
  // handler for it; the moving views bring their own controls. The dark backdrop follows the same
  // choice.
  return (
    <ClipFrame {...props.block} scale={props.scale} backdrop={Boolean(moving)}>
      {moving ?? <Poster url={posterUrl} />}
      {!moving && props.block.clip && props.onPlayClip && <ToggleOverlay playing={false} onClick={props.onPlayClip} />}
    </ClipFrame>
  );
};
